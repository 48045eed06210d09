// The effects that skills show for a moment. What the party must see is shown here at once and told in one message.
import { MathUtils, Quaternion, Vector3 } from "three";
import { isMonster } from "../../../combat/bodies";
import type { EffectApi } from "../../../combat/hero-api";
import { isDead } from "../../../combat/races/common";
import { actionText } from "../../../combat/relay/action-text";
import { yawTurn } from "../../../combat/space/directions";
import { setEffectLife, turnEffect } from "../../../world/fx/end-effect";
import { weaponNodes } from "../../../world/heroes/hero-wear";
import type { ApiNeeds } from "./parts";

type Parts = ApiNeeds<"life" | "effects" | "player" | "form" | "action" | "things">;

const ahead: Readonly<Vector3> = new Vector3(0, 0, 1);

/** However many a step hits, each name and level costs one play and one message. */
function hitBatch({ life, action }: Parts): (name: string, lv: number, point: Vector3) => void {
  const batch = new Map<string, { name: string; lv: number; points: Vector3[] }>();
  const flush = (): void => {
    const groups = [...batch.values()];
    batch.clear();
    if (!life.disposed) for (const { name, lv, points } of groups) action.showHits(name, null, points, lv);
  };
  return (name, lv, point) => {
    if (batch.size === 0) queueMicrotask(flush);
    const key = `${name} ${lv}`;
    const group = batch.get(key) ?? { name, lv, points: [] };
    group.points.push(point);
    batch.set(key, group);
  };
}

export function effectApi(parts: Parts): EffectApi {
  const { effects, player, form, action, things } = parts;
  const tell: EffectApi["tell"] = (text, points = []) => action.send(text, null, 1, points);
  const addHit = hitBatch(parts);
  return {
    tell,
    toOthers: tell,
    fxAt(name, pos, turn = null, owned = false, life = null) {
      const rot = turn === true ? null : turn;
      const isOwned = owned || turn === true;
      const yaw = rot === "f" ? player.yaw : rot;
      const effect = effects.spawn(
        form.race,
        name,
        pos,
        typeof yaw === "number" ? yawTurn(yaw) : null,
        isOwned ? action.caster : null,
      );
      if (yaw && typeof yaw === "object") turnEffect(effect, yaw);
      if (life !== null) setEffectLife(effect, life);
      const rotation = typeof rot === "number" ? MathUtils.radToDeg(rot) : rot;
      tell(actionText.fx(name, { rotation, owned: isOwned, life }), [pos]);
      return effect;
    },
    fxTurned(name, pos) {
      void effects.spawn(form.race, name, pos, player.avatar.root.quaternion, action.caster);
      tell(actionText.fxTurned(name), [pos]);
    },
    shotFx(name, from, dir) {
      const unit = dir.clone().normalize();
      void effects.spawn(
        form.race,
        name,
        from,
        new Quaternion().setFromUnitVectors(ahead, unit),
        action.caster,
      );
      tell(actionText.fxDirected(name), [from, unit.add(from)]);
    },
    fxOn(name, pos, body, yaw = null) {
      const owner = {
        root: isMonster(body) ? body.root : body.avatar?.root,
        state: () => (isDead(body) ? "dead" : "on"),
      };
      return effects.spawn(form.race, name, pos, yaw === null ? null : yawTurn(yaw), owner);
    },
    fxOf: (key, name, pos) => effects.spawn(key, name, pos),
    hitFx(name, target, h = 1.5, from = null, lv = 1) {
      const { x, z } = "pos" in target ? target.pos : target;
      addHit(name, lv, new Vector3(x, (from ?? player.pos).y + h, z));
    },
    pose(clip, loop = false) {
      player.avatar.play(clip, { loop, fade: 0.05 });
      tell(actionText.pose(clip, loop));
    },
    weaponPoint(name) {
      let found: Vector3 | null = null;
      weaponNodes(player.avatar.root)[0]?.traverse((node) => {
        if (node.name === name || node.name.endsWith(`_${name}`))
          found ??= node.getWorldPosition(new Vector3());
      });
      return found;
    },
    handPoint: () =>
      player.avatar.root.getObjectByName("mount_Hand_R")?.getWorldPosition(new Vector3()) ?? null,
    place: (name, pos, options) => things.placed.place(name, pos, options),
    carry: (name, pos, dir, options) => things.carts.carry(name, pos, dir, options),
    carryFx: (key, name, pos) => things.carried.carryFx(key, name, pos),
    told: (name, pos, vel, options) => things.carried.told(name, pos, vel, options),
    wall: (...args) => things.walls.raise(...args),
    weaponTo: (name, pos, euler) => things.weapons.lend(name, pos, euler),
  };
}
