// While the cat throws, his right hand is empty: on his own page, and on those of the others.
import { type Object3D, SkinnedMesh } from "three";
import { ownValue } from "../../../core/read";
import type { Lifetime } from "../../../world/engine/lifetime";
import { weaponNodes } from "../../../world/heroes/hero-wear";
import type { HeroModel } from "../../../world/heroes/heroes";
import { isMesh } from "../../../world/scene/node-kinds";
import { activeStatus, type Mate } from "../../bodies";
import type { CastContext, RemoteSkillHandler } from "../../hero-api";

interface Schedule {
  readonly hide: number;
  /** The first of these moments that finds the throw cut decides: the weapon stays away, is back, or is back if he is seen. */
  readonly cuts: readonly (readonly [time: number, mode: "keep" | "show" | "vis"])[];
  readonly last: number;
}

const dagger: Schedule = { hide: 0.5, cuts: [[0.6, "keep"]], last: 0.95 };

// biome-ignore format: one skill a line
const catWeaponHide = {
  luckyCard: { hide: 0.4, cuts: [[0.5, "keep"], [0.6, "show"]], last: 0.8 },
  luckyDice: { hide: 0.4, cuts: [[0.5, "keep"], [0.6, "vis"]],  last: 0.8 },
  flyingDagger: dagger, disarm: dagger, bleed: dagger,
} satisfies Record<string, Schedule>;

export type ThrowSkill = keyof typeof catWeaponHide;

function weaponMeshes({ root }: HeroModel): Object3D[] {
  const hand = root.getObjectByName("mount_Hand_R");
  const meshes: Object3D[] = [];
  (hand && weaponNodes(hand)[0])?.traverse((node) => {
    if (isMesh(node) && !(node instanceof SkinnedMesh)) meshes.push(node);
  });
  return meshes;
}

export function showWeapon(avatar: HeroModel, shown = true): void {
  for (const mesh of weaponMeshes(avatar)) mesh.visible = shown;
}

interface Thrower {
  readonly avatar: HeroModel;
  later(seconds: number, fn: () => void): unknown;
  cutOff(): boolean;
  invisible(): boolean;
  hidden?(): void;
}

function runSchedule({ hide, cuts, last }: Schedule, thrower: Thrower): void {
  const { avatar, later, cutOff, invisible } = thrower;
  let fired = false;
  later(hide, () => {
    if (cutOff()) return;
    showWeapon(avatar, false);
    thrower.hidden?.();
  });
  for (const [time, mode] of cuts)
    later(time, () => {
      if (fired || !cutOff()) return;
      fired = true;
      if (mode === "show" || (mode === "vis" && !invisible())) showWeapon(avatar);
    });
  later(last, () => fired || invisible() || showWeapon(avatar));
}

export function catHideWeapon(c: CastContext, skill: ThrowSkill): void {
  let ended = false;
  c.onEnd(() => {
    ended = true;
  });
  runSchedule(catWeaponHide[skill], {
    avatar: c.myAvatar(),
    later: c.later,
    cutOff: () => ended,
    invisible: () => c.mine("invisible") > 0,
  });
}

const carries = (mate: Mate, name: string): boolean => activeStatus(mate, name) !== null;

/** The players whose hidden weapon is being watched. */
const catVeil = new WeakSet<Mate>();

/** A weapon that stayed away because he was unseen comes back when he is seen again. */
function catVeilWatch(mate: Mate, avatar: HeroModel, stage: Lifetime): void {
  if (catVeil.has(mate)) return;
  const [mesh] = weaponMeshes(avatar);
  const life = stage.child();
  let veiled = false;
  catVeil.add(mate);
  life.add(() => {
    catVeil.delete(mate);
    // The schedule ends with the stage too, and would never give the weapon back.
    if (stage.disposed) showWeapon(avatar);
  });
  life.every(() => {
    const was = veiled;
    veiled = carries(mate, "invisible") || carries(mate, "blend");
    if (was && !veiled) showWeapon(avatar);
    return (mate.avatar === avatar && avatar.root.parent && mesh?.visible === false) || life.dispose();
  });
}

export const catRemoteSkill: RemoteSkillHandler = (mate, { action, phase }, _points, { life }) => {
  const schedule = ownValue<Schedule>(catWeaponHide, action);
  const { avatar } = mate;
  if (!schedule || phase === 1 || !avatar) return false;
  // His motion starts after this handler.
  life.later(0, () => {
    const run = mate.motion?.run;
    if (!run) return;
    runSchedule(schedule, {
      avatar,
      later: (seconds, fn) => life.later(seconds, fn),
      cutOff: () => !!mate.ko || (mate.motion?.run ?? mate.motion?.finished) !== run,
      invisible: () => carries(mate, "invisible"),
      hidden: () => catVeilWatch(mate, avatar, life),
    });
  });
  return false;
};
