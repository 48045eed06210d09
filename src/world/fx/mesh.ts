// Meshes that are written anew in every frame: squares for particles, strips for rings, ribbons and bolts. Their buffers
// grow when needed, and each mesh is one draw call. Points are in effect space, relative to the parent.

import { Box3, BufferGeometry, type Material, Mesh, Object3D, Vector3 } from "three";
import { linearChannel } from "./colours";
import type { LifeColours } from "./params";
import {
  type BufferPool,
  fewestVertices,
  ParticleBuffer,
  perVertex,
  quadBuffers,
  quadIndex,
  stripBuffers,
} from "./particle-buffers";
import { type LifeTable, lifeSteps } from "./tables";

/** After everything solid, and after the glass of prefabs. */
const particleOrder = 3;
const perQuad = 4 * perVertex;

/** Steps of a life that no eye tells apart. */
const fineSteps = 2 ** 20;

const noGeometry = new BufferGeometry();
const noData = new Float32Array(0);
const origin: Readonly<Vector3> = new Vector3();
/** The colour of what is written next, in linear light. Meshes are written one after the other. */
const ink = Float32Array.of(1, 1, 1, 1);

const noBox = new Box3();

/** Its buffer holds what earlier emitters wrote, and goes on to later ones: no box counts it, and no copy keeps it. */
class Particles extends Mesh<BufferGeometry, Material> {
  readonly boundingBox = noBox;

  override getVertexPosition(_index: number, target: Vector3): Vector3 {
    return target.set(0, 0, 0);
  }

  override clone(): this {
    return new Object3D() as this;
  }
}

export abstract class ParticleMesh {
  readonly mesh: Mesh<BufferGeometry, Material>;
  /** Vertices written since `start`. */
  count = 0;
  protected data: Float32Array = noData;
  protected buffer: ParticleBuffer | null = null;
  /** The indices that are drawn; -1 when the geometry is yet to be told. */
  private shown = 0;
  private readonly middle: Readonly<Vector3>;

  /** `emitter` is where the particles come from, when that isn't the node that they live with. */
  constructor(
    private readonly pool: BufferPool,
    parent: Object3D,
    material: Material,
    emitter = parent,
  ) {
    this.middle = emitter === parent ? origin : emitter.getWorldPosition(new Vector3());
    this.mesh = new Particles(noGeometry, material);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = particleOrder;
    this.mesh.matrixAutoUpdate = false;
    this.mesh.matrixWorldNeedsUpdate = true;
    this.mesh.visible = false;
    parent.add(this.mesh);
  }

  /** Begins a new frame. */
  start(): void {
    this.count = 0;
  }

  /** Sets the colour of what follows. */
  colour(r: number, g: number, b: number, a: number): void {
    ink[0] = linearChannel(r);
    ink[1] = linearChannel(g);
    ink[2] = linearChannel(b);
    ink[3] = a;
  }

  /** Sets the colour of what follows to that of a part of the life, from a table of linear colours. */
  shade(table: LifeTable, part: number): void {
    const at = ((part * lifeSteps) | 0) * 4;
    ink[0] = table[at];
    ink[1] = table[at + 1];
    ink[2] = table[at + 2];
    ink[3] = table[at + 3];
  }

  /** Sets the colour of what follows to that of a part of the life, from 0 to 1: from one of the five to the next. */
  colourAt(life: LifeColours, part: number): void {
    this.mix(life, (part * fineSteps) | 0);
  }

  /** Takes a whole number, since a fraction that is handed to a function of this size becomes garbage. */
  private mix(life: LifeColours, step: number): void {
    const quarters = (4 * step) / fineSteps;
    const quarter = Math.min(3, quarters | 0);
    const f = quarters - quarter;
    const from = quarter * 4;
    for (let i = 0; i < 4; i += 1) {
      const mixed = life[from + i] + (life[from + 4 + i] - life[from + i]) * f;
      ink[i] = i < 3 ? linearChannel(mixed) : mixed;
    }
  }

