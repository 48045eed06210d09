// The older particle system: sparks that appear in a round space, fly, age and fade. It also serves the sparkle of worn
// trinkets and the particles of maps.
import { type Material, type Object3D, Quaternion, Vector3 } from "three";
import { NodeSpace, smallestScale, worldRotation } from "./effect-space";
import { type PooledParticleMesh, QuadMesh } from "./mesh";
import { lifeColours, randomBetween, readParams } from "./params";
import { coloursOverLife, turnCard } from "./tables";
import type { EffectPart, EffectWorld, Rgba } from "./types";

const emitterDefaults = {
  emit: false,
  enabled: true,
  worldSpace: false,
  /** Bursts instead of a steady stream. */
  oneShot: false,
  minEmission: 0,
  maxEmission: 0,
  minEnergy: 1,
  maxEnergy: 1,
  minSize: 1,
  maxSize: 1,
  ellipsoid: [0, 0, 0],
  /** The part of the ellipsoid, from its middle, in which nothing appears. */
  minEmitterRange: 0,
  localVelocity: [0, 0, 0],
  worldVelocity: [0, 0, 0],
  rndVelocity: [0, 0, 0],
  rndRotation: false,
  angularVelocity: 0,
  rndAngularVelocity: 0,
};

const animatorDefaults = {
  force: [0, 0, 0],
  rndForce: [0, 0, 0],
  /** What is left of the speed after a second. */
  damping: 1,
  sizeGrow: 0,
  autodestruct: false,
  animateColor: false,
  colors: Array.from({ length: 5 }, (): Rgba => [1, 1, 1, 1]),
};

const rendererDefaults = {
  /** 3 along the flight, 4 flat, 5 upright, else facing the camera. */
  stretch: 0,
  lengthScale: 1,
  velocityScale: 0,
  uvTiles: [1, 1],
  uvCycles: 1,
};

/** The components of one emitter, as the files hold them. */
export interface SparksComponents {
  readonly emitter?: unknown;
  readonly animator?: unknown;
  readonly renderer?: unknown;
}

/** What the sparks see of the world. */
export interface SparksWorld extends Pick<EffectWorld, "cam" | "random"> {
  /** They are being drawn, so that all nodes are in their places. */
  readonly isDrawing?: boolean;
}

// Sparks lie one after the other in one list of numbers, the newest last; these are the places in each.
const X = 0;
const Y = 1;
const Z = 2;
const VX = 3;
const VY = 4;
const VZ = 5;
const SIZE = 6;
const ENERGY = 7;
const START = 8;
const TURN = 9;
const SPIN = 10;
const perSpark = 11;

const nothing = 0.0001;
const standing = 0.000001;
/** Sparks keep their angles in whole turns. */
const wholeTurn = 360;

const space = new NodeSpace();
const place = new Vector3();
const velocity = new Vector3();
const offset = new Vector3();
const right = new Vector3();
const up = new Vector3();
const forward = new Vector3();
const level = new Vector3();
const along = new Vector3();
const across = new Vector3();
const worldPlace = new Vector3();
const worldTurn = new Quaternion();
const wholeSize: Readonly<Vector3> = new Vector3(1, 1, 1);

export class Sparks implements EffectPart {
  dead = false;
  emit: boolean;
  private readonly emitter;
  private readonly animator;
  private readonly renderer;
  private readonly colours;
  private readonly mesh: QuadMesh;
  /** The node is scaled to nothing, and its sparks must not be. */
  private readonly isScaleless: boolean;
  private sparks = new Float32Array(0);
  private count = 0;
  private due = 0;
  private hasEmitted = false;

  constructor(
    readonly node: Object3D,
    components: SparksComponents,
    material: Material,
    /** Where sparks live that don't live with their node, or the mesh that they are drawn with. */
    home: { readonly scene: Object3D } | PooledParticleMesh,
  ) {
    this.emitter = readParams(emitterDefaults, components.emitter);
    this.animator = readParams(animatorDefaults, components.animator);
    this.renderer = readParams(rendererDefaults, components.renderer);
    this.colours = this.animator.animateColor ? coloursOverLife(lifeColours(this.animator.colors)) : null;
    this.emit = this.emitter.emit && this.emitter.enabled;
    if (home instanceof QuadMesh) {
      this.isScaleless = false;
      this.mesh = home;
    } else {
      node.updateWorldMatrix(true, false);
      this.isScaleless = smallestScale(node) < nothing;
      this.mesh = new QuadMesh(this.isScaleless || this.emitter.worldSpace ? home.scene : node, material);
    }
  }

