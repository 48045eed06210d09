// Casts a support skill: finds its rule, and gives it the toolbox through which it does all its work.

import { pageSeconds } from "../../core/clock";
import { percentOf } from "../../core/numbers";
import { numberOr, textOr } from "../../core/read";
import type { SkillRecord } from "../../game/rules/static-data";
import { yawOf } from "../../world/space";
import { isMate, isMonster, type Mate, type MonsterRecord, type Target } from "../bodies";
import type { BuffCore } from "../buffs/core";
import type { SupportPayload } from "../buffs/payloads";
import { alliesOf, giveTo, monstersNear, sendMarks } from "../buffs/sending";
import type { LevelContext } from "../buffs/types";
import { type Formula, formulaOr } from "../rules/formula-evaluator";
import { agilityScaledTime, charmScaled, luckAdjustedChance, talentScaled } from "../rules/formulas";
import { forward } from "../space/directions";
import { flatDist } from "../space/shapes";
import { defaultSupportRange, descriptionNumbers } from "./helpers";
import { supportKey } from "./keys";
import { SupportSkillTable } from "./table";
import type { Recipient, SupportCastContext, SupportRow, SupportRule, SupportSuccess } from "./types";

export interface Casting {
  readonly skill: SkillRecord;
  readonly rows: readonly SupportRow[];
  readonly level: LevelContext;
  readonly target: Target;
  /** Seconds until the skill takes effect. */
  readonly delay: number;
}

const sealSeconds = 60;
const landingGap = 2;

/** The numbers that a skill's own data gives. */
function dataTools({ random }: BuffCore, { skill, rows, level }: Casting) {
  const numbers = descriptionNumbers(textOr(skill["des_en"]));
  const value = (formula: Formula | undefined): number => formulaOr(formula, level, 0, random);
  const positive = (amount: number): number | null => (amount > 0 ? amount : null);
  const firstOf = (key: "heal" | "mp" | "sp" | "dmg", ...passed: Formula[]): number =>
    value(
      rows
        .map((row) => row[key])
        .find((formula) => formula !== undefined && formula !== "?" && !passed.includes(formula)),
    );
  const ofStatus = (status: string, key: "time" | "value" | "lv"): number =>
    value(rows.find((row) => row.status === status)?.[key]);
  return {
    lv: level.sLv,
    cost: numberOr(skill.cost),
    mpCost: numberOr(skill.mp),
    n: (index, fallback = 0) => numberOr(numbers[index], fallback),
    ilHeal: () => Math.round(firstOf("heal", 0)) || null,
    ilMp: () => Math.round(firstOf("mp", 0)) || null,
    ilSp: () => Math.round(firstOf("sp", 0)) || null,
    ilDmg: () => positive(Math.round(firstOf("dmg", "value"))),
    ilTime: (status) => positive(ofStatus(status, "time")),
    ilValue: (status) => positive(Math.round(ofStatus(status, "value"))),
    ilLv: (status) => positive(Math.round(ofStatus(status, "lv"))),
  } satisfies Partial<SupportCastContext>;
}

function casterTools(core: BuffCore) {
  const { list, stats, timers, player, random } = core;
  return {
    me: core.me,
    st: stats,
    base: core.baseStats,
    level: core.getLevel,
    has: core.hasSkill,
    gear: core.gear,
    combo: core.combo,
    gil: core.gil,
    command: core.command,
    mine: (name) => list.find(name)?.lv ?? 0,
    provoked: core.out.noRegen,
    rm: core.out.rangeMul,
    here: () => player.pos.clone(),
    cha: (value) => charmScaled(value, stats().cha, stats().lck, random),
    tal: (value) => Math.floor(talentScaled(value, stats().tal, stats().lck, random)),
    agi: (value) => agilityScaledTime(value, stats().agi, stats().lck, random),
    luck: (chance) => random() * 100 < luckAdjustedChance(chance, stats().lck),
    focus(power) {
      const focus = list.find("focusIntellect");
      list.unbuff("focusIntellect");
      return percentOf(power, 100 + (focus?.value ?? 0));
    },
    after: (seconds, step) => void core.coming.later(seconds, step),
    ready: (timer) => (timers.get(timer) ?? 0) <= pageSeconds(),
    hold: (timer, seconds) => void timers.set(timer, pageSeconds() + seconds),
    resetCooldowns: core.resetCooldowns,
    fx: core.playFx,
    fxAt: core.fxAt,
    say: core.systemLine,
    line: core.gameMessage,
    take: core.takeItem,
    treasure: (radius, seconds) => core.treasure(player.pos.clone(), radius, seconds),
    dash: (distance) => void core.getNav().move(player.pos, forward(player.yaw).multiplyScalar(distance)),
    jumpToAlly: () => jumpToAlly(core),
  } satisfies Partial<SupportCastContext>;
}

function jumpToAlly(core: BuffCore): boolean {
  const { player } = core;
  const hpOf = ({ vitals }: Mate): number => vitals?.hp ?? Number.MAX_VALUE;
  const wayTo = ({ pos }: Mate): number => pos.distanceTo(player.pos);
  const weakest = alliesOf(core)
    .filter(({ ko }) => !ko)
    .sort((a, b) => hpOf(a) - hpOf(b) || wayTo(a) - wayTo(b))
    .at(0);
  if (!weakest) return false;
  const way = weakest.pos.clone().sub(player.pos).setY(0);
  if (way.lengthSq() > 0) player.turnTo(yawOf(way.x, way.z));
  player.standAt(weakest.pos.clone().addScaledVector(way.normalize(), -landingGap));
  return true;
}

