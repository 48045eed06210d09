// The one way to the hooks of the hero's race. It knows when a worn body silences them.
import type {
  CastBarChanges,
  CastBarSpec,
  CastPhase,
  Foe,
  HeroApi,
  HitSource,
  IncomingHit,
  IntakeAnswer,
  RaceHookSet,
} from "../../../combat/hero-api";
import { RaceHooks } from "../../../combat/races/registry";
import { type Gates, maskOf } from "../gates";
import type { FormView } from "../hero/types";

export interface RaceHookOptions {
  readonly form: Pick<FormView, "race" | "body">;
  readonly gates: Pick<Gates, "any">;
  hero(): HeroApi;
}

const silence: RaceHookSet = {};
const barsTick = maskOf("dead", "finished");

export class RaceHookCalls {
  private wasHurt = false;

  constructor(private readonly options: RaceHookOptions) {}

  private get hero(): HeroApi {
    return this.options.hero();
  }

  /** Whatever body he wears. */
  private get always(): RaceHookSet {
    return RaceHooks.get(this.options.form.race) ?? silence;
  }

  private get own(): RaceHookSet {
    return this.options.form.body ? silence : this.always;
  }

  has(name: keyof RaceHookSet): boolean {
    return this.own[name] !== undefined;
  }

  /** Once a frame. */
  tick(): void {
    const { wasHurt } = this;
    this.wasHurt = false;
    if (this.options.gates.any(barsTick)) return;
    if (wasHurt) this.own.hurt?.(this.hero);
    this.own.tick?.(this.hero);
  }

  /** Call it at each loss of hit points: the race hears of all of a frame's at the next tick. */
  hurt(): void {
    this.wasHurt = true;
  }

  dodge(from: HitSource | null): string | null {
    return this.own.dodge?.(this.hero, { from }) ?? null;
  }

  intake(hit: IncomingHit): IntakeAnswer | null {
    return this.own.intake?.(this.hero, hit) ?? null;
  }

  taken(hit: { dmg: number; from: HitSource | null; reversed: boolean }): void {
    this.own.taken?.(this.hero, hit);
  }

  damaged(amount: number): void {
    this.own.damaged?.(this.hero, amount);
  }

  dying(): number {
    return this.own.dying?.(this.hero) ?? 0;
  }

  dead(): void {
    this.always.dead?.(this.hero);
  }

  knocked(): void {
    this.own.knocked?.(this.hero);
  }

  outgoing(target: Foe | null, dmg: number, code: number): { dmg: number; lucky: boolean } | null {
    return this.always.outgoing?.(this.hero, target, dmg, code) ?? null;
  }

  hateMul(): number {
    return this.always.hateMul?.(this.hero) ?? 1;
  }

  reach(): number | null {
    return this.own.reach?.(this.hero) ?? null;
  }

  busyPress(): void {
    this.own.busyPress?.(this.hero);
  }

  press(): boolean | string {
    return this.own.press?.(this.hero) ?? false;
  }

  timeout(anim: string, level: number): number | null {
    return this.own.timeout?.(this.hero, anim, level) ?? null;
  }

  cast(spec: CastBarSpec): CastBarChanges | null {
    return this.own.cast?.(this.hero, spec) ?? null;
  }

  castTime(secs: number): number {
    return this.own.castTime?.(this.hero, secs) ?? secs;
  }

  casting(phase: CastPhase, secs?: number, target?: Foe | null): void {
    this.own.casting?.(this.hero, phase, secs, target);
  }
}
