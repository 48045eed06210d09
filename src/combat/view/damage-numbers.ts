// The numbers and words that rise over a body when it is hit, healed or refuses something.
import { Vector3 } from "three";
import { openPicture } from "../../core/assets/pictures";
import { realClock } from "../../core/clock";
import { config } from "../../core/config";
import { clamp } from "../../core/numbers";
import { random } from "../../core/random";
import { numberOr, ownValue } from "../../core/read";
import type { RenderEngine } from "../../world/engine/engine";
import { keptSize } from "../../world/engine/kept-size";
import {
  addOverlayLayer,
  installOverlay,
  projectToScreen,
  type ScreenPoint,
} from "../../world/labels/overlay";
import { isLoaded, type PictureSheet } from "../../world/labels/picture-sheet";

/** Each has a picture of its name in lower case. */
const damageWords: ReadonlySet<string> = new Set([
  "MISS",
  "EVADE",
  "RESIST",
  "IMMUNE",
  "DEFLECT",
  "REFLECT",
  "CONFUSE",
]);

interface NumberStyle {
  /** The letter of the digit pictures. */
  readonly set: string;
  /** Size for each pixel of the screen's height, and what each step that the amount exceeds adds to it. */
  readonly base: number;
  readonly k: number;
  readonly steps: readonly number[];
  readonly dx: number;
  readonly dy: number;
}

// biome-ignore format: one kind a line
const damageNumberStyles = {
  mine:      { set: "b", base: 0.0008, k: 0.0001, dx: 0,   dy: 0, steps: [50, 100, 250, 500, 1000] },
  hit:       { set: "w", base: 0.0004, k: 0.0001, dx: 0,   dy: 0, steps: [50, 100, 250, 500, 1000] },
  hurt:      { set: "r", base: 0.0008, k: 0.0001, dx: 0,   dy: 0, steps: [100, 1000] },
  ally:      { set: "r", base: 0.0006, k: 0.0001, dx: 0,   dy: 0, steps: [100, 1000] },
  effect:    { set: "p", base: 0.0005, k: 0.0001, dx: 24,  dy: 6, steps: [40, 200, 400, 600] },
  heal:      { set: "g", base: 0.001,  k: 0.0002, dx: -24, dy: 6, steps: [50, 500] },
  healOther: { set: "g", base: 0.0006, k: 0.0002, dx: -24, dy: 6, steps: [50, 500] },
} as const satisfies Record<string, NumberStyle>;

export type DamageKind = keyof typeof damageNumberStyles;

interface Entry {
  /** A word's one picture, or a number's digits. */
  readonly pictures: readonly HTMLImageElement[];
  readonly word: boolean;
  readonly anchor: Vector3;
  readonly scale: number;
  readonly dx: number;
  readonly dy: number;
  age: number;
}

const layer = 2;
const mostEntries = 80;
const life = 3;
const farthest = 50;
const raise = 1.8;
const wordSize = 0.0008;

const pictures = new Map<string, HTMLImageElement>();
const entries: Entry[] = [];
const onScreen: ScreenPoint = { x: 0, y: 0, depth: 0 };
let installed = false;
let drawnAt = 0;

function picture(name: string): HTMLImageElement {
  const image = pictures.get(name) ?? openPicture(`${config.assetBase}/ui/${name}.webp`);
  pictures.set(name, image);
  return image;
}

const wordPicture = (word: string): HTMLImageElement => picture(`damage/${word.toLowerCase()}`);
const digitPictures = (set: string, digits: string): HTMLImageElement[] =>
  Array.from(digits, (digit) => picture(`damagenum/${set}${digit}`));

/** Fetches every picture, so that the first blow has its number at once. */
export function preloadDamagePictures(): void {
  for (const word of damageWords) wordPicture(word);
  for (const { set } of Object.values(damageNumberStyles)) digitPictures(set, "0123456789");
}

/** What still rises belongs to a place that is being left. */
export function clearDamageNumbers(): void {
  entries.length = 0;
}

export function showDamage(
  engine: RenderEngine | null | undefined,
  point: Readonly<Vector3> | null | undefined,
  value: number | string,
  kind: DamageKind = "hit",
): void {
  if (!engine || !point || engine.camera.position.distanceToSquared(point) > farthest ** 2) return;
  if (!installed) {
    installed = true;
    installOverlay(engine);
    addOverlayLayer(layer, drawDamageNumbers);
  }
  const height = keptSize(engine.canvas).height || innerHeight;
  const sized = (size: number): number => clamp(height * size, 0.2, 1);
  const anchor = new Vector3(point.x, point.y + raise, point.z);
  if (typeof value === "string" && !/^\d+$/.test(value)) {
    const word = value.toUpperCase();
    if (!damageWords.has(word)) return;
    entries.push({
      pictures: [wordPicture(word)],
      word: true,
      anchor,
      scale: sized(wordSize),
      dx: 0,
      dy: 0,
      age: 0,
    });
  } else {
    const amount = clamp(Math.round(numberOr(Number(value))), 0, Number.MAX_SAFE_INTEGER);
    const { set, base, k, steps, dx, dy } =
      ownValue<NumberStyle>(damageNumberStyles, kind) ?? damageNumberStyles.hit;
    const scale = sized(base + k * steps.filter((step) => amount > step).length);
    const x0 = Math.floor(-scale * (35 + 10 * random()));
    entries.push({
      pictures: digitPictures(set, String(amount)),
      word: false,
      anchor,
      scale,
      dx: dx + x0,
      dy,
      age: 0,
    });
  }
  if (entries.length > mostEntries) entries.shift();
}

export function drawDamageNumbers(sheet: PictureSheet, width: number, height: number): void {
  const now = realClock.now() / 1000;
  const dt = Math.min(0.1, now - drawnAt);
  drawnAt = now;
  for (let i = entries.length - 1; i >= 0; i--) {
    const entry = entries[i];
    if (!entry) continue;
    entry.age += dt;
    if (entry.age >= life) entries.splice(i, 1);
    else if (projectToScreen(entry.anchor, width, height, onScreen)) {
      const x = onScreen.x + entry.dx;
      const y = onScreen.y - 35 * entry.scale * entry.age + entry.dy;
      sheet.opacity = Math.max(0, 1 - 0.3 * entry.age);
      if (entry.word) drawWord(sheet, entry, x, y);
      else drawNumber(sheet, entry, x, y);
    }
  }
}

/** The pictures of the words are stored mirrored. */
function drawWord(sheet: PictureSheet, entry: Entry, x: number, y: number): void {
  const image = entry.pictures[0];
  if (!image) return;
  const width = 0.7 * entry.scale * image.naturalWidth;
  const height = 0.7 * entry.scale * image.naturalHeight;
  sheet.draw(image, x + width / 2, y - height / 2, -width, height);
}

function drawNumber(sheet: PictureSheet, entry: Entry, x: number, y: number): void {
  let cursor = x;
  for (const image of entry.pictures) {
    if (!isLoaded(image)) return;
    const width = entry.scale * image.naturalWidth;
    sheet.draw(image, Math.floor(cursor), Math.floor(y), width, entry.scale * image.naturalHeight);
    cursor += width - 4 * entry.scale;
  }
}
