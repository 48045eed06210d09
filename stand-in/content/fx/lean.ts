// Takes out of an effect's part what the client doesn't read or assumes anyway. It looks the same in fewer bytes.
import type { Mesh } from "../kit/mesh";
import type { Part } from "./parts";

/** Components whose missing values count as 0 or false, each with those of its values that don't. */
const emptyWhenMissing: Readonly<Record<string, readonly string[]>> = {
  AlphaTimer: ["MaxAlpha"],
  ImageEmitter: ["Life", "Emission"],
  LineEmitter: ["Life", "Emission"],
  RingEmitter: ["Life", "Emission", "ringTri", "uvTile"],
  emitter: ["minEnergy", "maxEnergy", "minSize", "maxSize"],
  animator: ["damping"],
};

/** A mesh that is flatter than this is flat. */
const thin = 1e-6;

const isEmpty = (value: unknown): boolean =>
  value === 0 || value === false || (Array.isArray(value) && value.length === 3 && value.every(isEmpty));

function leanComponent(name: string, component: unknown): unknown {
  const needed = emptyWhenMissing[name];
  if (!needed) return component;
  return Object.fromEntries(
    Object.entries(component as object).filter(([key, value]) => needed.includes(key) || !isEmpty(value)),
  );
}

const axes = [0, 1, 2] as const;

/**
 * The mesh within one unit of its node along each axis; the node is sized to make up for that. So one mesh serves rings,
 * waves and beams of all sizes.
 */
function atUnitSize(part: Part, mesh: Mesh): Part {
  const reach = axes.map((axis) => {
    const most = mesh.positions.reduce(
      (far, at, i) => (i % 3 === axis ? Math.max(far, Math.abs(at)) : far),
      0,
    );
    return most > thin ? most : 1;
  });
  const { scale = 1, keys } = part;
  const size = typeof scale === "number" ? [scale, scale, scale] : scale;
  const sized = (values: readonly number[]): number[] =>
    values.map((value, i) => value * (reach[i % 3] ?? 1));
  const [x = 1, y = 1, z = 1] = sized(size);
  return {
    ...part,
    mesh: { ...mesh, positions: mesh.positions.map((value, i) => value / (reach[i % 3] ?? 1)) },
    scale: [x, y, z],
    keys: keys?.map((track) => (track.path === "scale" ? { ...track, values: sized(track.values) } : track)),
  };
}

/** A part that does nothing but place a single other one: that gets its place, and there is one node less. */
export function folded(part: Part): Part {
  const { name, at, turn, k = [], ...more } = part;
  const [child, ...others] = k;
  if (!child || others.length > 0 || Object.values(more).some((value) => value !== undefined)) return part;
  const moves = child.keys?.map(({ path }) => path) ?? [];
  const movesOtherwise = (at && moves.includes("translation")) || (turn && moves.includes("rotation"));
  // Two turns, and a place below a turn, don't simply add up.
  if (child.plays || child.exact || movesOtherwise || (turn && (child.turn || child.at || moves.length > 0)))
    return part;
  const place = child.at ? axes.map((i) => (child.at?.[i] ?? 0) + (at?.[i] ?? 0)) : at;
  const [x = 0, y = 0, z = 0] = place ?? [];
  return folded({ ...child, at: place && [x, y, z], turn: turn ?? child.turn });
}

export function lean(whole: Part, mayResize: boolean): Part {
  const { m, c, k, joints, exact, material } = whole;
  // Light takes its colour from its material and has no shade, and paint has no picture.
  const mesh = whole.mesh && {
    ...whole.mesh,
    ...(m ? { colours: [], normals: [] } : !material?.texture && { uvs: [] }),
  };
  const components = Object.entries(c ?? {}).map(([name, values]) => [name, leanComponent(name, values)]);
  const part: Part = { ...whole, mesh, c: c && Object.fromEntries(components) };
  return mesh && mayResize && !k?.length && !joints && !exact ? atUnitSize(part, mesh) : part;
}
