// Rings that grow, one after the other, each a band of segments.
import type { Material, Object3D } from "three";
import { Vector3 } from "three";
import { clamp01, lerp } from "./colours";
import { StripMesh } from "./mesh";
import { randomBetween, readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";

const defaults = {
  Delay: 0,
  Life: 1,
  Emission: 1,
  EmissionPeriod: 0,
  repeatForever: false,
  /** Segments. */
  ringTri: 3,
  localVelocity: [0, 0, 0],
  rndVelocity: [0, 0, 0],
  rndRadius: 0,
  rndHeight: 0,
  startRadius: 0,
  endRadius: 0,
  startWidth: 0,
  endWidth: 0,
  startHeight: 0,
  endHeight: 0,
  uvTile: 1,
  uvRotation: 0,
};

interface Ring {
  readonly start: number;
  readonly velocity: Vector3;
  readonly radius: number;
  readonly height: number;
}

const circles = new Map<number, Float32Array>();

/** Sine and cosine of each corner of a circle, the last of which is the first again. */
function circleOf(segments: number): Float32Array {
  let circle = circles.get(segments);
  if (!circle) {
    circle = new Float32Array(2 * segments + 2);
    for (let i = 0; i <= segments; i += 1)
      circle.set([Math.sin((2 * Math.PI * i) / segments), Math.cos((2 * Math.PI * i) / segments)], 2 * i);
    circles.set(segments, circle);
  }
  return circle;
}

const inside = new Vector3();
const outside = new Vector3();

export class Rings implements EffectPart {
  dead = false;
  repeats: boolean;
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly segments: number;
  private clock = 0;
  private rings: Ring[] = [];

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
  ) {
    this.params = readParams(defaults, component);
    this.colours = readLifeColours(component);
    this.mesh = new StripMesh(node, material);
    this.repeats = this.params.repeatForever;
    this.segments = Math.max(3, Math.floor(this.params.ringTri));
  }

  update(dt: number, world: EffectWorld): void {
    const { params, mesh } = this;
    const { Delay, Life, Emission, EmissionPeriod } = params;
    this.clock += dt;
    if (this.clock >= Life + Delay + Emission * EmissionPeriod) {
      if (!this.repeats) {
        this.dead = true;
        mesh.dispose();
        return;
      }
      this.clock = 0;
      this.rings = [];
      mesh.clear();
    }
    if (this.clock < Delay) return;
    while (this.rings.length < Emission) this.rings.push(this.makeRing(world));

    mesh.start();
    for (const ring of this.rings) {
      const age = this.clock - Delay - ring.start;
      if (age > 0 && age < Life) this.draw(ring, clamp01(age / Life), world.time);
    }
    mesh.write();
  }

  private makeRing({ random }: EffectWorld): Ring {
    const { localVelocity, rndVelocity, rndRadius, rndHeight, EmissionPeriod } = this.params;
    const [x, y, z] = localVelocity.map(
      (speed, i) => speed + randomBetween(-rndVelocity[i], rndVelocity[i], random),
    );
    return {
      start: this.rings.length * EmissionPeriod,
      velocity: new Vector3(x, y, z),
      radius: randomBetween(0, rndRadius, random),
      height: randomBetween(0, rndHeight, random),
    };
  }

  private draw(ring: Ring, part: number, time: number): void {
    const { params, mesh, segments } = this;
    const { x: scaleX, z: scaleZ } = this.node.scale;
    const inner = lerp(params.startRadius, params.endRadius, part) + ring.radius;
    const outer =
      lerp(params.startRadius + params.startWidth, params.endRadius + params.endWidth, part) + ring.radius;
    const height = lerp(params.startHeight, params.endHeight, part) + ring.height;
    const { uvTile } = params;
    const turned = uvTile * params.uvRotation * time;
    const circle = circleOf(segments);
    mesh.colourAt(this.colours, part);
    for (let i = 0; i <= segments; i += 1) {
      const x = scaleX * circle[2 * i];
      const z = scaleZ * circle[2 * i + 1];
      inside.set(x * inner, 0, z * inner).addScaledVector(ring.velocity, part);
      outside.set(x * outer, height, z * outer).addScaledVector(ring.velocity, part);
      mesh.pair(inside, outside, (i * uvTile) / segments + turned);
    }
    mesh.joinLast(segments + 1);
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
