// Turns a row of the bestiary into a model, for its own file and for the maps that it stands in, and into a portrait.

import sharp from "sharp";
import { ownValue } from "../../../src/core/read";
import { develop, toWebp as toTexture } from "../kit/bake";
import { type Figure, figureNode, makeFigure } from "../kit/figure";
import { type GlbClip, type GlbNode, type GlbTrack, writeGlb } from "../kit/glb";
import { sampleClip } from "../kit/keyframes";
import type { Vec3 } from "../kit/mesh";
import { type Colour, colour, darker, type PaletteName, palette } from "../kit/palette";
import { box } from "../kit/shapes";
import { toWebp } from "../pictures/gallery";
import { medal } from "../pictures/medals";
import { outlined } from "../pictures/post-processing";
import { Film } from "../pictures/studio";
import { bestiary, bodies, type MonsterRow } from "./bestiary";
import type { Body, JointName } from "./body";
import { type Motion, motions } from "./motions";

export type Look = Pick<MonsterRow, "body" | "colours" | "rigid">;

const low: Vec3 = [-0.68, -0.03, -0.72];
const high: Vec3 = [0.68, 1.1, 0.56];
/** Metres. Whoever is taller doesn't bow down to bite. */
const tallest = 2.5;
const usualTriangles = 430;
const usualPaints = { mouth: colour("#5A3145") };

const figures = new Map<Body, Figure>();

/** One bake serves all monsters of a body. */
function figureOf(body: Body): Figure {
  const [faceY, width] = body.face;
  const figure =
    figures.get(body) ??
    makeFigure({
      ...body,
      triangles: body.triangles ?? usualTriangles,
      pixels: 256,
      low,
      high,
      step: 0.014,
      front: () => ({ x: 0, y: faceY, width, share: 0.58, takes: () => true }),
      weight: (_x, y, z) => (z > 0 && Math.abs(y - faceY) < width / 2 ? 2 : 1),
    });
  figures.set(body, figure);
  return figure;
}

function rowOf(name: string): MonsterRow {
  const row = ownValue(bestiary, name);
  if (!row) throw new Error(`No monster named ${name}`);
  return row;
}

function coloursOf(row: Look): Record<string, Colour> {
  const body: Body = bodies[row.body];
  const colours: Record<string, Colour> = { ...palette, ...usualPaints, ...body.colours, ...row.colours };
  return { sock: darker(colours[body.shoe ?? "dark"] ?? palette.Plum, 0.3), ...colours };
}

/** A joint that stays at rest needs no track. */
function moves({ path, values }: GlbTrack): boolean {
  const rest = path === "rotation" ? [0, 0, 0, 1] : path === "scale" ? [1, 1, 1] : [0, 0, 0];
  return Array.from(values).some((value, i) => Math.abs(value - rest[i % rest.length]) > 1e-4);
}

export function monsterStats(name: string): Record<string, number> {
  const { stats, more } = rowOf(name);
  const [lv, mhp, atk, def] = stats;
  return { lv, mhp, mko: 10, atk, def, lck: 0, ...more };
}

/** Its main node, which looks to -z and carries its stats, and its clips. */
export async function monsterScene(name: string): Promise<{ nodes: [GlbNode]; clips: GlbClip[] }> {
  const row = rowOf(name);
  const body = bodies[row.body];
  const nodeName = (joint: string): string => joint && (row.nodes?.[joint] ?? `${name}_${joint}`);
  const rigid = row.rigid?.(name);
  const moved = rigid ? body.joints.slice(0, 1) : body.joints;
  const joints = body.joints.map((joint) => ({
    ...joint,
    name: nodeName(joint.name),
    parent: nodeName(joint.parent),
  }));
  const skin: GlbNode = rigid
    ? { name: nodeName("Body"), children: rigid.nodes }
    : await figureNode(row.mesh ?? `${name}_tri`, figureOf(body), joints, coloursOf(row));
  const solids = (rigid?.solids ?? (row.solid ? [[row.solid, [0, 0, 0]] as const] : [])).map(
    ([size, at], i): GlbNode => ({
      name: `${name}_solid${i}`,
      at,
      mesh: box({ size, bevel: 0 }),
      extras: { collider: true },
    }),
  );
  const clipOf = (clip: string, { seconds, keys, pose }: Motion): GlbClip => {
    const own = (at: number) =>
      Object.fromEntries(
        moved.map((joint) => [nodeName(joint.name), pose(at)[joint.name as JointName] ?? {}]),
      );
    const filmed = sampleClip({ name: `${name}|${clip}`, length: seconds, keys, pose: own });
    return { ...filmed, tracks: filmed.tracks.filter(moves) };
  };
  return {
    nodes: [
      {
        name,
        extras: { stats: monsterStats(name) },
        children: [
          {
            name: row.pivot,
            at: [0, 0, row.back ?? 0],
            turn: [0, 180, 0],
            scale: row.size,
            children: [skin, ...(row.extra ?? [])],
          },
          ...solids,
        ],
      },
    ],
    clips: [
      ...Object.entries(row.clips).map(([clip, motion]) =>
        clipOf(clip, motions[motion === "bite" && row.size > tallest ? "stamp" : motion]),
      ),
      ...(rigid?.clips ?? []),
    ],
  };
}

export const monsterFile = async (name: string): Promise<Uint8Array> => writeGlb(await monsterScene(name));

/** Its texture in other paints. */
export function skinOf(name: string, slot: string): Promise<Uint8Array> {
  const row = rowOf(name);
  const { sheet } = figureOf(bodies[row.body]);
  return toTexture(develop(sheet, { ...coloursOf(row), ...row.skins?.[slot] }), sheet.pixels);
}

const portraitPixels = 192;
const films = new Map<Body, Film>();
const view = { width: portraitPixels, height: portraitPixels, turn: 12, tilt: 4 };

function photograph(row: Look): Film {
  const body = bodies[row.body];
  const rigid = row.rigid?.("").portrait;
  const known = rigid ? undefined : films.get(body);
  const [middle, tall] = rigid?.view ?? body.portrait;
  const film = known ?? new Film({ ...view, at: [0, middle, 0.1], tall });
  if (rigid) film.mesh(rigid.mesh);
  else if (!known) {
    film.clay({ lumps: body.lumps, marks: body.marks, colours: coloursOf(row), low, high });
    films.set(body, film);
  }
  film.dye(coloursOf(row));
  return film;
}

/** Without a rim the head stands free. */
export async function portraitOf(row: Look, rim?: PaletteName): Promise<Uint8Array> {
  const size = { width: portraitPixels, height: portraitPixels };
  const figure = outlined({ ...size, pixels: photograph(row).develop() }, 4);
  if (rim) return toWebp(await medal(figure, { size: 128, rim }));
  return toWebp(sharp(figure.pixels, { raw: { ...size, channels: 4 } }).resize(128));
}
