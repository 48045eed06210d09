// What the player tells his summons to do.
import { pageSeconds } from "../../core/clock";
import { ownValue } from "../../core/read";
import { translate } from "../../core/text";
import { soundDirector } from "../../world/sound/sound-director";
import type { Brain } from "../monsters/brains/types";
import { cue } from "../monsters/clips";
import type { MonsterRecord } from "../monsters/record";
import type { SummonCore } from "./core";
import { liveIllusions, vanish } from "./illusions";
import { type Summon, wildTeam } from "./summon";
import type { SummonArgument, SummonCommand } from "./types";

/** The mana that comes back for a living summon, by its model's digit. */
// biome-ignore format: one summon a line
const refunds: Readonly<Record<string, readonly number[]>> = {
  Phoenix: [0, 12, 20, 27, 35],
  Ja:      [0,  7, 15, 22, 30],
  Gadina:  [0, 13, 23, 33, 43],
  Buiten:  [0, 12, 19, 26, 33],
};

// biome-ignore format: one move a line
const specialMoves = {
  blaze: { move: "instantBlaze", model: "Phoenix4", title: "Instant Blaze" },
  guard: { move: "earthGuard",   model: "Gadina4",  title: "Earth Guard" },
} as const;

/** What those without a brain answer. */
const cannotAttack: Readonly<Record<string, string>> = {
  lavu: "Lavu can only attack by holding attack button",
  buiten: "Buiten try to attack but it has no arms!",
};
const whenRecalled: Readonly<Record<string, string>> = {
  lavu: "Lavu cannot defense",
  buiten: "Buiten is trying its best!",
};

/** Seconds of hate that nothing else outweighs. */
const lastingHate = 1200;

export function refundOf({ spec: { name, model = "" }, hp, lv }: Pick<Summon, "spec" | "hp" | "lv">): number {
  if (name === "lavu") return 25 * lv + 50;
  if (hp <= 0) return 0;
  if (model === "Gaos") return 75;
  const [, kind = "", digit] = /^(\D+)(\d)$/.exec(model) ?? [];
  return ownValue(refunds, kind)?.[Math.min(4, Number(digit))] ?? 0;
}

export const commanded = ({ all }: SummonCore): Summon | undefined =>
  all.find(({ spec, released }) => spec.owned && !released);

const isReady = ({ cc }: Brain): boolean => ["standby", "run", "attack"].includes(cc.actionState);

export function summonMove(core: SummonCore, move: string): boolean {
  const record = commanded(core)?.record;
  if (!record?.brain || !isReady(record.brain)) return false;
  core.getMonsters()?.brains.perform(record, move);
  return true;
}

function foeOf(argument: SummonArgument): MonsterRecord | null {
  if (!argument || typeof argument === "number") return null;
  const foe = "foe" in argument ? argument.foe : argument;
  return foe && !foe.dead ? foe : null;
}

function recall(core: SummonCore, summon: Summon, brain: Brain): true {
  if (summon.mind?.cls === "Gaos") return true;
  summon.record.hate.clear();
  brain.cc.myAttackTarget = null;
  brain.cc.isAlert = 0;
  brain.aiState = "defense";
  summon.face(core.player.pos);
  cue(summon.record, "summonDefense");
  return true;
}

function attack(core: SummonCore, { record }: Summon, brain: Brain, foe: MonsterRecord | null): boolean {
  if (!foe) {
    core.systemLine("No Target Selected");
    return false;
  }
  record.hate.clear();
  record.hate.set(foe.nr, Math.ceil(pageSeconds()) + lastingHate);
  brain.cc.myAttackTarget = core.getMonsters()?.brains.scripts.goOfActor(foe.nr) ?? null;
  brain.cc.isAlert = 1;
  try {
    brain.call("AI_setTimer", 3);
  } catch {
    brain.aiState = "none";
  }
  cue(record, "summonAttack");
  return true;
}

function special(core: SummonCore, summon: Summon, command: "blaze" | "guard", argument: SummonArgument) {
  const { move, model, title } = specialMoves[command];
  const { record, spec, mind } = summon;
  if (spec.model !== model) core.gameMessage(`${title} can only be used with ${model}`);
  else if (!record.brain || !isReady(record.brain)) core.gameMessage(`${mind?.cls} is not ready`);
  else {
    if (argument && typeof argument === "object" && "check" in argument && argument.check) return true;
    const foe = foeOf(argument);
    const taunted = command === "guard" ? foe : null;
    if (foe) summon.face(foe.pos);
    if (taunted) core.buffs.mark([taunted], { hate: 1000, by: record.nr, time: 0.1 });
    core.getMonsters()?.brains.perform(record, move, { tid: taunted?.nr });
    return true;
  }
  return false;
}

/** It turns on its owner. */
function setFree(core: SummonCore, summon: Summon): void {
  const { record } = summon;
  summon.released = true;
  // biome-ignore format: one change
  Object.assign(record, {
    team: wildTeam, ally: false, friendly: false, released: true, hitAs: undefined, race: undefined, hasSkill: undefined,
  } satisfies Partial<MonsterRecord>);
  record.brain?.setFree();
  core.getMonsters()?.addHate(record, core.line.myActor, lastingHate);
  soundDirector.monster(record, "summonRelease");
}

function repair(core: SummonCore, amount: number): true {
  for (const summon of core.all) {
    summon.hp = Math.min(summon.maxHp, summon.hp + amount);
    core.showDamage(summon.pos, amount, "heal");
  }
  return true;
}

function sacrifice(core: SummonCore): boolean {
  const illusions = liveIllusions(core);
  if (illusions.length === 0) core.systemLine(translate("ไม่มีร่างแยก"));
  let heal = 0;
  for (const illusion of illusions) {
    heal += Math.ceil(0.2 * Math.max(0, illusion.hp));
    vanish(core, illusion);
  }
  if (heal > 0) core.buffs.receive({ heal });
  return illusions.length > 0;
}

function commandPlain(core: SummonCore, summon: Summon, command: SummonCommand): boolean {
  const { name = "" } = summon.spec;
  if (command === "attack") core.gameMessage(ownValue(cannotAttack, name) ?? "No summon");
  if (command === "guard") summon.until += 10;
  if (command === "recall") {
    summon.recallUntil = pageSeconds() + 5;
    const answer = ownValue(whenRecalled, name);
    if (answer) core.gameMessage(answer);
  }
  if (command === "blaze")
    for (const foe of core.getMonsters()?.near(summon.pos, 8) ?? [])
      core.hurtMonster(foe, Math.round(1.5 * core.buffs.stats().tal) + 20, { rolled: "luck", ko: 2 });
  return command !== "attack";
}

export function summonCmd(core: SummonCore, command: SummonCommand, argument: SummonArgument): boolean {
  const summon = command === "repair" || command === "sacrifice" ? core.all[0] : commanded(core);
  if (!summon) {
    core.systemLine(translate("ไม่มีสัตว์อัญเชิญ"));
    return false;
  }
  if (command === "repair") return repair(core, typeof argument === "number" ? argument : 0);
  if (command === "sacrifice") return sacrifice(core);
  if (command === "dismiss" || command === "release") {
    if (command === "dismiss") core.me.setMp(core.me.mp + refundOf(summon), true);
    if (command === "release" && summon.mind) setFree(core, summon);
    else core.remove(summon);
    return true;
  }
  if (!summon.mind) return commandPlain(core, summon, command);
  const { brain } = summon.record;
  if (!brain) return false;
  if (command === "recall") return recall(core, summon, brain);
  if (command === "attack") return attack(core, summon, brain, foeOf(argument));
  return special(core, summon, command, argument);
}
