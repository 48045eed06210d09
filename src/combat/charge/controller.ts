// Turns the attack button into charged moves: a short press is a tap, a held one begins the race's charge, and letting
// go chooses the move that finishes it.
import { Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import { type ComingEffect, endEffect } from "../../world/fx/end-effect";
import { soundDirector } from "../../world/sound/sound-director";
import { isSelfTarget } from "../bodies";
import type { HitSource } from "../hero-api";
import { sharedPassives } from "../races/passives";
import { chargeText, type MoveArgument, toldPassives, toldSkills, writeMoveStart } from "../relay/charge";
import { rounded } from "../relay/values";
import { forward } from "../space/directions";
import { ChargeMoveContext, type MoveDriver } from "./context";
import { fullRest } from "./races/common";
import { shieldedDamage } from "./races/whale";
import { ChargeReplay } from "./replay";
import { endMoveRun, finishMoveRun, type MoveRun, moveTimeline, startMoveRun, stepMoveRun } from "./runner";
import { SniperScope } from "./scope";
import { chargeMoves, moveOf } from "./table";
import type { ChargeHost, ChargeRace, MoveChoice, PagePoint, PeerAction, PressName } from "./types";

/** Seconds after which a press is a hold. */
export const holdTime = 0.3;
/** Seconds after a release in which the click that belongs to it is no attack of its own. */
const clickGrace = 0.1;
const gemCount = 6;
const forbidden = "Cannot use charge attack here!";

export class ChargeController implements MoveDriver {
  shield = 0;
  auto = false;
  readonly scope: SniperScope;
  readonly timeouts = new Map<string, number>();
  private readonly replay: ChargeReplay;
  /** By the status with which each ends. */
  private readonly handEffects = new Map<string, ComingEffect>();
  private pressedAt: number | null = null;
  private began = false;
  private releasedAt = Number.NEGATIVE_INFINITY;
  private pointerAim: Vector3 | null = null;
  private current: MoveRun | null = null;
  private startedAt = 0;
  private lastMoveEnd = Number.NEGATIVE_INFINITY;
  private motionSeen = false;

  constructor(private readonly host: ChargeHost) {
    this.scope = new SniperScope(host);
    this.replay = new ChargeReplay(host);
    host.life.add(() => {
      endMoveRun(this.current);
      host.setGems(0);
      this.handEffects.forEach(endEffect);
    });
  }

  // The button ----------------------------------------------------------------------------------------------

  /** False when the player is in no shape to charge: the press is then somebody else's. */
  press(event: PagePoint | null = null, { auto = false } = {}): boolean {
    if (this.host.bodyOrMount()) return false;
    this.pressedAt = pageSeconds();
    // A second button, pressed during a charge, must not take the release away from it.
    this.began = this.charging;
    this.auto = auto;
    this.pointerAim = event && this.host.aimUnder(event);
    return true;
  }

  release(event: PagePoint | null = null): void {
    if (this.pressedAt === null) return;
    this.pressedAt = null;
    this.releasedAt = pageSeconds();
    if (!this.began) {
      this.tap();
      return;
    }
    this.pointerAim = event && this.host.aimUnder(event);
    if (this.host.allowed()) this.finishCharge();
    else {
      if (this.charging) this.stop();
      this.host.say(forbidden);
    }
  }

  /** The button of another player, who steers this one. */
  drive(action: PressName): void {
    this.pressedAt = null;
    this.pointerAim = null;
    if (action === "doNormalAttack") this.tap();
    else if (action === "doBeginCharge") this.beginCharge();
    else if (action === "doReleaseCharge") this.finishCharge();
  }

  /** The pointer has moved by so many pixels. */
  aimBy(dx: number, dy: number): void {
    if (this.pressedAt !== null) this.scope.aim(dx, dy);
  }

  claims(): boolean {
    return this.pressedAt !== null || pageSeconds() - this.releasedAt < clickGrace;
  }

  cancel(): void {
    this.pressedAt = null;
    this.stop();
    this.scope.close();
    this.host.setGems(0);
  }

  clearTimeouts(): void {
    this.timeouts.clear();
  }

  // What others ask -----------------------------------------------------------------------------------------

  get active(): boolean {
    return this.current !== null;
  }

  get state(): { name: string; t: number; arg: MoveArgument | null } | null {
    const c = this.current?.c;
    return c ? { name: c.name, t: rounded(this.held, 2), arg: c.arg ?? null } : null;
  }

  get scopeView() {
    return this.scope.view;
  }

  /** Whether he has rested for the next charge; null when there is none that asks for it. */
  get hasRested(): boolean | null {
    return this.race?.rests && this.host.learned(sharedPassives.firstCharge) ? this.idle() >= fullRest : null;
  }

  get shielding(): boolean {
    return this.shield > 0 && this.charging;
  }

  /** The damage that the running move lets through. */
  shieldDamage(damage: number, attacker: HitSource | null = null): number {
    const c = this.current?.c;
    if (c && this.shielding) return shieldedDamage(c, this.shield, damage, attacker);
    return c?.name === "sentinalGuard" ? Math.ceil(0.5 * damage) : damage;
  }

  /** False when the action is no charge's. */
  remote(peer: PeerAction): boolean {
    return this.replay.hear(peer);
  }

  step(dt: number): void {
    const { host } = this;
    const { motion } = host.player;
    if (this.motionSeen && !motion.active) this.lastMoveEnd = pageSeconds();
    this.motionSeen = motion.active;
    if (this.pressedAt !== null && !this.began && pageSeconds() - this.pressedAt >= holdTime) {
      this.began = true;
      if (!host.bodyOrMount()) this.beginCharge();
    }
    // The auto battle doesn't stand there with a button held that does nothing: a charge may not begin, or end by itself.
    if (this.auto && this.began && !this.charging) this.pressedAt = null;
    if (this.current && (motion.run !== this.current.motion || host.busy())) this.stop();
    else if (this.current) stepMoveRun(this.current, dt);
    this.replay.step(dt);
    this.handEffects.forEach(this.dropSpentEffect);
    const counts = this.charging && this.current?.c.name === "cAttack1";
    host.setGems(counts ? Math.round(10 * this.held) % (gemCount + 1) : 0);
  }

  // What moves ask ------------------------------------------------------------------------------------------

  level(c: ChargeMoveContext): number {
    return chargeMoves.get(c.rc)?.lv(c) ?? 1;
  }

  idle(): number {
    return pageSeconds() - Math.max(this.host.idleSince(), this.lastMoveEnd);
  }

  free(): boolean {
    return !this.current && !this.host.player.motion.active && !this.host.busy();
  }

  aimPoint(): Vector3 {
    if (this.pointerAim) return this.pointerAim;
    const { player } = this.host;
    const target = this.host.target();
    if (target && !isSelfTarget(target)) return new Vector3(0, 1, 0).add(target.pos);
    return forward(player.yaw).multiplyScalar(10).add(player.pos);
  }

  go(name: string, arg?: MoveArgument): void {
    this.start([name, arg], false);
  }

  handFx(name: string, status: string): void {
    if (this.handEffects.has(status)) return;
    const { root } = this.host.player.avatar;
    const hand = root.getObjectByName("mount_Hand_R") ?? root;
    this.handEffects.set(status, this.host.effects.attach(this.host.race(), name, hand));
  }

  // Starting and ending moves -------------------------------------------------------------------------------

  private get race(): ChargeRace | undefined {
    return chargeMoves.get(this.host.race());
  }

  private get charging(): boolean {
    return this.current?.def.charge === true;
  }

  private get held(): number {
    return pageSeconds() - this.startedAt;
  }

  private context(name?: string, arg?: MoveArgument): ChargeMoveContext {
    return new ChargeMoveContext(this.host, { driver: this }, name, arg);
  }

  private tap(): void {
    const choice = this.free() && this.race?.normal?.(this.context());
    if (choice) this.start(choice);
    else this.host.normalAttack();
  }

  private beginCharge(): void {
    if (!this.race || !this.free()) return;
    if (this.host.allowed()) this.start(this.race.begin(this.context()));
    else this.host.say(forbidden);
  }

  private finishCharge(): void {
    const { current } = this;
    if (!current?.def.charge) return;
    // Under the scope he aims by it, and a turn would move what he has aimed at.
    this.start(this.race?.release(current.c, this.held) ?? null, !this.scope.open);
    // A charge that leads to no move must not hold him in its pose.
    if (this.current === current) this.stop();
  }

  private start(choice: MoveChoice | null, turn = true): void {
    const { host } = this;
    const move = choice && moveOf(host.race(), choice[0]);
    if (!move) return;
    const [name, arg] = choice;
    const before = this.current;
    this.current = null;
    if (before) before.c.next = name;
    endMoveRun(before);

    const c = this.context(name, arg);
    const target = host.target();
    const on = name === "cAttack1" && !isSelfTarget(target) ? target : null;
    c.t = on;
    if (turn) c.turnTo(this.aimPoint());
    host.bump();
    host.player.playSkill(moveTimeline(move, c), { onEnd: () => this.playedOut(c) });
    this.startedAt = pageSeconds();
    this.current = startMoveRun(move, c, host.player.motion.run);
    soundDirector.hero(c.rc, name, { obj: host.player.avatar.root, local: true });
    // Peers turn him to the point, so a move that hasn't turned him names the way that he faces.
    const point = turn ? this.aimPoint() : c.ahead(10).add(c.pos());
    host.sendAction(chargeText.move(name, on), this.describe(c), 0, [point], c.lv || 1);
  }

  private describe(c: ChargeMoveContext): string {
    return writeMoveStart({
      atk: c.s.atk,
      lv: c.lv,
      skills: toldSkills.filter((id) => c.has(id)),
      passives: new Map(
        toldPassives.map((name) => [name, c.pas(name)] as const).filter(([, lv]) => lv !== 0),
      ),
      arg: c.arg,
      knights: c.knights(),
    });
  }

  private playedOut({ run }: ChargeMoveContext): void {
    if (!run) return;
    finishMoveRun(run);
    if (this.current === run) this.current = null;
    this.lastMoveEnd = pageSeconds();
  }

  private stop(): void {
    const { current, host } = this;
    if (!current) return;
    this.current = null;
    this.lastMoveEnd = pageSeconds();
    endMoveRun(current);
    if (host.player.motion.run === current.motion) host.player.stopSkill();
    host.sendAction(chargeText.stop, null, 0);
  }

  private readonly dropSpentEffect = (effect: ComingEffect, status: string): void => {
    if (this.host.support.find(status)) return;
    endEffect(effect);
    this.handEffects.delete(status);
  };
}
