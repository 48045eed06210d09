// Streaks that shoot out of the middle of an effect, each one square along its direction.
import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import { clamp01, lerp } from "./colours";
import { NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { randomBetween, readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";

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
/** Streaks that start together take their colours more slowly. */
const togetherPace = 2.5;

const space = new NodeSpace();
const along = new Vector3();
const across = new Vector3();
const middle = new Vector3();
const upright: Readonly<Vector3> = new Vector3(0, 1, 0);

export class Streaks implements EffectPart {
  dead = false;
  repeats: boolean;
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly turns: boolean;
  private clock = 0;
  private streaks: Streak[] = [];

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
  ) {
    this.params = readParams(defaults, component);
    this.colours = readLifeColours(component);
    this.mesh = new QuadMesh(node, material);
    this.repeats = this.params.repeatForever;
    this.turns = this.params.localRotation.some((angle) => angle !== 0);
  }

  update(dt: number, world: EffectWorld): void {
    const { params, mesh, node } = this;
    const { Delay, Life } = params;
    const window = Math.max(0, params.EmissionTime);
    this.clock += dt;
    if (this.clock >= Life + Delay + params.EmissionTime) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.clock = 0;
      this.streaks = [];
    }
    if (this.clock < Delay) {
      mesh.clear();
      return;
    }
    while (this.streaks.length < params.Emission) this.streaks.push(this.makeStreak(window, world));
    if (this.turns) this.turnNode(dt);

    space.read(node);
    mesh.start();
    const age = this.clock - Delay;
    for (const streak of this.streaks) {
      const own = age - streak.start;
      if (window === 0) this.draw(streak, clamp01(age / Life), togetherPace, world);
      else if (own > 0 && own < Life) this.draw(streak, clamp01(own / Life), 4, world);
    }
    mesh.write();
  }

  private makeStreak(window: number, { random }: EffectWorld): Streak {
    const { localVelocity, rndVelocity, rndRadius, rndHeight, rndWidth } = this.params;
    const start = randomBetween(0, window, random);
    const [x, y, z] = localVelocity.map(
      (speed, i) => speed + randomBetween(-rndVelocity[i], rndVelocity[i], random),
    );
    return {
      start,
      direction: new Vector3(x, y, z),
      radius: randomBetween(0, rndRadius, random),
      length: randomBetween(0, rndHeight, random),
      width: randomBetween(0, rndWidth, random),
    };
  }

  private turnNode(dt: number): void {
    const [x, y, z] = this.params.localRotation;
    const turn = turnSpeed * dt;
    this.node.rotateZ(turn * z);
    this.node.rotateX(-turn * x);
    this.node.rotateY(-turn * y);
  }

  private draw(streak: Streak, part: number, pace: number, { cam }: EffectWorld): void {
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
        if (pace === togetherPace) space.toLocalDir(across);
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
    mesh.colourAt(this.colours, part, pace);
    mesh.card(middle, along.multiplyScalar(half), across);
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
