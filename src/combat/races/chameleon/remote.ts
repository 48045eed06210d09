// What another chameleon's actions mean beyond their effects: his ghost walks, his cage is solid, his eye rests on a foe.
import { Vector3 } from "three";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import { type ComingEffect, endEffect, setEffectLife, withEffect } from "../../../world/fx/end-effect";
import type { Mate } from "../../bodies";
import type { RemoteServices, RemoteSkillHandler } from "../../hero-api";
import { actionText, readActionText } from "../../relay/action-text";
import { cageEffect, cageWalls } from "./cage";
import { slayerKinds } from "./slayer";
import { StrideGhost, type StrideSide, strideGhosts } from "./strides";

/** Seconds. No caster's cage stands longer, whatever another page says. */
const longestLife = 120;

const strides = new WeakMap<
  Mate,
  { readonly side: StrideSide; readonly around: Vector3 | null; readonly at: number }
>();
const cages = new WeakMap<Mate, Lifetime>();

const sides = ["l", "r"] as const;
const isFinitePoint = (point: Vector3 | undefined): point is Vector3 =>
  !!point && Number.isFinite(point.lengthSq());

/** An effect that ends after so long, or with the stage. */
function shownFor(effect: ComingEffect, seconds: number, stage: Lifetime): Lifetime {
  const life = stage.child();
  life.add(() => endEffect(effect));
  life.later(Math.min(seconds, longestLife), () => life.dispose());
  return life;
}

function showGhost(
  mate: Mate,
  side: StrideSide,
  point: Vector3,
  { effects, who, life }: RemoteServices,
): boolean {
  const root = mate.avatar?.root;
  if (!root?.visible) return false;
  const told = strides.get(mate);
  const around = told?.side === side && pageSeconds() - told.at < 2 ? told.around : null;
  const ghost = new StrideGhost(side, point.clone(), mate.yaw, around);
  withEffect(effects.spawn("chm", strideGhosts[side], point, root.quaternion, who), (effect) => {
    ghost.effect = effect;
    life.every((dt) => !effect.disposed && effect.t <= (effect.c.life || 3) && ghost.step(dt));
  });
  return true;
}

/** The effect goes with the walls, so that a cage that he has replaced is seen to be gone. */
function raiseCage(
  mate: Mate,
  point: Vector3,
  seconds: number,
  { effects, who, life, nav }: RemoteServices,
): void {
  cages.get(mate)?.dispose();
  const effect = effects.spawn("chm", cageEffect, point, null, who);
  setEffectLife(effect, seconds);
  const cage = shownFor(effect, seconds, life);
  cage.add(cageWalls(nav, point));
  cages.set(mate, cage);
}

function showEye(
  action: string,
  [centre, feet]: readonly Vector3[],
  { effects, bodyOf, life }: RemoteServices,
): void {
  const [, eye, id] = action.split(":");
  const body = bodyOf(Number(id));
  if (
    !body ||
    !isFinitePoint(centre) ||
    !isFinitePoint(feet) ||
    !slayerKinds.some((kind) => kind.eye === eye)
  )
    return;
  const point = body.root.getWorldPosition(new Vector3()).add(centre).sub(feet);
  const owner = { root: body.root, state: () => (body.dead ? "dead" : "on") };
  shownFor(effects.spawn("chm", eye, point, null, owner), longestLife, life);
}

export const chameleonRemote: RemoteSkillHandler = (mate, { action, phase }, points, services) => {
  const point = isFinitePoint(points[0]) ? points[0] : null;
  for (const side of sides) {
    if (action === `dbl:${side}`) {
      strides.set(mate, { side, around: point?.clone() ?? null, at: pageSeconds() });
      return true;
    }
    if (point && action === actionText.fx(strideGhosts[side], { rotation: "f", owned: true }))
      return showGhost(mate, side, point, services);
  }
  if (action.startsWith("eye:")) {
    showEye(action, points, services);
    return true;
  }
  if (action === "skinShift" && phase !== 1 && mate.ko && !mate.deadAt) services.noteSkinShift(mate);
  const command = readActionText(action);
  if (command?.kind !== "fx" || command.fx !== cageEffect) return false;
  if (point) raiseCage(mate, point, command.life ?? 6, services);
  return true;
};
