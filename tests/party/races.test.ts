// A hero of each race casts everything he has beside an ally, first without his passives and then with all of them.
import { expect, test } from "vitest";
import { type CodedRace, skillKeys } from "../../src/combat/races/skill-keys";
import { isSupportSkill } from "../../src/combat/support/keys";
import type { SkillRecord } from "../../src/game/rules/static-data";
import { enterYard, figure, standBefore, watchEffects, type Yard } from "./skill-yard";

interface Needs {
  /** What must be so before the skill can be cast. It runs after the hero has been put before his post. */
  prepare?(yard: Yard): unknown;
  /** It deals no damage to a post that only stands there. Support skills need not say so. */
  readonly harmless?: true;
  /** Metres from the post. */
  readonly from?: number;
  /** Seconds after its motion in which it must have struck; 1 when absent. */
  readonly wait?: number;
  /** Another figure than the post that nothing moves. */
  readonly name?: string;
}

const harmless: Needs = { harmless: true };

const onAlly: Needs = {
  ...harmless,
  prepare: ({ hero: { run } }) => run.target.setTarget(run.mates.all[0] ?? null),
};

/** Casts the highest level of other skills first, without their cost in time. */
const after =
  (...anims: string[]) =>
  async ({ party, hero }: Yard): Promise<void> => {
    const { run } = hero;
    for (const anim of anims) {
      const [id] = Object.entries(run.form.skills).findLast(([, skill]) => skill.anim === anim) ?? [];
      run.skills.use(null, Number(id));
      await party.until(`the end of ${anim}`, () => !run.player.motion.active);
      await party.pass(2);
    }
  };

const withPhoenix: Needs = { prepare: after("phoenix") };
const withGadina: Needs = { prepare: after("gadina") };

/** By animation, for the skills that ask for more than a post 2 m ahead. */
// biome-ignore format: a race a paragraph
const needs: Readonly<Record<CodedRace, Readonly<Record<string, Needs>>>> = {
  wlf: {
    provoke: harmless, mirrorBlade: harmless, counter: harmless,
    grandCross: { prepare: ({ hero: { run } }) => run.api.markGrand(run.player.pos, 1) },
    secondWind: { prepare: ({ hero: { run } }) => run.me.setHp(1) },
    twinResonance: { from: 4 },
  },
  bsn: {
    instantRush: { harmless: true, from: 14 }, warcry: harmless,
    onslaught: { prepare: ({ hero }) => hero.run.intake.onAttacked(90, figure(hero, "FixedPost"), 0) },
  },
  rab: {
    immuneShot: onAlly, boostShot: onAlly, heatShot: onAlly, lifeShot: onAlly, statScan: harmless, truceTrading1: harmless,
    extravagance: harmless, bounce: harmless, contract: harmless, miracleBlend: harmless,
  },
  bat: {
    dissolute: harmless, corruption: harmless, curse: harmless, blind: harmless, confusion: harmless, shame: harmless,
    doom: harmless, hateTransfer: harmless, charm: harmless, mimic: harmless, mindControl: harmless,
    shadowIllusion: harmless, darkStalker: onAlly, swap: onAlly, echoes: { wait: 4 },
    switch: { ...harmless, prepare: after("shadowIllusion") }, shadowSacrifice: { prepare: after("shadowIllusion") },
    soulEater: { prepare: after("curse") }, mirageOrb: { prepare: ({ hero }) => hero.run.buffs.newStage() },
    blackServant: {
      ...harmless,
      async prepare(yard) {
        yard.ally.run.me.damage(plenty);
        await yard.party.pass(1);
        onAlly.prepare?.(yard);
      },
    },
  },
  mnk: {
    blazingArrow: withPhoenix, skyCrimson: { ...withPhoenix, wait: 5 }, instantBlaze: withPhoenix, fireAvatar: withPhoenix,
    summonSoul: withPhoenix, summonDefense: withPhoenix, summonAttack: withPhoenix, unsummon: withPhoenix, summonRelease: withPhoenix,
    planetBreaker: withGadina, earthGuard: withGadina, earthForm: withGadina, lavu: withGadina,
    earthPulse: { from: 9 }, titanicEarthPulse: { ...withGadina, from: 9 }, worldIgnition: harmless, stoneHammer: { wait: 2 },
  },
  pgn: {
    manaBurn: harmless, iceBlock: harmless, snowMan: harmless, blink: harmless, parallelShift: harmless, cosmicFriday: harmless,
    snowBall: { ...harmless, prepare: after("snowMan") }, novaFlare: { prepare: after("manaVortex") },
    manaMissile: { from: 14, wait: 2 }, meteora: { wait: 3 }, arcticEmperor: { wait: 9 },
    blizzard: { prepare: ({ hero: { run } }) => run.target.setTarget(run.target.selfTarget) },
  },
};

