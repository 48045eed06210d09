// The way of a hit through the player's statuses: blocks, reductions, guards and shields, in that order.
import { percentOf } from "../../core/numbers";
import { translate } from "../../core/text";
import { hitKinds } from "../bodies";
import { loseHp } from "../monsters/hit-points";
import { monsterDamageEvent } from "../relay/hits";
import { raised } from "../space/directions";
import { flatDist } from "../space/shapes";
import { addStatus } from "./adding";
import type { BuffCore } from "./core";
import type { NumberKey } from "./list";
import { monstersNear, restoreFrom } from "./sending";
import type { BuffRecord, IncomingFrom, IncomingOptions } from "./types";

const mostReduction = 90;
const awakeSeconds = 6;

export function burstBubble(
  core: BuffCore,
  { bubble = 0 }: BuffRecord,
  factor: number,
  radius: number,
): void {
  const { pos } = core.player;
  const damage = Math.floor(factor * bubble);
  void core.effects?.spawn("whl", "bubbleBurst", raised(pos, 1));
  if (damage <= 0) return;
  for (const monster of monstersNear(core, pos, radius))
    if (!monster.dead && !monster.friendly && !monster.ally)
      core.hurtMonster(monster, damage, { rolled: "not" });
}

/** True when the summon that guards the player has taken the hit. */
function buitenTakes(core: BuffCore, damage: number, attacker: IncomingFrom | null): boolean {
  const nr = core.list.having("buitenOf")?.buitenOf;
  const director = core.getMonsters();
  const buiten = nr === undefined ? undefined : director?.byActor.get(nr);
  if (!director || !buiten || buiten.dead || buiten.hp <= 0) return false;
  if (buiten.mine) {
    loseHp(buiten, damage);
    core.showDamage(buiten.pos, damage, "ally");
    director.hooks.onExternHurt?.(buiten, damage);
  } else {
    core.line.send(monsterDamageEvent, { nr: buiten.nr, damage, attacker: attacker?.nr ?? 0, ko: 0 });
  }
  void core.effects?.spawn(
    "mnk",
    "buitenLine",
    raised(buiten.pos, 1.2),
    null,
    null,
    raised(core.player.pos, 1),
  );
  return true;
}

function throughBubble(core: BuffCore, status: BuffRecord, damage: number): number {
  const { bubble = 0 } = status;
  if (bubble <= 0 || damage <= 0) return damage;
  if (bubble > 0.5 * damage) {
    status.bubble = bubble - 0.5 * damage;
    return Math.trunc(0.5 * damage);
  }
  status.bubble = 0;
  status.popped = true;
  core.list.end(status);
  return Math.max(0, Math.trunc(damage - bubble));
}

function throughShield(core: BuffCore, status: BuffRecord, damage: number): number {
  if (status.left <= 0 || damage <= 0) return damage;
  const taken = Math.min(status.left, damage);
  status.left -= taken;
  if (status.left <= 0 && status.absorb) core.list.end(status);
  return damage - taken;
}

/** Turns damage into healing: up to a budget, or all of it by a factor. */
function throughReversal(core: BuffCore, status: BuffRecord, given: number): number {
  const { me, lastIncoming } = core;
  let damage = given;
  if (typeof status.reverse === "number" && damage > 0 && status.reversed < status.reverse) {
    const turned = Math.min(status.reverse - status.reversed, damage);
    status.reversed += turned;
    me.setHp(me.hp + turned);
    damage -= turned;
    if (damage === 0) lastIncoming.koStays = true;
  }
  if (!status.reverseHeal || damage <= 0) return damage;
  const healed = Math.trunc(0.5 * status.reverseHeal * damage);
  lastIncoming.koStays = true;
  lastIncoming.reversed = true;
  if (healed > 0 && !core.out.noRegen()) restoreFrom(core, status.src, () => me.setHp(me.hp + healed));
  return 0;
}

function throughStatus(
  core: BuffCore,
  status: BuffRecord,
  given: number,
  attacker: IncomingFrom | null,
  fixed: boolean,
): number {
  let damage = given;
  if (!fixed) {
    const striker =
      status.reflect && attacker?.nr !== undefined && core.getMonsters()?.byActor.get(attacker.nr);
    if (striker) core.hurtMonster(striker, status.reflect ?? 0, { rolled: "luck" });
    damage = throughBubble(core, status, damage);
  }
  if (status.breakAll && status.left > 0 && damage >= status.left) {
    status.left = 0;
    core.list.end(status);
    status.onBreak?.();
    return 0;
  }
  damage = throughShield(core, status, damage);
  if (!fixed) damage = throughReversal(core, status, damage);
  return status.halve ? Math.floor(0.5 * damage) : damage;
}

export function incoming(
  core: BuffCore,
  given: number,
  attacker: IncomingFrom | null = null,
  { flat = true, kind = hitKinds.blow }: IncomingOptions = {},
): number {
  const { list, lastIncoming } = core;
  const fixed = kind === hitKinds.effect;
  /** Fixed damage goes past the one status that is named. */
  const sumBut = (key: NumberKey, passed: string): number =>
    list.sum(key) - ((fixed && list.find(passed)?.[key]) || 0);
  lastIncoming.koStays = false;
  lastIncoming.reversed = false;
  if (list.live().some(({ name, block, evade }) => evade || (block && !(fixed && name === "salvation"))))
    return 0;

  let damage = Math.ceil(percentOf(given, 100 + Math.round(100 * list.sum("hitMul"))));
  const distance = attacker?.pos ? flatDist(attacker.pos, core.player.pos) : 0;
  const blocksAtDistance = ({ blockWithin, blockBeyond }: BuffRecord): boolean =>
    (!!blockWithin && distance <= blockWithin) || (!!blockBeyond && distance > blockBeyond);
  if (!fixed && list.live().some(blocksAtDistance)) return 0;

  const reduction = Math.min(mostReduction, sumBut("reduce", "bunker") + core.fields.reduction());
  damage = Math.ceil(percentOf(damage, 100 - reduction));
  if (flat) {
    const before = damage;
    damage = Math.max(0, damage - sumBut("flat", "repel"));
    if (before > 0 && damage === 0 && !fixed) lastIncoming.koStays = true;
  }
  const redirect = list.sum("redirect");
  if (redirect > 0 && core.random() * 100 < redirect) return 0;
  if (damage > 0 && !fixed && buitenTakes(core, damage, attacker)) return 0;

  for (const status of list.live()) damage = throughStatus(core, status, damage, attacker, fixed);
  for (const status of list.live()) {
    if (status.wakeAt === undefined || status.wakeAt > damage) continue;
    list.end(status);
    addStatus(core, { name: "awake", time: awakeSeconds }, null);
  }
  list.changed();
  return Math.max(0, damage);
}

export function autoLife(core: BuffCore): number {
  const spare = core.list.having("autoLife");
  if (!spare?.autoLife) return 0;
  core.list.drop((status) => status === spare);
  core.systemLine(translate("ฟื้นคืนชีพด้วยพลังชีวิตสำรอง"));
  return spare.autoLife;
}
