// What scripts do to characters: hits, statuses, skills, bodies and the bag, and the searches for whom to hit.
import { addVectors, toEngineVector } from "../core/maths";
import { flag, hasPlace, int, isMissing, num, numOr, type ScriptValue, textOf } from "../core/values";
import { cdat } from "../host/character-views";
import type { ScriptHostContext } from "../host/context";
import { heldObject, type ScriptGameObject } from "../host/game-object";
import type { ScriptHost } from "../host/host";
import { passesMask, strike } from "../host/objects";
import { recTargets } from "../host/targets";
import { onObject } from "./scene";
import { type CallRows, type EngineCall, members } from "./table";
import { turnTo } from "./transform";

/** Every page runs the script, and each looks after its own player. */
const onHero =
  (
    call: (ctx: ScriptHostContext, args: readonly ScriptValue[]) => ScriptValue,
    others: ScriptValue = null,
  ): EngineCall =>
  (args, self, { ctx }) =>
    heldObject(self)?.player ? call(ctx, args) : others;

function hit(
  { ctx, objects }: ScriptHost,
  target: ScriptGameObject | null,
  damage: number,
  ko: number,
): void {
  const { director } = objects;
  if (target?.player) ctx.hurt?.(damage, ko);
  else if (target?.monster && ctx.hitMonster) ctx.hitMonster(target.monster, damage, ko);
  else if (target?.monster && director)
    strike(director, target.monster, Math.round(damage), director.myActor);
}

const addSkill: EngineCall = ([skill], _, { ctx }) => ctx.skills?.add(int(skill));

const controlCalls = members("CharacterControl", {
  TransformEvent: onHero((ctx, [body, , , seconds]) => ctx.transform?.(textOf(body), num(seconds))),
  addSkill,
  "addStatus RPC_AddStatus": onHero((ctx, [name, level, seconds, value]) =>
    ctx.status?.(textOf(name), num(level), num(seconds), num(value)),
  ),
  "RPC_AddDamage RPC_AddEffectDamage": ([, damage, ko], self, host) =>
    hit(host, host.objects.goOf(self), num(damage), num(ko)),
  hit: ([, target, damage], _, host) => hit(host, host.objects.goOf(target), num(damage), 0),
  hasStatus: onHero((ctx, [name]) => flag(ctx.hasStatus?.(textOf(name))), 0),
  removeAllStatus: onHero((ctx) => ctx.clearStatus?.()),
  reset: onHero((ctx) => {
    ctx.clearStatus?.();
    ctx.resetPlayer?.();
  }),
  hasSkill: onHero((ctx, [skill]) => flag(ctx.skills?.has(int(skill))), 0),
  PositionEvent: onHero((ctx) => ctx.syncPos?.()),
  turnToPos: onObject((go, [point]) => turnTo(go, point)),
  MountEvent: onHero((ctx, [name]) => ctx.mount?.(textOf(name))),
  createEffect: ([prefab, position, rotation], _, { spawner }) =>
    spawner.instantiate(prefab, position, rotation),
  doChatBubble: ([text], _, { ctx }) => ctx.notice(textOf(text)),
});

const dataCalls: CallRows = [
  ...members("CharacterData", {
    getCDat: ([slot], _, host) => cdat(host, int(slot)),
    setTimeOut([slot, seconds], _, { timeOuts, time }) {
      if (int(slot) in timeOuts) timeOuts[int(slot)] = num(seconds) > 0 ? time + num(seconds) : 0;
    },
  }),
  ...members("CharacterDataClass", {
    addSkill,
    deleteSkill: ([skill], _, { ctx }) => ctx.skills?.remove(int(skill)),
    removeCommand: ([skill], _, { ctx }) => ctx.skills?.uncommand(int(skill)),
    getItemTotalNum: ([code], _, { ctx }) => ctx.bagCount?.(textOf(code)) ?? 0,
    removeInventory([code, count], _, { ctx }) {
      ctx.takeItem?.(textOf(code), numOr(count, 1));
      return 1;
    },
  }),
  ...members("CharacterController", {
    Move([motion], self, { ctx }) {
      const go = heldObject(self);
      if (!go) return 0;
      const { x, y, z } = addVectors(go.position, motion);
      go.position = { x, y: ctx.ground?.(x, y + 1, -z) ?? y, z };
      return 0;
    },
    get_isGrounded: () => 1,
  }),
];

const maskOf = (mask: ScriptValue): number | null => (isMissing(mask) ? null : int(mask));

const display =
  (ally: boolean): EngineCall =>
  ([position, amount], _, { ctx }) => {
    if (hasPlace(position)) ctx.number?.(toEngineVector(position), num(amount), ally);
  };

const damageCalls = members("Damage", {
  displayDamage: display(false),
  displayAllyDamage: display(true),
  FindAreaTarget([middle, radius, , layers], _, { objects, ctx }) {
    const centre = toEngineVector(middle);
    const mask = maskOf(layers);
    const found = objects.around(centre, num(radius), mask);
    const wantsPlayer = mask !== null && passesMask(objects.playerGO, mask);
    return wantsPlayer && ctx.player.pos.distanceTo(centre) <= num(radius)
      ? [...found, objects.playerGO]
      : found;
  },
  FindClosestNonDeadTarget: ([centre, radius], _, { objects }) =>
    objects.around(toEngineVector(centre), num(radius), null)[0],
  FindRecTarget([origin, direction, near, far, length, height, layers], _, { objects }) {
    const place = { origin: toEngineVector(origin), direction: toEngineVector(direction) };
    const size = { nearWidth: num(near), farWidth: num(far), length: num(length), height: num(height) };
    return recTargets(objects, { ...place, ...size }, maskOf(layers));
  },
});

export const characterCalls: CallRows = [...controlCalls, ...dataCalls, ...damageCalls];
