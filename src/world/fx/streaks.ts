// Streaks that shoot out of the middle of an effect, each one square along its direction.

import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import { clamp01, lerp } from "../../core/numbers";
import { randomFloat } from "../../core/random";
import { type CameraFrame, NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";

const defaults = {
  Delay: 0,
  Life: 1,
  Emission: 1,
  EmissionTime: 0,
  repeatForever: false,
  localVelocity: [0, 0, 0],
  rndVelocity: [0, 0, 0],
  rndRadius: 0,
  rndHeight: 0,
  rndWidth: 0,
  localRotation: [0, 0, 0],
  startRadius: 0,
  endRadius: 0,
  startWidth: 0,
  endWidth: 0,
  startHeight: 0,
  endHeight: 0,
  /** What the width runs along: 1 the node's up, 2 across it, 3 across the view, 4 up from the line, else level. */
  lineEmitterMode: 0,
};

interface Streak {
  readonly start: number;
  readonly direction: Vector3;
  readonly radius: number;
  readonly length: number;
  readonly width: number;
}

/** How far a node with a rotation of 1 turns in a second. */
const turnSpeed = MathUtils.degToRad(115);
/** How fast they run through their colours: more slowly when they start together. */
const togetherPace = 2.5;
const usualPace = 4;

const space = new NodeSpace();
const along = new Vector3();
const across = new Vector3();
const middle = new Vector3();
const upright: Readonly<Vector3> = new Vector3(0, 1, 0);

export class Streaks extends TimedShape<Streak, typeof defaults, QuadMesh> {
  protected readonly emission = this.params.Emission;
  protected readonly window = this.params.EmissionTime;
  private readonly turns = this.params.localRotation.some((angle) => angle !== 0);
  /** All start at once, and share one age. */
  private readonly together = this.params.EmissionTime <= 0;

  constructor(node: Object3D, component: unknown, material: Material) {
    super(node, component, readParams(defaults, component), new QuadMesh(node, material));
  }

  protected draw(time: number, dt: number, { cam }: EffectWorld): void {
    const { Life } = this.params;
    if (this.turns) this.turnNode(dt);
    space.read(this.node);
    for (const streak of this.pieces) {
      const age = time - streak.start;
      if (this.together || (age > 0 && age < Life)) this.drawStreak(streak, clamp01(age / Life), cam);
    }
  }

  protected makePiece({ random }: EffectWorld): Streak {
    const { localVelocity, rndVelocity, rndRadius, rndHeight, rndWidth } = this.params;
    return {
      start: randomFloat(0, Math.max(0, this.window), random),
      direction: randomAround(localVelocity, rndVelocity, random),
      radius: randomFloat(0, rndRadius, random),
      length: randomFloat(0, rndHeight, random),
      width: randomFloat(0, rndWidth, random),
    };
  }

  private turnNode(dt: number): void {
    const [x, y, z] = this.params.localRotation;
    const turn = turnSpeed * dt;
    this.node.rotateZ(turn * z);
    this.node.rotateX(-turn * x);
    this.node.rotateY(-turn * y);
  }

  private drawStreak(streak: Streak, part: number, cam: CameraFrame): void {
    const { params, mesh } = this;
    const { direction } = streak;
    const from = lerp(params.startRadius, params.endRadius, part) + streak.radius;
    const width = 0.5 * lerp(params.startWidth, params.endWidth, part) + streak.width;
    const half = (lerp(params.startHeight, params.endHeight, part) + streak.length) / 2;
    along.copy(direction).normalize();
    switch (params.lineEmitterMode) {
      case 1:
        across.copy(space.up);
        break;
      case 2:
        across.crossVectors(space.up, middle.set(along.x, 0, along.z)).normalize();
        break;
      case 3:
        across.crossVectors(cam.forward, direction).normalize();
        if (this.together) space.toLocalDir(across);
        break;
      case 4:
        across.copy(upright);
        break;
      default:
        across.crossVectors(upright, direction).normalize();
    }
    across.multiplyScalar(width);
    middle.copy(along).multiplyScalar(from + half);
    if (params.lineEmitterMode === 4) middle.add(across.multiplyScalar(0.5));
    mesh.colourAt(this.colours, part, this.together ? togetherPace : usualPace);
    mesh.card(middle, along.multiplyScalar(half), across);
  }
}