  /** Drops all sparks at once. */
  forget(): void {
    this.count = 0;
    this.mesh.clear();
  }

  update(dt: number, world: SparksWorld): void {
    const { emitter, animator, mesh } = this;
    const isLocal = !emitter.worldSpace;
    if (this.emit || isLocal) space.read(this.node, world.isDrawing);
    if (this.isScaleless && isLocal) this.placeMesh();
    if (this.emit) this.emitSparks(dt, world);
    if (this.count > 0) {
      this.aim(world, isLocal);
      mesh.start();
      this.moveAndDraw(dt, world);
      mesh.write();
    } else mesh.clear();
    if (this.count > 0 || !animator.autodestruct || !this.hasEmitted || (this.emit && !emitter.oneShot))
      return;
    this.dead = true;
    mesh.dispose();
  }

  /** The camera's axes where the sparks live. */
  private aim({ cam }: SparksWorld, isLocal: boolean): void {
    right.copy(cam.right);
    up.copy(cam.up);
    forward.copy(cam.forward);
    if (!isLocal) return;
    space.toLocalDir(right);
    space.toLocalDir(up);
    space.toLocalDir(forward);
  }

  private placeMesh(): void {
    const { mesh } = this.mesh;
    worldPlace.setFromMatrixPosition(this.node.matrixWorld);
    mesh.matrix.compose(worldPlace, worldRotation(this.node, worldTurn), wholeSize);
    mesh.matrixWorldNeedsUpdate = true;
  }

  private emitSparks(dt: number, { random }: SparksWorld): void {
    const { oneShot, minEmission, maxEmission } = this.emitter;
    if (oneShot) {
      if (!this.hasEmitted || this.count === 0)
        for (let i = Math.round(randomBetween(minEmission, maxEmission, random)); i > 0; i -= 1)
          this.addSpark(random);
    } else {
      this.due += dt * randomBetween(minEmission, maxEmission, random);
      for (; this.due >= 1; this.due -= 1) this.addSpark(random);
    }
    this.hasEmitted = true;
  }

  private addSpark(random: EffectWorld["random"]): void {
    const { emitter } = this;
    const either = (): number => 2 * random() - 1;
    offset.set(either(), either(), either());
    const length = Math.min(1, offset.length());
    offset.normalize().multiplyScalar(emitter.minEmitterRange + (1 - emitter.minEmitterRange) * length);
    const [width, height, depth] = emitter.ellipsoid;
    offset.set(offset.x * width, offset.y * height, offset.z * depth);

    const [vx, vy, vz] = emitter.localVelocity;
    const [rx, ry, rz] = emitter.rndVelocity;
    velocity.set(vx + either() * rx, vy + either() * ry, vz + either() * rz);
    const [wx, wy, wz] = emitter.worldVelocity;
    space.toWorldDir(velocity).add(place.set(wx, wy, wz));
    const energy = randomBetween(emitter.minEnergy, emitter.maxEnergy, random);
    if (!emitter.worldSpace) {
      place.copy(offset);
      space.toLocalDir(velocity);
    } else if (this.isScaleless) place.copy(space.toWorldDir(offset)).add(space.position);
    else place.copy(space.toWorldPoint(offset));

    const at = this.count * perSpark;
    if (at === this.sparks.length) {
      const grown = new Float32Array(Math.max(16 * perSpark, 2 * at));
      grown.set(this.sparks);
      this.sparks = grown;
    }
    const { sparks } = this;
    place.toArray(sparks, at + X);
    velocity.toArray(sparks, at + VX);
    sparks[at + SIZE] = randomBetween(emitter.minSize, emitter.maxSize, random);
    sparks[at + ENERGY] = sparks[at + START] = energy;
    sparks[at + TURN] = emitter.rndRotation ? random() : 0;
    sparks[at + SPIN] = (emitter.angularVelocity + either() * emitter.rndAngularVelocity) / wholeTurn;
    this.count += 1;
  }

