// Reads Gil and bag of the played character again.
import { bagFrom } from "../../rules/items/items";
import type { Client } from "../client";

/** Without an answer they stay as they are. */
export const rereadBag = (client: Client): Promise<void> => readBag(client).catch(() => {});

export async function readBag({ session, game }: Client): Promise<void> {
  const bag = await session.settledBag();
  game.gil = bag.gil ?? game.gil;
  game.bag = bagFrom(bag.table, bag.blob);
}
