// The newer particle system: every value of a particle may run along a curve over its life.

import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import type { Random } from "../../core/random";
import { numberOr, type Outside, recordOr } from "../../core/read";
import { type Channels, type ColourValue, evalColour, evalValue, type Value } from "./curves";
import { NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { readOnce, readParams } from "./params";
import {
  AGE,
  LIFE,
  ownFrom,
  ParticleList,
  ParticleView,
  SIZE,
  TURN,
  VX,
  VY,
  VZ,
  X,
  Y,
  Z,
} from "./particle-list";
import { ColourOverLife, sharedColours, ValueOverLife } from "./tables";
import type { EffectPart, EffectWorld } from "./types";
import { copyVector } from "./vectors";

/** Three values over a life, and whether they are meant in the world's axes. */
interface Push {
  readonly axes: readonly ValueOverLife[];
  readonly isWorld: boolean;
}

const defaults = {
  /** Seconds before the first emission. */
  delay: 0,
  play: true,
  /** Particles live with their node, else in the world. */
  local: false,
  /** Seconds of one cycle of emission. */
  len: 1,
  loop: false,
  max: 1000,
  grav: 0,
};

/** 0 and 2 a ball and its half, 1 and 3 their surfaces, 4 a cone, 5 a box. */
const shapeDefaults = { type: 0, r: 0, angle: 0, box: [0, 0, 0], rnd: false };
const sheetDefaults = { type: 0, tiles: [1, 1], cycles: 1, rndRow: false, row: 0 };
/** Mode 1 along the flight, 2 flat, 3 upright, else facing the camera. A size of 0 has no limit on the screen. */
const lookDefaults = { mode: 0, lengthScale: 1, velocityScale: 0, maxSize: 0 };
const lookOfNone = { mode: 0, lengthScale: 2, velocityScale: 0, maxSize: 0.5 };

const white: ColourValue = ["k", [1, 1, 1, 1]];

const valueOr = (value: Outside, fallback: Value): Value =>
  typeof value === "number" || Array.isArray(value) ? (value as Value) : fallback;

const listed = <T>(value: Outside): T | null => (Array.isArray(value) ? (value as T) : null);

const overLife = (value: Outside, fallback: Value): ValueOverLife =>
  ValueOverLife.of(valueOr(value, fallback));

function pushOf(value: Outside): Push | null {
  if (!Array.isArray(value)) return null;
  return { axes: [0, 1, 2].map((axis) => overLife(value[axis], 0)), isWorld: Boolean(value[3]) };
}

/** Everything that may run along a curve. */
function readValues(component: Outside) {
  const given = recordOr(component);
  const { mag, dampen } = recordOr(given["clamp"]);
  const colour = listed<ColourValue>(given["col"]) ?? white;
  const colourOver = listed<ColourValue>(given["colOL"]) ?? white;
  return {
    rate: valueOr(given["rate"], 0),
    speed: valueOr(given["v0"], 0),
    life: valueOr(given["life"], 1),
    size: valueOr(given["size"], 1),
    turn: valueOr(given["rot"], 0),
    colour,
    force: pushOf(given["force"]),
    drift: pushOf(given["velOL"]),
    brake: given["clamp"] ? { above: overLife(mag, 0), by: numberOr(dampen) } : null,
    turnOver: overLife(given["rotOL"], 0),
    sizeOver: overLife(given["sizeOL"], 1),
    colourOver: ColourOverLife.of(colourOver),
    shades: sharedColours(colour, colourOver),
    frame: overLife(recordOr(given["uv"])["frame"], 0),
    bursts: listed<readonly (readonly [time: number, count: number])[]>(given["bursts"]) ?? [],
  };
}

const RED = ownFrom;
const GREEN = ownFrom + 1;
const BLUE = ownFrom + 2;
const ALPHA = ownFrom + 3;
/** Decides about all values over the particle's life. */
const LOT = ownFrom + 4;
const perParticle = ownFrom + 5;

const gravity = 9.81;
const standing = 0.000001;
const steepest = 89;
const tries = 32;
const wholeTurn = 2 * Math.PI;

const space = new NodeSpace();
const view = new ParticleView();
const eye = new Vector3();
const fall = new Vector3();
const place = new Vector3();
const velocity = new Vector3();
const push = new Vector3();
const tint: Channels = [1, 1, 1, 1];

export class CurveParticles implements EffectPart {
  emit: boolean;
  private readonly params;
  private readonly values;
  private readonly shape;
  private readonly sheet;
  private readonly look;
  private readonly mesh;
  private clock: number;
  private loops = 0;
  private due = 0;
  /** The bursts of this cycle that have been. */
  private readonly fired = new Set<number>();
  private readonly particles = new ParticleList(perParticle);

  constructor(
    readonly node: Object3D,
    component: Outside,
    look: Outside,
    material: Material,
    world: Pick<EffectWorld, "scene">,
  ) {
    const { shape, uv } = recordOr(component);
    this.params = readParams(defaults, component);
    this.values = readOnce(component, readValues, () => readValues(component));
    this.shape = shape ? readParams(shapeDefaults, shape) : null;
    this.sheet = readParams(sheetDefaults, uv);
    this.look = look ? readParams(lookDefaults, look) : lookOfNone;
    this.emit = this.params.play;
    this.clock = -this.params.delay;
    this.mesh = new QuadMesh(this.params.local ? node : world.scene, material, node);
  }

  update(dt: number, world: EffectWorld): void {
    const { mesh, particles } = this;
    space.read(this.node);
    this.clock += dt;
    if (this.emit && this.clock >= 0) this.emitParticles(dt, world.random);
    mesh.start();
    if (particles.count > 0) {
      this.aim(world);
      this.moveAndDraw(dt, Math.tan(MathUtils.degToRad(world.camera.fov / 2)));
    }
    mesh.write();
  }

  private emitParticles(dt: number, random: Random): void {
    const { len, loop, max } = this.params;
    const { rate, bursts } = this.values;
    const { particles } = this;
    let time = this.clock - this.loops * len;
    if (loop && time >= len) {
      this.loops += 1;
      this.fired.clear();
      time -= len;
    }
    if (time >= len) return;
    const part = time / Math.max(0.001, len);
    this.due += dt * evalValue(rate, part, random());
    for (; this.due >= 1; this.due -= 1) if (particles.count < max) this.addParticle(part, random);
    for (let i = 0; i < bursts.length; i += 1) {
      if (time < bursts[i][0] || this.fired.has(i)) continue;
      this.fired.add(i);
      const count = bursts[i][1];
      for (let added = 0; added < count && particles.count < max; added += 1) this.addParticle(part, random);
    }
  }

  /** Finds where a particle appears, and the direction in which it leaves. */
  private findPlace(random: Random): void {
    place.set(0, 0, 0);
    velocity.set(0, 0, 1);
    if (!this.shape) return;
    const { type, r, angle, box, rnd } = this.shape;
    if (type <= 3) {
      randomInBall(place, random);
      if (type >= 2) place.z = Math.abs(place.z);
      copyVector(place, velocity).normalize();
      if (type === 1 || type === 3) copyVector(velocity, place);
      place.multiplyScalar(r);
    } else if (type === 4) {
      const around = 2 * Math.PI * random();
      const out = Math.sqrt(random());
      const slope = Math.tan(MathUtils.degToRad(Math.min(steepest, angle))) * out;
      place.set(r * out * Math.cos(around), r * out * Math.sin(around), 0);
      velocity.set(slope * Math.cos(around), slope * Math.sin(around), 1).normalize();
    } else {
      place.set((random() - 0.5) * box[0], (random() - 0.5) * box[1], (random() - 0.5) * box[2]);
    }
    if (rnd) randomInBall(velocity, random).normalize();
  }

  private addParticle(part: number, random: Random): void {
    const { values } = this;
    this.findPlace(random);
    velocity.multiplyScalar(evalValue(values.speed, part, random()));
    if (!this.params.local) {
      space.toWorldPoint(place);
      space.toWorldDir(velocity);
    }
    const life = Math.max(0.01, evalValue(values.life, part, random()));
    const at = this.particles.add(place, velocity, life);
    const { data } = this.particles;
    data[at + SIZE] = evalValue(values.size, part, random());
    data[at + TURN] = evalValue(values.turn, part, random()) / wholeTurn;
    data.set(evalColour(values.colour, part, random(), tint), at + RED);
    data[at + LOT] = random();
  }

  /** The camera's axes and the fall, where the particles live. */
  private aim({ cam }: EffectWorld): void {
    const { local, grav } = this.params;
    view.read(cam, local ? space : null);
    copyVector(cam.position, eye);
    fall.set(0, -gravity * grav, 0);
    if (!local) return;
    space.toLocalDir(fall);
    space.toLocalPoint(eye);
  }

  /** What a push adds to a particle at a part of its life, in the axes in which the particles live. */
  private pushAt({ axes, isWorld }: Push, part: number, lot: number): Vector3 {
    push.set(axes[0].at(part, lot), axes[1].at(part, lot), axes[2].at(part, lot));
    if (isWorld !== this.params.local) return push;
    return isWorld ? space.toLocalDir(push) : space.toWorldDir(push);
  }

  private moveAndDraw(dt: number, viewSlope: number): void {
    const { particles, values, mesh, look } = this;
    const { data, start, end } = particles;
    const { force, drift, brake, turnOver, sizeOver, colourOver, shades } = values;
    const turns = dt / wholeTurn;
    const hasFrames = this.sheet.tiles[0] * this.sheet.tiles[1] > 1;
    for (let at = start; at < end; at += perParticle) {
      const age = data[at + AGE] + dt;
      const life = data[at + LIFE];
      if (age >= life) {
        particles.drop(at);
        continue;
      }
      const part = age / life;
      const lot = data[at + LOT];
      velocity.x = data[at + VX] + fall.x * dt;
      velocity.y = data[at + VY] + fall.y * dt;
      velocity.z = data[at + VZ] + fall.z * dt;
      if (force) velocity.addScaledVector(this.pushAt(force, part, lot), dt);
      if (brake) {
        const speed = velocity.length();
        const most = brake.above.at(part, lot);
        if (speed > most) velocity.multiplyScalar((speed - (speed - most) * brake.by) / speed);
      }
      place.x = data[at + X] + velocity.x * dt;
      place.y = data[at + Y] + velocity.y * dt;
      place.z = data[at + Z] + velocity.z * dt;
      if (drift) place.addScaledVector(this.pushAt(drift, part, lot), dt);
      data[at + X] = place.x;
      data[at + Y] = place.y;
      data[at + Z] = place.z;
      data[at + VX] = velocity.x;
      data[at + VY] = velocity.y;
      data[at + VZ] = velocity.z;
      data[at + AGE] = age;
      const turn = data[at + TURN] + turnOver.at(part, lot) * turns;
      data[at + TURN] = turn;

      let half = 0.5 * data[at + SIZE] * sizeOver.at(part, lot);
      if (look.maxSize > 0) half = Math.min(half, look.maxSize * place.distanceTo(eye) * viewSlope);
      if (look.mode < 1 || look.mode > 3 || !this.stretch(half)) view.face(half, turn);
      if (shades) mesh.shade(shades, part);
      else
        mesh.colour(
          data[at + RED] * colourOver.channel(0, part, lot),
          data[at + GREEN] * colourOver.channel(1, part, lot),
          data[at + BLUE] * colourOver.channel(2, part, lot),
          data[at + ALPHA] * colourOver.channel(3, part, lot),
        );
      if (hasFrames) this.showFrame(part, lot);
      mesh.card(place, view.across, view.along);
    }
  }

  /** Finds the half axes of a particle that doesn't face the camera; false for one that stands still. */
  private stretch(half: number): boolean {
    const { mode, lengthScale, velocityScale } = this.look;
    if (mode === 2) view.lie(half);
    else if (mode === 3) view.stand(half);
    else {
      if (velocity.lengthSq() <= standing) return false;
      const { across, along, forward } = view;
      const speed = velocity.length();
      copyVector(velocity, along).divideScalar(speed);
      across.crossVectors(along, forward).normalize().multiplyScalar(half);
      along.multiplyScalar(half * lengthScale + (speed * velocityScale) / 2);
    }
    return true;
  }

  private showFrame(part: number, lot: number): void {
    const { type, tiles, cycles, rndRow, row } = this.sheet;
    const columns = tiles[0];
    const rows = tiles[1];
    const frames = type === 1 ? columns : columns * rows;
    let frame = Math.min(frames - 1, Math.floor(this.values.frame.at((part * cycles) % 1, lot) * frames));
    if (type === 1) frame += columns * (rndRow ? Math.floor(lot * rows) : row);
    this.mesh.showFrame(frame, columns, rows);
  }

  dispose(): void {
    this.mesh.dispose();
  }
}

/** A direction of at most length 1, all directions alike. */
function randomInBall(out: Vector3, random: Random): Vector3 {
  for (let i = 0; i < tries; i += 1) {
    out.set(2 * random() - 1, 2 * random() - 1, 2 * random() - 1);
    const length = out.lengthSq();
    if (length >= 0.000001 && length <= 1) return out;
  }
  return out.set(0, 0, 1);
}
