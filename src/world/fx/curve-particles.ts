// The newer particle system: every value of a particle may run along a curve over its life.

import { type Material, MathUtils, type Object3D, Vector3 } from "three";
import type { Random } from "../../core/random";
import { numberOr, type Outside, recordOr } from "../../core/read";
import { type Channels, type ColourValue, evalColour, evalValue, type Value } from "./curves";
import { NodeSpace } from "./effect-space";
import { QuadMesh } from "./mesh";
import { readParams } from "./params";
import { ColourOverLife, turnCard, ValueOverLife } from "./tables";
import type { EffectPart, EffectWorld } from "./types";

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
  return {
    rate: valueOr(given["rate"], 0),
    speed: valueOr(given["v0"], 0),
    life: valueOr(given["life"], 1),
    size: valueOr(given["size"], 1),
    turn: valueOr(given["rot"], 0),
    colour: listed<ColourValue>(given["col"]) ?? white,
    force: pushOf(given["force"]),
    drift: pushOf(given["velOL"]),
    brake: given["clamp"] ? { above: overLife(mag, 0), by: numberOr(dampen) } : null,
    turnOver: overLife(given["rotOL"], 0),
    sizeOver: overLife(given["sizeOL"], 1),
    colourOver: ColourOverLife.of(listed<ColourValue>(given["colOL"]) ?? white),
    bursts: listed<readonly (readonly [time: number, count: number])[]>(given["bursts"]) ?? [],
  };
}

// Particles lie one after the other in one list of numbers, the newest last; these are the places in each. The lot
// decides about all values over the particle's life.
const X = 0;
const Y = 1;
const Z = 2;
const VX = 3;
const VY = 4;
const VZ = 5;
const AGE = 6;
const LIFE = 7;
const SIZE = 8;
const TURN = 9;
const RED = 10;
const GREEN = 11;
const BLUE = 12;
const ALPHA = 13;
const LOT = 14;
const perParticle = 15;

const gravity = 9.81;
const standing = 0.000001;
const steepest = 89;
const tries = 32;
const wholeTurn = 2 * Math.PI;

const space = new NodeSpace();
const right = new Vector3();
const up = new Vector3();
const forward = new Vector3();
const eye = new Vector3();
const fall = new Vector3();
const place = new Vector3();
const velocity = new Vector3();
const push = new Vector3();
const along = new Vector3();
const across = new Vector3();
const level = new Vector3();
const tint: Channels = [1, 1, 1, 1];

export class CurveParticles implements EffectPart {
  emit: boolean;
  private readonly params;
  private readonly values;
  private readonly shape;
  private readonly sheet;
  private readonly frame: ValueOverLife;
  private readonly look;
  private readonly mesh;
  private clock: number;
  private loops = 0;
  private due = 0;
  /** The bursts of this cycle that have been. */
  private readonly fired = new Set<number>();
  private particles = new Float32Array(0);
  private count = 0;

  constructor(
    readonly node: Object3D,
    component: Outside,
    look: Outside,
    material: Material,
    world: Pick<EffectWorld, "scene">,
  ) {
    const { shape, uv } = recordOr(component);
    this.params = readParams(defaults, component);
    this.values = readValues(component);
    this.shape = shape ? readParams(shapeDefaults, shape) : null;
    this.sheet = readParams(sheetDefaults, uv);
    this.frame = overLife(recordOr(uv)["frame"], 0);
    this.look = look ? readParams(lookDefaults, look) : lookOfNone;
    this.emit = this.params.play;
    this.clock = -this.params.delay;
    this.mesh = new QuadMesh(this.params.local ? node : world.scene, material);
  }

  update(dt: number, world: EffectWorld): void {
    const { mesh } = this;
    space.read(this.node);
    this.clock += dt;
    if (this.emit && this.clock >= 0) this.emitParticles(dt, world.random);
    if (this.count === 0) {
      mesh.clear();
      return;
    }
    this.aim(world);
    mesh.start();
    this.moveAndDraw(dt, Math.tan(MathUtils.degToRad(world.camera.fov / 2)));
    mesh.write();
  }

