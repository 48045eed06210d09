// Icons of all skills and emotes.
import sharp from "sharp";
import { raceNames } from "../../../src/game/rules/characters/races";
import type { Pose } from "../heroes/pose";
import { races } from "../heroes/races";
import { type Lump, limb } from "../kit/clay";
import { castHero } from "../pictures/cast";
import { box, form, put, stroke, svg } from "../pictures/draw";
import { thoughtPictures } from "../pictures/emotes";
import { toPng } from "../pictures/item-files";
import { letters } from "../pictures/letters";
import { outlined, printed } from "../pictures/post-processing";
import { signs } from "../pictures/signs";
import { skillIcon } from "../pictures/skill-icons";
import { Film } from "../pictures/studio";
import type { Output, Recipe } from "../recipe";
import { skills } from "../tables/skills";

interface Act {
  readonly race: string;
  readonly pose: Pose;
  readonly face?: number;
  /** Degrees from the front; the middle of what is shown, and how much: the hands have to be in it. */
  readonly turn?: number;
  readonly y?: number;
  readonly tall?: number;
  /** What is drawn beside the hero, on a picture of 64 pixels. */
  readonly mark?: string;
  readonly props?: readonly Lump[];
}

const onLap = { ahead: 62, up: -52, elbow: 20 };
const joined = { ahead: 84, up: -20, elbow: 70 };
const sat = { ahead: 84, out: 10, knee: 50 };
const stool: readonly Lump[] = [
  limb({
    from: [0, 0.1, -0.02],
    to: [0, 0.14, -0.02],
    radius: 0.2,
    flat: [0.3, [0, 1, 0]],
    paint: "Apricot",
  }),
  ...[-0.11, 0.11].flatMap((x) =>
    [-0.12, 0.08].map((z) =>
      limb({ from: [x, 0.1, z], to: [x * 1.4, -0.1, z * 1.4], radius: 0.03, paint: "Bark" }),
    ),
  ),
];
const note = (x: number, y: number) => put(signs.note(), { x, y, scale: 0.3 });
const drop = (x: number, y: number, turn: number) => put(signs.drop(), { x, y, turn, scale: 0.2 });
const z = (x: number, y: number, size: number) =>
  letters("z", x, y, { size, tone: "Water", edge: "Snow", edgeWidth: 1.6 });
const swing = (path: string) => stroke(path, "Snow", 5.4) + stroke(path, "Brick", 2.6);

