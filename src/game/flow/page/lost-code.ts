// For a part of the game's code that didn't come: tells the player, and offers a new page where that may help.
import { isRetryableLoadError } from "../../../core/assets/load-retry";
import { entryFailureText } from "../../../net/error-text";
import { showAccountToast } from "../../../ui/kit/toast";
import { offerNewPage } from "../../../ui/page-watch";
import type { Client } from "../client";

export function tellOfLostCode({ state: { mission } }: Client, error: unknown): void {
  // A new page can't come over a network that is gone, and a match doesn't wait for its player.
  const isInMatch = mission?.pvp && !mission.ended;
  if (isInMatch || isRetryableLoadError(error)) showAccountToast(entryFailureText(error));
  else offerNewPage();
}
