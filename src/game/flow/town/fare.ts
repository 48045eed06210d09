// Pays the way to another town.
import { translate } from "../../../core/text";
import { isConnectionError } from "../../../net/replies";
import { rereadBag } from "../character/reread-bag";
import type { Client } from "../client";

/** False when the player can't go; then the chat has told him why, with `refusal` when the server said no. */
export async function payFare(client: Client, town: number, fare: number, refusal: string): Promise<boolean> {
  const { session, game } = client;
  // The server tells the new balance by itself, perhaps before it answers.
  const before = game.gil;
  try {
    if (await session.transport(town, fare)) {
      game.gil = Math.max(0, before - fare);
      return true;
    }
  } catch (error) {
    if (isConnectionError(error)) {
      await rereadBag(client);
      // Less money by just the fare: it is paid, and a second ticket would cost as much again.
      if (fare > 0 && game.gil === before - fare) return true;
      client.chat?.system(
        translate("ยังไม่ได้รับคำตอบ ไม่ทราบว่าจ่ายค่าเดินทางแล้วหรือไม่ (ตอนนี้มี {gil} Gil)", { gil: game.gil }),
      );
      return false;
    }
  }
  client.chat?.system(refusal);
  return false;
}
