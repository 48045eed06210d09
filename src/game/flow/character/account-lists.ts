// What the server is told and asked when a character comes into the game; it goes on with or without the answers.
import { Settings } from "../../../core/settings";
import { askAgain } from "../../../net/ask-again";
import { loadBlockList } from "../../../net/lists/block-list";
import { loadItemLocks } from "../../../net/lists/item-locks";
import { loadLootFilter } from "../../../net/lists/loot-filter";
import { loadChatFilter } from "../../../ui/chat/chat-filter";
import type { Client } from "../client";

/** What others may see when they inspect the player. */
export function sendInspectPrivacy({ session }: Client): void {
  const { inspectGear, inspectStats, inspectFashion } = Settings;
  void session.inspectPrivacy((inspectGear ? 1 : 0) + (inspectStats ? 2 : 0) + (inspectFashion ? 4 : 0));
}

export function syncAccountLists(client: Client): void {
  const { session } = client;
  sendInspectPrivacy(client);
  const loadFriends = () => session.friends();
  for (const load of [loadFriends, loadItemLocks, loadLootFilter, loadBlockList, loadChatFilter])
    askAgain<unknown>(session.net, () => load(session)).catch(() => {});
}
