// Reads Gil and bag of the played character again.
import { bagFrom } from "../../rules/items/items";
import type { Client } from "../client";

/** Without an answer they stay as they are. */
export async function rereadBag({ session, game }: Client): Promise<void> {
  const bag = await session.bag().catch(() => null);
  if (!bag) return;
  game.gil = bag.gil ?? game.gil;
  game.bag = bagFrom(bag.table, bag.blob);
}
