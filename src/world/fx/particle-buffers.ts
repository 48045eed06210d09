// The vertices of particle meshes. A fight ends hundreds of emitters a second and begins as many, so their buffers are
// used again, and with them what the graphics card holds of them.

import {
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  InterleavedBuffer,
  InterleavedBufferAttribute,
  Sphere,
  type Vector3,
} from "three";

/** Position, colour with alpha, place in the picture. */
export const perVertex = 9;
export const fewestVertices = 64;
/** Of each size and kind, so many vertices are kept at most. */
const mostSpareVertices = 16384;

export class ParticleBuffer {
  readonly geometry = new BufferGeometry();
  readonly data: Float32Array;
  readonly index: BufferAttribute;
  private readonly interleaved: InterleavedBuffer;
  private readonly changed = { start: 0, count: 0 };

  constructor(
    readonly vertices: number,
    indexFor: (vertices: number) => BufferAttribute,
  ) {
    this.data = new Float32Array(vertices * perVertex);
    this.index = indexFor(vertices);
    this.interleaved = new InterleavedBuffer(this.data, perVertex).setUsage(DynamicDrawUsage);
    this.geometry
      .setAttribute("position", new InterleavedBufferAttribute(this.interleaved, 3, 0))
      .setAttribute("color", new InterleavedBufferAttribute(this.interleaved, 4, 3))
      .setAttribute("uv", new InterleavedBufferAttribute(this.interleaved, 2, 7))
      .setIndex(this.index);
  }

  /** Has the first so many vertices sent to the graphics card. The smallest buffers go whole, which is quicker. */
  upload(count: number): void {
    const { interleaved } = this;
    interleaved.needsUpdate = true;
    if (this.vertices <= fewestVertices) return;
    this.changed.count = count * perVertex;
    if (interleaved.updateRanges.length === 0) interleaved.updateRanges.push(this.changed);
  }
}

/** The unused buffers of one kind of mesh. */
export class BufferPool {
  private readonly bySize = new Map<number, ParticleBuffer[]>();

  constructor(private readonly indexFor: (vertices: number) => BufferAttribute) {}

  /** It may hold what its last user wrote. See-through things are drawn in the order of their `middle`'s distance. */
  take(vertices: number, middle: Readonly<Vector3>): ParticleBuffer {
    const buffer = this.bySize.get(vertices)?.pop() ?? new ParticleBuffer(vertices, this.indexFor);
    buffer.geometry.boundingSphere ??= new Sphere();
    buffer.geometry.boundingSphere.set(middle, 0);
    return buffer;
  }

  giveBack(buffer: ParticleBuffer): void {
    const spare = this.bySize.get(buffer.vertices) ?? [];
    if ((spare.length + 1) * buffer.vertices > mostSpareVertices) buffer.geometry.dispose();
    else if (spare.push(buffer) === 1) this.bySize.set(buffer.vertices, spare);
  }

  free(): void {
    for (const spare of this.bySize.values()) for (const { geometry } of spare) geometry.dispose();
    this.bySize.clear();
  }
}

const indexArray = (vertices: number, length: number) =>
  vertices > 65536 ? new Uint32Array(length) : new Uint16Array(length);

/** Two triangles for each square, which never change. */
export function quadIndex(vertices: number): BufferAttribute {
  const values = indexArray(vertices, (vertices / 4) * 6);
  for (let first = 0; first < vertices; first += 4)
    values.set([first, first + 1, first + 2, first + 2, first + 1, first + 3], (first / 4) * 6);
  return new BufferAttribute(values, 1);
}

/** Every pair of points is joined to one other at most. */
const stripIndex = (vertices: number): BufferAttribute =>
  new BufferAttribute(indexArray(vertices, vertices * 3), 1).setUsage(DynamicDrawUsage);

export const quadBuffers = new BufferPool(quadIndex);
export const stripBuffers = new BufferPool(stripIndex);

export function freeSpareBuffers(): void {
  quadBuffers.free();
  stripBuffers.free();
}
