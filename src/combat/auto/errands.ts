// What the bot does without a foe: the mission's steps, herding, swimming after the convoy, and the way home.
import { Settings } from "../../core/settings";
import { translate } from "../../core/text";
import type { MonsterRecord } from "../bodies";
import { flatDirectionTo } from "../space/directions";
import { flatDist } from "../space/shapes";
import { findGivenUp } from "./foes";
import { type Hunt, nameOf } from "./hunt";
import type { HerdSpec, MissionStep } from "./types";

/** As the mission's map has it. */
const pen = { mission: 102, center: { x: -23, y: 50, z: 19 }, r: 12 };
/** Metres. */
const herdStand = 1.6;
const penMargin = 3;
/** A weaker Mupo would not live through the prodding. */
const leastHealth = 0.35;

export const nextStep = ({ ctx }: Hunt, now: number): MissionStep | null =>
  Settings.autoFinish ? ctx.missionStep(now) : null;

export function idle(hunt: Hunt, now: number): void {
  const { walk, home, returning } = hunt;
  const isAway = flatDist(hunt.ctx.player.pos, home) > (returning ? 2 : 3);
  hunt.step = null;
  hunt.returning = Settings.autoRadius > 0 && now >= hunt.homeBlockedUntil && isAway;
  if (hunt.returning && !returning) walk.turn();
  if (hunt.returning) walk.moveTo(home);
  else walk.stop();
  const barred = hunt.returning ? null : findGivenUp(hunt, now);
  if (barred) watchGate(hunt, barred);
  if (barred) hunt.setStatus(translate("ยังไม่มีทางไปหา {name}", nameOf(barred)));
  else hunt.setStatus(translate(hunt.returning ? "กลับจุดเริ่มล่า" : "รอมอนสเตอร์"));
}

/** With nobody else to go for he sees when the way to a foe opens. */
function watchGate({ walk, givenUp }: Hunt, foe: MonsterRecord): void {
  const then = givenUp.get(foe);
  const hasWay = walk.findsWay(foe.pos);
  if (!then || hasWay === null) return;
  if (hasWay && then.isShut) givenUp.delete(foe);
  then.isShut = !hasWay;
}

export function doStep(hunt: Hunt, step: MissionStep): void {
  const { walk } = hunt;
  const { pos } = hunt.ctx.player;
  if (step.key !== hunt.step?.key) walk.turn();
  hunt.step = step;
  hunt.foe = null;
  hunt.returning = false;
  hunt.dropPlans();
  if (flatDist(pos, step.pos) <= step.range && Math.abs(pos.y - step.pos.y) < 4) {
    walk.stop();
    step.use();
    // Whoever he talks to may open a way.
    hunt.givenUp = new WeakMap();
    hunt.setStatus(step.label || translate("จบภารกิจ"));
  } else {
    walk.moveTo(step.pos);
    hunt.setStatus(translate("เดินไป{place}", { place: step.label || translate("จุดหมายของภารกิจ") }));
  }
}

/** What is to be herded in that mission, and where to. */
export function herdOf(mission: number, monsters: Iterable<MonsterRecord>): HerdSpec | null {
  if (mission !== pen.mission) return null;
  const isMupo = ({ name, dead, extern }: MonsterRecord): boolean =>
    name.startsWith("Mupo") && !dead && !extern;
  return { center: pen.center, r: pen.r, mupos: [...monsters].filter(isMupo) };
}

/** A Mupo runs from whoever strikes it, so he stands on its far side from the pen. */
export function herd(hunt: Hunt, { center, r, mupos }: HerdSpec, now: number): void {
  const { ctx, walk } = hunt;
  const { pos } = ctx.player;
  const mupo = mupos
    .filter((one) => flatDist(one.pos, center) > r - penMargin && one.hp > leastHealth * one.maxHp)
    .sort((a, b) => flatDist(a.pos, pos) - flatDist(b.pos, pos))
    .at(0);
  if (mupo && mupo !== hunt.herded) walk.turn();
  hunt.herded = mupo ?? null;
  if (!mupo) {
    const step = nextStep(hunt, now);
    if (step) doStep(hunt, step);
    else idle(hunt, now);
    return;
  }
  hunt.step = null;
  hunt.setStatus(translate("ต้อน {name} เข้าคอก", nameOf(mupo)));
  const stand = flatDirectionTo(center, mupo.pos, 0).multiplyScalar(herdStand).add(mupo.pos);
  if (flatDist(pos, stand) > 0.9) {
    walk.moveTo(stand);
    return;
  }
  walk.stop();
  if (mupo.fleeUntil > now) return;
  hunt.aimAt(mupo);
  if (!ctx.busy()) ctx.attack();
}

/** For a body that knows by itself where to go and when to shoot. */
export function driveBody(hunt: Hunt): void {
  const { walk, bodyGoal } = hunt;
  const goal = hunt.ctx.getBody()?.autoStep();
  if (goal && (!bodyGoal || flatDist(goal, bodyGoal) > 15)) {
    hunt.bodyGoal = goal.clone();
    walk.turn();
  }
  if (goal) walk.moveTo(goal);
  else walk.stop();
  hunt.setStatus(translate(goal ? "ว่ายไล่ขบวน" : "รอขบวน"));
}