const asRecipient = ({ actor, pos }: Mate): Recipient => ({ actor, pos, self: false });
const casterOf = ({ line, player }: BuffCore): Recipient => ({
  actor: line.myActor,
  pos: player.pos,
  self: true,
});
const partyOf = (core: BuffCore): Recipient[] => [casterOf(core), ...alliesOf(core).map(asRecipient)];

function recipientsOf(
  core: BuffCore,
  { who, range = defaultSupportRange }: SupportRule,
  target: Target,
  ctx: SupportCastContext,
): Recipient[] {
  if (who === "none") return [];
  if (who === "team") return partyOf(core);
  if (who === "self") return [casterOf(core)];
  if (who === "ally") return [isMate(target) && core.isAlly(target) ? asRecipient(target) : casterOf(core)];
  const reach = typeof range === "number" ? range : range(ctx);
  return partyOf(core).filter(({ self, pos }) =>
    self ? who === "near" : pos.distanceTo(core.player.pos) < reach,
  );
}

function givingTools(core: BuffCore, { level, delay }: Casting, recipients: readonly Recipient[]) {
  const onTime = (step: () => void): void => (delay > 0 ? void core.coming.later(delay, step) : step());
  const first = (): Recipient => recipients.at(0) ?? casterOf(core);
  const each: SupportCastContext["each"] = (payloadFor) =>
    onTime(() => {
      for (const recipient of recipients) {
        const payload = payloadFor(recipient);
        if (payload) giveTo(core, recipient.actor, payload);
      }
    });
  const give = (payload: SupportPayload): void => each(() => payload);
  return {
    first,
    each,
    give,
    heal: (amount) => give({ heal: Math.max(1, Math.round(amount)) }),
    buff: (status) =>
      give({
        buff: { ...status, lv: status.lv ?? level.sLv, time: Math.round((status.time ?? 1) * 10) / 10 },
      }),
    splash: (radius, payload) =>
      onTime(() => {
        const centre = first();
        for (const { actor, pos } of partyOf(core))
          if (actor !== centre.actor && pos.distanceTo(centre.pos) < radius) giveTo(core, actor, payload);
      }),
  } satisfies Partial<SupportCastContext>;
}

const livingMonster = (target: Target): MonsterRecord | null =>
  isMonster(target) && !target.dead ? target : null;

function monsterTools(core: BuffCore, { target }: Casting) {
  const { player, getMonsters } = core;
  const living = (): MonsterRecord[] =>
    [...(getMonsters()?.byActor.values() ?? [])].filter(({ dead }) => !dead);
  const gapTo = (monster: MonsterRecord): number =>
    flatDist(monster.pos, player.pos) - (getMonsters()?.bodyRadius(monster) ?? 0);
  return {
    foe: () => livingMonster(target),
    aim: (distance) =>
      isMonster(target) ? target.pos.clone() : forward(player.yaw).multiplyScalar(distance).add(player.pos),
    foesNear: (point, radius) => monstersNear(core, point, radius),
    foesAround: (radius) => monstersNear(core, player.pos, radius),
    foesInFront: (radius) => getMonsters()?.inFront(player.pos, player.yaw, radius) ?? [],
    foesAll: (radius) =>
      living().filter(
        (monster) => !monster.friendly && !monster.ally && !monster.hidden && gapTo(monster) < radius,
      ),
    foesHitByMe: () => living().filter(({ nr }) => core.hitByMe.has(nr)),
    hurt: (monster, amount, ko = 0, effect = false) =>
      core.hurtMonster(monster, Math.max(1, Math.round(amount * core.out.mult())), {
        rolled: effect ? "luck" : "hit",
        ko,
      }),
    mark: (monsters, payload) => sendMarks(core, monsters, payload),
  } satisfies Partial<SupportCastContext>;
}

function placingTools(core: BuffCore, { level, target }: Casting) {
  const { fields, seals, stats, random } = core;
  const summons = core.summons();
  return {
    field: (spec) => fields.place(spec),
    oldestField: (name) => fields.all.find(({ spec }) => spec.name === name) ?? null,
    endField: (field) => fields.remove(field),
    seal: () => seals.place(level.sLv, charmScaled(sealSeconds, stats().cha, stats().lck, random)),
    seals: () => seals.positions.length,
    sanctuary: () => seals.sanctuary(),
    summon: (spec) => void summons.summon(spec),
    summonCmd: (command, argument) => summons.summonCmd(command, argument),
    summonKind: () => summons.all.find(({ spec }) => spec.owned)?.spec.name ?? null,
    ownedSummon: () => summons.all.find(({ spec, released }) => spec.owned && !released) ?? null,
    dropSummon: () => summons.dropSummon(),
    synchro: (a, b, seconds) => summons.synchro(Math.floor(0.5 * a * b), pageSeconds() + seconds),
    cannonForm() {
      const foe = livingMonster(target);
      return summons.cannonForm(foe?.friendly ? null : foe);
    },
  } satisfies Partial<SupportCastContext>;
}

export function cast(core: BuffCore, casting: Casting): SupportSuccess | false | null {
  const rule = SupportSkillTable.get(supportKey(casting.skill));
  if (!rule) return false;
  const recipients: Recipient[] = [];
  let failure: string | null = null;
  const ctx: SupportCastContext = {
    ...dataTools(core, casting),
    ...casterTools(core),
    ...givingTools(core, casting, recipients),
    ...monsterTools(core, casting),
    ...placingTools(core, casting),
    fail(text) {
      failure = text;
      return false;
    },
  };
  // A rule's range may ask the toolbox.
  recipients.push(...recipientsOf(core, rule, casting.target, ctx));
  const result = rule.run(ctx);
  if (failure) core.systemLine(failure);
  if (failure !== null || result === false) return null;
  return typeof result === "object" ? result : true;
}
