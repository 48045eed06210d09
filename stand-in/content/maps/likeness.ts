// The picture of a figure as one sees it from the front, which is laid on its clay: so few triangles could not have a face.
import sharp from "sharp";
import { clayDistance, type Lump } from "../kit/clay";
import type { GlbTexture } from "../kit/glb";
import type { Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { smooth } from "./plan";

export interface Eyes {
  readonly x: number;
  readonly y: number;
  readonly size: number;
  readonly white?: Colour;
}

interface Subject {
  readonly lumps: readonly Lump[];
  readonly eyes: Eyes;
  readonly paints: Readonly<Record<string, Colour>>;
  /** The name of the paint at a place. */
  readonly paintAt: (at: Vec3) => string;
}

export interface Likeness {
  readonly texture: GlbTexture;
  /** Whether a place is seen from the front, and near enough to have its place in the picture. */
  isSeen(at: Vec3): boolean;
  /** Where the picture shows what lies at these places: all of them in the large view of the head, or all in that of the body. */
  place(corners: readonly Vec3[]): number[];
  /** Where it has nothing but a paint. */
  swatch(paint: string): readonly [number, number];
}

const [wide, high] = [128, 160];
const swatchSide = 12;

/** A part of the figure and where the picture has it: left and top, on the figure and in pixels. */
interface View {
  readonly from: readonly [x: number, y: number];
  readonly at: readonly [column: number, row: number];
  readonly size: readonly [wide: number, high: number];
  /** Pixels for each metre of a figure that is one metre tall. */
  readonly scale: number;
}

/** Metres to the surface behind a pixel, and the place that its ray comes nearest to. */
function look(lumps: readonly Lump[], x: number, y: number): Vec3 {
  let [best, nearest] = [0, 9];
  for (let z = 0.6; z > -0.45; ) {
    const away = clayDistance(lumps, x, y, z);
    if (away < nearest) [best, nearest] = [z, away];
    if (away < 0.002) break;
    z -= Math.max(0.003, away * 0.8);
  }
  return [x, y, best];
}

/** Soft edges for a shape that is drawn over the paint: `away` in metres, below 0 inside. */
const cover = (away: number): number => smooth(0.004, -0.004, away);

const oval = (x: number, y: number, wide: number, tall: number): number =>
  (Math.hypot(x / wide, y / tall) - 1) * Math.min(wide, tall);

/** Eyes with a glint, and a smile under the nose if there is one. */
function drawFace(now: Colour, x: number, y: number, eyes: Eyes, mouth: number | undefined): Colour {
  const side = Math.abs(x) - eyes.x;
  const up = y - eyes.y;
  const { size, white } = eyes;
  let out = now;
  if (white) out = mix(out, white, cover(oval(side, up, size * 1.4, size * 1.55)));
  out = mix(out, [0.17, 0.13, 0.19], cover(oval(side, up, size, size * 1.25)));
  out = mix(
    out,
    palette.Snow,
    cover(oval(x - Math.sign(x) * eyes.x - size * 0.3, up - size * 0.45, size * 0.36, size * 0.36)),
  );
  if (mouth === undefined) return out;
  // Two bows that hang from below the nose.
  const bow = Math.abs(Math.hypot(Math.abs(x) - 0.027, y - mouth) - 0.027) - 0.0055;
  const stem = Math.max(Math.abs(x) - 0.005, Math.abs(y - mouth - 0.012) - 0.014);
  return mix(out, palette.Ink, 0.8 * cover(Math.min(y > mouth ? 1 : bow, stem)));
}

export async function paintLikeness({ lumps, eyes, paints, paintAt }: Subject): Promise<Likeness> {
  const head: View = { from: [-0.32, eyes.y + 0.22], at: [0, 0], size: [128, 96], scale: 200 };
  const body: View = { from: [-0.4, 0.74], at: [0, 96], size: [80, 64], scale: 84 };
  const pixels = Buffer.alloc(wide * high * 3);
  const depths = new Float32Array(wide * high);
  const set = (column: number, row: number, colour: Colour) =>
    colour.forEach((part, k) => {
      pixels[(row * wide + column) * 3 + k] = Math.round(part * 255);
    });

  let noseFoot: number | undefined;
  for (let y = eyes.y - 0.2; y < eyes.y && noseFoot === undefined; y += 0.004)
    if (paintAt(look(lumps, 0, y)) === "dark") noseFoot = y;
  const mouth = noseFoot && noseFoot - 0.02;

  for (const { from, at, size, scale } of [head, body])
    for (let row = 0; row < size[1]; row++)
      for (let column = 0; column < size[0]; column++) {
        const x = from[0] + (column + 0.5) / scale;
        const y = from[1] - (row + 0.5) / scale;
        const z = look(lumps, x, y)[2];
        depths[(at[1] + row) * wide + at[0] + column] = z;
        const shades = [-0.25, 0.25].flatMap((dx) =>
          [-0.25, 0.25].map((dy) => {
            const [px, py] = [x + dx / scale, y + dy / scale];
            const paint = paints[paintAt([px, py, z])] ?? palette.Cream;
            return drawFace(paint, px, py, eyes, mouth);
          }),
        );
        const mean = [0, 1, 2].map((k) => shades.reduce((sum, shade) => sum + (shade[k] ?? 0) / 4, 0));
        set(at[0] + column, at[1] + row, mean as unknown as Colour);
      }

  const names = Object.keys(paints);
  const swatchAt = (paint: string): readonly [number, number] => {
    const i = Math.max(0, names.indexOf(paint));
    return [body.size[0] + (i % 4) * swatchSide, head.size[1] + Math.floor(i / 4) * swatchSide];
  };
  for (const name of names) {
    const [left, top] = swatchAt(name);
    for (let i = 0; i < swatchSide ** 2; i++)
      set(left + (i % swatchSide), top + Math.floor(i / swatchSide), paints[name] ?? palette.Cream);
  }

  const pixelOf = ({ from, scale }: View, [x, y]: Vec3): readonly [number, number] => [
    (x - from[0]) * scale,
    (from[1] - y) * scale,
  ];
  const holds = (view: View, at: Vec3): boolean => {
    const [column, row] = pixelOf(view, at);
    return column >= 1 && row >= 1 && column <= view.size[0] - 1 && row <= view.size[1] - 1;
  };
  const image = await sharp(pixels, { raw: { width: wide, height: high, channels: 3 } })
    .webp({ quality: 62, effort: 6, smartSubsample: true })
    .toBuffer();
  return {
    texture: { name: "likeness", image },
    isSeen(at) {
      const view = [head, body].find((one) => holds(one, at));
      if (!view) return false;
      const [column, row] = pixelOf(view, at);
      const pixel = (view.at[1] + Math.floor(row)) * wide + view.at[0] + Math.floor(column);
      return (depths[pixel] ?? 0) - at[2] < 0.04;
    },
    place(corners) {
      const view = corners.every((at) => holds(head, at)) ? head : body;
      return corners.flatMap((at) => {
        const [column, row] = pixelOf(view, at);
        return [
          (view.at[0] + Math.min(view.size[0] - 1, Math.max(1, column))) / wide,
          (view.at[1] + Math.min(view.size[1] - 1, Math.max(1, row))) / high,
        ];
      });
    },
    swatch(paint) {
      const [left, top] = swatchAt(paint);
      return [(left + swatchSide / 2) / wide, (top + swatchSide / 2) / high];
    },
  };
}
