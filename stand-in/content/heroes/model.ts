// What is special about the figure of a hero: the face has its own place in the texture, and skirts follow both legs.
import type { Mark } from "../kit/bake";
import type { Lump } from "../kit/clay";
import { type Binder, type Figure, makeFigure, nearestBones } from "../kit/figure";
import type { Vec3 } from "../kit/mesh";
import type { FaceStyle } from "./face";
import type { Joint } from "./skeleton";

export const sheetPixels = 512;
const triangles = 1400;
/** Over how much of a body of height 1 a joint's bend spreads. */
const softness = 0.016;

interface ModelOptions {
  lumps: readonly Lump[];
  marks: readonly Mark[];
  skeleton: readonly Joint[];
  /** The square that the face drawings cover. */
  face: Pick<FaceStyle, "at" | "width">;
}

export function modelHero({ lumps, marks, skeleton, face }: ModelOptions): Figure {
  const carriers = lumps.filter(({ bone, carve }) => bone && !carve);
  const ofHead = ({ bone }: Lump) => bone === "Head" || bone.startsWith("Ear");
  const heads = carriers.filter(ofHead);
  const others = carriers.filter((lump) => !ofHead(lump) && lump.bone !== "Neck");
  const nearest = (among: readonly Lump[], at: Vec3) =>
    Math.min(...among.map(({ distance }) => distance(...at)));
  return makeFigure({
    lumps,
    marks,
    joints: skeleton,
    triangles,
    pixels: sheetPixels,
    low: [-0.62, -0.03, -0.62],
    high: [0.62, 1.5, 0.5],
    step: 0.014,
    // Faces are looked at, soles are not, and thin tails would lose their bends.
    weight: (_x, y, z) => (y > 0.6 && z > 0 ? 2.5 : y < 0.02 ? 0.3 : z < -0.2 ? 4 : 1),
    front: ({ positions, indices }) => ({
      x: face.at[0],
      y: face.at[1],
      width: face.width,
      share: 0.5,
      takes(triangle) {
        const middle = (axis: number) =>
          [0, 1, 2].reduce(
            (sum, k) => sum + (positions[(indices[triangle * 3 + k] ?? 0) * 3 + axis] ?? 0) / 3,
            0,
          );
        const at: Vec3 = [middle(0), middle(1), middle(2)];
        return nearest(heads, at) < nearest(others, at);
      },
    }),
    binder: heroBinder,
  });
}

const common = nearestBones(softness);
/** Arms hang close to the flanks: a softer bend there would pull the shirt up like a web. */
const atShoulder = nearestBones(softness * 0.45);

/** Cloth that hangs free of the legs follows both, and the hips hold it, or its hem would hang in points. */
const heroBinder: Binder = (distances, neighbours) => {
  const [main, least] = distances[0] ?? ["", 0];
  if (/^(Chest|Arm)/.test(main)) return atShoulder(distances, neighbours);
  if (least < 0.022 || !/^(Hips|Leg|Shin)/.test(main)) return common(distances, neighbours);
  return distances
    .filter(([bone]) => /^(Hips|Leg)/.test(bone))
    .map(([bone, distance]) => [
      bone,
      Math.exp((least - distance) / softness / 4) + (bone === "Hips" ? 0.8 : 0),
    ]);
};
