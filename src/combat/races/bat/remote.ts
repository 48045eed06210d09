// Another bat's nightmare or mind control: his pose, and a beam to the victim from him and from each of his illusions.
import { Vector3 } from "three";
import type { Lifetime } from "../../../world/engine/lifetime";
import { aimEffect, fadeEffect, keepEffect } from "../../../world/fx/end-effect";
import type { HeroModel } from "../../../world/heroes/heroes";
import { MotionPlayer } from "../../../world/player/skill-motion";
import type { SkillTimeline } from "../../../world/timelines/timelines";
import type { Mate } from "../../bodies";
import type { RemoteServices, RemoteSkillHandler } from "../../hero-api";

/**
 * For nightmare:12:3,4 it gives the name, the victim 12 and the copies 3,4. The victim's number
 * may be negative, a copy's may not.
 */
const channelText = /^(mindControl|nightmare):(-?\d+)(?::([\d,]+))?$/;
const stopTexts = new Set(["mindControl0", "nightmare0"]);
const channelPose: SkillTimeline = { dur: 0, clips: [[0, "channel", 0.2, 2, 1]] };
/**
 * It bounds both the pose and the beams, so a channel whose stop text never comes still ends.
 */
const longestChannel = 60;
/** However many the text names. */
const mostCopies = 8;
const fallenClips = new Set(["ko", "getUp", "dead"]);

function holdPose(mate: Mate, avatar: HeroModel, life: Lifetime): void {
  const rest = (): void => {
    if (!mate.ko) avatar.play(mate.moving ? "run" : "root");
  };
  // A player is tied to one avatar, so a changed avatar needs a new one.
  if (mate.motion?.avatar !== avatar) mate.motion = new MotionPlayer(avatar);
  const { motion } = mate;
  motion.start(channelPose, { hold: longestChannel, onEnd: rest });
  // Taken after start, so that it names this very run. The clean-up below compares it and leaves a
  // newer motion alone.
  const { run } = motion;
  life.add(() => {
    if (mate.motion?.run !== run) return;
    motion.stop();
    rest();
  });
}

function showChannel(mate: Mate, fx: string, id: number, copies: number[], services: RemoteServices): void {
  const { avatar } = mate;
  const body = services.bodyOf(id);
  if (!body || !avatar) return;
  const life = services.life.child();
  // One vector is shared by all the beams. Changing it in place in follow moves every end at once,
  // so it must not be replaced.
  const aim = new Vector3();
  const follow = (): void => {
    body.root.getWorldPosition(aim).y += 1;
  };
  // A beam fades when its own test fails, or with the rest when life is disposed.
  const beam = (from: Readonly<Vector3>, lasts: () => boolean): void => {
    const effect = services.effects.spawn("bat", fx, from, null, null, aim);
    keepEffect(effect);
    aimEffect(effect, aim);
    life.add(() => fadeEffect(effect));
    life.every(() => {
      if (!lasts()) fadeEffect(effect);
      return lasts();
    });
  };
  mate.batNightmare = life;
  holdPose(mate, avatar, life);
  // Done before the first beam is spawned, or that one would start out aimed at the origin.
  follow();
  beam(avatar.root.position, () => true);
  for (const copy of copies) {
    const ghost = services.ghost(copy);
    // The identity test also drops the beam when another ghost has come under the same number.
    if (ghost) beam(ghost.pos, () => services.ghost(copy) === ghost && !fallenClips.has(ghost.clip));
  }
  life.later(longestChannel, () => life.dispose());
  // The whole channel ends when the caster is down, his model has left the scene or the victim is
  // dead.
  life.every(() => (mate.ko || !avatar.root.parent || body.dead ? life.dispose() : follow()));
}

export const batRemote: RemoteSkillHandler = (mate, { action, phase }, _, services) => {
  const [, name, id, copies = ""] = channelText.exec(action) ?? [];
  const handled = name !== undefined || stopTexts.has(action);
  // A new channel replaces the old one and a stop text ends it. Any other action ends it too,
  // unless its phase is 1.
  if (handled || phase !== 1) {
    mate.batNightmare?.dispose();
    mate.batNightmare = null;
  }
  // An empty text splits into one empty piece, which Number would turn into copy 0; the filter
  // takes it out. The limit is applied first, so empty pieces count towards the eight.
  const ids = copies.split(",", mostCopies).filter(Boolean).map(Number);
  if (name) showChannel(mate, `${name}_ring`, Number(id), ids, services);
  return handled;
};
