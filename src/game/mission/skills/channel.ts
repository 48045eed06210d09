// The cast bar, and the two things that fill it: a spell that is being cast, and an icon of the stage that is used.
import { Vector3 } from "three";
import { isSelfTarget } from "../../../combat/bodies";
import type { Foe } from "../../../combat/hero-api";
import { luckBonus } from "../../../combat/rules/formulas";
import { pageSeconds } from "../../../core/clock";
import { clamp, clamp01 } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import { CastBar } from "../../../ui/mission/cast-bar";
import type { SkillTimeline } from "../../../world/timelines/timelines";
import type { Needs } from "../hero/parts";
import type { Channel, ChannelSpec } from "./types";

interface Span {
  readonly t0: number;
  readonly until: number;
}

export const plainCastTimeline: SkillTimeline = { clips: [[0, "cast1", 0.2]] };

/** Seconds that an icon takes whose number doesn't say. */
const usualIconTime = 12;
/** Metres that its user may be pushed. */
const iconSlack = 0.3;

type Parts = Needs<
  "life" | "effects" | "player" | "target" | "hooks" | "heroScript" | "form" | "fall" | "controls" | "action"
>;

export class SkillChannel implements Channel {
  /** `told`: the race has heard of its start, and hears of its end. */
  state: (Span & { readonly told?: boolean }) | null = null;
  private iconRun: (Span & { readonly id: number; readonly pos: Vector3 }) | null = null;
  private readonly bar = new CastBar();

  constructor(private readonly parts: Parts) {
    parts.life.add(() => this.bar.dispose());
    parts.action.onCancel((reason) => {
      if (reason !== "switch") return;
      this.showBar(0);
      this.endIcon();
    });
  }

  get icon(): boolean {
    return this.iconRun !== null;
  }

  cast(spec: ChannelSpec, then: () => void): void {
    const { hooks, target, action, effects, form, player } = this.parts;
    const { lead = 0, own, quiet } = spec;
    const changes = hooks.cast(spec);
    const length = this.shortened(changes?.secs ?? hooks.castTime(spec.secs));
    if (spec.face) target.autoAim();
    const t0 = pageSeconds() + lead;
    const told = !own && !quiet;
    this.state = { t0, until: t0 + length, told };
    action.begin();

    const name = this.effectOf(spec);
    if (!quiet) action.send(name, own ? "bigCast1" : (changes?.clip ?? "cast1"), 0);
    void effects.play(form.race, name, action.caster, { skip: changes?.skip });
    if (told) hooks.casting("start", lead + length, this.foe());
    const onEnd = (): void => {
      this.showBar(0);
      if (told) hooks.casting("release", 0, this.foe());
      then();
    };
    player.playSkill(
      { ...(changes?.tl ?? spec.tl ?? plainCastTimeline), dur: lead },
      { hold: length, onEnd },
    );
    this.bar.fill(0);
  }

  showBar(seconds: number): void {
    const t0 = pageSeconds();
    this.state = seconds > 0 ? { t0, until: t0 + seconds } : null;
    if (this.state) this.bar.fill(0);
    else this.bar.hide();
  }

  activateIcon(number: number): void {
    const { fall, form, player, controls, action } = this.parts;
    if (fall.dead || this.iconRun || this.state || form.body) return;
    // The hundreds are its seconds.
    const length = this.shortened(number >= 100 ? number / 100 : usualIconTime);
    const t0 = pageSeconds();
    this.iconRun = { id: number % 100, t0, until: t0 + length, pos: new Vector3().copy(player.pos) };
    player.halt();
    controls.busyUntil(t0 + length);
    player.avatar.play("battle");
    action.send("battle", "battle", 0);
    this.bar.fill(0);
  }

  /** Each frame. */
  step(): void {
    const { player, fall, hooks, action } = this.parts;
    const { state, iconRun } = this;
    const now = pageSeconds();
    if (iconRun) {
      const moved = player.pos.distanceTo(iconRun.pos) > iconSlack;
      if (fall.dead || fall.down || moved || action.lastActionAt > iconRun.t0) this.endIcon();
      else if (now < iconRun.until) this.fill(iconRun, now);
      else {
        this.endIcon();
        this.parts.heroScript?.send("ActivateIcon", iconRun.id);
      }
    }
    if (!state) return;
    if (player.motion.active && !fall.dead) {
      this.fill(state, now);
      return;
    }
    this.showBar(0);
    if (state.told) hooks.casting("end");
  }

  private endIcon(): void {
    if (!this.iconRun) return;
    const { player, controls } = this.parts;
    // Whatever has cut it short may keep the body busy for a time of its own.
    if (player.busyUntil === this.iconRun.until) controls.busyUntil(0);
    this.iconRun = null;
    if (!this.state) this.bar.hide();
  }

  private fill({ t0, until }: Span, now: number): void {
    this.bar.fill(clamp01((now - t0) / (until - t0)));
  }

  /** Every 32 points of magic take a second off. */
  private shortened(seconds: number): number {
    const { mag, lck } = this.parts.form.stats();
    return clamp(seconds - Math.floor(clamp(mag + luckBonus(lck), 1, 512) / 32), 0.1, 600);
  }

  private effectOf({ own, method, spell }: ChannelSpec): string {
    if (own && method) return method;
    const { effects, form } = this.parts;
    const ofSpell = `cast1:${spell}`;
    return Object.hasOwn(ownValue(effects.table ?? {}, form.race) ?? {}, ofSpell) ? ofSpell : "cast1";
  }

  private foe(): Foe | null {
    const { current } = this.parts.target;
    return isSelfTarget(current) ? null : current;
  }
}
