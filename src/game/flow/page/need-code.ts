// Fetches the code that only a town or a mission needs.
import { retryLoad } from "../../../core/assets/load-retry";
import { tabStore } from "../../../core/storage";
import type { Entry } from "../place-entry";

/** Set while a page that was loaded for this code hasn't got it yet. */
const renewedKey = "brm.renewed";

/**
 * For somebody who can't go on without it. A browser never asks again for code that it failed to get, and a newer
 * version of the game no longer has the old files: then a new page helps, and it brings the player on to where he was
 * going.
 */
export async function needCode<Code>(entry: Entry, load: () => Promise<Code>): Promise<Code> {
  try {
    const code = await load();
    tabStore.remove(renewedKey);
    return code;
  } catch (error) {
    // A second page wouldn't fare any better.
    if (tabStore.get(renewedKey) || !tabStore.set(renewedKey, "1")) throw error;
    await entry.after(retryLoad(findPage, { stale: () => entry.stale }));
    location.reload();
    return new Promise(() => {});
  }
}

async function findPage(): Promise<void> {
  const { ok, status } = await fetch(location.href, { cache: "no-store" });
  if (!ok) throw new Error(`The page's server responded with ${status}`);
}
