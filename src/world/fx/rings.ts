// Rings that grow, one after the other, each a band of segments.

import type { Material, Object3D } from "three";
import { Vector3 } from "three";
import { clamp01, lerp } from "../../core/numbers";
import { randomFloat } from "../../core/random";
import { StripMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";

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

export class Rings extends TimedShape<Ring, typeof defaults, StripMesh> {
  protected readonly emission = this.params.Emission;
  protected readonly window = this.params.Emission * this.params.EmissionPeriod;
  private readonly segments = Math.max(3, Math.floor(this.params.ringTri));

  constructor(node: Object3D, component: unknown, material: Material) {
    super(node, component, readParams(defaults, component), new StripMesh(node, material));
  }

  protected draw(time: number, _dt: number, world: EffectWorld): void {
    const { Life } = this.params;
    for (const ring of this.pieces) {
      const age = time - ring.start;
      if (age > 0 && age < Life) this.drawRing(ring, clamp01(age / Life), world.time);
    }
  }

  protected makePiece({ random }: EffectWorld): Ring {
    const { localVelocity, rndVelocity, rndRadius, rndHeight, EmissionPeriod } = this.params;
    return {
      start: this.pieces.length * EmissionPeriod,
      velocity: randomAround(localVelocity, rndVelocity, random),
      radius: randomFloat(0, rndRadius, random),
      height: randomFloat(0, rndHeight, random),
    };
  }

  private drawRing(ring: Ring, part: number, time: number): void {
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
}