  /** One walk over the list: each spark moves, moves up in the list when others have gone, and is drawn. */
  private moveAndDraw(dt: number, { random }: SparksWorld): void {
    const { sparks, mesh, colours, animator, renderer } = this;
    const [fx, fy, fz] = animator.force;
    const [rx, ry, rz] = animator.rndForce;
    const isPushed = rx !== 0 || ry !== 0 || rz !== 0;
    const kept = animator.damping ** dt;
    const growth = 1 + animator.sizeGrow * dt;
    const [columns, rows] = renderer.uvTiles;
    const frames = columns * rows;
    const isFacing = renderer.stretch < 3 || renderer.stretch > 5;
    let to = 0;
    if (!colours) mesh.colour(1, 1, 1, 1);
    for (let from = 0; from < this.count * perSpark; from += perSpark) {
      const energy = sparks[from + ENERGY] - dt;
      if (energy <= 0) continue;
      let vx = sparks[from + VX] + fx * dt;
      let vy = sparks[from + VY] + fy * dt;
      let vz = sparks[from + VZ] + fz * dt;
      if (isPushed) {
        vx += (2 * random() - 1) * rx * dt;
        vy += (2 * random() - 1) * ry * dt;
        vz += (2 * random() - 1) * rz * dt;
      }
      vx *= kept;
      vy *= kept;
      vz *= kept;
      const x = sparks[from + X] + vx * dt;
      const y = sparks[from + Y] + vy * dt;
      const z = sparks[from + Z] + vz * dt;
      const size = sparks[from + SIZE] * growth;
      const start = sparks[from + START];
      const spin = sparks[from + SPIN];
      const turn = sparks[from + TURN] + spin * dt;
      sparks[to + X] = x;
      sparks[to + Y] = y;
      sparks[to + Z] = z;
      sparks[to + VX] = vx;
      sparks[to + VY] = vy;
      sparks[to + VZ] = vz;
      sparks[to + SIZE] = size;
      sparks[to + ENERGY] = energy;
      sparks[to + START] = start;
      sparks[to + TURN] = turn;
      sparks[to + SPIN] = spin;
      to += perSpark;

      const part = 1 - energy / start;
      if (colours) mesh.shade(colours, part);
      if (frames > 1) {
        const frame = Math.floor(part * renderer.uvCycles * frames) % frames;
        const left = (frame % columns) / columns;
        const top = 1 - Math.floor(frame / columns) / rows;
        mesh.crop(left, top - 1 / rows, left + 1 / columns, top);
      }
      place.set(x, y, z);
      const half = size / 2;
      if (isFacing || !this.stretch(half, vx, vy, vz)) turnCard(half, turn, right, up, along, across);
      mesh.card(place, along, across);
    }
    this.count = to / perSpark;
  }

  /** Finds the half axes of a spark that doesn't face the camera; false for one that stands still. */
  private stretch(half: number, vx: number, vy: number, vz: number): boolean {
    const { stretch, lengthScale, velocityScale } = this.renderer;
    if (stretch === 4) {
      along.set(half, 0, 0);
      across.set(0, 0, half);
      return true;
    }
    if (stretch === 5) {
      along
        .copy(level.set(right.x, 0, right.z))
        .normalize()
        .multiplyScalar(half);
      across.set(0, half, 0);
      return true;
    }
    velocity.set(vx, vy, vz);
    if (velocity.lengthSq() <= standing) return false;
    const length = half * lengthScale + (velocity.length() * velocityScale) / 2;
    along.copy(velocity).addScaledVector(forward, -velocity.dot(forward));
    if (along.lengthSq() < 1e-8) along.copy(up);
    along.normalize();
    across.crossVectors(along, forward).normalize().multiplyScalar(half);
    along.multiplyScalar(length);
    return true;
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
