// What moving things leave behind: a ribbon across their up axis, and a simpler one that faces the camera.

import { type Material, type Object3D, Vector3 } from "three";
import { clamp01, lerp } from "../../core/numbers";
import { NodeSpace } from "./effect-space";
import { StripMesh } from "./mesh";
import { lifeColours, readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";
import { readVector, writeVector } from "./vectors";
import { TIME, Wake } from "./wake";

// The numbers of a place where the thing has been, behind its time. Only ribbons have the last two.
const PLACE = 1;
const perPoint = 4;
const UP = 4;
/** How far along the ribbon. */
const U = 7;
/**
 * Time, place, up and way make 1 + 3 + 3 + 1 numbers. The buffer for smoothing is sized by this,
 * the larger of the two records.
 */
const perSection = 8;

/**
 * These are shared by all ribbons and trails, so their values hold only within one update, which
 * has to read its node into the space first.
 */
const space = new NodeSpace();
const place = new Vector3();
const below = new Vector3();
const above = new Vector3();
const shift = new Vector3();
const side = new Vector3();

/** From the newest place of a wake to where the node is now. */
const distanceGone = ({ data, start, end }: Wake, perPlace: number): number =>
  start === end
    ? Number.POSITIVE_INFINITY
    : readVector(data, end - perPlace + PLACE, place).distanceTo(space.position);

/** Seconds between two records of a wake at which no corner is seen. */
const finestStep = 0.02;
/** The last three places: a frame apart, or nearly so. */
const curve = new Float64Array(3 * perSection);

/** On a slow page, more records before the newest, on the curve through the last three frames. */
function smooth(wake: Wake, perPlace: number): void {
  const { data, start, end } = wake;
  const newest = end - perPlace;
  const last = newest - perPlace;
  // A curve needs three records. With fewer, the way stays straight.
  if (last <= start) return;
  const seconds = data[newest + TIME] - data[last + TIME];
  // A frame of 0.1 seconds gives about five steps, and 0.16 or more gives eight. Under 0.04 there
  // is nothing to add.
  const steps = Math.min(8, Math.floor(seconds / finestStep));
  if (steps < 2) return;
  // Between that frame and the one before it lie such records, too.
  let first = last - perPlace;
  // Goes back over records that were put in earlier, until the gap is about as long as the newest
  // frame or the wake ends.
  while (first > start && data[last + TIME] - data[first + TIME] < 0.9 * seconds) first -= perPlace;
  // The earlier gap measured in newest frames: on the curve the three places stand at -back, 0 and
  // 1. A gap much shorter than the frame would give the oldest place too much weight, so below a
  // half nothing is added.
  const back = (data[last + TIME] - data[first + TIME]) / seconds;
  if (back < 0.5) return;
  // Copied first, because the first step overwrites the newest record.
  for (let i = 0; i < perPlace; i += 1) {
    curve[i] = data[first + i];
    curve[perPlace + i] = data[last + i];
    curve[2 * perPlace + i] = data[newest + i];
  }
  // The first step takes the newest record's slot and the others follow behind it, so times keep
  // rising. The last has part 1 and weights 0, 0 and 1, which puts the newest place back
  // unchanged.
  for (let step = 1; step <= steps; step += 1) {
    const at = step === 1 ? newest : wake.add(0);
    const part = step / steps;
    // The weights of a parabola through three points; they add up to 1. Half way between frames of
    // equal length they are -0.125, 0.75 and 0.375. Times run through the same sums and come out
    // evenly spaced.
    const a = (part * (part - 1)) / (back * (back + 1));
    const b = ((part + back) * (1 - part)) / back;
    const c = ((part + back) * part) / (1 + back);
    for (let i = 0; i < perPlace; i += 1)
      wake.data[at + i] = a * curve[i] + b * curve[perPlace + i] + c * curve[2 * perPlace + i];
  }
}

const ribbonDefaults = {
  life: 1,
  isTimer: false,
  delay: 0,
  easeIn: 0,
  easeMiddle: 0,
  easeOut: 0,
  minDistance: 0,
  alwaysUp: false,
  uvHeight: 1,
  worldVelocity: 0,
  localVelocity: 0,
  startWidth: 0,
  endWidth: 0,
  /** 0: the picture is laid over the ribbon's life, else along its way. */
  TrailEmitterMode: 0,
};

/**
 * Records where the node has been in the wake and builds the strip anew from it in the node's own
 * space, so the ribbon stays behind while the node moves on.
 */
export class Ribbon implements EffectPart {
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly start: number;
  private readonly wake = new Wake(perSection);
  private stopped = false;

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
    world: EffectWorld,
  ) {
    this.params = readParams(ribbonDefaults, component);
    this.colours = readLifeColours(component);
    this.mesh = new StripMesh(node, material);
    // The timer's delay counts from here, not from the first update.
    this.start = world.time;
  }

  update(_dt: number, { time }: EffectWorld): void {
    if (this.stopped) return;
    const { params, mesh, wake } = this;
    space.read(this.node);
    // Comes before the new place is recorded: if this empties the wake, the distance gone is
    // infinite, and even a node at rest gets a fresh start.
    wake.forget(time - params.life);
    if (this.isOpen(time)) this.extend(time);
    if (wake.count < 2 && params.worldVelocity === 0) {
      mesh.clear();
      return;
    }
    mesh.start();
    for (let at = wake.end - perSection; at >= wake.start; at -= perSection) this.draw(at, time);
    mesh.joinLast(wake.count);
    mesh.write();
  }

  /**
   * Tells whether places are still recorded, and also marks the end of the timer. With a delay of
   * 1, easeIn 0.5, easeMiddle 2 and easeOut 0.5, it records from 1 to 3.5 seconds and stops
   * updating after 4.
   */
  private isOpen(time: number): boolean {
    const { isTimer, delay, easeIn, easeMiddle, easeOut } = this.params;
    if (!isTimer) return true;
    const since = time - this.start - delay;
    if (since > easeIn + easeMiddle + easeOut) this.stopped = true;
    return since >= 0 && since < easeIn + easeMiddle;
  }

  private extend(time: number): void {
    const { minDistance, uvHeight, alwaysUp } = this.params;
    const { wake } = this;
    // Measured before the new record is added, which would otherwise be the newest itself.
    const gone = distanceGone(wake, perSection);
    if (gone <= minDistance) return;
    const at = wake.add(time);
    writeVector(space.position, wake.data, at + PLACE);
    writeVector(alwaysUp ? skyward : space.up, wake.data, at + UP);
    // Adds to the way of the record before; with a uvHeight of 0.5, one unit gone adds 2. The
    // first record has none before it and an infinite distance, so it starts at 0.
    wake.data[at + U] = at > wake.start ? wake.data[at - perSection + U] + gone / (uvHeight || 1) : 0;
    smooth(wake, perSection);
  }

  private draw(at: number, time: number): void {
    const { params, mesh, colours } = this;
    const { data } = this.wake;
    const age = time - data[at + TIME];
    const part = clamp01(age / params.life);
    const half = 0.5 * lerp(params.startWidth, params.endWidth, part);
    readVector(data, at + UP, side);
    // The drift is reckoned from the age each time and the record stays as it was. It needs the
    // side at its recorded length, before that is scaled to half the width.
    readVector(data, at + PLACE, place).addScaledVector(side, age * params.localVelocity);
    place.y += age * params.worldVelocity;
    side.multiplyScalar(half);
    below.subVectors(place, side);
    above.addVectors(place, side);
    // The file's four colours stand at thirds.
    const third = part < 0.33 ? 0 : part < 0.66 ? 1 : 2;
    // Turns thirds into the quarters at which the mesh's five colours stand: a part of 0.5 gives
    // (1 + 0.51) / 4, about 0.38. At the end of life the clamp holds it at 0.75, the fourth
    // colour.
    mesh.colourAt(colours, (third + clamp01(3 * (part - 0.33 * third))) / 4);
    mesh.pair(
      space.toLocalPoint(below),
      space.toLocalPoint(above),
      params.TrailEmitterMode === 0 ? part * params.uvHeight : data[at + U],
    );
  }

  dispose(): void {
    this.mesh.dispose();
  }
}

