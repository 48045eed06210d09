// A stage for whole scenes: parts of the towns and their people in front of a painted sky, photographed together.
import sharp from "sharp";
import { type Mesh, type Placing, place, type Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import type { Thing } from "../maps/builder";
import { glow, n, svg, type Tone } from "./draw";
import { toWebp } from "./gallery";
import { printed } from "./post-processing";
import { Shadows } from "./shadows";
import { type Camera, type Clay, Film, type Light } from "./studio";

export interface StageOptions {
  camera: Omit<Camera, "width" | "height">;
  /** Where the sun stands. */
  sun: Vec3;
  light?: Omit<Light, "from" | "reaches">;
  /** Metres round the camera's aim in which things throw shadows. */
  reach?: number;
  /** The print's size, when it is smaller than a loading picture. */
  size?: { readonly width: number; readonly height: number };
}

export const scene = { width: 1280, height: 720 } as const;

export class Stage {
  /** Edges come out smooth when the photograph is larger than the print. */
  private readonly fine: number;
  private readonly film: Film;
  private readonly shadows: Shadows;
  private readonly lamps: { at: Vec3; size: number; tone: Tone; strength: number }[] = [];

  constructor(private readonly options: StageOptions) {
    const { camera, sun, reach = 24, size = scene } = options;
    this.fine = size === scene ? 1.5 : (2 * size.width) / scene.width;
    this.film = new Film({ ...camera, width: scene.width * this.fine, height: scene.height * this.fine });
    this.shadows = new Shadows(sun, camera.at, reach);
  }

  mesh(mesh: Mesh, placing: Placing = {}): this {
    const placed = place(mesh, placing);
    this.film.mesh(placed);
    this.shadows.mesh(placed);
    return this;
  }

  /** Something from a town, without its light: that is for the night. */
  thing({ mesh, parts = [] }: Thing, x: number, z: number, turn = 0, scale = 1, y = 0): this {
    const placing: Placing = { at: [x, y, z], turn: [0, turn, 0], scale };
    this.mesh(mesh, placing);
    for (const [part, material] of parts) if (material.alpha !== "BLEND") this.mesh(part, placing);
    return this;
  }

  /** Somebody of clay, so many metres tall for each metre of the model. */
  actor(clay: Clay, x: number, z: number, turn = 0, scale = 1, y = 0): this {
    const placing: Placing = { at: [x, y, z], turn: [0, turn, 0], scale };
    this.film.clay(clay, placing);
    this.shadows.clay(clay, placing);
    return this;
  }

  ground(paint: (x: number, z: number, far: number) => Colour, height = 0): this {
    this.film.ground(height, paint);
    return this;
  }

  /** A light that shines in the picture. */
  lamp(at: Vec3, size: number, tone: Tone = "Honey", strength = 0.85): this {
    this.lamps.push({ at, size, tone, strength });
    return this;
  }

  /** Pixels of the print at which a place is seen, and of how many a metre there takes. */
  spot(at: Vec3): Vec3 {
    const { fine } = this;
    const [u, v, far] = this.film.project(at);
    const [, top] = this.film.project([at[0], at[1] + 1, at[2]]);
    return [u / fine, v / fine, far > 0 ? Math.abs(v - top) / fine : 0];
  }

  /** Pixels from the top at which the ground ends. */
  horizon(): number {
    return this.spot([0, 0, -1e6])[1];
  }

  /** The finished picture between a painted sky and what hangs in front. */
  async print(sky: string, front = "", quality = 80): Promise<Buffer> {
    const { width, height } = this.film;
    const { light, sun, size } = this.options;
    const pixels = this.film.develop({ lines: 0.35, ...light, from: sun, reaches: this.shadows.reaches });
    const shine = this.lamps
      .filter(({ at }) => this.film.sees(at))
      .map(({ at, size, tone, strength }) => {
        const [x, y, metre] = this.spot(at);
        const round = (r: number, most: number) =>
          glow(x, y, r * metre, [
            [0, tone, most],
            [0.35, tone, most * 0.4],
            [1, tone, 0],
          ]);
        return (
          round(size, strength) +
          glow(x, y, size * metre * 0.22, [
            [0, "Snow", strength],
            [1, "Snow", 0],
          ])
        );
      })
      .join("");
    const models = await printed({ width, height, pixels }, scene.width, scene.height)
      .png({ compressionLevel: 1 })
      .toBuffer();
    const layer = (body: string) => ({ input: Buffer.from(svg(scene.width, scene.height, body)) });
    const print = sharp(Buffer.from(svg(scene.width, scene.height, sky))).composite([
      { input: models },
      ...(shine ? [{ ...layer(shine), blend: "screen" as const }] : []),
      ...(front ? [layer(front)] : []),
    ]);
    if (!size) return toWebp(print.removeAlpha(), quality);
    const whole = await print.png({ compressionLevel: 0 }).toBuffer();
    return toWebp(sharp(whole).resize(size.width, size.height).removeAlpha(), quality);
  }
}

/** Soft clouds of cut paper. */
export function cloud(x: number, y: number, size: number, tone: Tone = "Snow", opacity = 0.9): string {
  const puff = (dx: number, dy: number, r: number) =>
    `<circle cx="${n(x + dx * size)}" cy="${n(y + dy * size)}" r="${n(r * size)}"/>`;
  return `<g fill="${tone === "Snow" ? "#F7F7F2" : tone}" opacity="${opacity}">${puff(-0.9, 0.1, 0.42)}${puff(-0.35, -0.2, 0.6)}${puff(0.35, -0.08, 0.5)}${puff(0.9, 0.14, 0.36)}<rect x="${n(x - 1.3 * size)}" y="${n(y + 0.05 * size)}" width="${n(2.55 * size)}" height="${n(0.46 * size)}" rx="${n(0.23 * size)}"/></g>`;
}