  /** The number of indices of what was written. */
  protected abstract indexCount(): number;

  /** Shows what was written since `start`. */
  write(): void {
    const indices = this.indexCount();
    if (indices !== this.shown) this.show(indices);
    if (indices > 0) this.buffer?.upload(this.count);
  }

  protected show(indices: number): void {
    this.shown = indices;
    this.mesh.visible = indices > 0;
    this.buffer?.geometry.setDrawRange(0, indices);
  }

  /** Shows nothing. */
  clear(): void {
    this.start();
    this.write();
  }

  dispose(): void {
    this.mesh.removeFromParent();
    if (this.buffer) this.pool.giveBack(this.buffer);
    this.buffer = null;
    this.data = noData;
    this.mesh.geometry = noGeometry;
  }

  /** Doubles the room. An emitter that never shows anything never takes any. */
  protected grow(): void {
    const before = this.buffer;
    this.use(this.pool.take(before ? 2 * before.vertices : fewestVertices, this.middle));
    if (before) this.pool.giveBack(before);
  }

  /** Goes on in a larger buffer. */
  protected use(buffer: ParticleBuffer): void {
    buffer.data.set(this.data);
    this.buffer = buffer;
    this.data = buffer.data;
    this.mesh.geometry = buffer.geometry;
    this.shown = -1;
  }
}

export class QuadMesh extends ParticleMesh {
  /** Most show their whole picture all the time. */
  private hasFrames = false;
  private left = 0;
  private bottom = 0;
  private right = 1;
  private top = 1;

  constructor(parent: Object3D, material: Material, emitter = parent) {
    super(quadBuffers, parent, material, emitter);
  }

  /** Makes room for one more square; false when there is none. */
  protected makeRoom(): boolean {
    this.grow();
    return true;
  }

  protected override use(buffer: ParticleBuffer): void {
    const before = this.data.length;
    super.use(buffer);
    for (let at = before; at < this.data.length; at += perQuad) this.crop(at);
  }

  /** Writes which part of the picture is on a square. */
  private crop(at: number): void {
    const { data, left, bottom, right, top } = this;
    data[at + 7] = data[at + perVertex + 7] = left;
    data[at + 2 * perVertex + 7] = data[at + 3 * perVertex + 7] = right;
    data[at + 8] = data[at + 2 * perVertex + 8] = bottom;
    data[at + perVertex + 8] = data[at + 3 * perVertex + 8] = top;
  }

  /** Sets which of the frames of the picture is on what follows; they run row by row from the top. */
  showFrame(frame: number, columns: number, rows: number): void {
    this.hasFrames = true;
    this.left = (frame % columns) / columns;
    this.right = this.left + 1 / columns;
    this.top = 1 - Math.floor(frame / columns) / rows;
    this.bottom = this.top - 1 / rows;
  }

  /**
   * A square by its middle and two half axes. On the picture the first axis runs from left to right, the second from
   * bottom to top. Vectors instead of numbers, since numbers that are handed over here would all become garbage.
   */
  card(middle: Vector3, across: Vector3, up: Vector3): void {
    let at = this.count * perVertex;
    if (at + perQuad > this.data.length && !this.makeRoom()) return;
    const { data } = this;
    if (this.hasFrames) this.crop(at);
    const { x, y, z } = middle;
    const { x: ex, y: ey, z: ez } = across;
    const { x: tx, y: ty, z: tz } = up;
    const r = ink[0];
    const g = ink[1];
    const b = ink[2];
    const a = ink[3];
    data[at] = x - ex - tx;
    data[at + 1] = y - ey - ty;
    data[at + 2] = ez + tz - z;
    data[at + 3] = r;
    data[at + 4] = g;
    data[at + 5] = b;
    data[at + 6] = a;
    at += perVertex;
    data[at] = x - ex + tx;
    data[at + 1] = y - ey + ty;
    data[at + 2] = ez - tz - z;
    data[at + 3] = r;
    data[at + 4] = g;
    data[at + 5] = b;
    data[at + 6] = a;
    at += perVertex;
    data[at] = x + ex - tx;
    data[at + 1] = y + ey - ty;
    data[at + 2] = tz - ez - z;
    data[at + 3] = r;
    data[at + 4] = g;
    data[at + 5] = b;
    data[at + 6] = a;
    at += perVertex;
    data[at] = x + ex + tx;
    data[at + 1] = y + ey + ty;
    data[at + 2] = -ez - tz - z;
    data[at + 3] = r;
    data[at + 4] = g;
    data[at + 5] = b;
    data[at + 6] = a;
    this.count += 4;
  }

