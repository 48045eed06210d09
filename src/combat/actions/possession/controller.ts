// Who steers whom: the bat's holds and mimicries on his own page, and what other bats do to the local player.
import { pageSeconds } from "../../../core/clock";
import type { DrivenInput } from "../../../world/player/controller";
import { isMonster, type MonsterRecord } from "../../bodies";
import type { PressName } from "../../charge/types";
import type { Foe } from "../../hero-api";
import { type HandsMessage, handsEvent, type PlayerLook } from "../../relay/hands";
import type { StatusTuple } from "../../relay/hits";
import type { OwnSummon } from "../../summons/types";
import { HeroMimic, type MimicOrder, MonsterMimic } from "./mimics";
import { MindHold } from "./mind-hold";
import { BlackServant } from "./servant";
import { Steered } from "./steered";
import type { PossessionContext } from "./types";

/** Seconds in which a player's look must come. */
const answerTime = 2;

export class PossessionController {
  private hold: MindHold | null = null;
  private mimic: MonsterMimic | HeroMimic | null = null;
  private asked: (MimicOrder & { readonly actor: number; readonly at: number }) | null = null;
  private readonly steered: Steered;
  private readonly zombie: BlackServant;
  private readonly button: { on: boolean };

  constructor(private readonly context: PossessionContext) {
    const { line, life } = context;
    this.steered = new Steered(context);
    this.zombie = new BlackServant(context);
    this.button = context.takeButton((press) => this.press(press));
    line.on(handsEvent, ({ to, from, message }) => to === line.myActor && this.hear(from, message), life);
  }

  // What the bat's skills start -------------------------------------------------------------------------------

  holdMind(target: Foe, copies: readonly OwnSummon[], took: boolean): void {
    this.hold?.end("again");
    this.hold = new MindHold(this.context, target, copies, took);
  }

  takeMimic(target: Foe, order: MimicOrder): void {
    const { context } = this;
    const world = context.getMonsters();
    if (!isMonster(target)) {
      this.asked = { ...order, actor: target.actor, at: pageSeconds() };
      context.line.send(handsEvent, { to: target.actor, message: { k: "ask" } });
    } else if (world) {
      this.mimic?.end();
      this.mimic = new MonsterMimic(context, world, target, order);
    }
  }

  // What the rest of the hero asks ----------------------------------------------------------------------------

  /** The attack button steers another body. */
  get piloting(): boolean {
    return this.button.on;
  }

  /** Somebody else steers the player. */
  get handsOn(): boolean {
    return this.steered.on || this.zombie.on;
  }

  get servant(): boolean {
    return this.zombie.on;
  }

  get servantView() {
    return this.zombie.ai?.view ?? null;
  }

  get mindTarget(): Foe | null {
    return this.hold?.over === false ? this.hold.target : null;
  }

  get mimicBody(): MonsterRecord | null {
    return this.mimic instanceof MonsterMimic && !this.mimic.over ? this.mimic.body : null;
  }

  get mimicHero(): boolean {
    return this.mimic instanceof HeroMimic && !this.mimic.over;
  }

  /** True when a hit on the dead player was meant to raise him. */
  heardDead(statuses: readonly StatusTuple[], sender: number): boolean {
    return this.zombie.heardDead(statuses, sender);
  }

  /** His hit points have run out. True when that was a servant's end, and no death follows. */
  falling(): boolean {
    const { on } = this.zombie;
    if (on) this.zombie.fall();
    else this.mimic?.end(true);
    return on;
  }

  hurt(actor: number, amount: number): void {
    this.zombie.ai?.cc.addHate(actor, amount);
  }

  endMimicry(): void {
    this.asked = null;
    this.mimic?.end();
  }

  /** While the party still hears it: nobody else could free whom he holds. */
  letGo(): void {
    this.hold?.end("action");
  }

  /** The player goes on as another character. */
  endAll(): void {
    this.hold?.end("action");
    this.endMimicry();
    this.zombie.dismiss();
  }

  step(dt: number): void {
    const { player } = this.context;
    this.steered.step();
    this.zombie.step(dt);
    if (this.handsOn) player.driven = this.way;
    else if (player.driven === this.way) player.driven = null;
    if (this.mimic?.over === false) this.mimic.step();
    if (this.hold?.over === false) this.hold.step();
    this.button.on = this.steersWith() !== null;
  }

  private readonly way = (): DrivenInput | null =>
    this.zombie.on ? (this.zombie.ai?.way() ?? null) : this.steered.way();

  private steersWith(): MindHold | MonsterMimic | null {
    const { hold, mimic } = this;
    if (hold?.piloting) return hold;
    return mimic instanceof MonsterMimic && mimic.piloting ? mimic : null;
  }

  private press(press: PressName): void {
    this.steersWith()?.press(press);
  }

  private hear(from: number, message: HandsMessage): void {
    const { line, myLook } = this.context;
    if (message.k === "look") this.takeLook(from, message);
    else if (message.k !== "ask") this.steered.hear(from, message);
    else {
      const look = myLook();
      if (look) line.send(handsEvent, { to: from, message: { k: "look", ...look } });
    }
  }

  private takeLook(from: number, look: PlayerLook): void {
    const { asked, context } = this;
    if (asked?.actor !== from || pageSeconds() - asked.at > answerTime || context.ended()) return;
    this.asked = null;
    this.mimic?.end();
    this.mimic = new HeroMimic(context, look, asked);
  }
}
