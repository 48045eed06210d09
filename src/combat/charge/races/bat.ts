// The bat drains his target's life along a beam, and his illusions join in.
import type { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { isMonster, isSelfTarget } from "../../bodies";
import { passives } from "../../races/bat/passives";
import { sharedPassives } from "../../races/passives";
import { localOffset } from "../../space/directions";
import type { OwnSummon } from "../../summons/types";
import type { ChargeMoveContext } from "../context";
import { dueSlack, heldPose, rootMove } from "../runner";
import { yawToward } from "../shown";
import type { ChargeRace, MoveChoice } from "../types";
import { afterIdle, backToRoot, fullRest, highest } from "./common";

const firstSip = 1.7;
const mouth = [0.1, 1.25, 0.65] as const;
const tooFar = "Target is too far";

const sip = ({ s }: ChargeMoveContext, lv: number): number =>
  clamp(Math.ceil((0.03 + 0.03 * lv) * s.atk), lv, 9 * lv);

/** Each second a sip, or now and then a burst of dreams in its place. */
function drainBeat(c: ChargeMoveContext, goesOn: () => boolean, onSip: (amount: number) => void): void {
  const burst = c.pas("dreamBurst");
  let burstAt = firstSip + 8 - burst;
  const beat = (): void => {
    const victim = c.liveTarget();
    if (!victim || !goesOn()) return;
    if (burst > 0 && c.time() + dueSlack >= burstAt) {
      burstAt = c.time() + 8 - burst;
      c.hit(victim, c.tal(16 + 4 * burst), { ko: 1 + burst, magic: true });
      return;
    }
    const amount = sip(c, c.lv);
    c.hitFx("cAttack", [c.chest(victim)]);
    c.hit(victim, amount, { magic: true });
    onSip(amount);
  };
  c.each(1, beat, firstSip);
}

/** An illusion's drain hurts alike, and heals nobody. */
function copyDrain(c: ChargeMoveContext, illusion: OwnSummon): void {
  const { t } = c;
  const summons = c.own?.support.summons;
  if (!t || !summons) return;
  const { pos } = illusion;
  const pose = { hold: 0.3, yaw: c.yaw(), loop: false, keep: true };
  let clip = "cAttack1";
  c.frame(() => {
    pose.yaw = yawToward(pos, t.pos, pose.yaw);
    summons.copyPose(illusion, clip, pose);
  });
  c.at(0.4, () => void c.fxAtPos("drainLife_charge", pos.clone().setY(pos.y + 1.2)));
  c.at(0.7, () => {
    clip = "cAttack2";
    pose.loop = true;
    c.bolt("drainLife", (out: Vector3) => localOffset(...mouth, pose.yaw, out).add(pos), t);
  });
  drainBeat(
    c,
    () => summons.all.includes(illusion),
    () => {},
  );
  c.onEnd(() => summons.copyPose(illusion, "root", { loop: true }));
}

function drainLife(c: ChargeMoveContext): void {
  const reach = 16 + 12 * c.pas("darkIntention");
  c.at(0.4, () => c.fx("drainLife_charge", { up: 1.2, rot: false }));
  c.at(0.7, () => c.beam("drainLife", mouth));
  c.frame(() => c.faceTarget());
  // A replay has nothing more to do: his own page tells of each sip.
  if (!c.mine) return;
  c.frame(() => {
    const victim = c.liveTarget();
    if (victim && c.distTo(victim) <= reach) return;
    if (victim) c.say(tooFar);
    c.go("cAttack0");
  });
  for (const illusion of c.summons("illusion")) copyDrain(c, illusion);
  const drink = (amount: number): void => {
    const mana = c.pas("drainMana");
    c.heal(amount);
    if (mana > 0) c.mp += sip(c, mana);
    c.sp += 1;
  };
  drainBeat(c, () => true, drink);
}

function begin(c: ChargeMoveContext): MoveChoice | null {
  const { target } = c;
  if (!target || isSelfTarget(target)) return null;
  if (c.distTo(target) > (c.has(sharedPassives.deepCharge) ? 28 : 16)) return c.say(tooFar);
  if (c.ally(target)) return c.say("Cannot use drainLife on ally");
  if (isMonster(target) && (target.friendly || target.ally)) return c.say("Cannot use drainLife on NPC");
  return afterIdle(c, fullRest);
}

export const bat: ChargeRace = {
  rests: true,
  lv: (c) =>
    highest(c, ...passives.charge) +
    Number(c.has(sharedPassives.firstCharge) && c.has(sharedPassives.deepCharge)),
  begin,
  release: backToRoot,
  // biome-ignore format: one move a line
  moves: {
    cAttack0: rootMove(0.35, 0.35),
    cAttack1: { run: drainLife, charge: true, tl: heldPose(0.7, 0, [[0, 0], [0.2, -0.5], [0.4, 0]]) },
  },
};
