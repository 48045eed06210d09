// The game's own code that comes late.
import { realClock } from "../clock";
import { askOnce } from "./download";
import { retryLoad } from "./load-retry";

const pause = 1000;

interface CodeOptions<Code> {
  readonly stale?: () => boolean;
  /**
   * The page's server answers, and still there is no such code. Some browsers never ask again for what they once failed to
   * get, and a newer version of the game no longer has the old files: only a new page helps there.
   */
  readonly lost?: (error: unknown) => Promise<Code>;
}

/** Imports a module, and once more when the page's server answers again. */
export async function loadCode<Code>(
  load: () => Promise<Code>,
  { stale, lost = (error) => Promise.reject(error) }: CodeOptions<Code> = {},
): Promise<Code> {
  try {
    return await load();
  } catch {
    await realClock.wait(pause);
    await retryLoad(() => askOnce(location.href, { method: "HEAD", cache: "no-store" }), { stale });
    return load().catch(lost);
  }
}