/** Seconds that a skill gets before the hero walks out of it. */
const longestCast = 14;
const plenty = 100_000;

async function cast(
  yard: Yard,
  id: number,
  skill: SkillRecord,
  { prepare, from, wait = 1, name = "FixedPost" }: Needs,
): Promise<string | number> {
  const { party, hero } = yard;
  const { run } = hero;
  const said: string[] = [];
  hero.hook.hud.gameMessage = (text) => said.push(text);
  run.buffs.clearAll();
  run.api.resetTimeouts();
  run.purse.addMana(skill.mana ?? 0);
  run.vitals.put({ hp: run.me.maxHp, mp: run.me.maxMp, sp: run.me.maxSp });
  const post = standBefore(hero, name, from);
  // It is mended on both pages, so that it outlasts them all.
  for (const page of party.pages)
    Object.assign(page.run.monsters?.byActor.get(post.nr) ?? {}, { hp: plenty, maxHp: plenty });
  if (skill.target === 1) run.target.setTarget(run.mates.all[0] ?? null);
  await prepare?.(yard);
  if (!run.skills.use(null, id)) return `refused: ${said.join()}`;
  let seconds = 0;
  await party.until(`the end of ${skill.code}`, () => {
    seconds += 1 / party.rate;
    if (seconds > longestCast) run.player.stopSkill();
    return !run.player.motion.active;
  });
  await party.pass(wait);
  return post.maxHp - post.hp;
}

test.each(Object.keys(skillKeys) as CodedRace[])(
  "%s casts everything, and his ally sees the same",
  async (race) => {
    const yard = await enterYard(race);
    const { party, hero, ally } = yard;
    const { form, book } = hero.run;
    const [own, seen] = [watchEffects(hero), watchEffects(ally)];
    const table = Object.entries(form.skills).map(([id, skill]) => [Number(id), skill] as const);
    const highest = new Map(
      table.filter(([, { mode }]) => mode).map(([id, skill]) => [skill.anim ?? "", { id, skill }]),
    );
    const faults: string[] = [];
    // Skills of a wide reach would bring these down on him.
    for (const name of ["Biter", "Spitter", "Sniper", "Turncoat"])
      ally.run.monsters?.report(figure(ally, name).nr);

    for (const withPassives of [false, true]) {
      book.relearn(table.filter(([, { mode }]) => mode || withPassives).map(([id]) => id));
      for (const [anim, { id, skill }] of highest) {
        const wanted = needs[race][anim] ?? {};
        for (const page of [own, seen]) page.shown.clear();
        const outcome = await cast(yard, id, skill, wanted);
        const hurts = !wanted.harmless && !isSupportSkill(skill);
        const unseen = [...own.shown].filter((name) => name.startsWith(race) && !seen.shown.has(name));
        if (typeof outcome === "string") faults.push(`${anim} ${outcome}`);
        else if (hurts && outcome <= 0) faults.push(`${anim} hurts nobody`);
        else if (own.shown.size === 0) faults.push(`${anim} shows nothing`);
        else if (unseen.length > 0) faults.push(`${anim}: the ally does not see ${unseen.join()}`);
        await party.agree();
      }
    }
    expect([...faults, ...new Set([...own.missing, ...seen.missing])]).toEqual([]);
    expect([hero.run.player.avatar.root.visible, hero.run.player.camLock]).toEqual([true, null]);
  },
  240_000,
);
