// Bands that wind round the middle of an effect: each arm adds a point in every tick, and the points drift and fade.

import { Euler, type Material, type Object3D, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import { willMoveByHand } from "../scene/by-hand";
import { StripMesh } from "./mesh";
import { readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";
import { TIME, Wake } from "./wake";

/**
 * Colours aren't listed here; they are read from the same component by `readLifeColours`.
 * `Rotation` is in radians a second, and `Spin` in radians a life.
 */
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

// The numbers of a point, behind its time.
const X = 1;
const Z = 2;
const RADIUS = 3;
/**
 * The step from one point to the next in the wake's data, the time included.
 */
const perPoint = 4;

const inner = new Vector3();
const outer = new Vector3();

/**
 * Keeps its points in a wake, oldest first, with one point of each arm for every tick. Their
 * places are worked out anew from their age in each update, so a point stores just its direction,
 * its own extra radius and its time.
 */
export class Spiral implements EffectPart {
  dead = false;
  /**
   * Read when the last point has gone, so clearing it lets the present round finish before the
   * spiral dies.
   */
  repeats: boolean;
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly arms: number;
  private readonly rotation: Euler;
  private readonly spins: boolean;
  private start: number;
  private ticks = 0;
  private readonly points = new Wake(perPoint);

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
    // Whole arms, and at least one: 2.7 gives 2, and 0 gives 1.
    this.arms = Math.max(1, Math.floor(this.params.vortexCount));
    // The turn at the start, which `spin` keeps for axes that don't spin.
    this.rotation = new Euler().setFromQuaternion(node.quaternion, "XYZ");
    this.start = world.time;
    this.spins = this.params.Spin.some((speed) => speed !== 0);
    if (this.spins) willMoveByHand(node);
  }

  update(_dt: number, world: EffectWorld): void {
    const { params, points, mesh } = this;
    const { time } = world;
    if (time < this.start + params.Delay) return;
    // Old points go first, so that the count below can tell whether the round is over.
    points.forget(time - params.Life);
    if (this.spins) this.spin(world);
    // A tick is one update that comes after the delay. The count starts at 0 and the comparison
    // includes `length`, so there is one tick more than `length` says.
    if (this.ticks <= params.length) this.addPoints(world);
    else if (points.count === 0) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.ticks = 0;
      // A new round waits for the delay again.
      this.start = time;
    }
    mesh.start();
    this.draw(world);
    // `draw` puts the arms side by side, so the same arm's next older point is `arms` places on.
    // With two arms and four points this joins 0 with 2 and 1 with 3.
    for (let i = this.arms; i < points.count; i += 1) mesh.join(i - this.arms, i);
    mesh.write();
  }

  private addPoints({ time, random }: EffectWorld): void {
    const { params, points } = this;
    this.ticks += 1;
    for (let arm = 0; arm < this.arms; arm += 1) {
      const angle = params.Rotation * time + arm * params.vortexRadian;
      const at = points.add(time);
      // Turns the vector (1, 1) by the angle. Its length is the root of 2, so a radius of 2 lies
      // about 2.83 from the middle, and the width grows likewise.
      points.data[at + X] = Math.cos(angle) - Math.sin(angle);
      points.data[at + Z] = Math.sin(angle) + Math.cos(angle);
      points.data[at + RADIUS] = random() * params.rndRadius;
    }
  }

  private spin({ time }: EffectWorld): void {
    const { Spin, Life } = this.params;
    // The angles come from the world's time and aren't added up, so the frame rate doesn't matter.
    // Those about x and y run against their sign, the one about z with it.
    this.node.rotation.set(
      Spin[0] === 0 ? this.rotation.x : (-time * Spin[0]) / Life,
      Spin[1] === 0 ? this.rotation.y : (-time * Spin[1]) / Life,
      Spin[2] === 0 ? this.rotation.z : (time * Spin[2]) / Life,
      "XYZ",
    );
  }

  /** The newest point first. */
  private draw({ time }: EffectWorld): void {
    const { params, mesh } = this;
    const { data, start, end, count } = this.points;
    const { startRadius, endRadius, startWidth, endWidth, localVelocity, alwaysUp, UVTile } = params;
    for (let i = 1, at = end - perPoint; at >= start; i += 1, at -= perPoint) {
      const age = time - data[at + TIME];
      // A point of this very tick gets 0 without a division, which also holds for a life of 0.
      const part = age > 0 ? clamp01(age / params.Life) : 0;
      const radius = startRadius + (endRadius - startRadius) * part + data[at + RADIUS];
      // The band reaches from the inner edge by half of the width, outwards or, with `alwaysUp`,
      // upwards.
      const half = 0.5 * (startWidth + (endWidth - startWidth) * part);
      inner.x = data[at + X] * radius + localVelocity[0] * part;
      inner.y = localVelocity[1] * part;
      inner.z = data[at + Z] * radius + localVelocity[2] * part;
      outer.x = inner.x + (alwaysUp ? 0 : data[at + X] * half);
      outer.y = inner.y + (alwaysUp ? half : 0);
      outer.z = inner.z + (alwaysUp ? 0 : data[at + Z] * half);
      mesh.colourAt(this.colours, part);
      // With a UVTile of 0 the texture follows the order of the points instead of their age: four
      // points get 8, 4, 2 and 2.
      mesh.pair(inner, outer, UVTile === 0 ? Math.trunc((2 * count) / i) : part * UVTile);
    }
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
