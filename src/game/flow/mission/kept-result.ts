// The result that waits for a player in town: of a pass, or of a won mission whose loot a lost line has kept from him.
import { realClock } from "../../../core/clock";
import type { Client } from "../client";
import { currentEntry } from "../place-entry";

/** Milliseconds. The end comes a second after the last blow, and a quick page is in town before it. */
const endTakes = 1500;

/** Its loot waits until it has been closed. */
export async function openKeptResult({ session, flow }: Client): Promise<void> {
  const entry = currentEntry();
  await realClock.wait(endTakes);
  if (entry?.stale) return;
  const result = await session.passOpen().catch(() => null);
  if (result && !entry?.stale) await flow.openWindow("passResult", result);
}
