// The small pictures of which effects are made: soft, round, and white where the colour comes from the effect itself.
import sharp from "sharp";
import { seededRandom } from "../../../src/core/random";
import { hex, palette } from "../kit/palette";

/** Red, green, blue and alpha from 0 to 1 at u (to the right) and v (down), both from -1 to 1. */
type Painter = (u: number, v: number) => readonly [number, number, number, number];

export const soft = (from: number, to: number, value: number): number => {
  const t = Math.min(1, Math.max(0, (value - from) / (to - from)));
  return t * t * (3 - 2 * t);
};
const white = (alpha: number): readonly [number, number, number, number] => [1, 1, 1, alpha];
/** Shines from its middle: drawn at double strength, the rim has the effect's colour and the middle is nearly white. */
const shine = (alpha: number): readonly [number, number, number, number] => {
  const heat = 0.5 + 0.5 * soft(0.55, 1, alpha);
  return [heat, heat, heat, soft(0, 0.6, alpha)];
};

export async function paint(painter: Painter, size = 64, tall = size): Promise<Uint8Array> {
  const pixels = Buffer.alloc(size * tall * 4);
  for (let j = 0; j < tall; j++) {
    for (let i = 0; i < size; i++) {
      const colour = painter(((i + 0.5) / size) * 2 - 1, ((j + 0.5) / tall) * 2 - 1);
      colour.forEach((part, k) => {
        pixels[(j * size + i) * 4 + k] = Math.round(Math.min(1, Math.max(0, part)) * 255);
      });
    }
  }
  return sharp(pixels, { raw: { width: size, height: tall, channels: 4 } })
    .webp({ quality: 90 })
    .toBuffer();
}

/** Vector drawings on clear ground, 64 wide unless said. */
const draw = (body: string, size = 64): Promise<Uint8Array> =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" width="${size}" height="${size}">${body}</svg>`,
    ),
  )
    .webp({ quality: 92 })
    .toBuffer();

/** What a small cloud is made of: places and sizes. */
const puffs = [
  [0, 0.1, 0.62],
  [-0.42, 0.22, 0.5],
  [0.44, 0.26, 0.46],
  [-0.2, -0.34, 0.5],
  [0.3, -0.24, 0.54],
] as const;

const star =
  (points: number, sharpness: number): Painter =>
  (u, v) => {
    const r = Math.hypot(u, v);
    const ray = Math.abs(Math.cos((Math.atan2(u, v) * points) / 2)) ** sharpness;
    return shine(Math.min(1, soft(1, 0, r) * (0.25 + ray) + soft(0.3, 0, r)));
  };

/** Cobbles of grey stone that join at all sides. */
function stones(): Painter {
  const next = seededRandom(17);
  const middles = Array.from(
    { length: 26 },
    () => [next() * 2 - 1, next() * 2 - 1, 0.75 + next() * 0.25] as const,
  );
  return (u, v) => {
    let first = 9;
    let second = 9;
    let shade = 1;
    for (const [x, y, of] of middles) {
      const wrap = (d: number) => Math.min(Math.abs(d), 2 - Math.abs(d));
      const d = Math.hypot(wrap(u - x), wrap(v - y));
      if (d < first) {
        second = first;
        first = d;
        shade = of;
      } else if (d < second) second = d;
    }
    const joint = soft(0.01, 0.07, second - first);
    const grey = (0.45 + 0.35 * joint) * (0.5 + 0.5 * shade);
    return [grey * 1.02, grey, grey * 1.05, 1];
  };
}

