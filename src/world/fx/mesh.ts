// Meshes that are written anew in every frame: squares for particles, strips for rings, ribbons and bolts. Their buffers
// are kept and grow when needed, and each mesh is one draw call. Points are in effect space, relative to the parent.

import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  InterleavedBuffer,
  InterleavedBufferAttribute,
  type Material,
  Mesh,
  type Object3D,
  type Vector3,
} from "three";
import { clamp01 } from "../../core/numbers";
import { linearChannel, quarterOf } from "./colours";
import type { LifeColours } from "./params";
import { type LifeTable, lifeSteps } from "./tables";

/** After everything solid, and after the light-hearted glass of prefabs. */
const particleOrder = 3;
/** Position, colour with alpha, place in the picture. */
const perVertex = 9;
const perQuad = 4 * perVertex;
const fewestVertices = 64;

export abstract class ParticleMesh {
  readonly mesh: Mesh<BufferGeometry, Material>;
  /** Vertices written since `start`. */
  count = 0;
  protected data = new Float32Array(0);
  /** The colour of what is written next, in linear light. */
  protected readonly ink = Float32Array.of(1, 1, 1, 1);
  private buffer: InterleavedBuffer | null = null;
  private readonly changed = { start: 0, count: 0 };

  constructor(parent: Object3D, material: Material) {
    this.mesh = new Mesh(new BufferGeometry(), material);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = particleOrder;
    this.mesh.matrixAutoUpdate = false;
    this.mesh.visible = false;
    parent.add(this.mesh);
  }

  /** Begins a new frame. */
  start(): void {
    this.count = 0;
  }

  /** Sets the colour of what follows. */
  colour(r: number, g: number, b: number, a: number): void {
    const { ink } = this;
    ink[0] = linearChannel(r);
    ink[1] = linearChannel(g);
    ink[2] = linearChannel(b);
    ink[3] = a;
  }

  /** Sets the colour of what follows to that of a part of the life, from a table of linear colours. */
  shade(table: LifeTable, part: number): void {
    const { ink } = this;
    const at = ((part * lifeSteps) | 0) * 4;
    ink[0] = table[at];
    ink[1] = table[at + 1];
    ink[2] = table[at + 2];
    ink[3] = table[at + 3];
  }

  /** Sets the colour of what follows to that of a part of the life, from one of the five to the next. */
  colourAt(life: LifeColours, part: number, pace = 4): void {
    const quarter = quarterOf(part);
    this.blend(life, quarter, pace * (part - quarter / 4));
  }

  /** Sets the colour of what follows to a mixture of one of a life's colours and the next. */
  blend(life: LifeColours, first: number, part: number): void {
    const f = clamp01(part);
    const from = first * 4;
    this.colour(
      life[from] + (life[from + 4] - life[from]) * f,
      life[from + 1] + (life[from + 5] - life[from + 1]) * f,
      life[from + 2] + (life[from + 6] - life[from + 2]) * f,
      life[from + 3] + (life[from + 7] - life[from + 3]) * f,
    );
  }

  /** The number of indices of what was written. */
  protected abstract indexCount(): number;

  /** Shows what was written since `start`. */
  write(): void {
    const { buffer, changed, mesh } = this;
    mesh.visible = this.count > 0;
    mesh.geometry.setDrawRange(0, this.indexCount());
    if (this.count === 0 || !buffer) return;
    changed.count = this.count * perVertex;
    if (buffer.updateRanges.length === 0) buffer.updateRanges.push(changed);
    buffer.needsUpdate = true;
  }

  /** Shows nothing. */
  clear(): void {
    this.start();
    this.write();
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
  }

  /** Doubles the room. An emitter that never shows anything never takes any. */
  protected grow(): void {
    this.allot(Math.max(fewestVertices, (this.data.length / perVertex) * 2));
  }

  protected allot(vertices: number): void {
    const grown = new Float32Array(vertices * perVertex);
    grown.set(this.data);
    this.data = grown;
    this.buffer = new InterleavedBuffer(grown, perVertex).setUsage(DynamicDrawUsage);
    const { geometry } = this.mesh;
    // What the graphics card holds of it has the old size.
    geometry.dispose();
    geometry.setAttribute("position", new InterleavedBufferAttribute(this.buffer, 3, 0));
    geometry.setAttribute("color", new InterleavedBufferAttribute(this.buffer, 4, 3));
    geometry.setAttribute("uv", new InterleavedBufferAttribute(this.buffer, 2, 7));
    geometry.setIndex(this.indexFor(vertices));
  }

  protected abstract indexFor(vertices: number): BufferAttribute;
}

