// The way to a file of the asset server. What the network keeps back for a moment is asked for again, so callers needn't.
import type { Outside } from "../read";
import { type RetryOptions, retryLoad } from "./load-retry";

/**
 * For whoever must not wait. A failure names the reply's status as the model loader's failures do, so that the rule for
 * trying again holds for both.
 */
export async function askOnce(url: string, options?: RequestInit): Promise<Response> {
  const reply = await fetch(url, options);
  if (!reply.ok) throw new Error(`fetch for "${url}" responded with ${reply.status}`);
  return reply;
}

export const download = <T>(
  url: string,
  read: (reply: Response) => Promise<T>,
  options?: RetryOptions,
): Promise<T> => retryLoad(async () => read(await askOnce(url)), options);

export const downloadJson = (url: string, options?: RetryOptions): Promise<Outside> =>
  download(url, (reply) => reply.json(), options);
