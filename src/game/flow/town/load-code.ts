// Fetches the code that only a town needs.

import { retryLoad } from "../../../core/assets/load-retry";
import { tabStore } from "../../../core/storage";
import type { Entry } from "../place-entry";

type TownCode = typeof import("./town-build");

/** Set while a page that was loaded for this code hasn't got it yet. */
const renewedKey = "brm.renewed";

/** May be called early, while the player looks at his characters. */
export const loadTownCode = (): Promise<TownCode> => import("./town-build");

/**
 * For somebody who can't go on without it. A browser never asks again for code that it failed to get, and a newer
 * version of the game no longer has the old files: then a new page helps, and it brings the player on to where he was
 * going.
 */
export async function needTownCode(entry: Entry): Promise<TownCode> {
  try {
    const code = await loadTownCode();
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
