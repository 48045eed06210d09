// What every party test begins with.
import { onTestFinished } from "vitest";
import { Party, type PartyOptions, type RigPage } from "./rig/party";

export type { Party, RigPage } from "./rig/party";

/** A party that ends with the running test, and fails it when a page or the server has logged an error. */
export async function startParty(options?: PartyOptions): Promise<Party> {
  const party = await Party.start(options);
  onTestFinished(() => party.close());
  return party;
}

/** Keeps a page from connecting again until the result is called. */
export function cutOff(party: Party, page: RigPage): () => void {
  const { document } = page.window;
  Object.defineProperty(document, "hidden", { value: true, configurable: true });
  party.server.command(`drop ${page.id}`);
  return () => {
    Object.defineProperty(document, "hidden", { value: false, configurable: true });
    document.dispatchEvent(new page.window.Event("visibilitychange"));
  };
}
