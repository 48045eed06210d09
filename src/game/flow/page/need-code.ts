// Fetches the code that only a town or a mission needs.
import { loadCode } from "../../../core/assets/code";
import { tabStore } from "../../../core/storage";
import type { Entry } from "../place-entry";

/** Set for a page that was loaded only to get such code. */
const renewedKey = "brm.renewed";

/** For somebody who can't go on without it. A new page brings him on to where he was going. */
export function needCode<Code>(entry: Entry, load: () => Promise<Code>): Promise<Code> {
  const wasRenewed = tabStore.get(renewedKey) !== null;
  // Whoever hears that it failed may try again, and then another page may help.
  tabStore.remove(renewedKey);
  return loadCode(load, {
    stale: () => entry.stale,
    lost(error) {
      // A second page in a row wouldn't fare any better.
      if (entry.stale || wasRenewed || !tabStore.set(renewedKey, "1")) throw error;
      location.reload();
      return new Promise(() => {});
    },
  });
}
