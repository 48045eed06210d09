// What boxes hold. The odds that a player is shown are the very table that his prize is drawn from.
import { type Random, randomInt } from "../../../src/core/random";
import { gearWearError } from "../../../src/game/rules/items/items";
import type { BoxOdds, PrizeRow } from "../../../src/game/rules/items/prize-odds";
import type { Character } from "../accounts/records";
import type { Tables } from "../tables";

/** The chances of a box add up to this. */
const whole = 10_000;

/** A raffle has no rows of its own: it draws evenly among the gear of its levels that the character's race wears. */
export function oddsOf(
  { items }: Pick<Tables, "items">,
  box: BoxOdds,
  { race }: Pick<Character, "race">,
): BoxOdds {
  const { lv } = box;
  if (!lv) return { rows: box.rows, n: box.rows.length };
  const codes = Object.entries(items)
    .filter(
      ([code, item]) =>
        !code.startsWith("p_") && (item.lv ?? 0) >= lv[0] && gearWearError(code, item, race, lv[1]) === null,
    )
    .map(([code]) => code);
  const n = codes.length;
  // What doesn't divide goes to the last rows: a tooltip takes the first row's chance for those that it leaves out.
  const chance = (i: number): number => Math.floor(whole / n) + Number(i >= n - (whole % n));
  return { rows: codes.map((code, i) => [code, 1, chance(i)]), n, lv };
}

export function drawPrize({ rows }: BoxOdds, random: Random): PrizeRow | undefined {
  let lot = randomInt(0, whole - 1, random);
  return rows.find(([, , chance]) => {
    lot -= chance;
    return lot < 0;
  });
}
