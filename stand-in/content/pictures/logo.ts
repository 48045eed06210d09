// The name of the game in dancing wooden letters, with two heroes who look over them.
import sharp from "sharp";
import { races } from "../heroes/races";
import { castHero } from "./cast";
import { dark, flat, form, gradient, light, put, starPath, stroke, svg, type Tone } from "./draw";
import { toWebp } from "./gallery";
import { letterPaths } from "./letters";
import { outlined, printed } from "./post-processing";
import { Film } from "./studio";

const size = { width: 640, height: 240 } as const;
const letterSize = 93;
const tones: readonly Tone[] = [
  "Honey",
  "Honey",
  "Apricot",
  "Honey",
  "Honey",
  "Apricot",
  "Honey",
  "Honey",
  "Apricot",
  "Honey",
  "Honey",
];

function lettering(): string {
  const { glyphs, width } = letterPaths("Brindlemoor", letterSize, 0.5);
  const left = (size.width - width) / 2;
  const letters = glyphs.map(({ path, x }, i) => {
    // The line swings: up in the middle, and no letter stands quite straight.
    const t = i / (glyphs.length - 1);
    const y = 206 - Math.sin(t * Math.PI) * 16 + (i % 2 ? 3 : -3);
    const turn = (t - 0.5) * 10 + (i % 2 ? 2.5 : -2.5);
    const next = glyphs[i + 1]?.x ?? width;
    const middle = (x + next) / 2;
    const at = (body: string, dy = 0) =>
      put(put(body, { x: -middle }), { x: left + middle, y: y + dy, turn });
    return { path, at, tone: tones[i] ?? "Honey" };
  });
  const edge = (width: number, tone: string, dy = 0) =>
    letters
      .map(({ path, at }) =>
        at(`<path d="${path}" fill="${tone}" stroke="${tone}" stroke-width="${width}"/>`, dy),
      )
      .join("");
  return (
    edge(21, "#3A2E39", 7) +
    edge(21, "#3A2E39") +
    edge(11, "#8A5A3B", 3) +
    edge(11, "#FFF3DC") +
    letters
      .map(({ path, at, tone }) => {
        const { fill, def } = gradient([
          [0, light(tone, 0.5)],
          [0.5, tone],
          [1, dark(tone, 0.22)],
        ]);
        return at(`${def}<path d="${path}" fill="${fill}" stroke="#C8553D" stroke-width="1.6"/>`);
      })
      .join("")
  );
}

async function peeker(code: string, turn: number, lean: number): Promise<Buffer> {
  const race = races.find((one) => one.code === code) ?? races[0];
  if (!race) throw new Error("There are no heroes");
  const pixels = 360;
  const film = new Film({ width: pixels, height: pixels, at: [0, 0.92, 0], tall: 0.95, turn, tilt: 0 });
  const { clay } = await castHero(race, { face: 1, pose: { head: [0, 0, lean] } });
  film.clay({ ...clay, lumps: clay.lumps.filter(({ bone }) => !bone.startsWith("Tail")) });
  return printed(outlined({ width: pixels, height: pixels, pixels: film.develop() }, 6), 150, 150)
    .png()
    .toBuffer();
}

export async function drawLogo(): Promise<Buffer> {
  const { width, height } = size;
  const leaf = (x: number, y: number, turn: number, tone: Tone = "Leaf") =>
    put(
      form("M0 0C8 -22 30 -26 46 -16C38 2 18 12 0 0Z", tone, { line: 3 }) +
        stroke("M4 -2C16 -10 26 -14 38 -14", dark(tone, 0.4), 2),
      { x, y, turn },
    );
  const back =
    leaf(54, 212, 196) + leaf(48, 196, 236, "Moss") + leaf(594, 214, -20) + leaf(596, 196, -56, "Moss");
  const front =
    lettering() +
    flat(starPath(566, 96, 10, 4, 0.3), "Cream") +
    flat(starPath(592, 118, 6, 4, 0.3), "Honey") +
    flat(starPath(62, 100, 8, 4, 0.3), "Cream");
  const layer = (body: string) => ({ input: Buffer.from(svg(width, height, body)) });
  return toWebp(
    sharp({ create: { width, height, channels: 4, background: "#0000" } }).composite([
      layer(back),
      { input: await peeker("rab", 16, -6), left: 121, top: 12 },
      { input: await peeker("wlf", -14, 6), left: 352, top: 22 },
      layer(front),
    ]),
    88,
  );
}
