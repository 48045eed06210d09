// The fight with a hooked fish. The server replays it, so every step and every draw must come out the same
// on all machines: whole numbers, cut off towards zero, in exactly this order.
import { numberOr } from "../../../core/read";

/** The fight goes in steps of so many milliseconds, whatever the frame rate. */
export const fishFightStepMs = 50;

/** The fourteen numbers of a fight, in the order in which FishFight takes them. */
export type FishFightParams = readonly number[];

/** 0 goes on, 1 the fish is exhausted and caught, 2 the line snapped, 3 the fish got away. */
export type FishFightResult = 0 | 1 | 2 | 3;

/** The tension at which the line strains. */
const ceiling = 1000;
const never = 2 ** 31;

export class FishFight {
  /** Stamina that the fish loses for each step of reeling in. */
  readonly tire: number;
  /** Steps between its surges; 0 for a fish that never surges. */
  readonly every: number;
  /** How much a surge adds to the tension in each step. */
  readonly power: number;
  /** The green zone of the tension. */
  readonly lo: number;
  readonly hi: number;
  /** The fish gets away after so many steps. */
  readonly max: number;
  /** The tension at the start. */
  readonly t0: number;
  /** The speeds that the tension aims at while the reel is held and while it is not. */
  readonly up: number;
  readonly down: number;
  /** How slowly it gets there; ease is what the steps divide by. */
  readonly ease0: number;
  readonly ease: number;
  /** Steps that the line stands at the ceiling. */
  readonly grace: number;
  /** Below this the line is slack; after so many slack steps the fish gets away. */
  readonly slackT: number;
  readonly slackTicks: number;
  readonly stamina: number;

  /** The generator's state. */
  a: number;
  tick = 0;
  /** The tension, 0 to 1000, and its speed. */
  T: number;
  v = 0;
  /** The stamina left. */
  S: number;
  slack = 0;
  /** What the running surge adds to the tension, and the steps left of it. */
  surge = 0;
  left = 0;
  strain = 0;
  result: FishFightResult = 0;
  /** The step from which the next surge may start. */
  next: number;

  constructor(seed: number, params: FishFightParams) {
    const at = (place: number): number => numberOr(params[place]);
    this.a = seed >>> 0;
    this.tire = at(0);
    this.every = at(1);
    this.power = at(2);
    this.lo = at(3);
    this.hi = at(4);
    this.max = at(5);
    this.t0 = at(6);
    this.up = at(7);
    this.down = at(8);
    this.ease0 = at(9);
    this.grace = at(10);
    this.slackT = at(11);
    this.slackTicks = at(12);
    this.stamina = at(13);

    this.ease = Math.max(1, this.ease0);
    this.T = this.t0;
    this.S = this.stamina;
    this.next = this.every > 0 ? 20 + this.pause() : never;
  }

  /** A draw of the generator: 32 bits, unsigned. */
  rnd(): number {
    this.a = (this.a + 0x6d2b79f5) >>> 0;
    let z = this.a;
    z = Math.imul(z ^ (z >>> 15), z | 1);
    z ^= z + Math.imul(z ^ (z >>> 7), z | 61);
    return (z ^ (z >>> 14)) >>> 0;
  }

  /** A whole number below n; nothing is drawn when there is none. */
  below(n: number): number {
    return n > 0 ? this.rnd() % n : 0;
  }

  /** One step of the fight, with the reel held or not. */
  step(holding: boolean): FishFightResult {
    if (this.result !== 0) return this.result;
    this.stepSurge();

    const aim = holding ? this.up : this.down;
    this.v += Math.trunc((aim - this.v) / this.ease);
    this.T += this.v + this.surge;
    if (this.T < 0) {
      this.T = 0;
      this.v = Math.max(0, this.v);
    }
    this.tick++;
    if (this.T >= ceiling) {
      this.T = ceiling;
      this.v = Math.min(0, this.v);
      this.strain++;
      if (this.strain >= this.grace) {
        this.result = 2;
        return this.result;
      }
    } else this.strain = 0;

    this.tireFish(holding);
    this.slack = this.T < this.slackT ? this.slack + 1 : 0;
    if (this.S <= 0) {
      this.S = 0;
      this.result = 1;
    } else if (this.slack >= this.slackTicks || this.tick >= this.max) this.result = 3;
    return this.result;
  }

  private pause(): number {
    return Math.trunc(this.every / 2) + this.below(this.every);
  }

  private stepSurge(): void {
    if (this.left > 0) {
      this.left--;
      if (this.left > 0) return;
      this.surge = 0;
      this.next = this.tick + this.pause();
    } else if (this.every > 0 && this.tick >= this.next) {
      this.surge = Math.trunc((this.power * (70 + this.below(31))) / 100);
      this.left = 10 + this.below(15);
    }
  }

  /** The fish tires on a tight line, most of all in the green zone, and recovers on a loose one. */
  private tireFish(holding: boolean): void {
    if (this.T < this.lo) {
      if (!holding) this.S = Math.min(this.stamina, this.S + Math.trunc(this.tire / 20));
      return;
    }
    let drain = holding ? this.tire : Math.trunc(this.tire / 3);
    if (this.T > this.hi) drain = Math.trunc(drain / 2);
    if (this.surge > 0) drain = Math.trunc(drain / 2);
    this.S -= drain;
  }
}

/** What the player does in a fight, step by step: enough for the server to replay it. */
export class FishFightLog {
  /** Milliseconds of frames that have not become steps yet. */
  acc = 0;
  /** The steps at which the reel was taken or let go, rising. The first one is always a taking. */
  readonly toggles: number[] = [];
  was = false;
  /** Steps with the reel held. */
  clicks = 0;

  /** Fights on for the time of a frame. A stalled page slows the fight down; it never races. */
  advance(fight: FishFight, seconds: number, isHolding: () => boolean, onReelSound: () => void): void {
    this.acc += Math.min(seconds, 0.25) * 1000;
    while (this.acc >= fishFightStepMs && fight.result === 0) {
      const holding = isHolding();
      if (holding !== this.was) {
        this.toggles.push(fight.tick);
        this.was = holding;
      }
      fight.step(holding);
      this.acc -= fishFightStepMs;
      if (!holding) continue;
      this.clicks++;
      if (this.clicks % 3 === 0) onReelSound();
    }
  }
}

/** The whole fight again, from what was issued and what the player reports: to its end. */
export function replayFishFight(
  seed: number,
  params: FishFightParams,
  toggles: readonly number[],
): FishFight {
  const fight = new FishFight(seed, params);
  let holding = false;
  let at = 0;
  while (fight.result === 0) {
    if (toggles[at] === fight.tick) {
      holding = !holding;
      at++;
    }
    fight.step(holding);
  }
  return fight;
}
