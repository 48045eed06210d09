// What goes on round the bat: his illusions cast and fall with him, his curses rest, and the blinded come to fear him.
import { ownValue } from "../../../core/read";
import { isMonster, type MonsterRecord } from "../../bodies";
import type { CastPhase, Foe, HeroApi, RaceHookSet } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import type { OwnSummon } from "../../summons/types";
import { isStanding, passiveTier } from "../common";
import { passives } from "./passives";
import { liveCopies, memoryOf, putBatStatus, startStatusTicker, yawToward } from "./victims";

/** Who stacks them has no wait. */
const curseCooldowns: Readonly<Record<string, number>> = {
  phantomBane: 30,
  dissolute: 60,
  corruption: 60,
  curse: 120,
  doom: 180,
};

/**
 * Null stands for a skill that has no entry here, which is not the same as 0, a curse without any
 * wait.
 */
function batTimeout(hero: HeroApi, anim: string): number | null {
  // Answered ahead of the table, so the stacking passive does not take this wait away.
  if (anim === "shadowGaze") return hero.has(passives.demonGaze) ? 20 : 30;
  const seconds = ownValue(curseCooldowns, anim);
  if (seconds === undefined) return null;
  return passiveTier(hero, passives.stacking) > 0 ? 0 : seconds;
}

function beginCast(hero: HeroApi, copy: OwnSummon, yaw: number, secs: number): void {
  // The delayed steps ask this again, as the copy may be gone by the time they run.
  const stays = (): boolean => hero.illusions().includes(copy);
  hero.copyPose(copy, "cast1", { hold: secs + 1, yaw, drift: [0.2, 0.5, -1] });
  hero.later(0.2, () => stays() && hero.fxAt("castRing_illusion", copy.pos, [270, 90, 0], true));
  hero.later(0.7, () => {
    // The clip test keeps this late step from undoing a later pose. A bar of 0.5 s has already
    // been released into cast3 by 0.7, and a broken cast is back at root.
    if (stays() && copy.clip === "cast1") hero.copyPose(copy, "cast2", { hold: secs + 0.3, loop: true });
  });
}

function releaseCast(hero: HeroApi, copy: OwnSummon, yaw: number): void {
  hero.copyPose(copy, "cast3", { hold: 1.1, yaw, drift: [0, 0.7, -0.5] });
  // The offset is turned by the copy's own yaw and moved to its place, so each copy casts from its
  // own hands and not from the hero's.
  void hero.fxAt("castEffect_illusion", hero.local(0, 1.3, 1, yaw).add(copy.pos), yaw);
}

function batCasting(hero: HeroApi, phase: CastPhase, secs = 0, target: Foe | null = null): void {
  // Cloned because the target's own vector goes on changing as he moves. Without a standing target
  // the old place is cleared.
  if (phase === "start") memoryOf(hero).castAt = isStanding(target) ? target.pos.clone() : null;
  for (const copy of liveCopies(hero)) {
    const yaw = target ? yawToward(copy, target) : copy.yaw;
    if (phase === "start") beginCast(hero, copy, yaw, secs);
    else if (phase === "release") releaseCast(hero, copy, yaw);
    else hero.copyPose(copy, "root", { loop: true });
  }
}

/**
 * Blind 3 and confuse 2 make a fear of 5; with neither it is 0, and frighten then does nothing.
 */
const fearOf = (hero: HeroApi, monster: MonsterRecord): number =>
  (hero.statusOn(monster, "blind") ?? 0) + (hero.statusOn(monster, "confuse") ?? 0);

function frighten(hero: HeroApi, monster: MonsterRecord): void {
  const fear = fearOf(hero, monster);
  // An equal or lower fear leaves the running status alone. Otherwise each look, a second apart,
  // would renew its 60 s and start another ticker.
  if (fear <= (hero.statusOn(monster, "chiroptophobia") ?? 0)) return;
  putBatStatus(hero, monster, "chiroptophobia", fear, 60);
  startStatusTicker(hero, monster, "chiroptophobia", { every: 1.5, at: 0.5 }, (lv) => {
    hero.effect(monster, 7 * lv + 7);
    // The blow above has already fallen when this is asked. The fear holds out to 13 although
    // batTick finds foes within 12, so a monster at the edge does not flicker in and out of it.
    if (fearOf(hero, monster) > 0 && flatDist(monster.pos, hero.pos()) <= 13) return true;
    hero.endStatus(monster, "chiroptophobia");
    return false;
  });
}

function batTick(hero: HeroApi): void {
  const memory = memoryOf(hero);
  if (!hero.has(passives.chiroptophobia) || hero.now() < memory.batChiro) return;
  // Counted from now and not from the old mark, so a pause is not made up for by several looks in
  // a row.
  memory.batChiro = hero.now() + 1;
  for (const foe of hero.area(12, 5)) if (isMonster(foe)) frighten(hero, foe);
}

export const batHooks: RaceHookSet = {
  tick: batTick,
  timeout: batTimeout,
  casting: batCasting,
  knocked: (hero) => hero.illusionsDown(),
};
