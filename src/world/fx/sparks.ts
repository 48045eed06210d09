// The older particle system: sparks that appear in a round space, fly, age and fade. It also serves the sparkle of worn
// trinkets and the particles of maps.

import { type Material, type Object3D, Quaternion, Vector3 } from "three";
import { randomFloat } from "../../core/random";
import { NodeSpace, smallestScale, worldRotation } from "./effect-space";
import { type PooledParticleMesh, QuadMesh } from "./mesh";
import { lifeColours, randomAround, readOnce, readParams } from "./params";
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
import { coloursOverLife } from "./tables";
import type { EffectPart, EffectWorld, Rgba } from "./types";
import { copyVector, readVector } from "./vectors";

/**
 * Rates are sparks a second, energies are lives in seconds and angular velocities are degrees a
 * second. Each min and max pair is a range from which `emitSparks` or `addSpark` draws.
 */
const emitterDefaults = {
  /** It emits from the start when both are set. */
  emit: false,
  enabled: false,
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

/**
 * `force` and `rndForce` change the velocity per second. `rndForce` is drawn anew for each spark
 * in each update, up to its value in either direction.
 */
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

/**
 * `uvTiles` are the columns and rows of a picture sheet, and `uvCycles` is how often its frames
 * are run through in one life.
 */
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

/**
 * The first slot behind those that the particle list keeps for itself. `perSpark` is the step from
 * one spark to the next, so another own slot has to raise it.
 */
const SPIN = ownFrom;
const perSpark = ownFrom + 1;

/**
 * A node whose smallest scale is below this counts as scaled to nothing.
 */
const nothing = 0.0001;
/**
 * Compared with a squared speed, so it means a speed of 0.001.
 */
const standing = 0.000001;
const wholeTurn = 360;
const origin = [0, 0, 0];
const everyWay = [1, 1, 1];

/**
 * These scratch objects are shared by all sparks systems. They hold good within one update, and
 * `update` has to read `space` and `view` again before they are used.
 */
const space = new NodeSpace();
const view = new ParticleView();
const place = new Vector3();
const velocity = new Vector3();
const offset = new Vector3();
const worldPlace = new Vector3();
const worldTurn = new Quaternion();
const wholeSize: Readonly<Vector3> = new Vector3(1, 1, 1);

/**
 * One emitter with its sparks. `update` adds new sparks, moves and draws the living ones in one
 * loop, and ends the effect if it destroys itself. Positions and velocities are kept in the node's
 * space, or in the world's if `worldSpace` is set; `addSpark` and `view` must agree on that.
 */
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
  private readonly sparks = new ParticleList(perSpark);
  /**
   * The part of a spark that is owed but not yet emitted, carried from one update to the next.
   */
  private due = 0;
  /**
   * Keeps an emitter that destroys itself alive until it has been switched on for the first time.
   */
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
    const { animateColor, colors } = this.animator;
    // Null means that the colours don't change, and `moveAndDraw` then sets white once for all
    // sparks.
    this.colours = animateColor
      ? readOnce(colors, coloursOverLife, () => coloursOverLife(lifeColours(colors)))
      : null;
    this.emit = this.emitter.emit && this.emitter.enabled;
    if (home instanceof QuadMesh) {
      this.isScaleless = false;
      this.mesh = home;
    } else {
      // The parents' matrices have to be current before the scale is measured, for a scale of
      // nothing may come from any of them.
      node.updateWorldMatrix(true, false);
      this.isScaleless = smallestScale(node) < nothing;
      // A mesh below a node without scale would shrink to nothing with it. It goes into the scene
      // instead, and `placeMesh` carries it along.
      if (this.emitter.worldSpace) this.mesh = new QuadMesh(home.scene, material, node);
      else this.mesh = new QuadMesh(this.isScaleless ? home.scene : node, material);
    }
  }

  /** Drops all sparks at once. */
  forget(): void {
    // `hasEmitted` stays set, but an empty list is enough for a one-shot emitter that is still on
    // to burst again.
    this.sparks.clear();
    this.mesh.clear();
  }

  update(dt: number, world: SparksWorld): void {
    const { emitter, animator, mesh, sparks } = this;
    const isLocal = !emitter.worldSpace;
    // This comes first, since `addSpark` and `view` both depend on the node's space. Emission
    // comes before the loop, so that new sparks are moved and drawn in the same update.
    space.read(this.node, world.isDrawing);
    if (this.isScaleless && isLocal) this.placeMesh();
    if (this.emit) this.emitSparks(dt, world);
    // The mesh is started and written even without sparks, so that those of the last update don't
    // stay visible.
    mesh.start();
    if (sparks.count > 0) {
      view.read(world.cam, isLocal ? space : null);
      this.moveAndDraw(dt, world);
    }
    mesh.write();
    // A steady emitter lives on while it is on. A one-shot emitter ends here as soon as its burst
    // has faded, before the next update could start another.
    if (sparks.count > 0 || !animator.autodestruct || !this.hasEmitted || (this.emit && !emitter.oneShot))
      return;
    this.dead = true;
    mesh.dispose();
  }

  private placeMesh(): void {
    const { mesh } = this.mesh;
    this.node.updateWorldMatrix(true, false);
    worldPlace.setFromMatrixPosition(this.node.matrixWorld);
    // Takes the node's place and turn but a scale of 1, so the sparks keep their size.
    mesh.matrix.compose(worldPlace, worldRotation(this.node, worldTurn), wholeSize);
    mesh.matrixWorldNeedsUpdate = true;
  }

  private emitSparks(dt: number, { random }: SparksWorld): void {
    const { oneShot, minEmission, maxEmission } = this.emitter;
    if (oneShot) {
      // While it stays on, a one-shot emitter bursts again whenever its last spark has gone.
      if (!this.hasEmitted || this.sparks.count === 0)
        for (let i = Math.round(randomFloat(minEmission, maxEmission, random)); i > 0; i -= 1)
          this.addSpark(random);
    } else {
      // For example 0.1 s at 25 a second owes 2.5: two sparks appear now and 0.5 waits for the
      // next update.
      this.due += dt * randomFloat(minEmission, maxEmission, random);
      for (; this.due >= 1; this.due -= 1) this.addSpark(random);
    }
    this.hasEmitted = true;
  }

  private addSpark(random: EffectWorld["random"]): void {
    const { emitter } = this;
    const { ellipsoid, worldVelocity } = emitter;
    randomAround(origin, everyWay, random, offset);
    // The length is taken before normalizing and held to 1, so that points from the corners of the
    // cube land on the surface. With a minEmitterRange of 0.5, a length of 0.4 becomes 0.5 + 0.5 *
    // 0.4 = 0.7 of the ellipsoid's radius.
    const length = Math.min(1, offset.length());
    offset.normalize().multiplyScalar(emitter.minEmitterRange + (1 - emitter.minEmitterRange) * length);
    offset.multiply(readVector(ellipsoid, 0, place));

    randomAround(emitter.localVelocity, emitter.rndVelocity, random, velocity);
    // The local velocity is turned into the world so that the world velocity can be added, and the
    // sum is turned back below if the sparks live with their node.
    space.toWorldDir(velocity).add(readVector(worldVelocity, 0, place));
    const energy = randomFloat(emitter.minEnergy, emitter.maxEnergy, random);
    if (!emitter.worldSpace) space.toLocalDir(velocity);
    else if (this.isScaleless) space.toWorldDir(offset).add(space.position);
    else space.toWorldPoint(offset);

    const at = this.sparks.add(offset, velocity, energy);
    const { data } = this.sparks;
    data[at + SIZE] = randomFloat(emitter.minSize, emitter.maxSize, random);
    // Turns are counted in whole turns, not in degrees or radians: an angular velocity of 90 is
    // stored as 0.25.
    data[at + TURN] = emitter.rndRotation ? random() : 0;
    data[at + SPIN] = (emitter.angularVelocity + (2 * random() - 1) * emitter.rndAngularVelocity) / wholeTurn;
  }

  private moveAndDraw(dt: number, { random }: SparksWorld): void {
    const { sparks, mesh, colours, animator, renderer } = this;
    const { data, start, end } = sparks;
    const { x: fx, y: fy, z: fz } = readVector(animator.force, 0, offset);
    const { x: rx, y: ry, z: rz } = readVector(animator.rndForce, 0, offset);
    const isPushed = rx !== 0 || ry !== 0 || rz !== 0;
    // The power makes damping independent of the frame rate: at 0.25, two updates of half a second
    // keep 0.5 each, together 0.25.
    const kept = animator.damping ** dt;
    // Growth multiplies the present size and so compounds: a sizeGrow of 1 in ten updates of 0.1 s
    // gives 1.1 ** 10, about 2.6 times the size.
    const growth = 1 + animator.sizeGrow * dt;
    const columns = renderer.uvTiles[0];
    const rows = renderer.uvTiles[1];
    const frames = columns * rows;
    const isFacing = renderer.stretch < 3 || renderer.stretch > 5;
    if (!colours) mesh.colour(1, 1, 1, 1);
    for (let at = start; at < end; at += perSpark) {
      const age = data[at + AGE] + dt;
      const life = data[at + LIFE];
      // A spark that has reached its life is dropped undrawn, so `part` stays below 1 further
      // down. The loop doesn't look at this slot again.
      if (age >= life) {
        sparks.drop(at);
        continue;
      }
      let vx = data[at + VX] + fx * dt;
      let vy = data[at + VY] + fy * dt;
      let vz = data[at + VZ] + fz * dt;
      if (isPushed) {
        vx += (2 * random() - 1) * rx * dt;
        vy += (2 * random() - 1) * ry * dt;
        vz += (2 * random() - 1) * rz * dt;
      }
      vx *= kept;
      vy *= kept;
      vz *= kept;
      // The place moves by the new velocity, after force and damping.
      const x = data[at + X] + vx * dt;
      const y = data[at + Y] + vy * dt;
      const z = data[at + Z] + vz * dt;
      const size = data[at + SIZE] * growth;
      const turn = data[at + TURN] + data[at + SPIN] * dt;
      data[at + X] = x;
      data[at + Y] = y;
      data[at + Z] = z;
      data[at + VX] = vx;
      data[at + VY] = vy;
      data[at + VZ] = vz;
      data[at + AGE] = age;
      data[at + SIZE] = size;
      data[at + TURN] = turn;

      const part = age / life;
      if (colours) mesh.shade(colours, part);
      // With 2 by 2 tiles and 2 cycles, a part of 0.7 gives 5.6, cut to 5, and so frame 1 of the
      // second run.
      if (frames > 1) mesh.showFrame(Math.floor(part * renderer.uvCycles * frames) % frames, columns, rows);
      // `stretch` reads the flight from this shared vector, so it has to be set before the call.
      if (!isFacing) velocity.set(vx, vy, vz);
      if (isFacing || !this.stretch(size / 2)) view.face(size / 2, turn);
      place.set(x, y, z);
      mesh.card(place, view.across, view.along);
    }
  }

  /** Finds the half axes of a spark that doesn't face the camera; false for one that stands still. */
  private stretch(half: number): boolean {
    const { stretch, lengthScale, velocityScale } = this.renderer;
    if (stretch === 4) view.lie(half);
    else if (stretch === 5) view.stand(half);
    else {
      // Without a flight there is no direction to stretch along, and the caller lets the spark
      // face the camera.
      if (velocity.lengthSq() <= standing) return false;
      const { across, along, forward, up } = view;
      // Takes out the part of the flight that points along the view, leaving its direction as seen
      // on the screen. If nothing is left, because the spark flies straight along the view, the
      // camera's up stands in.
      copyVector(velocity, across).addScaledVector(forward, -velocity.dot(forward));
      if (across.lengthSq() < 1e-8) across.copy(up);
      across.normalize();
      along.crossVectors(across, forward).normalize().multiplyScalar(half);
      // The length follows the whole speed, also the part along the view. With a half of 1, a
      // lengthScale of 1, a speed of 4 and a velocityScale of 0.5 the half axis is 1 + 1 = 2.
      across.multiplyScalar(half * lengthScale + (velocity.length() * velocityScale) / 2);
    }
    return true;
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