const leaf = `<path d="M32 4C50 16 54 40 32 60C10 40 14 16 32 4Z" fill="#fff"/><path d="M32 12V54" stroke="#ccc" stroke-width="3"/>`;
const heart = `<path d="M32 56C6 38 4 20 16 12C24 7 31 13 32 19C33 13 40 7 48 12C60 20 58 38 32 56Z" fill="#fff"/>`;
const shapes: Readonly<Record<string, string>> = {
  leaf,
  heart,
  petal: `<path d="M32 6C54 20 50 46 32 58C14 46 10 20 32 6Z" fill="#fff"/>`,
  drop: `<path d="M32 4C44 24 52 32 52 42A20 20 0 0 1 12 42C12 32 20 24 32 4Z" fill="#ccc"/><path d="M24 26C18 34 17 44 24 50" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round"/>`,
  flake: `<g stroke="#fff" stroke-width="5" stroke-linecap="round">${[0, 60, 120].map((a) => `<path transform="rotate(${a} 32 32)" d="M32 6V58M24 12L32 19L40 12M24 52L32 45L40 52" fill="none"/>`).join("")}</g>`,
  coin: `<circle cx="32" cy="32" r="26" fill="${hex.Honey}"/><circle cx="32" cy="32" r="19" fill="none" stroke="${hex.Apricot}" stroke-width="4"/><path d="M27 22H37V42H27Z" fill="${hex.Apricot}"/>`,
  note: `<path d="M24 48V14L50 8V42" fill="none" stroke="#fff" stroke-width="6"/><ellipse cx="18" cy="48" rx="9" ry="7" fill="#fff"/><ellipse cx="44" cy="42" rx="9" ry="7" fill="#fff"/>`,
  zzz: `<g fill="none" stroke="#fff" stroke-linejoin="round" stroke-linecap="round"><path d="M6 38H24L6 58H24" stroke-width="6"/><path d="M28 20H42L28 36H42" stroke-width="5"/><path d="M46 6H56L46 17H56" stroke-width="4"/></g>`,
  feather: `<path d="M10 58C14 30 30 10 56 6C56 30 40 46 18 50Z" fill="#fff"/><path d="M10 58L44 18" stroke="#ccd" stroke-width="3"/>`,
  cross: `<path d="M25 6H39V25H58V39H39V58H25V39H6V25H25Z" fill="#fff"/>`,
  skull: `<path d="M32 6C50 6 58 18 58 30C58 40 50 44 48 46V56H16V46C14 44 6 40 6 30C6 18 14 6 32 6Z" fill="#fff"/><circle cx="22" cy="31" r="7" fill="#444"/><circle cx="42" cy="31" r="7" fill="#444"/>`,
  bolt: `<path d="M38 2L14 36H30L24 62L50 26H34Z" fill="#fff"/>`,
  crack: `<g fill="${hex.Ink}" opacity="0.8">${[0, 1, 2, 3, 4, 5, 6].map((i) => `<path transform="rotate(${51 * i + 9 * (i % 3)} 32 32) translate(32 32) scale(${i % 2 ? 0.9 : -0.9} ${0.72 + 0.14 * (i % 3)})" d="M-1.8 0L0.4 8L-3 15L-0.4 22L-2.4 32L1 22.6L-1.2 15.6L2.4 8.6L1.8 0ZM0.4 10L4.4 14.4L6.4 21L6 13L1.2 7.6Z"/>`).join("")}</g>`,
  anger: `<g fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round">${[0, 90, 180, 270].map((a) => `<path transform="rotate(${a} 32 32)" d="M25 7Q25 25 7 25"/>`).join("")}</g>`,
  sword: `<path d="M32 2L40 12V40H24V12Z" fill="#fff"/><path d="M14 40H50V47H14ZM28 47H36V62H28Z" fill="#bbb"/>`,
  alarm: `<path d="M25 3H39L36 40H28Z" fill="#fff"/><circle cx="32" cy="53" r="7" fill="#fff"/>`,
  crown: `<path d="M8 50L5 18L20 32L32 10L44 32L59 18L56 50Z" fill="#fff"/>`,
  confetti: `<path d="M8 26L34 8L56 26L47 56L17 51Z" fill="#fff"/><path d="M34 8L56 26L47 56L31 35Z" fill="#bbb"/>`,
};

/** Sums a prize on a ticket: drawn over the player's head. */
const tickets = ["#8DB255", "#9FC4E8", "#C8553D", "#F6C453"].map(
  (colour, i) =>
    `<path d="M4 16H60V26A6 6 0 0 0 60 38V48H4V38A6 6 0 0 0 4 26Z" fill="${colour}" stroke="${hex.Ink}" stroke-width="3"/>${Array.from({ length: i + 1 }, (_, k) => `<circle cx="${32 + (k - i / 2) * 11}" cy="32" r="4.4" fill="${hex.Cream}"/>`).join("")}`,
);

