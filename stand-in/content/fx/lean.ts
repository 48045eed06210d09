// Takes out of an effect's part what the client doesn't read or assumes anyway. It looks the same in fewer bytes.
import type { Mesh, Vec3 } from "../kit/mesh";
import { reachOf } from "../kit/vertices";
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

const isEmpty = (value: unknown): boolean =>
  value === 0 || value === false || (Array.isArray(value) && value.length === 3 && value.every(isEmpty));

function leanComponent(name: string, component: unknown): unknown {
  const needed = emptyWhenMissing[name];
  if (!needed) return component;
  return Object.fromEntries(
    Object.entries(component as object).filter(([key, value]) => needed.includes(key) || !isEmpty(value)),
  );
}

/** The mesh within one unit of its node, which grows to make up for that. So one mesh serves rings of all sizes. */
function atUnitSize(part: Part, mesh: Mesh): Part {
  const reach = reachOf(mesh);
  if (reach === 0) return part;
  const { scale = 1, keys } = part;
  const [x, y, z]: Vec3 = typeof scale === "number" ? [scale, scale, scale] : scale;
  return {
    ...part,
    mesh: { ...mesh, positions: mesh.positions.map((value) => value / reach) },
    scale: [x * reach, y * reach, z * reach],
    keys: keys?.map((track) =>
      track.path === "scale" ? { ...track, values: track.values.map((value) => value * reach) } : track,
    ),
  };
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
