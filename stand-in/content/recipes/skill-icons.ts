// Icons of all skills and emotes.
import sharp from "sharp";
import { raceNames } from "../../../src/game/rules/characters/races";
import type { Pose } from "../heroes/pose";
import { rabbit } from "../heroes/races/rabbit";
import { castHero } from "../pictures/cast";
import { box, form, put, svg } from "../pictures/draw";
import { thoughtPictures } from "../pictures/emotes";
import { toPng } from "../pictures/item-files";
import { outlined, printed } from "../pictures/post-processing";
import { skillIcon } from "../pictures/skill-icons";
import { Film } from "../pictures/studio";
import type { Output, Recipe } from "../recipe";
import { skills } from "../tables/skills";

/** What a hero does in each emote; the others are faces and signs in bubbles. */
const acts: Readonly<Record<string, Pose>> = {
  wave: { armL: { ahead: 5, up: 30, elbow: 56 }, armR: { ahead: 20, up: -60, elbow: 20 }, head: [0, 0, -8] },
  bow: { chest: [34, 0, 0], head: [16, 0, 0], armL: { ahead: 40, up: -60, elbow: 50 }, armR: { ahead: 40, up: -60, elbow: 50 } },
  sit: { shift: [0, -0.15, 0], legL: { ahead: 84, out: 14, knee: 24 }, legR: { ahead: 84, out: 14, knee: 24 }, armL: { ahead: 40, up: -60, elbow: 20 }, armR: { ahead: 40, up: -60, elbow: 20 } },
  sleep: { head: [14, 0, 24], armL: { ahead: 60, up: -50, elbow: 70 }, armR: { ahead: 60, up: -50, elbow: 70 } },
  laugh: { head: [-16, 0, 6], chest: [-8, 0, 0], armL: { ahead: 50, up: -50, elbow: 60 }, armR: { ahead: 50, up: -50, elbow: 60 } },
  cry: { head: [18, 0, 0], armL: { ahead: 70, up: -16, elbow: 90 }, armR: { ahead: 70, up: -16, elbow: 90 } },
  cheer: { armL: { ahead: 5, up: 40, elbow: 30 }, armR: { ahead: 5, up: 40, elbow: 30 }, head: [-8, 0, 0], shift: [0, 0.05, 0] },
  beg: { shift: [0, -0.08, 0], legL: { ahead: 40, knee: 90 }, legR: { ahead: 40, knee: 90 }, armL: { ahead: 76, up: -24, elbow: 50 }, armR: { ahead: 76, up: -24, elbow: 50 } },
  chat: { armL: { ahead: 40, up: -20, elbow: 40 }, armR: { ahead: 20, up: -60, elbow: 30 }, head: [0, 14, 8] },
  pose: { armL: { ahead: 0, up: 44, elbow: 10 }, armR: { ahead: 10, up: -40, elbow: 80 }, chest: [0, 0, 8], legL: { out: 16 }, head: [0, 0, -10] },
  battle: { armL: { ahead: 70, up: -10, elbow: 50 }, armR: { ahead: 30, up: -30, elbow: 80 }, chest: [10, 0, 0], legL: { ahead: 26, knee: 16 }, legR: { ahead: -18 } },
  dance: { armL: { ahead: 0, up: 50, elbow: 60 }, armR: { ahead: 30, up: -10, elbow: 70 }, chest: [0, 0, 14], legR: { ahead: 20, out: 20, knee: 40 }, head: [0, 0, -14] },
}; // biome-ignore format: a table

const faces: Readonly<Record<string, number>> = {
  laugh: 1,
  cheer: 1,
  sleep: 18,
  cry: 12,
  dance: 1,
  battle: 7,
  beg: 4,
};
const pixels = 168;

async function photographEmotes(out: Output): Promise<void> {
  const ground = form(box(1.5, 1.5, 61, 61, 12), "#F3CE6B", { line: 3 });
  for (const [name, pose] of Object.entries(acts)) {
    const { clay } = await castHero(rabbit, { pose, face: faces[name] ?? 0 });
    const film = new Film({ width: pixels, height: pixels, at: [0, 0.7, 0], tall: 1.55, turn: 22, tilt: 6 });
    film.clay(clay);
    const hero = await printed(outlined({ width: pixels, height: pixels, pixels: film.develop() }, 5), 60, 60)
      .png()
      .toBuffer();
    const picture = sharp(Buffer.from(svg(64, 64, ground))).composite([{ input: hero, left: 2, top: 2 }]);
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
