// Streaks that shoot out of the middle of an effect, each one square along its direction.

import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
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
  /** Of length 1. */
  readonly direction: Vector3;
  readonly radius: number;
  readonly length: number;
  readonly width: number;
  /** How far through its life it is. Kept here, since a number that is handed to the drawing would become garbage. */
  part: number;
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
      if (!this.together && !(age > 0 && age < Life)) continue;
      streak.part = clamp01(age / Life);
      this.mesh.colourAt(this.colours, streak.part, this.together ? togetherPace : usualPace);
      this.drawStreak(streak, cam);
    }
  }

  protected makePiece({ random }: EffectWorld): Streak {
    const { localVelocity, rndVelocity, rndRadius, rndHeight, rndWidth } = this.params;
    return {
      start: randomFloat(0, Math.max(0, this.window), random),
      direction: randomAround(localVelocity, rndVelocity, random).normalize(),
      radius: randomFloat(0, rndRadius, random),
      length: randomFloat(0, rndHeight, random),
      width: randomFloat(0, rndWidth, random),
      part: 0,
    };
  }

  private turnNode(dt: number): void {
    const [x, y, z] = this.params.localRotation;
    const turn = turnSpeed * dt;
    this.node.rotateZ(turn * z);
    this.node.rotateX(-turn * x);
    this.node.rotateY(-turn * y);
  }

  private drawStreak(streak: Streak, cam: CameraFrame): void {
    const { startRadius, endRadius, startWidth, endWidth, startHeight, endHeight } = this.params;
    const { direction, part } = streak;
    const half = (startHeight + (endHeight - startHeight) * part + streak.length) / 2;
    const out = startRadius + (endRadius - startRadius) * part + streak.radius + half;
    const width = 0.5 * (startWidth + (endWidth - startWidth) * part) + streak.width;
    const standsOnLine = this.params.lineEmitterMode === 4;
    this.aimWidth(direction, cam);
    across.multiplyScalar(standsOnLine ? width / 2 : width);
    const { x, y, z } = direction;
    along.set(x * half, y * half, z * half);
    middle.set(x * out, y * out, z * out);
    if (standsOnLine) middle.add(across);
    this.mesh.card(middle, along, across);
  }

  private aimWidth(direction: Vector3, cam: CameraFrame): void {
    const mode = this.params.lineEmitterMode;
    if (mode === 1) across.copy(space.up);
    else if (mode === 2) across.crossVectors(space.up, middle.copy(direction).setY(0));
    else if (mode === 3) across.crossVectors(cam.forward, direction);
    else if (mode === 4) across.copy(upright);
    else across.crossVectors(upright, direction);
    if (mode !== 1) across.normalize();
    if (mode === 3 && this.together) space.toLocalDir(across);
  }
}
