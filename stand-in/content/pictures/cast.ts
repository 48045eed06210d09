// Heroes in clay, dressed and posed for a picture.
import sharp from "sharp";
import { Matrix4, Quaternion, Vector3 } from "three";
import { makeBody } from "../heroes/body";
import { suitOn } from "../heroes/dress";
import { drawFace } from "../heroes/face";
import { type Pose, Poser } from "../heroes/pose";
import type { Race } from "../heroes/race";
import { type Bone, makeSkeleton } from "../heroes/skeleton";
import { clayDistance, type Lump } from "../kit/clay";
import type { Vec3 } from "../kit/mesh";
import { palette } from "../kit/palette";
import { figureOf } from "../maps/figures";
import type { Clay, Ink } from "./studio";

/**
 * Turns a race or a townsperson into clay that the picture studio can draw: lumps, marks, colours
 * and a callback that inks the face. For a hero, the pose becomes one matrix for each bone, and
 * those matrices bend the body's distance functions instead of a mesh. Clothes are fitted after
 * posing, and the face is looked up by carrying points back to the resting head. Townspeople are
 * not posed, and their eyes are computed directly.
 */
export interface Part {
  suit?: number;
  /** 0 to 4. */
  coat?: number;
  face?: number;
  pose?: Pose;
}

/** A hero ready to be photographed. */
export interface Actor {
  clay: Clay;
  /** Where its bones are now, from where they lie at rest. */
  bone(name: Bone): Matrix4;
}

const facePixels = 384;

export async function castHero(
  race: Race,
  { suit = 0, coat = 0, face = 0, pose = {} }: Part = {},
): Promise<Actor> {
  const skeleton = makeSkeleton(race.build.joints);
  const turns = new Poser(skeleton).solve(pose);
  const moves = new Map<string, Matrix4>();
  const places = new Map<string, Vec3>();
  const worlds = new Map<string, Matrix4>();
  for (const { name, parent, at } of skeleton) {
    const above = skeleton.find((joint) => joint.name === parent)?.at ?? [0, 0, 0];
    // Only the root takes the pose's shift; the other bones inherit it through their parents.
    const shift = parent === "" ? (pose.shift ?? [0, 0, 0]) : [0, 0, 0];
    const own = new Matrix4().compose(
      new Vector3(
        at[0] - above[0] + (shift[0] ?? 0),
        at[1] - above[1] + (shift[1] ?? 0),
        at[2] - above[2] + (shift[2] ?? 0),
      ),
      turns.get(name) ?? new Quaternion(),
      new Vector3(1, 1, 1),
    );
    // Parents must precede their children in the skeleton, or a child would be placed as if it had
    // no parent.
    const world = (worlds.get(parent) ?? new Matrix4()).clone().multiply(own);
    worlds.set(name, world);
    // Carries a resting point into the pose: first the joint's rest position goes to the origin,
    // then the bone's world matrix applies. An unmoved bone gives the identity.
    moves.set(name, world.clone().multiply(new Matrix4().makeTranslation(-at[0], -at[1], -at[2])));
    places.set(name, new Vector3().setFromMatrixPosition(world).toArray());
  }
  const move = (name: string): Matrix4 => moves.get(name) ?? new Matrix4();
  const still = Object.keys(pose).length === 0;
  const posed = (lump: Lump): Lump =>
    still ? lump : { ...lump, distance: moved(lump.distance, move(lump.bone)) };

  const body = [...makeBody(race.build), ...race.lumps].map(posed);
  // The suit is fitted to the posed body and posed joint places, so its lumps must not be moved
  // again.
  const worn = suitOn(body, race, suit, places);
  const lumps = [...body, ...worn.lumps];
  // Markings are painted on the resting body; almost all of them lie on the head.
  const markings = (race.marks ?? []).map(({ shape, ...mark }) => ({
    ...mark,
    shape: { paint: shape.paint, distance: moved(shape.distance, move("Head")) },
  }));
  const marks = [...markings, ...worn.marks];
  // The coat comes last so that its names win over the palette. An index without a coat adds
  // nothing.
  const colours = { ...palette, ...race.coats[coat] };
  return {
    clay: { lumps, marks, colours, drawing: await drawingOf(race, face, move("Head"), body) },
    bone: move,
  };
}

/** The distance to a shape that has been moved. */
function moved(distance: Lump["distance"], by: Matrix4): Lump["distance"] {
  // A shape is moved by asking its old distance at the point carried back: raised by 0.1, it
  // answers for y 0.5 with its value at 0.4. The clone matters because invert changes the matrix
  // in place.
  const m = by.clone().invert().elements;
  return (x, y, z) =>
    distance(
      m[0] * x + m[4] * y + m[8] * z + m[12],
      m[1] * x + m[5] * y + m[9] * z + m[13],
      m[2] * x + m[6] * y + m[10] * z + m[14],
    );
}

/** The painted face lies on the front of the head, as it does in the game. */
async function drawingOf(
  race: Race,
  face: number,
  head: Matrix4,
  body: readonly Lump[],
): Promise<Clay["drawing"]> {
  const pixels = await sharp(Buffer.from(drawFace(race.face, face)))
    .resize(facePixels, facePixels)
    .ensureAlpha()
    .raw()
    .toBuffer();
  const m = head.clone().invert().elements;
  const { at, width } = race.face;
  const heads = body.filter(({ bone }) => bone === "Head" || bone.startsWith("Ear"));
  return (x, y, z, ink: Ink) => {
    const rx = m[0] * x + m[4] * y + m[8] * z + m[12];
    const ry = m[1] * x + m[5] * y + m[9] * z + m[13];
    const rz = m[2] * x + m[6] * y + m[10] * z + m[14];
    // The face's centre maps to 0.5 * 384 = 192. For v the sign is flipped, as image rows run
    // downwards.
    const u = Math.floor(((rx - at[0]) / width + 0.5) * facePixels);
    const v = Math.floor((0.5 - (ry - at[1]) / width) * facePixels);
    if (rz < 0 || u < 0 || v < 0 || u >= facePixels || v >= facePixels) return;
    const i = (v * facePixels + u) * 4;
    // The heads are already posed, so this test takes the unconverted point. It keeps the face off
    // clay more than 0.012 from head and ears.
    if (pixels[i + 3] === 0 || clayDistance(heads, x, y, z) > 0.012) return;
    ink.r = (pixels[i] ?? 0) / 255;
    ink.g = (pixels[i + 1] ?? 0) / 255;
    ink.b = (pixels[i + 2] ?? 0) / 255;
    ink.cover = (pixels[i + 3] ?? 0) / 255;
  };
}

/** One of the people of the towns. */
export function castFigure(name: string): Clay & { tall: number } {
  const { tall, lumps, marks = [], paints, eyes } = figureOf(name);
  const { x: aside, y: high, size, white } = eyes;
  const [dark, glint] = [palette.Ink, palette.Snow];
  return {
    tall,
    lumps,
    marks,
    colours: paints,
    drawing(x, y, _z, ink) {
      const dx = Math.abs(x) - aside;
      const dy = y - high;
      const reach = Math.hypot(dx, dy / 1.25) / size;
      if (reach > (white ? 1.5 : 1)) return;
      // Since dx is mirrored, the sign flips with x to put both glints towards -x.
      const shine = Math.hypot(dx - (x > 0 ? -0.3 : 0.3) * size, dy - 0.42 * size) < size * 0.34;
      const [r, g, b] = reach > 1 ? (white ?? dark) : shine ? glint : dark;
      ink.r = r;
      ink.g = g;
      ink.b = b;
      ink.cover = 1;
    },
  };
}
