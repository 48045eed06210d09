// The commands that an action's text can hold: one writer and one reader for each. Writers take and readers give
// plain units (seconds, metres, degrees); the scaling is the wire's.

export type Angles = readonly [x: number, y: number, z: number];

/** The sender's facing, a yaw in degrees, or the content's Euler angles. */
export type FxRotation = "f" | number | Angles;

/**
 * Optional parts that are null, absent or false leave no trace in the text. The reader gives them
 * back as null or false, so a command has every field.
 */
export interface ShotText {
  readonly fx: string;
  readonly speed: number;
  readonly life: number;
  /** The number of the monster or the actor that it follows. */
  readonly home?: number | null;
  readonly allies?: boolean;
  readonly only?: boolean;
  readonly turn?: number | null;
  readonly r?: number | null;
}

/**
 * Whole numbers only, since the patterns for scaled values take no decimal point: a life of 2.54 s
 * in tenths is written as 25.
 */
const scaled = (value: number, by: number): number => Math.round(value * by);
/** Never in exponent form, which no reader takes. */
const decimal = (value: number): string => String(Number(value.toFixed(4)) || 0);
const angles = (rotation: Angles): string => rotation.map(decimal).join(",");
const mark = (on: unknown, text: string): string => (on ? text : "");
/**
 * Tests for null and undefined and not for truth, because 0 is a value that must be written.
 */
const given = (value: number | null | undefined, text: (value: number) => string): string =>
  value === null || value === undefined ? "" : text(value);

/**
 * The letter after the @ tells the three forms apart for the reader. A yaw is rounded to whole
 * degrees; Euler angles keep up to four decimals.
 */
function rotationText(rotation: FxRotation | null | undefined): string {
  if (rotation === null || rotation === undefined) return "";
  if (rotation === "f") return "@f";
  return typeof rotation === "number" ? `@y${Math.round(rotation)}` : `@e${angles(rotation)}`;
}

export const actionText = {
  // The order of rotation, "!" and life is fixed by the reader's pattern. The reader accepts the
  // "!" but doesn't report it.
  fx: (fx: string, options: { rotation?: FxRotation | null; owned?: boolean; life?: number | null } = {}) =>
    `fx:${fx}${rotationText(options.rotation)}${mark(options.owned, "!")}${given(options.life, (life) => `~${scaled(life, 10)}`)}`,
  fxTurned: (fx: string) => `fxturn:${fx}`,
  /** Its points come in pairs: a place, and one more in its direction. */
  fxDirected: (fx: string) => `fxd:${fx}`,
  pose: (clip: string, loop = false) => `pose:${clip}${mark(loop, ":l")}`,
  // Home is a bare number and so has to follow the life directly; the parts after it carry letters
  // but must keep this order too. A speed of 18 is written as 180, a life of 1.2 as 120.
  shot: ({ fx, speed, life, home, allies, only, turn, r }: ShotText) =>
    `shot:${fx}:${scaled(speed, 10)}:${scaled(life, 100)}${given(home, (id) => `:${id}`)}` +
    `${mark(allies, ":a")}${mark(only, ":o")}` +
    `${given(turn, (value) => `:t${scaled(value, 100)}`)}${given(r, (value) => `:r${scaled(value, 10)}`)}`,
  // All four fields are required here, so a missing home is written as -1. The life keeps its
  // decimal point and is not scaled.
  lob: (fx: string, gravity: boolean, life: number, home: number | null = null) =>
    `lob:${fx}:${gravity ? 1 : 0}:${life.toFixed(2)}:${home ?? -1}`,
  // Life and rotation can each be left out. The commas tell them apart: place:a:0,90,0 has a
  // rotation and no life.
  place: (fx: string, life?: number | null, rotation?: Angles | null) =>
    `place:${fx}${given(life, (value) => `:${value.toFixed(1)}`)}${rotation ? `:${angles(rotation)}` : ""}`,
  unplace: (fx: string) => `unplace:${fx}`,
  placeClip: (fx: string, clip: string) => `placeclip:${fx}:${clip}`,
  // Life and sides go in tenths, the angle in whole degrees.
  wall: (
    fx: string,
    life: number,
    degrees: number,
    size: readonly [width: number, height: number, depth: number],
  ) =>
    `wall:${fx}:${scaled(life, 10)}:${Math.round(degrees)}:${size.map((side) => scaled(side, 10)).join(",")}`,
  /** Without arguments the weapon is given back. */
  weapon: (fx?: string, rotation: readonly number[] = [0, 0, 0]) =>
    fx ? `wep:${fx}:${rotation.map((angle) => Math.round(angle)).join(",")}` : "wep:",
  cart: (fx: string, off = false) => `${off ? "uncart" : "cart"}:${fx}`,
  // The reader's pattern wants ":f" before ":h".
  carry: (fx: string, id: number, force: number, follow = false, hold = false) =>
    `carry:${fx}:${id}:${scaled(force, 10)}${mark(follow, ":f")}${mark(hold, ":h")}`,
  carryMove: (id: number) => `cmove:${id}`,
  carryEnd: (id: number) => `cend:${id}`,
  support: (race: string, fx: string) => `sup:${race}:${fx}`,
  body: (type: string) => `body:${type}`,
} as const;

