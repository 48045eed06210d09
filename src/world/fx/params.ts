// Reads the components of effect files. Each part lists its parameters with their defaults; whatever the file leaves out
// or gives in another kind takes the default.

import type { Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import type { Random } from "../../core/random";
import { listOr, numberOr, type Outside, recordOr } from "../../core/read";
import { quarterOf, white } from "./colours";
import type { Rgba } from "./types";

/** By component, then by what was asked of it. A fight makes the same few effects hundreds of times a second. */
const known = new WeakMap<object, Map<object, unknown>>();

/** Reads something of a component once. All effects that are made from it share the answer, and none may change it. */
export function readOnce<T>(component: Outside, question: object, read: () => T): T {
  if (typeof component !== "object" || component === null) return read();
  const answers = known.get(component) ?? new Map<object, unknown>();
  if (!answers.has(question)) known.set(component, answers.set(question, read()));
  return answers.get(question) as T;
}

export function readParams<T extends Record<string, unknown>>(defaults: T, component: Outside): Readonly<T> {
  return readOnce(component, defaults, () => {
    const given = recordOr(component);
    // Begun as a copy, all records of one kind have one shape, which makes reading them quick.
    const read: Record<string, unknown> = { ...defaults };
    for (const key of Object.keys(read)) read[key] = alike(given[key], read[key]);
    return read as T;
  });
}

function alike(value: Outside, fallback: unknown): unknown {
  if (typeof fallback === "number") return numberOr(value, fallback);
  if (typeof fallback === "boolean") return Boolean(value ?? fallback);
  if (!Array.isArray(fallback)) return value ?? fallback;
  const parts = listOr(value);
  return fallback.map((part, i) => alike(parts[i], part));
}

/** Five colours over a life, one after the other: the ends of its four quarters. */
export type LifeColours = Float32Array;

export const lifeColours = (colours: readonly Rgba[]): LifeColours => Float32Array.from(colours.flat());

const whiteLife: readonly Rgba[] = [white, white, white, white, white];

/** "Color1" to "Color5" of a component. */
export const readLifeColours = (component: Outside): LifeColours =>
  readOnce(component, whiteLife, () =>
    lifeColours(alike(readNumbered(component, "Color"), whiteLife) as Rgba[]),
  );

/** Five numbers over a life, such as "Width1" to "Width5". */
export const readLifeNumbers = (component: Outside, name: string): readonly number[] =>
  alike(readNumbered(component, name), [0, 0, 0, 0, 0]) as number[];

const readNumbered = (component: Outside, name: string): unknown[] =>
  [1, 2, 3, 4, 5].map((number) => recordOr(component)[`${name}${number}`]);

/** The value at a part of the life, straight from one of the five to the next. */
export function numberAt(values: readonly number[], part: number): number {
  const quarter = quarterOf(part);
  const from = values[quarter];
  return from + (values[quarter + 1] - from) * clamp01(4 * part - quarter);
}

/** A point or a direction around another, at most so far away along each axis. */
export function randomAround(
  middle: readonly number[],
  reach: readonly number[],
  random: Random,
  out: Vector3,
): Vector3 {
  out.x = middle[0] + (2 * random() - 1) * reach[0];
  out.y = middle[1] + (2 * random() - 1) * reach[1];
  out.z = middle[2] + (2 * random() - 1) * reach[2];
  return out;
}
