// Judges a mini-game by playing its record again from the seed. Null is a play that nobody can have played.
import {
  cardCount,
  dealCards,
  scoreAfter,
  whackSchedule,
  wrongPairTime,
} from "../../../src/game/rules/games/mini-games";
import type { EventsSeed } from "./seed";

export interface Verdict {
  /** Stars of the cards, or points. */
  readonly score: number;
  readonly moves?: number;
  readonly secs?: number;
  readonly bombs?: number;
  readonly golds?: number;
}

const mostEntries = 400;

function entriesOf(record: string, form: RegExp): string[] | null {
  const entries = record === "" ? [] : record.split(",");
  return entries.length <= mostEntries && entries.every((entry) => form.test(entry)) ? entries : null;
}

/** `played` is the time in ms that the server has measured. */
export function replayCards(
  { stars }: EventsSeed["cards"],
  seed: number,
  record: string,
  played: number,
): Verdict | null {
  const turned = entriesOf(record, /^(\d|1[0-5])$/)?.map(Number);
  if (!turned) return null;
  const deal = dealCards(seed);
  const found = new Set<number>();
  for (const [i, card] of turned.entries()) {
    const open = i % 2 === 1 ? turned[i - 1] : -1;
    if (found.has(card) || card === open) return null;
    if (deal[card] === deal[open]) found.add(card).add(open);
  }
  const moves = Math.floor(turned.length / 2);
  if (played < wrongPairTime * (moves - found.size / 2 - 1)) return null;
  const secs = Math.ceil(played / 1000);
  const isWithin = (most: number, time: number): boolean => moves <= most && (time <= 0 || secs <= time);
  const score = isWithin(stars.m3, stars.s3) ? 3 : isWithin(stars.m2, stars.s2) ? 2 : 1;
  return { score: found.size === cardCount ? score : 0, moves, secs };
}

/** In ms: a page shows a pop for a frame or two longer than it is up, and its clock is not the server's. */
const slack = { early: 30, late: 120, order: 50, end: 400, line: 500 };

export function replayWhack(
  { seconds, points }: EventsSeed["whack"],
  seed: number,
  record: string,
  played: number,
): Verdict | null {
  const hits = entriesOf(record, /^\d{1,4}@\d{1,7}$/);
  if (!hits) return null;
  const pops = new Map(whackSchedule(seed, seconds).entries());
  const verdict = { score: 0, bombs: 0, golds: 0 };
  let latest = 0;
  for (const hit of hits) {
    const [index, ms] = hit.split("@").map(Number);
    if (ms < latest - slack.order || ms > seconds * 1000 + slack.end || played < ms - slack.line) return null;
    latest = Math.max(latest, ms);
    const pop = pops.get(index);
    if (!pop || ms < pop.at - slack.early || ms > pop.at + pop.up + slack.late) continue;
    pops.delete(index);
    verdict.score = scoreAfter(verdict.score, pop, points);
    verdict.bombs += Number(pop.bomb);
    verdict.golds += Number(pop.gold);
  }
  return verdict;
}