export type ActionCommand =
  | { kind: "fx"; fx: string; rotation: FxRotation | null; life: number | null }
  | { kind: "fxTurned" | "fxDirected" | "unplace"; fx: string }
  | { kind: "pose"; clip: string; loop: boolean }
  | ({ kind: "shot" } & Required<ShotText>)
  | { kind: "lob"; fx: string; gravity: boolean; life: number; home: number }
  | { kind: "place"; fx: string; life: number; rotation: Angles | null }
  | { kind: "placeClip"; fx: string; clip: string }
  | { kind: "wall"; fx: string; life: number; degrees: number; width: number; height: number; depth: number }
  | { kind: "weapon"; fx: string | null; rotation: Angles }
  | { kind: "cart"; fx: string; off: boolean }
  | { kind: "carry"; fx: string; id: number; force: number; follow: boolean; hold: boolean }
  | { kind: "carryMove" | "carryEnd"; id: number }
  | { kind: "support"; race: string; fx: string }
  | { kind: "body"; type: string };

/**
 * What a pattern captured, without the whole match. A group that took no part is undefined.
 */
type Groups = readonly (string | undefined)[];

const usualPlaceLife = 60;
/** Seconds. Nothing that a player shows stands longer, whatever his text says. */
const longestLife = 600;
/** Metres per second. Every half metre of a shot's way is searched, so a faster one would stop the page. */
const fastestShot = 1000;
/**
 * Bounds a number before it is divided, so that a long row of digits can't come out as Infinity.
 */
const largest = 2 ** 31;

/**
 * Absent or unreadable text counts as 0. With by = 10 the text 180 gives 18.
 */
const num = (text: string | undefined, by = 1): number =>
  Math.max(-largest, Math.min(largest, Number(text) || 0)) / by;
/**
 * Keeps an absent part apart from a written 0, which num alone would not.
 */
const maybe = (text: string | undefined, by = 1): number | null =>
  text === undefined ? null : num(text, by);
/**
 * Bounded above only; the patterns that feed it let no minus sign through.
 */
const lifeOf = (text: string | undefined, by = 1): number => Math.min(longestLife, num(text, by));

/**
 * Parts that are missing become 0, so a weapon that is given back has the rotation 0, 0, 0.
 */
function anglesOf(text = ""): Angles {
  const [x, y, z] = text.split(",");
  return [num(x), num(y), num(z)];
}

/**
 * Takes the three groups after the name in the order of the fx pattern, of which at most one is
 * set. A yaw of 0 stays 0, and null means that no rotation was written.
 */
function rotationOf([facing, yaw, euler]: Groups): FxRotation | null {
  if (facing) return "f";
  return euler ? anglesOf(euler) : maybe(yaw);
}

