// The bat: he curses, works on minds, and is never alone. Here are his shadows: orbs, echoes, illusions and changes of place.
import { MathUtils, type Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, RaceSet, SkillFn } from "../../hero-api";
import { flatDist } from "../../space/shapes";
import { beats, bonus, isStanding, laterHere, lives, passiveTier, randInt } from "../common";
import type { SkillKey } from "../skill-keys";
import { batAttacks } from "./attacks";
import * as curses from "./curses";
import { batHooks } from "./hooks";
import * as mind from "./mind";
import { passives } from "./passives";
import { batRemote } from "./remote";
import { batVictims, memoryOf } from "./victims";

/** It bites whoever is in it, one at a time, until it has had its fill. */
const mirageOrb: SkillFn = (c) => {
  const distant = c.has(passives.distantOrb);
  const lv = c.sLv + (distant ? 2 : 0);
  const radius = 1 + 0.5 * c.sLv;
  const far = distant ? memoryOf(c).castAt : null;
  let total = 0;
  if (far) c.say("DistantOrb");
  c.field({
    name: "mirageOrb",
    at: far ?? c.local(0, 1, 1).add(c.pos()),
    radius,
    time: c.cha(30),
    every: 0.5,
    first: 0.5,
    noDisc: true,
    slots: 4,
    fx: { rc: "bat", name: "mirageOrb", scale: radius },
    tick(field) {
      const victim = c.hp > 0 && c.area(radius, radius, field.pos).find(isStanding);
      if (victim) total += c.effect(victim, 6 * lv - 1);
      if (c.hp <= 0 || total > 60 * lv - 10) field.until = c.now();
    },
  });
};

/** Up to code 3 a copy falls with him; from 4 on the strengths begin anew, for those that don't. */
function makeCopy(c: CastContext, side: number, code: number): void {
  c.illusion({
    at: c.local(side, 0, 2.6).add(c.pos()),
    yaw: c.yaw(),
    dmgMod: clamp(0.25 + 0.25 * (code > 3 ? code - 3 : code), 0.5, 1),
    hitMod: clamp(2 - 0.2 * passiveTier(c, passives.illusion), 1.4, 2),
    time: c.cha(60),
    first: code < 4,
  });
}

const shadowIllusion: SkillFn = (c) => {
  c.vanishCopies();
  c.at(0.4, () => {
    makeCopy(c, -1.5, Math.max(1, c.sLv - 1));
    if (c.sLv > 1) makeCopy(c, 1.5, c.sLv + 2);
  });
};

const switchPlaces: SkillFn = (c) => {
  const copies = c.illusions();
  const chosen = copies[randInt(c, copies.length)];
  if (!chosen) return;
  const own = c.pos().clone();
  c.warp(chosen.pos);
  chosen.pos.copy(own);
  c.unlock(4 + bonus(c, passives.freeSwitch));
  c.releaseSelf();
  // All flash alike, so that nobody can tell which one he is.
  void c.fxAt("switch_hit", c.pos(), "f");
  for (const copy of copies) void c.fxAt("switch_hit", copy.pos, copy.yaw);
};

const swap: SkillFn = (c) => {
  const { target } = c;
  const start = c.pos().clone();
  c.at(0.4, () => {
    if (!lives(target)) return;
    if (flatDist(c.pos(), target.pos) >= 32) return c.say("Swap failed: target is too far away");
    for (const spot of [target.pos, start]) void c.fxAt("swap_hit", spot, "f");
    c.warp(target.pos);
    c.moveBody(target, start);
  });
};

const nefariousWhip: SkillFn = (c) =>
  c.at(0.5, () => {
    const { target } = c;
    if (!isStanding(target)) return;
    const spot = target.pos.clone();
    void c.fxAt("nefariousWhip_hit", spot, "f");
    for (const time of beats(0.5, 0.5, 8))
      laterHere(c, time, () => {
        if (lives(target)) spot.copy(target.pos);
        for (const foe of c.area(4, 6, spot)) c.effect(foe, Math.trunc(0.5 * c.s.cha), 0, c.up(0.5));
      });
  });

