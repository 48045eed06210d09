// Puts a race into one of its suits and makes the finished model of it.
import type { Mark } from "../kit/bake";
import type { Lump } from "../kit/clay";
import type { Figure } from "../kit/figure";
import type { Vec3 } from "../kit/mesh";
import { claySurface } from "../kit/surface";
import { makeBody } from "./body";
import { modelHero } from "./model";
import type { Race } from "./race";
import { makeSkeleton } from "./skeleton";

/** What a suit adds to a body: its cloth, and what is painted on it. The body may be posed. */
export function suitOn(
  body: readonly Lump[],
  race: Race,
  suit: number,
  places: ReadonlyMap<string, Vec3>,
): { lumps: Lump[]; marks: Mark[] } {
  const worn = (race.suits[suit] ?? []).map((wear) =>
    wear({ body, at: (bone) => places.get(bone) ?? [0, 0, 0] }),
  );
  return {
    lumps: worn.flatMap(({ lumps = [] }) => lumps),
    marks: worn.flatMap(({ marks = [] }) => marks),
  };
}

export function dress(race: Race, suit: number): Figure {
  const skeleton = makeSkeleton(race.build.joints);
  const places = new Map(skeleton.map(({ name, at }) => [name, at]));
  const body = [...makeBody(race.build), ...race.lumps];
  const worn = suitOn(body, race, suit, places);
  const lumps = [...body, ...worn.lumps];
  const marks = [...(race.marks ?? []), ...worn.marks];
  return modelHero({ lumps, marks, skeleton, face: race.face });
}

/** Height of the highest point of a race's clay, on a body of height 1: ears, horns and combs reach above that. */
export function figureTop(race: Race): number {
  const { positions } = claySurface(race.lumps, [-0.5, 0.8, -0.4], [0.5, 1.5, 0.4], 0.025);
  return positions.reduce((top, value, i) => (i % 3 === 1 ? Math.max(top, value) : top), 0);
}
