// The result that waits for a player in town: of a pass, or of a won mission whose loot a lost line has kept from him.
import type { Client } from "../client";
import { currentEntry } from "../place-entry";

/** Its loot waits until it has been closed. */
export async function openKeptResult({ session, state, flow }: Client): Promise<void> {
  const { town } = state;
  const entry = currentEntry();
  const result = town && (await session.passOpen().catch(() => null));
  if (result && !entry?.stale) await flow.openWindow("passResult", result);
}
