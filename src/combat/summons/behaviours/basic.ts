// The plain fighter: it keeps its place on a ring round the player, and strikes the nearest foe.
import { Vector3 } from "three";
import { pick } from "../../../core/random";
import type { Flat } from "../../../world/space";
import type { AttackMove } from "../../monsters/attack-table";
import type { MonsterRecord } from "../../monsters/record";
import type { MonsterWorld } from "../../monsters/types";
import { formulaOr } from "../../rules/formula-evaluator";
import { forward } from "../../space/directions";
import { flatDist } from "../../space/shapes";
import type { Behaviour, SummonCore } from "../core";
import { flyingHeight, ringRadius, type Summon, slotAngle } from "../summon";

const speed = 5.5;
/** From farther away it jumps. */
const farthestWalk = 25;
const reach = 2.4;

const ringPoint = new Vector3();
const step: Flat = { x: 0, z: 0 };

/** True when it has moved. */
function approach(core: SummonCore, summon: Summon, goal: Readonly<Vector3>, stop: number, dt: number) {
  const { pos, spec } = summon;
  const distance = flatDist(goal, pos);
  if (distance <= stop) return false;
  summon.face(goal);
  if (distance > farthestWalk) {
    pos.copy(goal);
    if (spec.flying) pos.y += flyingHeight;
    return true;
  }
  const share = Math.min(distance - stop, speed * dt) / distance;
  step.x = (goal.x - pos.x) * share;
  step.z = (goal.z - pos.z) * share;
  if (!spec.flying) return core.getNav().move(pos, step);
  pos.x += step.x;
  pos.z += step.z;
  pos.y = core.getNav().standAt(pos.x, pos.y, pos.z) + flyingHeight;
  return true;
}

/** Metres to the right of its owner, who else would have it before his eyes. */
const besideHim = 1.4;

/** Whatever flies behind its owner hides him and his fight, so it is drawn at his side. */
function drawBeside({ record }: Summon, { x, z }: Readonly<Vector3>, yaw: number, dt: number): void {
  const share = Math.min(1, 4 * dt);
  const { pos } = record;
  record.asideX += (x - besideHim * Math.cos(yaw) - pos.x - record.asideX) * share;
  record.asideZ += (z + besideHim * Math.sin(yaw) - pos.z - record.asideZ) * share;
}

function blowOf({ random }: SummonCore, { stats, lv, synchro }: Summon, { hits }: AttackMove) {
  const add = synchro?.add ?? 0;
  const env = { ...stats, sLv: lv, atk: stats.atk + add, def: stats.def + add };
  const total = (key: "dmg" | "ko"): number =>
    hits.reduce((sum, row) => sum + formulaOr(row[key], env, 0, random), 0);
  return { damage: total("dmg"), ko: Math.max(0, Math.round(total("ko"))) };
}

function strike(
  core: SummonCore,
  summon: Summon,
  world: MonsterWorld,
  foe: MonsterRecord,
  now: number,
): void {
  const { spec, record } = summon;
  const { buffs } = core;
  const plain = spec.dmg?.(summon) ?? (summon.stats.atk || buffs.stats().tal) + (summon.synchro?.add ?? 0);
  const ready = summon.moves.filter(({ anim }) => (record.cdUntil.get(anim) ?? 0) <= now);
  const move = ready.length > 0 ? pick(ready, core.random) : null;
  const blow = move && blowOf(core, summon, move);
  if (move)
    record.cdUntil.set(move.anim, now + (world.attacks.cooldowns.get(spec.ai ?? "")?.get(move.anim) ?? 0));
  const damage = Math.max(1, Math.round((blow?.damage || plain) * buffs.out.mult()));
  for (const target of spec.cone ? world.inFront(summon.pos, summon.yaw, spec.range ?? 8) : [foe])
    core.hurtMonster(target, damage, {
      rolled: spec.effect ? "luck" : "hit",
      ko: blow?.ko ?? spec.ko ?? 1,
    });
  const clip = move?.anim ?? record.attackClip;
  if (clip) summon.playFor(clip, 0.6);
}

export function basicBehaviour(core: SummonCore, summon: Summon): Behaviour {
  const { player } = core;
  const { pos, record } = summon;
  const slot = slotAngle(summon.index, summon.spec.count);
  let next = summon.born + 1;

  return (dt, now) => {
    const { fixed, flying, passive, grows, range = 8, every = 1.5 } = summon.spec;
    const world = core.getMonsters();
    if (grows) summon.grow(summon.lv, dt);
    const looks = !passive && now >= summon.recallUntil;
    const foe = looks ? world?.around(fixed ? pos : player.pos, range)[0] : undefined;
    const goal =
      foe?.pos ??
      forward(player.yaw + slot, ringPoint)
        .multiplyScalar(ringRadius)
        .add(player.pos);
    const moved = !fixed && approach(core, summon, goal, foe ? 1.6 : 0.6, dt);
    if (flying && passive) drawBeside(summon, player.pos, player.yaw, dt);
    if (foe) summon.face(foe.pos);
    if (world && foe && now >= next && pos.distanceTo(foe.pos) < (fixed ? range : reach)) {
      next = now + every;
      strike(core, summon, world, foe, now);
    } else if (now >= summon.busyUntil) summon.play((moved && record.runClip) || "root");
  };
}
