// What both particle systems share: the list of their particles, and the way in which a particle lies before the camera.
import { Vector3 } from "three";
import type { CameraFrame, NodeSpace } from "./effect-space";
import { copyVector, writeVector } from "./vectors";

// The places of what every particle has. Each system adds its own behind them.
export const X = 0;
export const Y = 1;
export const Z = 2;
export const VX = 3;
export const VY = 4;
export const VZ = 5;
export const AGE = 6;
export const LIFE = 7;
export const SIZE = 8;
/** In whole turns. */
export const TURN = 9;
export const ownFrom = 10;

/** Particles lie one after the other in one list of numbers, the newest last. */
export class ParticleList {
  data = new Float32Array(0);
  /** The place of the oldest particle, and the place behind the newest. */
  start = 0;
  end = 0;

  constructor(private readonly perParticle: number) {}

  get count(): number {
    return (this.end - this.start) / this.perParticle;
  }

  /** Adds a particle that has just been born, and gives its place. */
  add(place: Vector3, velocity: Vector3, life: number): number {
    if (this.end === this.data.length) this.makeRoom();
    const { data, end: at } = this;
    this.end += this.perParticle;
    writeVector(place, data, at + X);
    writeVector(velocity, data, at + VX);
    data[at + AGE] = 0;
    data[at + LIFE] = life;
    return at;
  }

  private makeRoom(): void {
    const { data, start, end, perParticle } = this;
    if (2 * start < end || end === 0) this.data = new Float32Array(Math.max(16 * perParticle, 2 * end));
    this.data.set(data.subarray(start, end));
    this.start = 0;
    this.end = end - start;
  }

  /** Takes a particle out. Those before it move up, which are few, since the oldest mostly die first. */
  drop(at: number): void {
    const { data, start, perParticle } = this;
    if (at > start) data.copyWithin(start + perParticle, start, at);
    this.start += perParticle;
  }

  clear(): void {
    this.start = this.end;
  }
}

const turnSteps = 4096;
const quarterTurn = turnSteps / 4;
const sines = Float32Array.from({ length: turnSteps }, (_, i) => Math.sin((i * 2 * Math.PI) / turnSteps));

/** The camera's axes where particles live, and the half axes of the particle that is being drawn. */
export class ParticleView {
  readonly right = new Vector3();
  readonly up = new Vector3();
  readonly forward = new Vector3();
  /** From the left to the right side of its picture, and from the bottom to the top. */
  readonly across = new Vector3();
  readonly along = new Vector3();

  /** In the space of a node, or in the world. */
  read(cam: CameraFrame, space: NodeSpace | null): void {
    copyVector(cam.right, this.right);
    copyVector(cam.up, this.up);
    copyVector(cam.forward, this.forward);
    space?.toLocalDir(this.right);
    space?.toLocalDir(this.up);
    space?.toLocalDir(this.forward);
  }

  /** Towards the camera; the turn is in whole ones, to a tenth of a degree. */
  face(half: number, turn: number): void {
    const { right, up, across, along } = this;
    const step = (turn * turnSteps) | 0;
    const sin = half * sines[step & (turnSteps - 1)];
    const cos = half * sines[(step + quarterTurn) & (turnSteps - 1)];
    across.x = right.x * cos + up.x * sin;
    across.y = right.y * cos + up.y * sin;
    across.z = right.z * cos + up.z * sin;
    along.x = up.x * cos - right.x * sin;
    along.y = up.y * cos - right.y * sin;
    along.z = up.z * cos - right.z * sin;
  }

  lie(half: number): void {
    this.across.set(half, 0, 0);
    this.along.set(0, 0, half);
  }

  stand(half: number): void {
    const { x, z } = this.right;
    this.across.set(x, 0, z).normalize().multiplyScalar(half);
    this.along.set(0, half, 0);
  }
}
