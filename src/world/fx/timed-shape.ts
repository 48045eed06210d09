// What the shapes share that run through a cycle: a wait, pieces that appear and age, and then the end or a new start.
import type { Object3D } from "three";
import type { Random } from "../../core/random";
import type { ParticleMesh } from "./mesh";
import { type LifeColours, readLifeColours } from "./params";
import type { EffectPart, EffectWorld } from "./types";

/** The parameters that all of them have, in seconds. */
interface Timing {
  readonly Delay: number;
  readonly Life: number;
  readonly repeatForever: boolean;
}

/** How many pieces appear in a cycle, the seconds in which they do, and how many numbers describe each. */
interface Cycle {
  readonly emission: number;
  readonly window: number;
  readonly perPiece: number;
}

export abstract class TimedShape<Params extends Timing, Mesh extends ParticleMesh> implements EffectPart {
  dead = false;
  repeats: boolean;
  protected readonly colours: LifeColours;
  /** The numbers of all pieces, one piece after the other. */
  protected readonly pieces: Float64Array;
  /** Seconds since the wait. */
  protected time = 0;
  private readonly length: number;
  private hasPieces = false;
  private clock = 0;

  constructor(
    readonly node: Object3D,
    component: unknown,
    protected readonly params: Params,
    protected readonly mesh: Mesh,
    { emission, window, perPiece }: Cycle,
  ) {
    this.colours = readLifeColours(component);
    this.repeats = params.repeatForever;
    this.pieces = new Float64Array(Math.max(0, Math.ceil(emission)) * perPiece);
    this.length = params.Life + params.Delay + window;
  }

  /** Draws lots for the pieces of a new cycle. */
  protected abstract makePieces(random: Random): void;
  protected abstract draw(world: EffectWorld, dt: number): void;

  update(dt: number, world: EffectWorld): void {
    const { params, mesh } = this;
    this.clock += dt;
    if (this.clock >= this.length) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.clock = 0;
      this.hasPieces = false;
      mesh.clear();
    }
    this.time = this.clock - params.Delay;
    if (this.time < 0) return;
    if (!this.hasPieces) this.makePieces(world.random);
    this.hasPieces = true;
    mesh.start();
    this.draw(world, dt);
    mesh.write();
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