// biome-ignore format: one command a line or two
const readers: readonly (readonly [RegExp, (groups: Groups) => ActionCommand])[] = [
  [/^fx:(\w+)(?:@(f)|@y(-?\d+)|@e([-+\d.]+,[-+\d.]+,[-+\d.]+))?!?(?:~(\d+))?$/,
    ([fx = "", ...rest]) => ({ kind: "fx", fx, rotation: rotationOf(rest), life: rest[3] ? lifeOf(rest[3], 10) : null })],
  [/^fxturn:(\w+)$/, ([fx = ""]) => ({ kind: "fxTurned", fx })],
  [/^fxd:(\w+)$/, ([fx = ""]) => ({ kind: "fxDirected", fx })],
  [/^pose:(\w+)(:l)?$/, ([clip = "", loop]) => ({ kind: "pose", clip, loop: !!loop })],
  [/^shot:(\w+):(\d+):(\d+)(?::(-?\d+))?(:a)?(:o)?(?::t(\d+))?(?::r(\d+))?$/,
    ([fx = "", speed, life, home, allies, only, turn, r]) => ({
      kind: "shot", fx, speed: Math.min(fastestShot, num(speed, 10)), life: lifeOf(life, 100),
      home: maybe(home), allies: !!allies, only: !!only, turn: maybe(turn, 100), r: maybe(r, 10),
    })],
  [/^lob:(\w+):([01]):([\d.]+):(-?\d+)$/,
    ([fx = "", gravity, life, home]) => ({ kind: "lob", fx, gravity: gravity === "1", life: lifeOf(life), home: num(home) })],
  [/^place:(\w+)(?::([\d.]+))?(?::([-+\d.]+,[-+\d.]+,[-+\d.]+))?$/,
    ([fx = "", life, euler]) => ({ kind: "place", fx, life: life ? lifeOf(life) : usualPlaceLife, rotation: euler ? anglesOf(euler) : null })],
  [/^unplace:(\w+)$/, ([fx = ""]) => ({ kind: "unplace", fx })],
  [/^placeclip:(\w+):(\w+)$/, ([fx = "", clip = ""]) => ({ kind: "placeClip", fx, clip })],
  [/^wall:(\w+):(\d+):(-?\d+):(\d+),(\d+),(\d+)$/,
    ([fx = "", life, degrees, width, height, depth]) => ({
      kind: "wall", fx, life: lifeOf(life, 10), degrees: num(degrees), width: num(width, 10), height: num(height, 10), depth: num(depth, 10),
    })],
  [/^wep:(?:(\w+):([-\d,]+))?$/, ([fx, euler]) => ({ kind: "weapon", fx: fx ?? null, rotation: anglesOf(euler) })],
  [/^(un)?cart:(\w+)$/, ([off, fx = ""]) => ({ kind: "cart", fx, off: !!off })],
  [/^carry:(\w+):(\d+):(-?\d+)(:f)?(:h)?$/,
    ([fx = "", id, force, follow, hold]) => ({ kind: "carry", fx, id: num(id), force: num(force, 10), follow: !!follow, hold: !!hold })],
  [/^cmove:(\d+)$/, ([id]) => ({ kind: "carryMove", id: num(id) })],
  [/^cend:(\d+)$/, ([id]) => ({ kind: "carryEnd", id: num(id) })],
  [/^sup:(\w+):(\w+)$/, ([race = "", fx = ""]) => ({ kind: "support", race, fx })],
  [/^body:(\w+(?:@-?\d+)?)$/, ([type = ""]) => ({ kind: "body", type })],
];

/** Null for a bare name, and for a text that follows no grammar of these. */
export function readActionText(text: string): ActionCommand | null {
  if (!text.includes(":")) return null;
  // Every pattern is anchored at both ends and has its own prefix, so at most one fits and their
  // order doesn't matter.
  for (const [pattern, read] of readers) {
    const found = pattern.exec(text);
    // The whole match is cut off, so that each reader's first name stands for the first group.
    if (found) return read(found.slice(1));
  }
  return null;
}
