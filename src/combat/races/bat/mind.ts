// What the bat does to minds: bad dreams, fears, a will taken over, a shape borrowed, and hate sent elsewhere.
import { clamp } from "../../../core/numbers";
import { isMate, isMonster } from "../../bodies";
import type { Sap } from "../../buffs/payloads";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { negativeStatuses } from "../../rules/status-sets";
import { bonus, idOf, isDead, isStanding, laterHere, lives } from "../common";
import { passives } from "./passives";
import { batVictims, liveCopies, putBatStatus, rollMassCast, startStatusTicker, yawToward } from "./victims";

// Dreams and fears ----------------------------------------------------------------------------------------

/** Three blows, and then the victim's reserves are sapped. */
function dream(c: CastContext, name: string, mass: boolean, talent: number, code: number, sap: Sap): void {
  // Asking for lives in place of the default isStanding sets a looser or different test for who
  // can dream than the curses use.
  for (const victim of batVictims(c, { mass, accepts: lives })) {
    void c.fxAt(`${name}_hit`, victim.pos);
    // These times run from the call at 0.4, so the blows land 0.6, 0.8 and 1 s into the cast.
    for (const time of [0.2, 0.4, 0.6])
      laterHere(c, time, () => {
        // Asked again at each blow, since an earlier one may have killed the victim.
        if (isDead(victim)) return;
        c.hit(victim, c.tal(talent), 1, code, c.up(0.3));
        // The sap is sent after each of the three blows. Its 0.1 s is shorter than the 0.2 s
        // between blows, so the marks do not overlap.
        c.markFoes([victim], { sap, time: 0.1 });
      });
  }
}

const lesserDream =
  (name: string, code: number, sapOf: (lv: number) => Sap): SkillFn =>
  (c) => {
    // One level feeds the damage, the hit code and the sap. For dreamDazzle at 3 that is a talent
    // of 70, code 343 and 10 sp.
    const lv = c.sLv + bonus(c, passives.deepDreams);
    rollMassCast(c);
    c.at(0.4, () => dream(c, name, true, 10 + 20 * lv, code + lv, sapOf(lv)));
  };

export const dreamDazzle = lesserDream("dreamDazzle", 340, (lv) => ({ sp: 4 + 2 * lv }));
export const phantasmBlast = lesserDream("phantasmBlast", 342, (lv) => ({ mpPct: (2 + lv) / 100 }));

/**
 * It makes no mass cast roll of its own. Even with the passive it spreads only while a massCast
 * status from another cast is still running.
 */
export const shatteringDream: SkillFn = (c) =>
  c.at(0.4, () => dream(c, "shatteringDream", c.has(passives.massCast), 70, 443, { sp: 15, mpPct: 0.05 }));

/** The more of its own side stand round a monster, the worse. */
export const paranoia: SkillFn = (c) =>
  c.at(0.4, () => {
    for (const victim of batVictims(c, { mass: c.has(passives.massCast) })) {
      // The victim itself is not left out of the count. A victim who is no monster counts as a
      // crowd of 1.
      const crowd = isMonster(victim)
        ? c.area(24, 48, victim.pos).filter((other) => isMonster(other) && other.team === victim.team).length
        : 1;
      void c.fxAt("paranoia_hit", victim.pos, "f");
      // Three of a side give 300, and from ten on it stays at 1000.
      c.effect(victim, clamp(100 * crowd, 100, 1000));
    }
  });

/** It feeds on every bad status that the victim has. */
export const soulEater: SkillFn = (c) =>
  c.at(0.7, () => {
    // The endless cap lifts the usual limit of six victims.
    const choice = { mass: c.has(passives.massCast), cap: Number.POSITIVE_INFINITY, accepts: lives };
    for (const victim of batVictims(c, choice)) {
      let levels = 0;
      for (const [name, lv] of c.statusesOn(victim)) if (negativeStatuses.has(name)) levels += lv;
      void c.fxAt("soulEater_hit", victim.pos, "f");
      // Without the test, the lower limit of the clamp would deal 39 to a victim with no bad
      // status. Levels 3 and 4 together give 273, and the upper limit is reached at 35 levels.
      if (levels > 0) c.effect(victim, clamp(39 * levels, 39, 1333));
    }
  });

