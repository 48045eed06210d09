// Which skills the local player has, with those that a stage script lends him and puts on his hotbar.
import { codeStem } from "../../../combat/actions/skill-checks";
import { type PassiveCounts, passiveCount, passiveCounts } from "../../../combat/rules/formulas";
import { ownValue } from "../../../core/read";
import type { Needs } from "../hero/parts";
import type { Book, SkillEnv, SkillLending } from "./types";

export class SkillBook implements Book {
  readonly learned = new Set<number>();
  ownPassives: PassiveCounts = new Map();
  passives: PassiveCounts = new Map();
  private readonly lent = new Set<number>();
  /** What a hotbar slot held before the script first changed it, and what the script put there last. */
  private readonly overrides = new Map<number, { readonly before: number; id: number }>();

  constructor(private readonly parts: Needs<"options" | "form">) {
    this.relearn();
  }

  readonly lending: SkillLending = {
    has: (id) => this.has(id),
    add: (id) => {
      if (this.has(id)) return;
      this.lent.add(id);
      this.learned.add(id);
      this.count();
    },
    remove: (id) => {
      if (!this.lent.delete(id)) return;
      this.learned.delete(id);
      this.count();
    },
    command: (slot, id) => {
      const { hotbar } = this.parts.form.character;
      const held = hotbar[slot];
      if (held === undefined) return;
      const earlier = this.overrides.get(slot);
      this.overrides.set(slot, { before: earlier?.id === held ? earlier.before : held, id });
      hotbar[slot] = id;
      this.parts.options.onSlots();
    },
    uncommand: (id) => this.giveBack((put) => put === id),
    restore: () => {
      for (const id of this.lent) this.lending.remove(id);
      this.giveBack(() => true);
    },
  };

  has(id: number): boolean {
    return this.learned.has(id);
  }

  pas(name: string): number {
    return passiveCount(this.passives, name);
  }

  upgradeOf(id: number): number {
    const { skills } = this.parts.form;
    const skill = ownValue(skills, id);
    if (!skill) return id;
    const family = codeStem(skill.code);
    let highest = id;
    for (const other of this.learned) {
      const record = other > highest ? ownValue(skills, other) : undefined;
      if (record && record.anim === skill.anim && codeStem(record.code) === family) highest = other;
    }
    return highest;
  }

  env(level: number): SkillEnv {
    return { ...this.parts.form.stats(), sLv: level, passives: this.passives, skills: this.learned };
  }

  ownHotbar(): number[] {
    return this.parts.form.character.hotbar.map((value, slot) => {
      const override = this.overrides.get(slot);
      return override?.id === value ? override.before : value;
    });
  }

  relearn(ids?: readonly number[]): void {
    const own = this.parts.form.character.skills;
    // What he has learnt meanwhile is no longer the script's to take back.
    for (const id of own) this.lent.delete(id);
    this.learned.clear();
    for (const id of ids ?? [...own, ...this.lent]) this.learned.add(id);
    this.count();
  }

  /** A slot that the player has filled anew meanwhile stays as he made it. */
  private giveBack(wanted: (id: number) => boolean): void {
    const { hotbar } = this.parts.form.character;
    for (const [slot, { before, id }] of this.overrides) {
      if (!wanted(id)) continue;
      if (hotbar[slot] === id) hotbar[slot] = before;
      this.overrides.delete(slot);
    }
    this.parts.options.onSlots();
  }

  private count(): void {
    const { character, skills, race, level } = this.parts.form;
    this.ownPassives = passiveCounts(character.skills, skills, { race, level });
    this.passives = passiveCounts(this.learned, skills, { race, level });
  }
}