  private emitParticles(dt: number, random: Random): void {
    const { len, loop, max } = this.params;
    const { rate, bursts } = this.values;
    let time = this.clock - this.loops * len;
    if (loop && time >= len) {
      this.loops += 1;
      this.fired.clear();
      time -= len;
    }
    if (time >= len) return;
    const part = time / Math.max(0.001, len);
    this.due += dt * evalValue(rate, part, random());
    for (; this.due >= 1; this.due -= 1) if (this.count < max) this.addParticle(part, random);
    for (let i = 0; i < bursts.length; i += 1) {
      const [at, count] = bursts[i];
      if (time < at || this.fired.has(i)) continue;
      this.fired.add(i);
      for (let added = 0; added < count && this.count < max; added += 1) this.addParticle(part, random);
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
      velocity.copy(place).normalize();
      if (type === 1 || type === 3) place.copy(velocity);
      place.multiplyScalar(r);
    } else if (type === 4) {
      const around = 2 * Math.PI * random();
      const out = Math.sqrt(random());
      const slope = Math.tan(MathUtils.degToRad(Math.min(steepest, angle))) * out;
      place.set(r * out * Math.cos(around), r * out * Math.sin(around), 0);
      velocity.set(slope * Math.cos(around), slope * Math.sin(around), 1).normalize();
    } else {
      const [width, height, depth] = box;
      place.set((random() - 0.5) * width, (random() - 0.5) * height, (random() - 0.5) * depth);
    }
    if (rnd) randomInBall(velocity, random).normalize();
  }

  private addParticle(part: number, random: Random): void {
    const { values } = this;
    this.findPlace(random);
    velocity.multiplyScalar(evalValue(values.speed, part, random()));
    const at = this.count * perParticle;
    if (at === this.particles.length) {
      const grown = new Float32Array(Math.max(16 * perParticle, 2 * at));
      grown.set(this.particles);
      this.particles = grown;
    }
    const { particles } = this;
    if (!this.params.local) {
      space.toWorldPoint(place);
      space.toWorldDir(velocity);
    }
    place.toArray(particles, at + X);
    velocity.toArray(particles, at + VX);
    particles[at + AGE] = 0;
    particles[at + LIFE] = Math.max(0.01, evalValue(values.life, part, random()));
    particles[at + SIZE] = evalValue(values.size, part, random());
    particles[at + TURN] = evalValue(values.turn, part, random());
    particles.set(evalColour(values.colour, part, random(), tint), at + RED);
    particles[at + LOT] = random();
    this.count += 1;
  }

  /** The camera's axes and the fall, where the particles live. */
  private aim({ cam }: EffectWorld): void {
    right.copy(cam.right);
    up.copy(cam.up);
    forward.copy(cam.forward);
    eye.copy(cam.position);
    fall.set(0, -gravity * this.params.grav, 0);
    if (!this.params.local) return;
    space.toLocalDir(right);
    space.toLocalDir(up);
    space.toLocalDir(forward);
    space.toLocalDir(fall);
    space.toLocalPoint(eye);
  }

  /** What a push adds to a particle at a part of its life, in the axes in which the particles live. */
  private pushAt({ axes: [x, y, z], isWorld }: Push, part: number, lot: number): Vector3 {
    push.set(x.at(part, lot), y.at(part, lot), z.at(part, lot));
    if (isWorld !== this.params.local) return push;
    return isWorld ? space.toLocalDir(push) : space.toWorldDir(push);
  }