const skyward: Readonly<Vector3> = new Vector3(0, 1, 0);

const trailDefaults = {
  time: 1,
  minVertexDistance: 0.1,
  startWidth: 0,
  endWidth: 0,
  colors: [
    [1, 1, 1, 1],
    [1, 1, 1, 1],
    [1, 1, 1, 1],
    [1, 1, 1, 1],
    [1, 1, 1, 0],
  ] as [number, number, number, number][],
};

/**
 * Records places without a direction. The width is worked out in each update from the way and the
 * camera, so old pieces turn along with the view.
 */
export class MotionTrail implements EffectPart {
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly wake = new Wake(perPoint);

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
  ) {
    this.params = readParams(trailDefaults, component);
    this.colours = lifeColours(this.params.colors);
    this.mesh = new StripMesh(node, material);
  }

  update(_dt: number, { time, cam }: EffectWorld): void {
    const { params, mesh, wake } = this;
    space.read(this.node);
    wake.forget(time - params.time);
    // A least distance of 0 counts as 0.1.
    if (distanceGone(wake, perPoint) > (params.minVertexDistance || 0.1)) {
      const at = wake.add(time);
      writeVector(space.position, wake.data, at + PLACE);
      smooth(wake, perPoint);
    }
    if (wake.count < 2) {
      mesh.clear();
      return;
    }
    mesh.start();
    const { data, start } = wake;
    const newest = wake.end - perPoint;
    for (let at = newest; at >= start; at -= perPoint) {
      const part = clamp01((time - data[at + TIME]) / params.time);
      readVector(data, at + PLACE, place);
      // The way at a place runs from its older neighbour to its newer one. At either end the place
      // itself stands in for the neighbour it lacks.
      readVector(data, Math.min(newest, at + perPoint) + PLACE, side);
      side.sub(readVector(data, Math.max(start, at - perPoint) + PLACE, shift));
      // The older neighbour is used up by now, so its vector can take the line to the camera.
      // Where the way points straight at the camera, the product is zero and so is the width.
      side.cross(shift.subVectors(cam.position, place)).normalize();
      side.multiplyScalar(0.5 * lerp(params.startWidth, params.endWidth, part));
      mesh.colourAt(this.colours, part);
      mesh.pair(
        space.toLocalPoint(below.subVectors(place, side)),
        space.toLocalPoint(above.addVectors(place, side)),
        part,
      );
    }
    mesh.joinLast(wake.count);
    mesh.write();
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
