// Bands that wind round the middle of an effect: each arm adds a point in every tick, and the points drift and fade.

import { Euler, type Material, type Object3D, Vector3 } from "three";
import { clamp01, lerp } from "../../core/numbers";
import { randomFloat } from "../../core/random";
import { StripMesh } from "./mesh";
import { readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";

const defaults = {
  Delay: 0,
  Life: 1,
  Spin: [0, 0, 0],
  /** Arms. */
  vortexCount: 1,
  /** Ticks, not seconds. */
  length: 0,
  Rotation: 0,
  /** The angle between one arm and the next. */
  vortexRadian: 0,
  rndRadius: 0,
  repeatForever: false,
  startRadius: 0,
  endRadius: 0,
  startWidth: 0,
  endWidth: 0,
  localVelocity: [0, 0, 0],
  alwaysUp: false,
  UVTile: 1,
};

interface Point {
  x: number;
  z: number;
  radius: number;
  time: number;
}

const inner = new Vector3();
const outer = new Vector3();

export class Spiral implements EffectPart {
  dead = false;
  repeats: boolean;
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly arms: number;
  private readonly rotation: Euler;
  private start: number;
  private ticks = 0;
  /** The newest first. Points that have aged out are used again. */
  private readonly points: Point[] = [];
  private readonly spare: Point[] = [];

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
    world: EffectWorld,
  ) {
    this.params = readParams(defaults, component);
    this.colours = readLifeColours(component);
    this.mesh = new StripMesh(node, material);
    this.repeats = this.params.repeatForever;
    this.arms = Math.max(1, Math.floor(this.params.vortexCount));
    this.rotation = new Euler().setFromQuaternion(node.quaternion, "XYZ");
    this.start = world.time;
  }

  update(_dt: number, { time, random }: EffectWorld): void {
    const { params, points, mesh } = this;
    if (time < this.start + params.Delay) return;
    while (points.length > 0 && points[points.length - 1].time + params.Life < time)
      this.spare.push(points.pop() as Point);
    this.spin(time);
    if (this.ticks <= params.length) {
      this.ticks += 1;
      for (let arm = 0; arm < this.arms; arm += 1) {
        const angle = params.Rotation * time + arm * params.vortexRadian;
        const point = this.spare.pop() ?? { x: 0, z: 0, radius: 0, time: 0 };
        point.x = Math.cos(angle) - Math.sin(angle);
        point.z = Math.sin(angle) + Math.cos(angle);
        point.radius = randomFloat(0, params.rndRadius, random);
        point.time = time;
        points.unshift(point);
      }
    } else if (points.length === 0) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.ticks = 0;
      this.start = time;
    }
    mesh.start();
    for (let i = 0; i < points.length; i += 1) {
      const age = time - points[i].time;
      this.draw(i, age > 0 ? clamp01(age / params.Life) : 0);
    }
    for (let i = 0; i + this.arms < points.length; i += 1) mesh.join(i, i + this.arms);
    mesh.write();
  }

  private spin(time: number): void {
    const { Spin, Life } = this.params;
    const [x, y, z] = Spin;
    if (x === 0 && y === 0 && z === 0) return;
    this.node.rotation.set(
      x === 0 ? this.rotation.x : (-time * x) / Life,
      y === 0 ? this.rotation.y : (-time * y) / Life,
      z === 0 ? this.rotation.z : (time * z) / Life,
      "XYZ",
    );
  }

  private draw(i: number, part: number): void {
    const { params, points, mesh } = this;
    const point = points[i];
    const radius = lerp(params.startRadius, params.endRadius, part) + point.radius;
    const half = 0.5 * lerp(params.startWidth, params.endWidth, part);
    const [x, y, z] = params.localVelocity;
    inner.set(point.x * radius + x * part, y * part, point.z * radius + z * part);
    outer.copy(inner);
    if (params.alwaysUp) outer.y += half;
    else {
      outer.x += point.x * half;
      outer.z += point.z * half;
    }
    mesh.colourAt(this.colours, part);
    mesh.pair(
      inner,
      outer,
      params.UVTile === 0 ? Math.trunc((2 * points.length) / (i + 1)) : part * params.UVTile,
    );
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
