// The player asks for a skill: whether he may, why not, what it costs, and what its hotbar slot shows.
import { type Refusal, skillRefusal } from "../../../combat/actions/skill-checks";
import { isMonster, isSelfTarget } from "../../../combat/bodies";
import { sharedPassives } from "../../../combat/races/passives";
import { raceEntry, SkillLevelPicks } from "../../../combat/races/tables";
import { skillUsable } from "../../../combat/races/usable";
import { agilityScaledTime } from "../../../combat/rules/formulas";
import { showDamage } from "../../../combat/view/damage-numbers";
import { random } from "../../../core/random";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { CommandSlot } from "../../../ui/hud/hud-records";
import { skillIconUrl } from "../../rules/characters/skill-icons";
import type { SkillRecord } from "../../rules/static-data";
import { barred, maskOf } from "../gates";
import type { Needs } from "../hero/parts";
import { type CheckParts, skillCheckContext } from "./check-views";
import type { SkillCast } from "./fire";
import { type PreparedSkill, prepareSkill, skillLevelOf } from "./prepare";
import { type ResolveParts, resolveSkill } from "./resolve";
import { sharedCooldowns, warFactoryMachines } from "./tables";
import type { SkillUse } from "./types";

const helpless = maskOf("down", "noAct");
/** The one skill that a helpless player can use. */
const escapeSkill = "chm_skinShift5";
/** Seconds for which a skill is barred that confusion has spoilt. */
const failedCooldown = 30;

type Parts = CheckParts & ResolveParts & Needs<"data" | "say" | "gates" | "hooks">;

function once(fn: () => void): () => void {
  let done = false;
  return () => {
    if (done) return;
    done = true;
    fn();
  };
}

export class HeroSkills implements SkillUse {
  private lastSkillCost: { readonly sp: number; readonly mp: number } | null = null;
  private warFactoryTurn = 0;

  constructor(private readonly parts: Parts) {}

  use(slot: number | null, id = this.inSlot(slot), { quiet = false } = {}): boolean {
    const { gates, form, book, options, buffs, me, player, action } = this.parts;
    const refuse = (text?: string | null): false => {
      if (text && !quiet) this.parts.say(text);
      return false;
    };
    if (!id || gates.any(barred.skill)) return false;
    const highest = book.upgradeOf(id);
    const found = ownValue(form.skills, highest);
    if (found?.code !== escapeSkill && gates.any(helpless)) return false;
    if (player.motion.active && action.command !== "emotion") return false;
    if (!skillUsable(found) || !book.has(id)) return false;
    if (gates.is("mounted")) {
      options.dismount();
      return false;
    }
    const lack = this.lackOf(found);
    if (lack) return refuse(lack);
    const pay = once(() => this.pay(found));
    if (random() * 100 < buffs.out.skillFail()) {
      showDamage(options.engine, player.pos, "CONFUSE");
      this.parts.cooldowns.set(found.anim ?? "", failedCooldown);
      pay();
      return false;
    }

    const record =
      form.race === "mol" && found.anim === "warFactory" ? { ...found, anim: this.nextMachine() } : found;
    const pick = raceEntry(SkillLevelPicks, form.race, record.anim ?? "");
    const level = pick ? pick({ sp: me.sp }) : skillLevelOf(form.skills, highest);
    const refusal: Refusal =
      this.targetRefusal(record) ?? skillRefusal(record.code, skillCheckContext(this.parts, level));
    if (typeof refusal === "string") return refuse(refusal);
    if (refusal) {
      pay();
      return refuse(refusal.text);
    }
    const skill = prepareSkill(this.parts, record, level);
    const { current } = this.parts.target;
    if (skill.special === "artBreaker" && isMonster(current) && this.parts.foes.gapToPlayer(current) > 30)
      return refuse("Target too far");
    this.start({ ...skill, target: current, pay, startCooldown: once(() => this.startCooldown(skill)) });
    return true;
  }