  /** One walk over the list: each particle moves, moves up in the list when others have gone, and is drawn. */
  private moveAndDraw(dt: number, viewSlope: number): void {
    const { particles, values, mesh, look } = this;
    const { force, drift, brake, turnOver, sizeOver, colourOver } = values;
    const hasFrames = this.sheet.tiles[0] * this.sheet.tiles[1] > 1;
    let to = 0;
    for (let from = 0; from < this.count * perParticle; from += perParticle) {
      const age = particles[from + AGE] + dt;
      const life = particles[from + LIFE];
      if (age >= life) continue;
      const part = age / life;
      const lot = particles[from + LOT];
      velocity.x = particles[from + VX] + fall.x * dt;
      velocity.y = particles[from + VY] + fall.y * dt;
      velocity.z = particles[from + VZ] + fall.z * dt;
      if (force) velocity.addScaledVector(this.pushAt(force, part, lot), dt);
      if (brake) {
        const speed = velocity.length();
        const most = brake.above.at(part, lot);
        if (speed > most) velocity.multiplyScalar((speed - (speed - most) * brake.by) / speed);
      }
      place.x = particles[from + X] + velocity.x * dt;
      place.y = particles[from + Y] + velocity.y * dt;
      place.z = particles[from + Z] + velocity.z * dt;
      if (drift) place.addScaledVector(this.pushAt(drift, part, lot), dt);
      const turn = particles[from + TURN] + turnOver.at(part, lot) * dt;
      const size = particles[from + SIZE];
      const red = particles[from + RED];
      const green = particles[from + GREEN];
      const blue = particles[from + BLUE];
      const alpha = particles[from + ALPHA];
      particles[to + X] = place.x;
      particles[to + Y] = place.y;
      particles[to + Z] = place.z;
      particles[to + VX] = velocity.x;
      particles[to + VY] = velocity.y;
      particles[to + VZ] = velocity.z;
      particles[to + AGE] = age;
      particles[to + TURN] = turn;
      if (to !== from) {
        particles[to + LIFE] = life;
        particles[to + LOT] = lot;
        particles[to + SIZE] = size;
        particles[to + RED] = red;
        particles[to + GREEN] = green;
        particles[to + BLUE] = blue;
        particles[to + ALPHA] = alpha;
      }
      to += perParticle;

      let half = 0.5 * size * sizeOver.at(part, lot);
      if (look.maxSize > 0) half = Math.min(half, look.maxSize * place.distanceTo(eye) * viewSlope);
      if (look.mode < 1 || look.mode > 3) turnCard(half, turn / wholeTurn, right, up, along, across);
      else this.layParticle(half, turn);
      mesh.colour(
        red * colourOver.channel(0, part, lot),
        green * colourOver.channel(1, part, lot),
        blue * colourOver.channel(2, part, lot),
        alpha * colourOver.channel(3, part, lot),
      );
      if (hasFrames) this.crop(part, lot);
      mesh.card(place, along, across);
    }
    this.count = to / perParticle;
  }

  /** The half axes of a particle that doesn't just face the camera. */
  private layParticle(half: number, turn: number): void {
    const { mode, lengthScale, velocityScale } = this.look;
    if (mode === 2) {
      along.set(half, 0, 0);
      across.set(0, 0, half);
    } else if (mode === 3) {
      along
        .copy(level.set(right.x, 0, right.z))
        .normalize()
        .multiplyScalar(half);
      across.set(0, half, 0);
    } else if (mode === 1 && velocity.lengthSq() > standing) {
      const speed = velocity.length();
      across.copy(velocity).divideScalar(speed);
      along.crossVectors(across, forward).normalize().multiplyScalar(half);
      across.multiplyScalar(half * lengthScale + (speed * velocityScale) / 2);
    } else turnCard(half, turn / wholeTurn, right, up, along, across);
  }

  /** Finds the part of the picture that a particle shows. */
  private crop(part: number, lot: number): void {
    const { type, tiles, cycles, rndRow, row } = this.sheet;
    const [columns, rows] = tiles;
    const frames = type === 1 ? columns : columns * rows;
    let frame = Math.min(frames - 1, Math.floor(this.frame.at((part * cycles) % 1, lot) * frames));
    if (type === 1) frame += columns * (rndRow ? Math.floor(lot * rows) : row);
    const left = (frame % columns) / columns;
    const top = 1 - Math.floor(frame / columns) / rows;
    this.mesh.crop(left, top - 1 / rows, left + 1 / columns, top);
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
