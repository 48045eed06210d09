// Finds out what colours a race comes in, for the buttons that choose one. Its suits differ where the coat is: a penguin's
// white belly and a panda's white face are alike in all.
import { config } from "../../../core/config";
import { ownValue } from "../../../core/read";
import { composeHeroTexture, loadHeroes } from "../../../world/heroes/hero-files";
import type { RaceCode } from "../../rules/characters/races";

/** The head fills the top left quarter of a suit's texture. So many spots of it in a row are looked at. */
const head = { size: 256, spots: 32 };
/** Of the head, where the suits differ most. */
const coatPart = 0.35;

function headPixels(picture: CanvasImageSource): Uint8ClampedArray {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = head.spots;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("no canvas");
  context.imageSmoothingQuality = "high";
  context.drawImage(picture, 0, 0, head.size, head.size, 0, 0, head.spots, head.spots);
  return context.getImageData(0, 0, head.spots, head.spots).data;
}

const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0;

/** The commonest colour of each suit's coat. */
function coatColours(suits: readonly Uint8ClampedArray[]): string[] {
  const parts = [0, 1, 2];
  const difference = (pixel: number): number =>
    parts.reduce((sum, part) => {
      const values = suits.map((pixels) => pixels[pixel + part] ?? 0);
      return sum + Math.max(...values) - Math.min(...values);
    }, 0);
  const coat = Array.from({ length: head.spots ** 2 }, (_, i) => 4 * i)
    .map((pixel) => ({ pixel, difference: difference(pixel) }))
    .sort((a, b) => b.difference - a.difference)
    .slice(0, coatPart * head.spots ** 2);
  return suits.map((pixels) => {
    const colour = parts.map((part) => median(coat.map(({ pixel }) => pixels[pixel + part] ?? 0)));
    return `rgb(${colour.join(" ")})`;
  });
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
  return coatColours(
    (await Promise.all(textures)).map(({ image }) => headPixels(image as HTMLCanvasElement)),
  );
}
