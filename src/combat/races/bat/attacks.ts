// The bat's normal attack: a bolt of shadow, and the same from each of his illusions.
import { MathUtils, type Vector3 } from "three";
import { yawOf } from "../../../world/space";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { forward, upAxis } from "../../space/directions";
import type { OwnSummon } from "../../summons/types";
import { hitFxAt, isStanding, passivesLearned, pointAhead, strike } from "../common";
import { passives } from "./passives";
import { liveCopies, putBatStatus } from "./victims";

type At = Readonly<Vector3>;

/** Its bolts follow the target, and strike a quarter less. */
const homingWeapon = "w_bat59";

/** At what is very near he shoots level. */
function aimVector(from: At, to: At, yaw: number): Vector3 {
  const way = to.clone().sub(from);
  if (way.length() >= 3) return way;
  if (way.setY(0).lengthSq() < 1e-6) forward(yaw, way);
  return way.setLength(4).setY(1);
}

interface Volley {
  readonly from: At;
  readonly aim: At;
  readonly triple: boolean;
  readonly home: Foe | null;
  onFoe(foe: Foe, force: Vector3): void;
}

function shoot(c: CastContext, { from, aim, triple, home, onFoe }: Volley): void {
  const yaw = yawOf(aim.x, aim.z);
  const dir = aim.clone().sub(c.local(0, 1.3, 1, yaw));
  for (const side of triple ? [-1, 0, 1] : [0])
    c.shot({
      fx: "nAttack",
      by: from,
      from: c.local(side, 1.3, 1, yaw).add(from),
      dir: dir.clone().applyAxisAngle(upAxis, MathUtils.degToRad(-15 * side)),
      speed: 15,
      life: 1.25 * c.rm,
      r: 0.4,
      turn: 0.1,
      home,
      onFoe(foe, pos, heading) {
        hitFxAt(c, "nAttack", pos);
        onFoe(foe, heading.clone().setLength(0.2));
      },
      onGround: (pos) => hitFxAt(c, "nAttack", pos),
    });
}

function ownHit(c: CastContext, foe: Foe, force: Vector3): void {
  const whole = Math.trunc(0.5 * c.s.atk);
  const dmg = c.crit(c.weapon === homingWeapon ? Math.floor(0.75 * whole) : whole);
  const amplify = passivesLearned(c, passives.amplify);
  if (strike(c, [foe], { dmg, ko: 1, code: 1, force, procs: true, sp: 1 }) <= 0 || amplify === 0) return;
  putBatStatus(c, foe, "amplifyDamage", amplify, c.debuff(3, foe));
  c.say("Amplify Damage");
}

function copyHit(c: CastContext, copy: OwnSummon, foe: Foe, force: Vector3): void {
  const real = c.has(passives.trueCopies);
  const dmg = Math.trunc(0.5 * (copy.stats?.atk ?? c.s.atk));
  if (c.copyHit(foe, real ? c.crit(dmg) : dmg, 1, 1, force, copy) <= 0 || !real) return;
  c.procs(foe, { copy });
  c.sp(1);
}

const step =
  (number: number, time: number, hold: number): SkillFn =>
  (c) => {
    const target = isStanding(c.target) ? c.target : null;
    if (target) c.face(target);
    const point = target ? c.center(target) : pointAhead(c, 10);
    const home = c.weapon === homingWeapon ? target : null;
    const triple = number === 3 && c.has(passives.tripleBolt);
    const from = c.pos().clone();
    const aim = aimVector(from, point, c.yaw());
    c.at(time, () => shoot(c, { from, aim, triple, home, onFoe: (foe, force) => ownHit(c, foe, force) }));

    for (const copy of liveCopies(c)) {
      const way = aimVector(copy.pos, point, copy.yaw);
      c.copyPose(copy, `nAttack${number}`, { hold, yaw: yawOf(way.x, way.z) });
      c.later(time, () => {
        if (!liveCopies(c).includes(copy)) return;
        shoot(c, {
          from: copy.pos,
          aim: way,
          triple,
          home: c.has(passives.trueCopies) ? home : null,
          onFoe: (foe, force) => copyHit(c, copy, foe, force),
        });
      });
    }
  };

export const batAttacks: Readonly<Record<string, SkillFn>> = {
  nAttack1: step(1, 0.3, 0.6),
  nAttack2: step(2, 0.32, 0.62),
  nAttack3: step(3, 0.52, 0.72),
};