// Holds ---------------------------------------------------------------------------------------------------

function channelNightmare(c: CastContext, target: Foe): void {
  const copies = liveCopies(c);
  const ids = copies.map(({ id }) => id).join();
  c.nightmare(target, copies);
  // The remote side reads this with channelText. The second colon is left out when there are no
  // copies, because that pattern wants at least one character after it: nightmare:12 or
  // nightmare:12:3,4.
  c.tell(`nightmare:${idOf(target)}${ids && `:${ids}`}`);
  c.tick(() => {
    // The copies are read afresh at each tick, so one that falls drops out. The short hold is
    // renewed each time and lets the pose end soon after the channel does.
    for (const copy of liveCopies(c))
      c.copyPose(copy, "channel", { hold: 0.3, yaw: yawToward(copy, target), loop: true, keep: true });
  });
}

export const nightmare: SkillFn = (c) => {
  // The target can fall or change between the steps, so each step looks at c.target anew and ends
  // the move when he no longer stands.
  const withTarget = (step: (target: Foe) => void): void =>
    isStanding(c.target) ? step(c.target) : c.endMove();
  if (!isStanding(c.target)) return c.endMove();
  c.at(0.4, () =>
    withTarget((target) => {
      const time = c.debuff(9, target);
      putBatStatus(c, target, "nightmare", c.sLv, time);
      // The grid is laid back from the end, so the last tick comes 1.5 s before the status runs
      // out. A time of 9 s gives ticks at 1.5, 3.5, 5.5 and 7.5 s.
      startStatusTicker(c, target, "nightmare", { every: 2, at: c.now() + time - 1.5 }, (lv) =>
        c.raw(target, 22 * lv + 22),
      );
    }),
  );
  c.at(0.5, () => withTarget((target) => channelNightmare(c, target)));
};

/** False after he has been told why not. */
function mayTake(c: CastContext, target: Foe, word: "control" | "mimic"): boolean {
  const refusal = c.refuseTake(target, word, c.sLv);
  if (refusal) c.say(refusal);
  return !refusal;
}

export const mindControl: SkillFn = (c) => {
  const { target, sLv, team } = c;
  // Set at 0.4 and read at 0.5. It stays false after a refusal, and holdMind is still called with
  // that answer.
  let took = false;
  c.at(0.4, () => {
    if (!target || !mayTake(c, target, "control")) return;
    const time = c.debuff(3 * sLv + 6, target);
    // A player's status carries the team itself. A monster's gets 0, and the team travels in the
    // mind mark below.
    took = c.status(target, "mindControl", sLv, time, isMonster(target) ? 0 : team);
    if (took && isMonster(target)) c.markFoes([target], { mind: { by: c.myActor(), team, lv: sLv }, time });
  });
  // The target is the one taken at the start of the cast, unlike in nightmare, which looks again.
  c.at(0.5, () => (lives(target) ? c.holdMind(target, liveCopies(c), took, sLv) : c.endMove()));
};

export const mimic: SkillFn = (c) =>
  c.at(0.4, () => {
    if (c.target && mayTake(c, c.target, "mimic"))
      c.takeMimic(c.target, { dur: c.cha(60), all: c.has(passives.massMimic) });
  });

export const hateTransfer: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target } = c;
    if (!lives(target)) return;
    const hateMove = { to: idOf(target), min: c.tal(20 * c.sLv) };
    // Monsters round the target are marked to move their hate to him, and he is not filtered out
    // if he is a monster himself.
    c.markFoes(c.area(40, 6, target.pos).filter(isMonster), { hateMove, time: 0.1 });
  });

export const darkStalker: SkillFn = (c) =>
  c.at(0.4, () => isMate(c.target) && isStanding(c.target) && c.status(c.target, "darkStalker", 9, 999));

export const blackServant: SkillFn = (c) =>
  c.at(0.5, () => isMate(c.target) && c.status(c.target, "blackServant", 5, c.debuff(90, c.target), c.team));
