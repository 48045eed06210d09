// The black servant: a dead player is raised, is driven by a script for as long as his status lasts, and falls again.
import { pageSeconds } from "../../../core/clock";
import type { Mate } from "../../bodies";
import type { MonsterWorld } from "../../monsters/types";
import type { StatusTuple } from "../../relay/hits";
import { type ShadowAi, startShadowAI } from "./shadow-ai";
import type { PossessionContext } from "./types";

interface ServantState {
  readonly by: number;
  readonly began: number;
  /** The stage for which the script was asked. */
  world: MonsterWorld | null;
  /** Without one he stands still. */
  ai: ShadowAi | null;
}

const status = "blackServant";
const statusGrace = 0.5;

export class BlackServant {
  private state: ServantState | null = null;
  private readonly zombies = new WeakSet<Mate>();

  constructor(private readonly context: PossessionContext) {}

  get on(): boolean {
    return this.state !== null;
  }

  get ai(): ShadowAi | null {
    return this.state?.ai ?? null;
  }

  /** True when the statuses of a hit on the dead player ask for a servant, whether he becomes one or not. */
  heardDead(statuses: readonly StatusTuple[], sender: number): boolean {
    const entry = statuses.find(([name]) => name === status);
    if (entry) this.raise(sender, entry[1] || 5, entry[2] || 30, entry[3] || 0);
    return entry !== undefined;
  }

  step(dt: number): void {
    const { state, context } = this;
    context.remotes.all.forEach(this.noticeZombie);
    if (!state) return;
    if (pageSeconds() - state.began > statusGrace && !context.support.find(status)) this.fall();
    else if (state.world !== context.getMonsters()) void this.startAi(state);
    else if (!context.ended()) state.ai?.step(dt);
  }

  fall(): void {
    this.dismiss();
    this.context.servant.fall();
  }

  /** Ends it without a death. */
  dismiss(): void {
    this.state = null;
    this.context.support.unbuff(status);
  }

  private raise(by: number, level: number, seconds: number, side: number): void {
    const { me, ended, servant, support, name } = this.context;
    // Without a side to serve the status would not take.
    if (this.state || ended() || !me.ko || side <= 0) return;
    this.state = { by, began: pageSeconds(), world: null, ai: null };
    servant.raise();
    support.afflict([[status, level, seconds, side]], by);
    if (support.find(status)) this.announce(name());
    else this.fall();
  }

  private async startAi(state: ServantState): Promise<void> {
    const world = this.context.getMonsters();
    state.world = world;
    state.ai = null;
    const ai = world && (await startShadowAI(this.context.servant.ai, world, state.by));
    if (state.world === world) state.ai = ai;
  }

  private readonly noticeZombie = (mate: Mate): void => {
    if (!this.context.carries(mate, status)) this.zombies.delete(mate);
    else if (!this.zombies.has(mate)) {
      this.zombies.add(mate);
      this.announce(mate.name);
    }
  };

  private announce(name: string): void {
    this.context.say(`${name} have turned into a zombie!`);
  }
}
