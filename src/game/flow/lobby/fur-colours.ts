// Finds out what colours a race comes in, for the buttons that choose one: the average of each suit's face.
import { config } from "../../../core/config";
import { ownValue } from "../../../core/read";
import { composeHeroTexture, loadHeroes } from "../../../world/heroes/hero-files";
import type { RaceCode } from "../../rules/characters/races";

/** The face lies in the top left corner of a suit's texture; its middle is free of the edges. */
const faceMiddle = { x: 64, y: 64, size: 128 } as const;

function averageColour(picture: CanvasImageSource): string {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 1;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("no canvas");
  context.imageSmoothingQuality = "high";
  const { x, y, size } = faceMiddle;
  context.drawImage(picture, x, y, size, size, 0, 0, 1, 1);
  const [red, green, blue] = context.getImageData(0, 0, 1, 1).data;
  return `rgb(${red} ${green} ${blue})`;
}

/** The colours from the first on. The suits are then at hand, too, when the player tries them. */
export async function furColours(race: RaceCode, face: number, count: number): Promise<string[]> {
  const entry = ownValue(await loadHeroes(config.assetBase), race);
  const suit = entry && ownValue(entry.armors, `a_${race}`);
  if (!entry || !suit) return [];
  const folder = `${config.assetBase}/heroes/${entry.folder}/tex`;
  const textures = suit.tex
    .slice(0, count)
    .map((name) => composeHeroTexture(folder, name, `${entry.overlay}${face}`));
  return (await Promise.all(textures)).map(({ image }) => averageColour(image as HTMLCanvasElement));
}
