// Rings that grow, one after the other, each a band of segments.

import type { Material, Object3D } from "three";
import { Vector3 } from "three";
import type { Random } from "../../core/random";
import { StripMesh } from "./mesh";
import { randomAround, readParams } from "./params";
import { TimedShape } from "./timed-shape";
import type { EffectWorld } from "./types";
import { writeVector } from "./vectors";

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

// The numbers of a ring. Its velocity is three; the last two are what the lot adds.
const START = 0;
const VELOCITY = 1;
const RADIUS = 4;
const HEIGHT = 5;
const perRing = 6;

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

export class Rings extends TimedShape<typeof defaults, StripMesh> {
  private readonly segments = Math.max(3, Math.floor(this.params.ringTri));
  private readonly circle = circleOf(this.segments);

  constructor(node: Object3D, component: unknown, material: Material) {
    const params = readParams(defaults, component);
    const { Emission, EmissionPeriod } = params;
    const cycle = { emission: Emission, window: Emission * EmissionPeriod, perPiece: perRing };
    super(node, component, params, new StripMesh(node, material), cycle);
  }

  protected makePieces(random: Random): void {
    const { params, pieces } = this;
    for (let i = 0, ring = 0; ring < pieces.length; i += 1, ring += perRing) {
      pieces[ring + START] = i * params.EmissionPeriod;
      randomAround(params.localVelocity, params.rndVelocity, random, inside);
      writeVector(inside, pieces, ring + VELOCITY);
      pieces[ring + RADIUS] = random() * params.rndRadius;
      pieces[ring + HEIGHT] = random() * params.rndHeight;
    }
  }

  protected draw(world: EffectWorld): void {
    for (let ring = 0; ring < this.pieces.length; ring += perRing) {
      const age = this.time - this.pieces[ring + START];
      if (age > 0 && age < this.params.Life) this.drawRing(ring, world);
    }
  }

  private drawRing(ring: number, { time }: EffectWorld): void {
    const { params, pieces, mesh, segments, circle } = this;
    const { startRadius, endRadius, startWidth, endWidth, startHeight, endHeight, uvTile } = params;
    const { x: scaleX, z: scaleZ } = this.node.scale;
    const part = (this.time - pieces[ring + START]) / params.Life;
    const inner = startRadius + (endRadius - startRadius) * part + pieces[ring + RADIUS];
    const outer = inner + startWidth + (endWidth - startWidth) * part;
    const driftX = pieces[ring + VELOCITY] * part;
    const driftZ = pieces[ring + VELOCITY + 2] * part;
    inside.y = pieces[ring + VELOCITY + 1] * part;
    outside.y = inside.y + startHeight + (endHeight - startHeight) * part + pieces[ring + HEIGHT];
    const turned = uvTile * params.uvRotation * time;
    mesh.colourAt(this.colours, part);
    for (let i = 0; i <= segments; i += 1) {
      const x = scaleX * circle[2 * i];
      const z = scaleZ * circle[2 * i + 1];
      inside.x = x * inner + driftX;
      inside.z = z * inner + driftZ;
      outside.x = x * outer + driftX;
      outside.z = z * outer + driftZ;
      mesh.pair(inside, outside, (i * uvTile) / segments + turned);
    }
    mesh.joinLast(segments + 1);
  }
}