export async function makeTextures(): Promise<Map<string, Uint8Array>> {
  const made = new Map<string, Uint8Array>();
  const painted: Readonly<Record<string, Painter>> = {
    // A dot of light; two bands for rings and ribbons; a streak; a cloud.
    glow: (u, v) => shine(soft(1, 0.1, Math.hypot(u, v))),
    band: (_u, v) => shine(soft(1, 0.2, Math.abs(v)) ** 1.3),
    rays: (u, v) => shine(soft(1, 0.1, Math.abs(v)) * (0.45 + 0.55 * Math.cos(u * Math.PI) ** 2)),
    streak: (u, v) => shine(soft(1, 0, Math.abs(v)) * soft(1, 0.3, Math.abs(u))),
    // A hollow jet, from its foot to where it fades.
    column: (u, v) => {
      const wall = soft(1, 0.72, Math.abs(v)) * (0.16 + 0.84 * Math.abs(v) ** 2.5);
      const heat = 0.52 + 0.3 * soft(0.5, 0.9, Math.abs(v));
      return [heat, heat, heat, 1.5 * wall * soft(-1, -0.8, u) * soft(1, -0.2, u)];
    },
    // A tongue of fire, whose tip is at the top.
    flame: (u, v) => {
      const up = (1 - v) / 2;
      const wide = 0.75 * Math.sqrt(Math.sin(Math.PI * Math.min(1, 0.18 + 0.82 * up))) * (1 - 0.55 * up);
      const off = Math.abs(u - 0.16 * Math.sin(5 * up)) / Math.max(0.02, wide);
      const heat = 0.5 + 0.5 * soft(0.75, 0.1, off + 0.5 * up);
      return [heat, heat, heat, soft(1, 0.7, off) * soft(1, 0.9, Math.abs(v))];
    },
    // The arc of a cut: thickest at the top, sharp on its outside.
    crescent: (u, v) => {
      const thick = Math.max(0, Math.cos(Math.min(Math.PI, 1.25 * Math.abs(Math.atan2(u, -v)))));
      const r = Math.hypot(u, v);
      return shine(soft(0.98, 0.9, r) * soft(0.88 - 0.4 * thick, 0.9, r) * Math.sqrt(thick));
    },
    spark: star(4, 9),
    twinkle: star(6, 5),
    smoke: (u, v) => {
      const clear = puffs.reduce(
        (rest, [x, y, size]) => rest * (1 - 0.75 * soft(size, 0.2 * size, Math.hypot(u - x, v - y))),
        1,
      );
      return white(0.9 * (1 - clear));
    },
    bubble: (u, v) => {
      const r = Math.hypot(u, v);
      return white(
        soft(0.98, 0.9, r) * (0.14 + soft(0.6, 0.95, r) * 0.75) +
          soft(0.28, 0.05, Math.hypot(u + 0.35, v + 0.4)),
      );
    },
    // A scorch mark for "MultiplyDouble": half grey leaves the ground as it is, darker darkens it.
    scorch: (u, v) => {
      const r = Math.hypot(u, v) * (1 + Math.sin(Math.atan2(u, v) * 7) * 0.08);
      const dark = 0.5 - soft(0.95, 0.2, r) * 0.36;
      return [dark, dark, dark, soft(1, 0.8, r)];
    },
  };
  for (const [name, painter] of Object.entries(painted)) made.set(name, await paint(painter));
  // Cracks lie on the ground many metres wide.
  for (const [name, body] of Object.entries(shapes))
    made.set(name, await draw(body, name === "crack" ? 128 : 64));
  for (const [i, body] of tickets.entries()) made.set(`ticket${i + 1}`, await draw(body, 128));
  // Four frames of a turning leaf, two in a row.
  const frames = [1, 0.6, 0.15, 0.6].map(
    (wide, i) =>
      `<g transform="translate(${(i % 2) * 32} ${Math.floor(i / 2) * 32}) scale(0.5) translate(32 0) scale(${wide} 1) translate(-32 0)">${leaf}</g>`,
  );
  made.set("leafsheet", await draw(frames.join(""), 128));
  made.set("petrify_texture", await paint(stones(), 256));
  // The lower half is solid and dark, the upper half is glass.
  made.set("flask", await paint((_u, v) => (v > 0 ? [...palette.Plum, 1] : [...palette.Sky, 0.35]), 32));
  return made;
}
