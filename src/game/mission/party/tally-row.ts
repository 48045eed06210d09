// The stage's tally travels and is saved beside the monsters' rows, as the row of a monster that there can't be: a page
// that doesn't know it skips it.
import type { MonsterRow } from "../../../combat/relay/monsters";
import { saneNumber } from "../../../combat/relay/values";
import { recordOr } from "../../../core/read";
import type { Tally } from "./course";

export const tallyRow = ({ stage, came, first, newest }: Tally): MonsterRow => [
  0,
  0,
  null,
  null,
  null,
  null,
  null,
  { came, stage, first, newest },
];

/** Takes that row out again. */
export function splitRows(rows: readonly MonsterRow[]): [MonsterRow[], Tally | null] {
  const told = rows.find(([nr]) => nr === 0)?.[7];
  if (!told) return [[...rows], null];
  const [stage = 0, first = 0, newest = 0] = ["stage", "first", "newest"].map((key) => saneNumber(told[key]));
  const came = Object.entries(recordOr(told["came"])).map(
    ([name, count]) => [name, saneNumber(count)] as const,
  );
  return [
    rows.filter(([nr]) => nr !== 0),
    { stage, whole: true, came: Object.fromEntries(came), first, newest },
  ];
}
