// Reads a table of the asset server. A failure names the reply's status as the model loader's failures do, so that
// the rule for trying again holds for both.
import type { Outside } from "../read";

export async function fetchJson(url: string, options?: RequestInit): Promise<Outside> {
  const reply = await fetch(url, options);
  if (!reply.ok) throw new Error(`fetch for "${url}" responded with ${reply.status}`);
  return reply.json();
}