/** What heroes do in each emote, one of each race; the others are faces and signs in bubbles. */
const acts: Readonly<Record<string, Act>> = {
  wave: { race: "cat", face: 1, pose: { armL: { ahead: 5, up: 34, elbow: 40 }, armR: { ahead: 20, up: -60, elbow: 20 }, head: [0, 0, -8] }, mark: swing("M58 20Q59.5 24 59 28M46 7Q50 8 53 11") },
  bow: { race: "wlf", turn: 64, y: 0.5, tall: 1.08, face: 18, pose: { shift: [0, 0, -0.14], hips: [26, 0, 0], chest: [14, 0, 0], head: [4, 0, 0], armR: { ahead: 84, up: -56, elbow: 84 }, armL: { ahead: 84, up: -56, elbow: 84 }, legL: { ahead: 26 }, legR: { ahead: 26 } } },
  sit: { race: "pnd", turn: 56, y: 0.46, tall: 1.2, pose: { legL: sat, legR: sat, armL: onLap, armR: onLap }, props: stool },
  sleep: { race: "shp", face: 18, pose: { head: [14, 0, 24], armL: joined, armR: joined }, mark: z(42, 25, 17) + z(51, 13, 12) },
  laugh: { race: "mnk", face: 1, pose: { head: [-16, 0, 8], chest: [-8, 0, 0], armL: { ahead: 60, up: -50, elbow: 70 }, armR: { ahead: 60, up: -50, elbow: 70 } }, mark: swing("M5 14L11 18M4 26H10M59 14L53 18M60 26H54") },
  cry: { race: "rab", face: 12, y: 0.78, tall: 1.1, pose: { head: [16, 0, 0], armL: { ahead: 70, up: -30, elbow: 100 }, armR: { ahead: 70, up: -30, elbow: 100 }, ears: [0, 0, 14] }, mark: drop(5, 34, 20) + drop(47, 38, -20) },
  cheer: { race: "pgn", face: 1, pose: { armL: { ahead: 5, up: 46, elbow: 10 }, armR: { ahead: 5, up: 46, elbow: 10 }, head: [-8, 0, 0] }, mark: put(signs.star(), { x: 3, y: 3, scale: 0.2 }) + put(signs.star(), { x: 48, y: 3, scale: 0.2 }) },
  beg: { race: "mol", face: 4, turn: 40, pose: { armL: joined, armR: joined, head: [-14, 0, 8] }, mark: put(signs.heart(), { x: 45, y: 4, scale: 0.24 }) },
  chat: { race: "chm", turn: 34, pose: { armL: { ahead: 40, up: -14, elbow: 40 }, armR: { ahead: 20, up: -60, elbow: 30 }, head: [0, 10, 4] }, mark: put(signs.talk(), { x: 2, y: 2, scale: 0.34 }) },
  pose: { race: "bat", face: 11, pose: { armL: { ahead: 0, up: 44, elbow: 10 }, armR: { ahead: 10, up: -40, elbow: 80 }, chest: [0, 0, 8], head: [0, 0, -10] }, mark: put(signs.star(), { x: 4, y: 6, scale: 0.24 }) },
  battle: { race: "bsn", face: 7, pose: { armL: { ahead: 70, up: -10, elbow: 70 }, armR: { ahead: 50, up: -20, elbow: 90 }, chest: [10, 0, 0] }, mark: put(signs.flame(), { x: 3, y: 3, scale: 0.24 }) + put(signs.flame(), { x: 46, y: 3, scale: 0.24 }) },
  dance: { race: "whl", face: 1, y: 0.56, tall: 1.2, pose: { armL: { ahead: 0, up: 50, elbow: 50 }, armR: { ahead: 30, up: -10, elbow: 70 }, chest: [0, 0, 14], legR: { ahead: 20, out: 20, knee: 40 }, head: [0, 0, -14] }, mark: note(2, 6) + note(40, 36) },
}; // biome-ignore format: a table

const pixels = 168;

async function photographEmotes(out: Output): Promise<void> {
  const ground = form(box(1.5, 1.5, 61, 61, 12), "#F3CE6B", { line: 3 });
  for (const [name, act] of Object.entries(acts)) {
    const { pose, face = 0, turn = 22, y = 0.66, tall = 0.94, mark = "", props = [] } = act;
    const race = races.find(({ code }) => code === act.race);
    if (!race) throw new Error(`${name}: there is no race ${act.race}`);
    const { clay } = await castHero(race, { pose, face });
    const film = new Film({ width: pixels, height: pixels, at: [0, y, 0], tall, turn, tilt: 6 });
    film.clay({ ...clay, lumps: [...clay.lumps, ...props] });
    const hero = await printed(outlined({ width: pixels, height: pixels, pixels: film.develop() }, 5), 58, 58)
      .png()
      .toBuffer();
    const picture = sharp(Buffer.from(svg(64, 64, ground))).composite([
      { input: hero, left: 3, top: 3 },
      { input: Buffer.from(svg(64, 64, mark)) },
    ]);
    out.write(`assets/icons/skills/emotion/${name}.png`, await toPng(picture));
  }
}

export const recipe: Recipe = {
  name: "skill-icons",
  async make(out) {
    const drawings = new Map<string, string>();
    for (const [owner, table] of Object.entries(skills)) {
      for (const { code, anim = code.slice(4), step = "", mode = 0 } of Object.values(table)) {
        const file = code.slice(4);
        if (owner === "_emotion") {
          const thought = thoughtPictures[file];
          if (thought) drawings.set(`emotion/${file}`, put(thought, { x: 2, y: 2, scale: 60 / 128 }));
          continue;
        }
        const number = Number(/Lore(\d+)/.exec(anim)?.[1] ?? 0);
        const folder = owner === "_support" ? "support" : (raceNames[owner] ?? owner);
        drawings.set(
          `${folder}/${file.toLowerCase()}`,
          skillIcon(owner, anim, { step, passive: mode === 0, number }),
        );
      }
    }
    await Promise.all(
      [...drawings].map(async ([path, body]) =>
        out.write(`assets/icons/skills/${path}.png`, await toPng(sharp(Buffer.from(svg(64, 64, body))))),
      ),
    );
    await photographEmotes(out);
  },
};