/** The triangles of squares are the same for all, so meshes of a size share them. */
const quadIndices = new Map<number, BufferAttribute>();

function quadIndex(quads: number): BufferAttribute {
  let index = quadIndices.get(quads);
  if (!index) {
    const values = new (quads > 16384 ? Uint32Array : Uint16Array)(quads * 6);
    for (let i = 0; i < quads; i += 1) {
      const first = i * 4;
      values.set([first, first + 1, first + 2, first + 2, first + 1, first + 3], i * 6);
    }
    index = new BufferAttribute(values, 1);
    quadIndices.set(quads, index);
  }
  return index;
}

export class QuadMesh extends ParticleMesh {
  /** Most show their whole picture all the time. */
  private hasFrames = false;
  private left = 0;
  private bottom = 0;
  private right = 1;
  private top = 1;

  constructor(parent: Object3D, material: Material) {
    super(parent, material);
    const { geometry } = this.mesh;
    // Whoever frees the geometry must not free what others draw with.
    geometry.addEventListener("dispose", () => geometry.setIndex(null));
  }

  /** Makes room for one more square; false when there is none. */
  protected makeRoom(): boolean {
    this.grow();
    return true;
  }

  protected override allot(vertices: number): void {
    const before = this.data.length;
    super.allot(vertices);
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
    const { data, ink } = this;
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

  protected indexFor(vertices: number): BufferAttribute {
    return quadIndex(vertices / 4);
  }
}

/** Pairs of points, joined to bands. */
export class StripMesh extends ParticleMesh {
  private joined = 0;
  private index = new BufferAttribute(new Uint16Array(0), 1);

  override start(): void {
    super.start();
    this.joined = 0;
  }

  /** Two points opposite each other, at `u` along the picture. */
  pair(first: Vector3, second: Vector3, u: number): void {
    if ((this.count + 2) * perVertex > this.data.length) this.grow();
    this.vertex(first, u, 0);
    this.vertex(second, u, 1);
  }

  private vertex({ x, y, z }: Vector3, u: number, v: number): void {
    const { data, ink } = this;
    const at = this.count * perVertex;
    data[at] = x;
    data[at + 1] = y;
    data[at + 2] = -z;
    data[at + 3] = ink[0];
    data[at + 4] = ink[1];
    data[at + 5] = ink[2];
    data[at + 6] = ink[3];
    data[at + 7] = u;
    data[at + 8] = v;
    this.count += 1;
  }

  /** Fills the space between two pairs, by their numbers. */
  join(one: number, other: number): void {
    const from = one * 2;
    const to = other * 2;
    this.corner(from);
    this.corner(from + 1);
    this.corner(to);
    this.corner(to);
    this.corner(from + 1);
    this.corner(to + 1);
  }

  /** Joins the last so many pairs, one after the other. */
  joinLast(pairs: number): void {
    const last = this.count / 2 - 1;
    for (let pair = last - pairs + 1; pair < last; pair += 1) this.join(pair, pair + 1);
  }

  private corner(vertex: number): void {
    const { index, joined } = this;
    // Most frames join the same points again.
    if (index.array[joined] !== vertex) {
      index.array[joined] = vertex;
      index.needsUpdate = true;
    }
    this.joined += 1;
  }

  protected indexCount(): number {
    return this.joined;
  }

  /** Every pair is joined to one other at most. */
  protected indexFor(vertices: number): BufferAttribute {
    const values = new (vertices > 65536 ? Uint32Array : Uint16Array)(vertices * 3);
    values.set(this.index.array);
    this.index = new BufferAttribute(values, 1).setUsage(DynamicDrawUsage);
    return this.index;
  }
}

/** A fixed number of squares; what goes beyond is dropped. It ends with the model that it hangs on. */
export class PooledParticleMesh extends QuadMesh {
  private written = 0;

  constructor(parent: Object3D, material: Material, quads: number) {
    super(parent, material);
    this.allot(quads * 4);
    this.mesh.geometry.setDrawRange(0, 0);
    // It stays among what is drawn while it is empty, since being drawn is what makes it move.
    this.mesh.visible = true;
    this.mesh.userData["ownGeometry"] = true;
  }

  protected override makeRoom(): boolean {
    return false;
  }

  /** Written while it is being drawn, it reaches the graphics card with the next picture. */
  override write(): void {
    const { drawRange } = this.mesh.geometry;
    const shown = drawRange.count;
    super.write();
    this.mesh.visible = true;
    this.written = drawRange.count;
    drawRange.count = shown;
  }

  /** Shows what was written for the last picture. */
  showWritten(): void {
    this.mesh.geometry.drawRange.count = this.written;
  }
}
