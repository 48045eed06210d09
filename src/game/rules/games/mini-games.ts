// What a seed makes of the two mini-games. Page and server build the same play from it, so only actions travel.
import { seededRandom } from "../../../core/random";

export const cardGameKind = 1;
export const whackGameKind = 2;
export const cardCount = 16;
export const holeCount = 9;
/** A wrong pair stays face up for so many ms. */
export const wrongPairTime = 700;

/** Draws whole numbers below n from the generator's 32 bits. */
function drawsOf(seed: number): (n: number) => number {
  const next = seededRandom(seed);
  return (n) => (next() * 2 ** 32) % n;
}

/** The face of each card; every face is there twice. */
export function dealCards(seed: number): number[] {
  const below = drawsOf(seed);
  const deal = Array.from({ length: cardCount }, (_, card) => card >> 1);
  for (let last = cardCount - 1; last > 0; last--) {
    const other = below(last + 1);
    [deal[last], deal[other]] = [deal[other], deal[last]];
  }
  return deal;
}

/** Something that comes out of a hole. Times are ms of the play. */
export interface Pop {
  readonly at: number;
  /** How long it stays. */
  readonly up: number;
  readonly hole: number;
  readonly bomb: boolean;
  readonly gold: boolean;
}

/** Pops come faster and stay shorter as the play goes on. Each round draws four numbers, whatever becomes of its pop. */
export function whackSchedule(seed: number, seconds: number): Pop[] {
  const below = drawsOf(seed);
  const length = seconds * 1000;
  const busyUntil = new Array<number>(holeCount).fill(0);
  const pops: Pop[] = [];
  for (let at = 600; at < length - 400; ) {
    const percent = Math.floor((at * 100) / length);
    let up = 1000 - 5 * percent + below(200);
    let hole = below(holeCount);
    for (let tries = 0; tries < holeCount && busyUntil[hole] > at; tries++) hole = (hole + 1) % holeCount;
    const roll = below(100);
    const bomb = roll < 14;
    const gold = !bomb && roll < 24;
    if (gold) up = Math.floor((up * 7) / 10);
    if (busyUntil[hole] <= at) {
      pops.push({ at, up, hole, bomb, gold });
      busyUntil[hole] = at + up + 150;
    }
    at += 650 - 3 * percent + below(250);
  }
  return pops;
}

/** The countdown in ms, what a gold Mupo gives and what a bomb takes. */
export const whackScores = { lead: 3000, gold: 3, bomb: 3 };
export type WhackScores = typeof whackScores;

export const pointsOf = ({ bomb, gold }: Pop, scores: WhackScores): number =>
  bomb ? -scores.bomb : gold ? scores.gold : 1;

export const scoreAfter = (score: number, pop: Pop, scores: WhackScores): number =>
  Math.max(0, score + pointsOf(pop, scores));