  protected indexCount(): number {
    return (this.count / 4) * 6;
  }
}

/** Pairs of points, joined to bands. */
export class StripMesh extends ParticleMesh {
  private joined = 0;
  /** Of the pair that is being written; handed on, it would become garbage. */
  private u = 0.5;

  constructor(parent: Object3D, material: Material) {
    super(stripBuffers, parent, material);
  }

  protected override use(buffer: ParticleBuffer): void {
    if (this.buffer) buffer.index.array.set(this.buffer.index.array);
    buffer.index.needsUpdate = true;
    super.use(buffer);
  }

  override start(): void {
    super.start();
    this.joined = 0;
  }

  /** Two points opposite each other, at `u` along the picture. */
  pair(first: Vector3, second: Vector3, u: number): void {
    this.u = u;
    this.addPair(first, second);
  }

  private addPair(first: Vector3, second: Vector3): void {
    if ((this.count + 2) * perVertex > this.data.length) this.grow();
    this.vertex(first, 0);
    this.vertex(second, 1);
  }

  private vertex({ x, y, z }: Vector3, v: number): void {
    const { data } = this;
    const at = this.count * perVertex;
    data[at] = x;
    data[at + 1] = y;
    data[at + 2] = -z;
    data[at + 3] = ink[0];
    data[at + 4] = ink[1];
    data[at + 5] = ink[2];
    data[at + 6] = ink[3];
    data[at + 7] = this.u;
    data[at + 8] = v;
    this.count += 1;
  }

  /** Fills the space between two pairs, by their numbers. */
  join(one: number, other: number): void {
    if (!this.buffer) return;
    const { index } = this.buffer;
    const { array } = index;
    const from = one * 2;
    const to = other * 2;
    const at = this.joined;
    this.joined += 6;
    // Most frames join the same points again.
    if (array[at] === from && array[at + 2] === to) return;
    array[at] = from;
    array[at + 1] = array[at + 4] = from + 1;
    array[at + 2] = array[at + 3] = to;
    array[at + 5] = to + 1;
    index.needsUpdate = true;
  }

  /** Joins the last so many pairs, one after the other. */
  joinLast(pairs: number): void {
    const last = this.count / 2 - 1;
    for (let pair = last - pairs + 1; pair < last; pair += 1) this.join(pair, pair + 1);
  }

  protected indexCount(): number {
    return this.joined;
  }
}

/** A fixed number of squares; what goes beyond is dropped. It ends with the model that it hangs on. */
export class PooledParticleMesh extends QuadMesh {
  private written = 0;

  constructor(parent: Object3D, material: Material, quads: number) {
    super(parent, material);
    this.use(new ParticleBuffer(quads * 4, quadIndex));
    this.mesh.geometry.setDrawRange(0, 0);
    // It stays among what is drawn while it is empty, since being drawn is what makes it move.
    this.mesh.visible = true;
    this.mesh.userData["ownGeometry"] = true;
  }

  protected override makeRoom(): boolean {
    return false;
  }

  /** Written while it is being drawn, it reaches the graphics card with the next picture. */
  protected override show(): void {}

  override write(): void {
    super.write();
    this.written = this.indexCount();
  }

  override dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
  }

  /** Shows what was written for the last picture. */
  showWritten(): void {
    this.mesh.geometry.drawRange.count = this.written;
  }
}
