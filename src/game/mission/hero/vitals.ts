// The local player's hit points, mana, skill points and knock-out gauge, with their maxima and their setters' rules.
import type { PlayerVitals } from "../../../combat/bodies";
import { showDamage } from "../../../combat/view/damage-numbers";
import { pageSeconds } from "../../../core/clock";
import { clamp } from "../../../core/numbers";
import { numberOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { maxKo, restSp } from "../../rules/characters/characters";
import { maxSp } from "../limits";
import type { GuildBuff } from "../types";
import type { Needs } from "./parts";
import type { Pools, Vitals } from "./types";

type Parts = Needs<
  "options" | "phase" | "sides" | "player" | "form" | "buffs" | "fall" | "intake" | "cooldowns"
>;

export class HeroVitals implements Vitals, PlayerVitals {
  hp: number;
  maxHp: number;
  mp: number;
  maxMp: number;
  sp: number;
  koGauge: number;
  readonly maxSp = maxSp;
  guildRecoveryPct = 0;
  private guildHpMpPct = 0;
  private changed = true;

  constructor(private readonly parts: Parts) {
    const { vit, mag } = parts.form.baseStats;
    this.setGuildBuff(parts.options.guildBuff);
    this.hp = this.maxHp = this.boost(10 * vit);
    this.mp = this.maxMp = this.boost(3 * mag);
    this.sp = this.restSp;
    this.koGauge = this.maxKo;
  }

  get restSp(): number {
    return restSp(this.parts.form.baseStats);
  }

  get maxKo(): number {
    return maxKo(this.parts.form.baseStats);
  }

  get msp(): number {
    return this.parts.form.body?.msp ?? this.restSp;
  }

  get mko(): number {
    return this.parts.form.body?.mko ?? this.maxKo;
  }

  get ko(): boolean {
    return this.parts.fall.dead;
  }

  get deadFor(): number {
    return this.ko ? pageSeconds() - this.parts.fall.diedAt : 0;
  }

  // The setters with rules

  setHp(value: number, raw = false): void {
    if (this.ko) return;
    const { form, options, player } = this.parts;
    const before = this.hp;
    this.hp = clamp(this.recovered(before, value, raw), form.character.god ? before : 0, this.maxHp);
    if (this.hp - before >= 1) showDamage(options.engine, player.pos, this.hp - before, "heal");
    this.push();
  }

  setMp(value: number, raw = false): void {
    this.put({ mp: clamp(this.recovered(this.mp, value, raw), 0, this.maxMp) });
  }

  setSp(value: number, raw = false): void {
    this.put({ sp: clamp(this.recovered(this.sp, value, raw), 0, maxSp) });
  }

  setKo(value: number): void {
    if (!this.ko) this.put({ koGauge: clamp(numberOr(value, this.koGauge), 0, this.mko) });
  }

  nAttackFor(seconds: number): void {
    this.parts.cooldowns.normalAttackReadyAt = pageSeconds() + seconds;
  }

  damage(amount: number): void {
    this.parts.intake.takeDamage(Math.max(0, amount - this.parts.buffs.out.flat()));
  }

  revive(hp: number): void {
    const { fall, phase, options } = this.parts;
    if (!fall.dead || phase.finished) return;
    fall.reviveCore(hp);
    fall.announceRevived();
    options.chat.system(translate("คุณถูกชุบชีวิต"));
  }

  knock(amount: number): void {
    const { intake } = this.parts;
    if (amount > 0 && intake.mayKnock) intake.dropKoGauge(amount);
  }

  // The pools as they are

  put(pools: Partial<Pools>): void {
    Object.assign(this, pools);
    this.push();
  }

  restat(): void {
    const { form } = this.parts;
    form.restat();
    this.fitMaxHp();
    if (!form.body && !form.borrowed) this.maxMp = this.boost(3 * form.baseStats.mag);
    this.put({ mp: Math.min(this.mp, this.maxMp), koGauge: Math.min(this.koGauge, this.mko) });
  }

  fitMaxHp(): void {
    const { form, buffs } = this.parts;
    if (form.body || form.borrowed) return;
    this.maxHp = this.boost(Math.max(1, 10 * form.stats().vit, buffs.maxHpSet()));
    this.hp = Math.min(this.hp, this.maxHp);
  }

  setGuildBuff(buff: GuildBuff | null): void {
    const counts = buff?.on && !this.parts.sides.pvp;
    this.guildHpMpPct = counts ? Math.max(0, numberOr(Number(buff.hpmp))) : 0;
    this.guildRecoveryPct = counts ? Math.max(0, numberOr(Number(buff.rec))) : 0;
  }

  setGod(on: boolean): void {
    if (on && !this.parts.form.body && !this.ko)
      this.put({ hp: this.maxHp, mp: this.maxMp, koGauge: this.maxKo });
  }

  push(): void {
    this.changed = true;
  }

  /** Once a frame: however many hits came, the HUD is written once. */
  show(): void {
    if (!this.changed) return;
    this.changed = false;
    const { hp, maxHp, mp, maxMp, sp } = this;
    this.parts.options.hud.character.setVitals({
      hp,
      maxHp,
      mp,
      maxMp,
      sp,
      maxSp,
      ko: this.ko ? 0 : this.koGauge,
      maxKo: this.mko,
    });
  }

  /** A curse may take a stat below 0, but no pool goes there. */
  private boost(amount: number): number {
    return Math.max(0, Math.floor((amount * (100 + this.guildHpMpPct)) / 100));
  }

  /** The guild makes every gain larger. */
  private recovered(now: number, wanted: number, raw: boolean): number {
    const value = numberOr(wanted, now);
    if (raw || value <= now || this.guildRecoveryPct === 0 || this.parts.form.body) return value;
    return now + Math.floor(((value - now) * (100 + this.guildRecoveryPct)) / 100);
  }
}
