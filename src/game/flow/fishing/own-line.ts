// The player's own tackle while it is out: the bobber's flight, its nibbles, and how it rides in each state.
import { Vector3 } from "three";
import { pageClock } from "../../../core/clock";
import { randomFloat } from "../../../core/random";
import type { Ripples } from "../../../world/fishing/ripples";
import { swell, Tackle } from "../../../world/fishing/tackle";
import type { HeroModel } from "../../../world/heroes/heroes";
import type { FishFight } from "../../rules/games/fish-fight";

const flightSeconds = 0.5;
/** Milliseconds for which a nibble holds the bobber down. */
const nibbleMs = 160;
const restingSlack = 0.85;

/** Every method with a `time`, in seconds, draws one frame. */
export class OwnLine {
  private readonly tackle: Tackle;
  private readonly from = new Vector3();
  private flown = 0;
  private nibbleAt = pageClock.now() + randomFloat(900, 2100);

  constructor(
    private readonly ripples: Ripples,
    avatar: HeroModel,
    /** The point of the water that was cast at. */
    readonly at: Vector3,
  ) {
    this.tackle = new Tackle(ripples.group, avatar);
    this.tackle.bobber.position.copy(this.tackle.tipPos(this.from));
  }

  /** True once the bobber has come down. */
  fly(dt: number): boolean {
    const t = Math.min(1, this.flown + dt / flightSeconds);
    this.flown = t;
    this.tackle.bobber.position.lerpVectors(this.from, this.at, t).y += Math.sin(t * Math.PI) * 1.2;
    this.tackle.layLine(0.1);
    return t === 1;
  }

  wait(time: number): void {
    const now = pageClock.now();
    this.tackle.float(this.at, swell(time) - (now > this.nibbleAt ? 0.05 : 0));
    this.rest();
    if (now <= this.nibbleAt + nibbleMs) return;
    this.ripples.ring(this.at, 0.4);
    this.nibbleAt = now + randomFloat(900, 2700);
  }

  bite(time: number): void {
    this.tackle.float(this.at, 0.04 * Math.sin(time * 18) - 0.13);
    this.rest();
  }

  fight(time: number, sim: FishFight): void {
    const k = sim.surge > 0 ? 1 : 0.25;
    const up = 0.08 * k * Math.sin(time * 31) - 0.1;
    this.tackle.float(this.at, up, 0.09 * k * Math.sin(time * 23), 0.07 * k * Math.cos(time * 19));
    this.tackle.bendRod(sim.T / 1000);
    this.tighten(sim);
  }

  ending(time: number, sim: FishFight): void {
    this.tackle.float(this.at, 0.03 * Math.sin(time * 9) - 0.06);
    this.tighten(sim);
  }

  /** The bobber stays where it is; the line follows the rod. */
  rest(): void {
    this.tackle.layLine(restingSlack);
  }

  private tighten({ T }: FishFight): void {
    this.tackle.layLine(Math.max(0, 1 - T / 600));
  }

  dispose(): void {
    this.tackle.dispose();
  }
}
