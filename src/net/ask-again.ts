// Questions that a page can't do without. They change nothing, so they may be asked again after a silence.
import type { PeerSocket } from "./peer";
import { isConnectionError } from "./replies";

/** After so many silences a line is as good as lost. */
export const mostSilences = 3;

/** Rejects when the question is refused, when the line is lost, and after the last silence. */
export async function askAgain<T>(line: Pick<PeerSocket, "state">, ask: () => Promise<T>): Promise<T> {
  for (let silences = 1; ; silences++) {
    try {
      return await ask();
    } catch (error) {
      if (!isConnectionError(error) || line.state !== "ok" || silences === mostSilences) throw error;
    }
  }
}

/** A line without answers is as good as lost, and its end starts the recovery. */
export function endSilentLine({ net }: { readonly net: Pick<PeerSocket, "close"> }, error: unknown): void {
  if (isConnectionError(error)) net.close();
}