const shadowGaze: SkillFn = (c) => {
  const demon = bonus(c, passives.demonGaze);
  for (const victim of batVictims(c)) {
    if (demon) c.say("Demon Gaze");
    void c.fxAt(demon ? "demonGaze_hit" : "shadowGaze_hit", c.center(victim));
    c.hit(victim, c.tal(12 * (1 + c.sLv + demon)), 0, 210 + c.sLv);
  }
};

/** The nearest other one, for an echo to jump to. */
function nextVictim(c: CastContext, last: Foe, point: Vector3): Foe | undefined {
  const gapSq = (foe: Foe): number => foe.pos.distanceToSquared(point);
  return c
    .area(30, 10)
    .filter((foe) => foe !== last && isStanding(foe) && gapSq(foe) < 1600)
    .sort((a, b) => gapSq(a) - gapSq(b))[0];
}

function echoBolt(c: CastContext, from: Vector3, dir: Vector3, home: Foe | undefined, bounces: number): void {
  const fade = (pos: Vector3): void => void c.fxAt("echoes_hit", pos, "f");
  c.shot({
    fx: "echoes",
    from,
    dir,
    speed: 4,
    life: 5 * c.rm,
    r: 0.3,
    turn: 0.5,
    home,
    only: true,
    onGround: fade,
    onExpire: fade,
    onFoe(foe, pos, heading) {
      fade(pos);
      const dealt = c.hit(foe, c.tal(20 + 20 * bounces), 1, 1, heading.clone().setLength(0.2));
      const next = dealt > 0 && bounces > 0 && nextVictim(c, foe, pos);
      if (!next) return;
      // It rebounds and swings round. Dead straight away from one who stands still, it would never turn.
      const rebound = pos.clone().sub(c.center(next)).normalize().add(c.up(0.05));
      echoBolt(c, pos, rebound, next, bounces - 1);
    },
  });
}

const echoes: SkillFn = (c) =>
  c.at(0.6, () => {
    const candidates = c.area(20, 10).filter(isStanding);
    for (const angle of [0, 120, 240].map(MathUtils.degToRad)) {
      const dir = c.local(Math.sin(angle), 0, Math.cos(angle));
      echoBolt(c, c.up(2).add(c.pos()), dir, candidates[randInt(c, candidates.length)], c.sLv);
    }
  });

export const BatSkillSet: RaceSet<SkillKey<"bat">> = {
  skills: {
    phantomBane_cast: curses.phantomBane,
    dissolute_cast: curses.dissolute,
    corruption_cast: curses.corruption,
    curse_cast: curses.curse,
    doom_cast: curses.doom,
    blind_cast: curses.blind,
    confusion_cast: curses.confusion,
    shame_cast: curses.shame,
    charm_cast: curses.charm,
    nightmare_cast: mind.nightmare,
    hateTransfer_cast: mind.hateTransfer,
    dreamDazzle_cast: mind.dreamDazzle,
    phantasmBlast_cast: mind.phantasmBlast,
    paranoia_cast: mind.paranoia,
    shatteringDream_cast: mind.shatteringDream,
    mindControl_cast: mind.mindControl,
    mimic_cast: mind.mimic,
    darkStalker_cast: mind.darkStalker,
    blackServant_cast: mind.blackServant,
    soulEater: mind.soulEater,
    mirageOrb_cast: mirageOrb,
    shadowIllusion_cast: shadowIllusion,
    shadowIllusion,
    swap_cast: swap,
    nefariousWhip_cast: nefariousWhip,
    shadowGaze,
    echoes,
    switch: switchPlaces,
  },
  attacks: batAttacks,
  hooks: batHooks,
  remote: batRemote,
};