  private start(cast: SkillCast): void {
    const { marks, player, say, channel, me, phase } = this.parts;
    const { record, anim } = cast;
    if (cast.stem === "wlf_grandCross" && marks.grand) player.face(marks.grand);
    if (record.mode === 1 || record.mode === 2) say(record.name ?? anim);
    player.stopSkill();
    if (!cast.cast || cast.rapid) {
      resolveSkill(this.parts, cast);
      return;
    }
    cast.pay();
    cast.startCooldown();
    channel.cast({ ...cast.cast, spell: anim, lv: cast.level, face: cast.aims }, () => {
      if (!me.ko && !phase.finished) resolveSkill(this.parts, cast);
    });
  }

  slotState(slot: number): Partial<CommandSlot> {
    const { form, book, cooldowns, me } = this.parts;
    const id = this.inSlot(slot);
    const record = ownValue(form.skills, book.upgradeOf(id));
    if (!record) return {};
    const { anim = "", name = "", step = "", cost = 0, mp = 0 } = record;
    const usable: boolean = skillUsable(record);
    const left = cooldowns.left(anim);
    return {
      icon: skillIconUrl(form.race, record),
      title: `${name} ${step}${usable ? "" : translate(" (ใช้ไม่ได้ในเบราว์เซอร์)")}`,
      left,
      wait: left > 0 ? left / (cooldowns.length(anim) || left) : 0,
      dim: !usable || !book.has(id) || me.sp < cost || me.mp < mp,
    };
  }

  refund(): void {
    const { me } = this.parts;
    const cost = this.lastSkillCost;
    if (!cost) return;
    this.lastSkillCost = null;
    me.setSp(me.sp + cost.sp, true);
    me.setMp(me.mp + cost.mp, true);
  }

  private inSlot(slot: number | null): number {
    return slot === null ? 0 : (this.parts.form.character.hotbar[slot] ?? 0);
  }

  private lackOf({ anim = "", cost = 0, mp = 0 }: SkillRecord): string | null {
    const { cooldowns, me } = this.parts;
    if (cooldowns.left(anim) > 0) return "TimeOut!";
    if (me.sp < cost) return translate("SP ไม่พอ");
    return me.mp < mp ? translate("MP ไม่พอ") : null;
  }

  private targetRefusal({ mode, target: side, anim }: SkillRecord): string | null {
    if (mode !== 2) return null;
    const target = this.parts.target.valid;
    if (!target) return "No Target Selected";
    let allied: boolean;
    if (isMonster(target)) {
      allied = anim === "advanceRepair" && !!target.extern && !!target.mine;
      if (target.friendly && !allied) return "Cannot Target NPC!";
    } else allied = isSelfTarget(target) || this.parts.sides.isAlly(target);
    if (side === 2 && allied) return "Cannot Target Ally!";
    return side === 1 && !allied ? "Cannot Target Enemy!" : null;
  }

  private nextMachine(): string | undefined {
    return warFactoryMachines[this.warFactoryTurn++ % warFactoryMachines.length];
  }

  private pay({ cost = 0, mp: mana = 0 }: SkillRecord): void {
    const { book, me, options } = this.parts;
    const sp = book.has(sharedPassives.lightBreath) ? Math.floor(cost / 2) : cost;
    const mp = book.has(sharedPassives.clearMind) ? Math.ceil((8 * mana) / 10) : mana;
    me.setSp(me.sp - sp, true);
    me.setMp(me.mp - mp, true);
    this.lastSkillCost = { sp, mp };
    options.onSlots();
  }

  private startCooldown({ anim, level, cast, counterStance, special, entry }: PreparedSkill): void {
    const { cooldowns, hooks, form } = this.parts;
    // The counter sets its own when it strikes, and a race that shapes its casts sets theirs.
    if (counterStance || (cast && hooks.has("cast"))) return;
    const { agi, lck } = form.stats();
    const seconds =
      special && entry?.cd ? agilityScaledTime(entry.cd, agi, lck) : cooldowns.skillTimeout(anim, level);
    if (seconds <= 0) return;
    for (const cooled of [anim, ...(raceEntry(sharedCooldowns, form.race, anim) ?? [])])
      cooldowns.set(cooled, seconds);
  }
}
