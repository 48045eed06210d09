// What moving things leave behind: a ribbon across their up axis, and a simpler one that faces the camera.

import { type Material, type Object3D, Vector3 } from "three";
import { clamp01, lerp } from "../../core/numbers";
import { NodeSpace } from "./effect-space";
import { StripMesh } from "./mesh";
import { lifeColours, readLifeColours, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";

/** A place where the thing has been. */
class Section {
  readonly place = new Vector3();
  readonly up = new Vector3();
  time = 0;
  /** How far along the ribbon. */
  u = 0;
}

/** The places of the last seconds, the newest first. Those that have aged out are used again. */
class Wake {
  readonly sections: Section[] = [];
  private readonly spare: Section[] = [];

  forget(before: number): void {
    const { sections } = this;
    while (sections.length > 0 && sections[sections.length - 1].time < before)
      this.spare.push(sections.pop() as Section);
  }

  /** A new section when the newest lies farther off than the given distance. */
  extend(place: Vector3, time: number, distance: number): Section | null {
    const newest = this.sections[0];
    if (newest && newest.place.distanceTo(place) <= distance) return null;
    const section = this.spare.pop() ?? new Section();
    section.place.copy(place);
    section.time = time;
    this.sections.unshift(section);
    return section;
  }
}

const space = new NodeSpace();
const below = new Vector3();
const above = new Vector3();
const shift = new Vector3();
const side = new Vector3();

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

export class Ribbon implements EffectPart {
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly start: number;
  private readonly wake = new Wake();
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
    this.start = world.time;
  }

  update(_dt: number, { time }: EffectWorld): void {
    if (this.stopped) return;
    const { params, mesh, wake } = this;
    const { sections } = wake;
    space.read(this.node);
    wake.forget(time - params.life);
    if (this.isOpen(time)) this.extend(time);
    if (sections.length < 2 && params.worldVelocity === 0) {
      mesh.clear();
      return;
    }
    mesh.start();
    for (const section of sections) this.draw(section, time - section.time);
    mesh.joinLast(sections.length);
    mesh.write();
  }

  private isOpen(time: number): boolean {
    const { isTimer, delay, easeIn, easeMiddle, easeOut } = this.params;
    if (!isTimer) return true;
    const since = time - this.start - delay;
    if (since > easeIn + easeMiddle + easeOut) this.stopped = true;
    return since >= 0 && since < easeIn + easeMiddle;
  }

  private extend(time: number): void {
    const { minDistance, uvHeight, alwaysUp } = this.params;
    const before = this.wake.sections[0];
    const added = this.wake.extend(space.position, time, minDistance);
    if (!added) return;
    added.up.copy(alwaysUp ? skyward : space.up);
    added.u = before ? before.u + before.place.distanceTo(added.place) / (uvHeight || 1) : 0;
  }

  private draw({ place, up, u }: Section, age: number): void {
    const { params, mesh, colours } = this;
    const part = clamp01(age / params.life);
    const half = 0.5 * lerp(params.startWidth, params.endWidth, part);
    shift.copy(up).multiplyScalar(age * params.localVelocity);
    shift.y += age * params.worldVelocity;
    below.copy(place).addScaledVector(up, -half).add(shift);
    above.copy(place).addScaledVector(up, half).add(shift);
    // The file's four colours stand at thirds.
    if (part < 0.33) mesh.blend(colours, 0, 3 * part);
    else if (part < 0.66) mesh.blend(colours, 1, 3 * (part - 0.33));
    else mesh.blend(colours, 2, 3 * (part - 0.66));
    mesh.pair(
      space.toLocalPoint(below),
      space.toLocalPoint(above),
      params.TrailEmitterMode === 0 ? part * params.uvHeight : u,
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

export class MotionTrail implements EffectPart {
  private readonly params;
  private readonly colours;
  private readonly mesh;
  private readonly wake = new Wake();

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
    const { sections } = wake;
    space.read(this.node);
    wake.forget(time - params.time);
    wake.extend(space.position, time, params.minVertexDistance || 0.1);
    if (sections.length < 2) {
      mesh.clear();
      return;
    }
    mesh.start();
    for (let i = 0; i < sections.length; i += 1) {
      const { place, time: made } = sections[i];
      const part = clamp01((time - made) / params.time);
      const newer = sections[Math.max(0, i - 1)].place;
      const older = sections[Math.min(sections.length - 1, i + 1)].place;
      side.subVectors(newer, older).cross(shift.subVectors(cam.position, place)).normalize();
      side.multiplyScalar(0.5 * lerp(params.startWidth, params.endWidth, part));
      mesh.colourAt(this.colours, part);
      mesh.pair(
        space.toLocalPoint(below.subVectors(place, side)),
        space.toLocalPoint(above.addVectors(place, side)),
        part,
      );
    }
    mesh.joinLast(sections.length);
    mesh.write();
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
