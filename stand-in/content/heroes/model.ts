// Turns the clay of a hero into what a suit file holds: a thinned, skinned, unfolded mesh and its painted texture.
import { unfold } from "../kit/atlas";
import { type Baked, bake, type Mark } from "../kit/bake";
import { clayNormal, type Lump } from "../kit/clay";
import type { SkinBinding } from "../kit/glb";
import type { Mesh, Vec3 } from "../kit/mesh";
import { simplify } from "../kit/simplify";
import { claySurface } from "../kit/surface";
import type { FaceStyle } from "./face";
import type { Joint } from "./skeleton";

export const sheetPixels = 512;

/** Normals lean to the sky, so that faces are as bright as the ground in the game's high sun. */
const skyward = 0.45;

export interface Figure {
  mesh: Mesh;
  binding: SkinBinding;
  sheet: Baked;
}

interface ModelOptions {
  lumps: readonly Lump[];
  marks: readonly Mark[];
  skeleton: readonly Joint[];
  /** The square that the face drawings cover. */
  face: Pick<FaceStyle, "at" | "width">;
  triangles: number;
}

export function modelHero({ lumps, marks, skeleton, face, triangles }: ModelOptions): Figure {
  const fine = claySurface(lumps, [-0.62, -0.03, -0.62], [0.62, 1.5, 0.5], 0.014);
  const net = simplify(fine, {
    triangles,
    // Faces are looked at, soles are not, and thin tails would lose their bends.
    weight: (_x, y, z) => (y > 0.6 && z > 0 ? 2.5 : y < 0.02 ? 0.3 : z < -0.2 ? 4 : 1),
  });
  const carriers = lumps.filter(({ bone, carve }) => bone && !carve);
  const ofHead = ({ bone }: Lump) => bone === "Head" || bone.startsWith("Ear");
  const heads = carriers.filter(ofHead);
  const others = carriers.filter((lump) => !ofHead(lump) && lump.bone !== "Neck");
  const nearest = (among: readonly Lump[], at: Vec3) =>
    Math.min(...among.map(({ distance }) => distance(...at)));
  const mesh = unfold(net, sheetPixels, {
    x: face.at[0],
    y: face.at[1],
    width: face.width,
    share: 0.5,
    takes: (triangle) => {
      const at: Vec3 = [0, 1, 2].map((axis) =>
        [0, 1, 2].reduce(
          (sum, k) => sum + (net.positions[(net.indices[triangle * 3 + k] ?? 0) * 3 + axis] ?? 0) / 3,
          0,
        ),
      ) as unknown as Vec3;
      return nearest(heads, at) < nearest(others, at);
    },
  });
  for (let i = 0; i < mesh.positions.length; i += 3)
    mesh.normals.push(...clayNormal(lumps, mesh.positions.slice(i, i + 3) as unknown as Vec3, 0.012));
  const sheet = bake(mesh, { lumps, marks, pixels: sheetPixels });
  return {
    mesh: { ...mesh, normals: leanToSky(mesh.normals) },
    binding: bind(mesh, carriers, skeleton),
    sheet,
  };
}

function leanToSky(normals: readonly number[]): number[] {
  const out: number[] = [];
  for (let i = 0; i < normals.length; i += 3) {
    const [x = 0, y = 0, z = 0] = normals.slice(i, i + 3);
    const size = Math.hypot(x, y + skyward, z) || 1;
    out.push(x / size, (y + skyward) / size, z / size);
  }
  return out;
}

/** Metres over which a joint's bend spreads, on a body of height 1. */
const softness = 0.016;

/** Every vertex follows the bones of the clay around it; only neighbouring bones may share one. */
function bind(mesh: Mesh, carriers: readonly Lump[], skeleton: readonly Joint[]): SkinBinding {
  const index = new Map<string, number>(skeleton.map(({ name }, i) => [name, i]));
  const parent = new Map<string, string>(skeleton.map(({ name, parent }) => [name, parent]));
  const joints: number[] = [];
  const weights: number[] = [];
  for (let i = 0; i < mesh.positions.length; i += 3) {
    const [x = 0, y = 0, z = 0] = mesh.positions.slice(i, i + 3);
    const distances = new Map<string, number>();
    for (const { bone, distance } of carriers)
      distances.set(bone, Math.min(distances.get(bone) ?? 1e3, distance(x, y, z)));
    const [[main, least] = ["Hips", 0]] = [...distances].sort((a, b) => a[1] - b[1]);
    // A skirt hangs free of the legs and follows both.
    const free = least > 0.022 && (main === "Hips" || main.startsWith("Leg") || main.startsWith("Shin"));
    const mayFollow = (bone: string) =>
      free
        ? bone === "Hips" || bone.startsWith("Leg")
        : bone === main || parent.get(bone) === main || parent.get(main) === bone;
    const soft = free ? softness * 4 : softness;
    const shares = [...distances]
      .filter(([bone]) => mayFollow(bone))
      // The hips hold a skirt, or its hem would hang in points between the knees.
      .map(
        ([bone, distance]) =>
          [bone, Math.exp((least - distance) / soft) + (free && bone === "Hips" ? 0.8 : 0)] as const,
      )
      .sort((a, b) => b[1] - a[1])
      .slice(0, 4);
    const sum = shares.reduce((total, [, share]) => total + share, 0);
    for (let k = 0; k < 4; k++) {
      const [bone, share] = shares[k] ?? ["Hips", 0];
      joints.push(share === 0 ? 0 : (index.get(bone) ?? 0));
      weights.push(share / sum);
    }
  }
  return { joints, weights };
}
