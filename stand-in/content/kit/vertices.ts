// A mesh as a model file stores it: in the narrowest numbers that do, each vertex once, and no triangle without an area.
import type { Mesh } from "./mesh";
import { toLinear } from "./palette";

/** Four joints and four weights for each vertex; the joints are places in the list of the skin. */
export interface SkinBinding {
  joints: readonly number[];
  weights: readonly number[];
}

type Numbers = Float32Array | Int16Array | Uint16Array | Int8Array | Uint8Array;

export interface Column {
  readonly name: string;
  readonly width: 2 | 3 | 4;
  readonly numbers: Numbers;
}

export interface StoredMesh {
  readonly columns: readonly Column[];
  readonly indices: Uint8Array | Uint16Array | Uint32Array;
}

export const clamp = (value: number, low = 0): number => Math.min(1, Math.max(low, value));

/** How far a mesh goes from its node along any axis. */
export const reachOf = ({ positions }: Mesh): number =>
  positions.reduce((most, value) => Math.max(most, Math.abs(value)), 0);

const times = (values: readonly number[], most: number): number[] => values.map((v) => Math.round(v * most));

/** What lies within one unit of its node is stored short: that moves no node, and no corner by more than 0.02 mm. */
const places = (values: readonly number[]): Numbers =>
  values.every((v) => Math.abs(v) <= 1 + 1e-6)
    ? new Int16Array(times(values, 32767))
    : new Float32Array(values);

const picturePlaces = (values: readonly number[]): Numbers =>
  values.every((v) => v >= 0 && v <= 1) ? new Uint16Array(times(values, 65535)) : new Float32Array(values);

/** Weights as bytes that add up to exactly 255. */
function wholeWeights(weights: readonly number[]): Uint8Array {
  const out = new Uint8Array(times(weights, 255));
  for (let i = 0; i < out.length; i += 4) {
    const four = out.subarray(i, i + 4);
    four[four.indexOf(Math.max(...four))] += four.reduce((left, weight) => left - weight, 255);
  }
  return out;
}

function columnsOf({ positions, normals, colours, uvs }: Mesh, binding?: SkinBinding): Column[] {
  const linear = colours.map((part) => toLinear(clamp(part)));
  const columns: Column[] = [
    { name: "POSITION", width: 3, numbers: places(positions) },
    // What no light falls on needs none; but a mesh without any would need a shader program of its own.
    {
      name: "NORMAL",
      width: 3,
      numbers: new Int8Array(positions.map((_, i) => Math.round((normals[i] ?? 0) * 127))),
    },
    { name: "COLOR_0", width: 3, numbers: new Uint8Array(times(linear, 255)) },
    { name: "TEXCOORD_0", width: 2, numbers: picturePlaces(uvs) },
    { name: "JOINTS_0", width: 4, numbers: new Uint8Array(binding?.joints ?? []) },
    { name: "WEIGHTS_0", width: 4, numbers: wholeWeights(binding?.weights ?? []) },
  ];
  return columns.filter(({ numbers }) => numbers.length > 0);
}

const row = ({ numbers, width }: Column, vertex: number): Numbers =>
  numbers.subarray(vertex * width, (vertex + 1) * width);

export function storedMesh(mesh: Mesh, binding?: SkinBinding): StoredMesh {
  const columns = columnsOf(mesh, binding);
  const corners: number[] = [];
  for (let i = 0; i < mesh.indices.length; i += 3) {
    const three = mesh.indices.slice(i, i + 3);
    if (new Set(three.map((vertex) => row(columns[0], vertex).join())).size === 3) corners.push(...three);
  }
  const kept: number[] = [];
  const numberOf = new Map<string, number>();
  // A mesh that is meant to show nothing still needs its triangle.
  const indices = (corners.length > 0 ? corners : mesh.indices).map((vertex) => {
    const key = columns.map((column) => row(column, vertex)).join();
    const number = numberOf.get(key) ?? kept.push(vertex) - 1;
    numberOf.set(key, number);
    return number;
  });
  // The highest number of each width is no vertex.
  const Indices = kept.length < 256 ? Uint8Array : kept.length < 65536 ? Uint16Array : Uint32Array;
  return {
    indices: new Indices(indices),
    columns: columns.map((column) => {
      const numbers = column.numbers.slice(0, kept.length * column.width);
      for (const [i, vertex] of kept.entries()) numbers.set(row(column, vertex), i * column.width);
      return { ...column, numbers };
    }),
  };
}
