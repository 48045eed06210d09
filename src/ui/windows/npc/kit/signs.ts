// The signs that most keepers' windows have.
import type { NamedArea } from "../../shared/signs";

interface Money {
  readonly gilX: number;
  readonly jilX: number;
  readonly y: number;
}

/** The player's money. Where the skin has a coin and a gem over it, `head` is how high they are. */
export const purseSigns = ({ gilX, jilX, y }: Money, head = 32): NamedArea[] => [
  ["Gil ของคุณ", gilX - 122, y - head, 148, head + 28],
  ["Jil ของคุณ", jilX - 122, y - head, 148, head + 28],
];

/** Over the first cells of the bag. */
export const bagArea = ([x, y]: readonly [x: number, y: number]) => [x, y - 28, 60, 30] as const;
export const bagSign = (bag: readonly [x: number, y: number]): NamedArea => ["กระเป๋า", ...bagArea(bag)];
