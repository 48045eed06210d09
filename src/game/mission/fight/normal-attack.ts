// The attack button: what a press does, and the chain of steps that further presses queue.
import { type ComboContext, comboChains, reaims } from "../../../combat/actions/combo";
import { isMate } from "../../../combat/bodies";
import { luckAdjustedChance, passiveCount } from "../../../combat/rules/formulas";
import { pageSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import { Settings } from "../../../core/settings";
import type { SkillTimeline } from "../../../world/timelines/timelines";
import { barred } from "../gates";
import type { Needs } from "../hero/parts";
import { attackGap, baseReach } from "../limits";
import { playerSwing, type SwingParts } from "./swing";
import type { NormalAttack } from "./types";

interface QueuedStep {
  readonly clip: string;
  readonly at: number;
  readonly yaw: number | null;
  /** The chain begins anew with it. */
  readonly restart: boolean;
}

interface ComboRun {
  start: number;
  /** What the chain goes on from. */
  cmd: string;
  readonly queue: QueuedStep[];
}

/** Metres beyond his reach in which the player turns to a foe. */
const aimMargin = 3;
/** Seconds within which somebody whose blows land strikes again, also by slow shots. */
const betweenBlows = 1.5;

type Parts = SwingParts & Needs<"say" | "hooks" | "charge" | "mountActions" | "controls">;

export class HeroAttack implements NormalAttack {
  private comboRun: ComboRun | null = null;
  private lastSwingAt = Number.NEGATIVE_INFINITY;
  private readonly context: ComboContext;

  constructor(private readonly parts: Parts) {
    const { book, form, say, action, cooldowns } = parts;
    this.context = {
      has: (id) => book.has(id),
      pas: (name) => passiveCount(book.ownPassives, name),
      lckAdjust: (chance) => luckAdjustedChance(chance, form.stats().lck),
      say,
    };
    action.onCancel((reason) => {
      this.dropCombo();
      if (reason === "switch") cooldowns.normalAttackReadyAt = 0;
    });
  }

  press(forced = false): void {
    const { gates, charge, mountActions, form, ride, buffs } = this.parts;
    if (!forced && (charge.claims() || gates.is("handsOn"))) return;
    if (gates.any(barred.normalAttack)) return;
    const reach = baseReach * buffs.out.rangeMul();
    if (form.body) form.body.attack();
    else if (gates.is("piloting") || mountActions.takes()) return;
    else if (ride.spec) this.pressMounted(reach + aimMargin);
    else this.pressOnFoot(reach);
  }

  private pressOnFoot(usualReach: number): void {
    const { hooks, form, action, player } = this.parts;
    const range = (hooks.reach() ?? usualReach) + aimMargin;
    const rolling = form.race === "pnd" && action.command === "rollAround";
    if (this.comboRun) this.queueStep(this.comboRun, range);
    else if (player.motion.active && !rolling) hooks.busyPress();
    else this.startChain(range);
  }

  private pressMounted(range: number): void {
    const { ride, controls, options, target, form } = this.parts;
    if (ride.canJump) controls.jump();
    else if (!ride.spec?.attack) options.dismount();
    else if (pageSeconds() - this.lastSwingAt >= attackGap) {
      target.faceTarget(range, Settings.autoAimAttack);
      this.swing(form.attackClips[0]);
      ride.attack();
    }
  }

  private startChain(range: number): void {
    const { player, target, hooks, cooldowns, form } = this.parts;
    const { yaw } = player;
    let answer: boolean | string = false;
    if (hooks.has("press")) {
      target.faceTarget(range, Settings.autoAimAttack);
      answer = hooks.press();
    }
    if (answer === true) return;
    const now = pageSeconds();
    if (!answer || now < cooldowns.normalAttackReadyAt) player.turnTo(yaw);
    if (now < cooldowns.normalAttackReadyAt) return;
    player.stopSkill();
    if (!answer) target.faceTarget(range, Settings.autoAimAttack);
    const clip = answer || form.attackClips[0];
    this.comboRun = { start: now, cmd: clip ?? "", queue: [] };
    this.swing(clip);
  }

  /** A player doesn't come to him as monsters do, and more blows at the air would hold him where he is. */
  private walksUpToFoe(range: number): boolean {
    const { player, target, foes, hits } = this.parts;
    // Shots and long arms strike from farther off than that.
    if (pageSeconds() - hits.struckPlayerAt < betweenBlows) return false;
    const { valid } = target;
    if (!player.wantsMove || !isMate(valid) || foes.gapToPlayer(valid) <= range - aimMargin) return false;
    return foes.foePlayers(range).includes(valid);
  }

  private queueStep(combo: ComboRun, range: number): void {
    if (this.walksUpToFoe(range)) return;
    const { form, target, player } = this.parts;
    const now = pageSeconds();
    const step = ownValue(comboChains, form.race)?.(this.context, combo.cmd, now - combo.start);
    if (!step || !form.knows(step[0])) return;
    const [clip, after, command = clip] = step;
    const at = combo.start + after;
    const yaw = reaims(form.race, this.context) ? target.aimYaw(range, Settings.autoAimAttack) : null;
    combo.cmd = command;
    combo.queue.push({ clip, at, yaw, restart: command !== clip && clip === form.attackClips[0] });
    combo.queue.sort((a, b) => a.at - b.at);
    // The player must not walk off between two steps.
    const { run } = player.motion;
    if (!run) return;
    run.end = Math.max(run.end, run.t + at - now);
    player.holdClip(Math.max(player.busyUntil, at));
  }

  /** Each frame: starts the queued step whose time has come. */
  step(): void {
    const combo = this.comboRun;
    if (!combo) return;
    const { form, player } = this.parts;
    const next = combo.queue[0];
    if (!next) {
      if (!player.motion.active) this.dropCombo();
      return;
    }
    const now = pageSeconds();
    if (now < next.at - 0.05) return;
    const timeline = form.timeline(next.clip);
    if (now < next.at - Math.min(0.05, timeline?.clips?.[0]?.[0] ?? 0)) return;
    combo.queue.shift();
    if (next.restart) {
      combo.start = now;
      combo.cmd = next.clip;
    }
    if (next.yaw !== null) player.turnTo(next.yaw);
    this.swing(next.clip, timeline);
  }

  swing(clip: string | undefined, timeline: SkillTimeline | null = null): void {
    this.lastSwingAt = pageSeconds();
    playerSwing(this.parts, this.context, clip, timeline);
  }

  dropCombo(): void {
    this.comboRun = null;
  }
}
