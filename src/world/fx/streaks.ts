// Streaks that shoot out of the middle of an effect, each one square along its direction.

import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import type { Random } from "../../core/random";
import { willMoveByHand } from "../scene/by-hand";
import { quarterOf } from "./colours";
import { type CameraFrame, NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";
import { copyVector, readVector, writeVector } from "./vectors";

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

// The numbers of a streak. Its direction is three, and of length 1; the last three are what the lot adds.
const START = 0;
const DIRECTION = 1;
const RADIUS = 4;
const LENGTH = 5;
const WIDTH = 6;
const perStreak = 7;

/** How far a node with a rotation of 1 turns in a second. */
const turnSpeed = MathUtils.degToRad(115);

/** Those that start together get only part of the way from each colour to the next. */
function slowed(part: number): number {
  const from = quarterOf(part) / 4;
  return from + (2.5 / 4) * (part - from);
}

const space = new NodeSpace();
const direction = new Vector3();
const along = new Vector3();
const across = new Vector3();
const middle = new Vector3();
const upright: Readonly<Vector3> = new Vector3(0, 1, 0);

export class Streaks extends TimedShape<typeof defaults, QuadMesh> {
  private readonly turns = this.params.localRotation.some((angle) => angle !== 0);
  /** All start at once, and share one age. */
  private readonly together = this.params.EmissionTime <= 0;

  constructor(node: Object3D, component: unknown, material: Material) {
    const params = readParams(defaults, component);
    const cycle = { emission: params.Emission, window: params.EmissionTime, perPiece: perStreak };
    super(node, component, params, new QuadMesh(node, material), cycle);
    if (this.turns) willMoveByHand(node);
  }

  protected makePieces(random: Random): void {
    const { params, pieces } = this;
    for (let streak = 0; streak < pieces.length; streak += perStreak) {
      pieces[streak + START] = random() * Math.max(0, params.EmissionTime);
      randomAround(params.localVelocity, params.rndVelocity, random, direction);
      writeVector(direction.normalize(), pieces, streak + DIRECTION);
      pieces[streak + RADIUS] = random() * params.rndRadius;
      pieces[streak + LENGTH] = random() * params.rndHeight;
      pieces[streak + WIDTH] = random() * params.rndWidth;
    }
  }

  /** Written out, since each number that is handed to a function here would become garbage. */
  protected draw({ cam }: EffectWorld, dt: number): void {
    const { params, pieces, mesh, time, together } = this;
    const { Life, startRadius, endRadius, startWidth, endWidth, startHeight, endHeight } = params;
    const standsOnLine = params.lineEmitterMode === 4;
    if (this.turns) this.turnNode(dt);
    space.read(this.node);
    if (together) mesh.colourAt(this.colours, slowed(clamp01(time / Life)));
    for (let streak = 0; streak < pieces.length; streak += perStreak) {
      const age = time - pieces[streak + START];
      if (!together && !(age > 0 && age < Life)) continue;
      const part = clamp01(age / Life);
      const half = (startHeight + (endHeight - startHeight) * part + pieces[streak + LENGTH]) / 2;
      const out = startRadius + (endRadius - startRadius) * part + pieces[streak + RADIUS] + half;
      const width = 0.5 * (startWidth + (endWidth - startWidth) * part) + pieces[streak + WIDTH];
      const { x, y, z } = readVector(pieces, streak + DIRECTION, direction);
      this.aimWidth(cam);
      across.multiplyScalar(standsOnLine ? width / 2 : width);
      along.set(x * half, y * half, z * half);
      middle.set(x * out, y * out, z * out);
      if (standsOnLine) middle.y += across.y;
      if (!together) mesh.colourAt(this.colours, part);
      mesh.card(middle, along, across);
    }
  }

  private turnNode(dt: number): void {
    const { localRotation } = this.params;
    const turn = turnSpeed * dt;
    this.node.rotateZ(turn * localRotation[2]);
    this.node.rotateX(-turn * localRotation[0]);
    this.node.rotateY(-turn * localRotation[1]);
  }

  private aimWidth(cam: CameraFrame): void {
    const mode = this.params.lineEmitterMode;
    if (mode === 1) copyVector(space.up, across);
    else if (mode === 2) across.crossVectors(space.up, copyVector(direction, middle).setY(0));
    else if (mode === 3) across.crossVectors(cam.forward, direction);
    else if (mode === 4) across.set(0, 1, 0);
    else across.crossVectors(upright, direction);
    if (mode !== 1) across.normalize();
    if (mode === 3 && this.together) space.toLocalDir(across);
  }
}
