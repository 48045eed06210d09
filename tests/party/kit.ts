// What every party test begins with.
import { onTestFinished } from "vitest";
import { Party, type PartyOptions } from "./rig/party";

export type { Party, RigPage } from "./rig/party";

/** A party that ends with the running test, and fails it when a page or the server has logged an error. */
export async function startParty(options?: PartyOptions): Promise<Party> {
  const party = await Party.start(options);
  onTestFinished(() => party.close());
  return party;
}
