// The sample skin speaks in signs: the tables beside the windows' geometry must have a name for each that it shows.
import { expect, it, vi } from "vitest";
import type { Picture } from "../../../stand-in/content/pictures/gallery";
import type { Recipe } from "../../../stand-in/content/recipe";
import type { Signs } from "./shared/signs";

const drawn: Picture[] = [];
vi.mock("../../../stand-in/content/pictures/gallery", async (load) => ({
  ...(await load<object>()),
  hang: (_out: unknown, pictures: readonly Picture[]) => drawn.push(...pictures),
}));
// Only where a sign is matters here. What is painted on a button is the button's to say.
vi.mock("../../../stand-in/content/pictures/signs", async (load) => ({
  ...(await load<object>()),
  sign: (name: string, x: number, y: number, size: number) =>
    `<sign is="${name}" at="translate(${x + size / 2} ${y + size / 2})"/>`,
}));
vi.mock("../../../stand-in/content/pictures/frames", async (load) => ({
  ...(await load<object>()),
  button: () => "",
}));

const tables = Object.values(import.meta.glob<Record<string, Signs>>("./**/signs.ts", { eager: true }));
const named: Signs = Object.assign({}, ...tables.flatMap((table) => Object.values(table)));

const out = {
  write(): never {
    throw new Error("Nothing is written here");
  },
  json() {},
};

interface Spot {
  readonly sign: string;
  readonly x: number;
  readonly y: number;
}

/** Follows the drawing's groups, each of which moves and scales what is in it. */
function signsIn(drawing: string): Spot[] {
  const frames = [{ x: 0, y: 0, across: 1, down: 1 }];
  const spots: Spot[] = [];
  for (const [mark, sign] of drawing.matchAll(/<(?:g|svg|sign is="(\w+)")[ >][^>]*>?|<\/(?:g|svg)>/g)) {
    const frame = frames.at(-1);
    if (!frame) throw new Error("The drawing closes more groups than it opens");
    if (mark.startsWith("</")) {
      frames.pop();
      continue;
    }
    const numbers = (name: string): number[] =>
      new RegExp(`${name}\\(([^)]*)`).exec(mark)?.[1]?.split(" ").map(Number) ?? [];
    const [dx = 0, dy = 0] = numbers("translate");
    const [across = 1, down = across] = numbers("scale");
    const place = { x: frame.x + dx * frame.across, y: frame.y + dy * frame.down };
    if (sign) spots.push({ sign, ...place });
    else frames.push({ ...place, across: frame.across * across, down: frame.down * down });
  }
  return spots;
}

function nameless([path, , , drawing]: Picture): string[] {
  const entry = Object.hasOwn(named, path) ? named[path] : undefined;
  if (typeof entry === "string") return [];
  const [place = [0, 0, 0, 0], ...parts] = entry ?? [];
  const [left, top] = place as readonly number[];
  return signsIn(drawing)
    .map(({ sign, x, y }) => ({ sign, x: Math.round(x + left), y: Math.round(y + top) }))
    .filter(({ x, y }) => !parts.some(([, px, py, w, h]) => x >= px && x < px + w && y >= py && y < py + h))
    .map(({ sign, x, y }) => `${path}: ${sign} at ${x}, ${y}`);
}

/** They stand beside a word of the same picture, mean nothing but themselves, or hang on what has a title of its own. */
const needNone =
  /^(lobby|login|transport|title|map|guild|icons)\/|^icemixer\/(prize|icemixerhand)|title_team\d|\/(worldmap|scorebar|mapbar|teambar|slot_|stat_)/;

it("has a name for each sign that is painted on a window", async () => {
  const recipes = import.meta.glob<{ recipe: Recipe }>([
    "../../../stand-in/content/recipes/{pictures-*,quests}.ts",
    "!**/pictures-{lobby,missions,scope,screen}.ts",
  ]);
  for (const load of Object.values(recipes)) {
    const { recipe } = await load();
    // A recipe hangs its drawings first. The rest would only take time.
    await Promise.resolve(recipe.make(out)).catch(() => {});
  }
  const paths = new Set(drawn.map(([path]) => path));
  // What looks different under the pointer is a button.
  const isButton = (path: string): boolean =>
    path.endsWith("_h") || paths.has(`${path.replace(/_i$/, "")}_h`);
  const pictures = drawn.filter(([path]) => !needNone.test(path) && !isButton(path));
  expect(pictures.flatMap(nameless)).toEqual([]);
});
