// What the shapes share that run through a cycle: a wait, pieces that appear and age, and then the end or a new start.
import type { Object3D } from "three";
import type { ParticleMesh } from "./mesh";
import { type LifeColours, readLifeColours } from "./params";
import type { EffectPart, EffectWorld } from "./types";

/** The parameters that all of them have, in seconds. */
interface Timing {
  readonly Delay: number;
  readonly Life: number;
  readonly repeatForever: boolean;
}

export abstract class TimedShape<Piece, Params extends Timing, Mesh extends ParticleMesh>
  implements EffectPart
{
  dead = false;
  repeats: boolean;
  protected readonly colours: LifeColours;
  protected pieces: Piece[] = [];
  /** How many pieces appear in a cycle, and the seconds in which they do. */
  protected abstract readonly emission: number;
  protected abstract readonly window: number;
  private clock = 0;

  constructor(
    readonly node: Object3D,
    component: unknown,
    protected readonly params: Params,
    protected readonly mesh: Mesh,
  ) {
    this.colours = readLifeColours(component);
    this.repeats = params.repeatForever;
  }

  protected abstract makePiece(world: EffectWorld): Piece;
  /** Draws the pieces as they are so many seconds after the wait. */
  protected abstract draw(time: number, dt: number, world: EffectWorld): void;

  update(dt: number, world: EffectWorld): void {
    const { params, mesh } = this;
    this.clock += dt;
    if (this.clock >= params.Life + params.Delay + this.window) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.clock = 0;
      this.pieces = [];
      mesh.clear();
    }
    if (this.clock < params.Delay) return;
    while (this.pieces.length < this.emission) this.pieces.push(this.makePiece(world));
    mesh.start();
    this.draw(this.clock - params.Delay, dt, world);
    mesh.write();
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
