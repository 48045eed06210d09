// Loads that fail because of the network: which those are, trying them again, and forgetting them in caches.
import { realClock } from "../clock";

const retryDelays = [1000, 3000, 6000] as const;
const longestDelay = 30_000;
/** For what a place would lack for good, such as a mission's map or script. */
export const patientRetries = 4;

/** Hears of each retry before its wait: its number, how many there are, and what went wrong. */
export type RetryReporter = (retry: number, retries: number, error: unknown) => void;

let reporter: RetryReporter = (retry, retries) => console.warn(`[load] retry ${retry}/${retries}`);

export function setRetryReporter(fn: RetryReporter): void {
  reporter = fn;
}

/** Whoever throws one knows that the next try may succeed, as after any failure of the network. */
export class RetryableError extends Error {}

/** Whether a load may succeed when it is tried again. */
export function isRetryableLoadError(error: unknown): boolean {
  if (error instanceof RetryableError) return true;
  if (!(error instanceof Error)) return false;
  const { message, response } = error as Error & { response?: { status?: unknown } };
  const status = response?.status ?? /responded with (\d+)/.exec(message)?.[1];
  if (status === undefined) return false;
  const code = Number(status);
  return code >= 500 || code === 408 || code === 429 || code === 0;
}

export interface RetryOptions {
  /** Whether nobody wants the result any more. */
  readonly stale?: () => boolean;
  /** Usually three: then the player is told that it failed. */
  readonly retries?: number;
  readonly say?: RetryReporter;
}

/** Runs a loader, again after 1, 3 and 6 seconds when the network is at fault, and then ever more rarely. */
export async function retryLoad<T>(
  loader: () => Promise<T>,
  { stale = () => false, retries = retryDelays.length, say }: RetryOptions = {},
): Promise<T> {
  for (let retry = 1; ; retry += 1) {
    try {
      return await loader();
    } catch (error) {
      if (retry > retries || !isRetryableLoadError(error) || stale()) throw error;
      if (retry <= retryDelays.length) (say ?? reporter)(retry, retryDelays.length, error);
      await realClock.wait(retryDelays[retry - 1] ?? Math.min(longestDelay, 6000 * 2 ** (retry - 4)));
      if (stale()) throw error;
    }
  }
}

/** For what the world is incomplete without: as long as it is wanted, it comes once the network lets it. */
export const keepLoading = <T>(loader: () => Promise<T>, stale?: () => boolean): Promise<T> =>
  retryLoad(loader, { stale, retries: Number.POSITIVE_INFINITY });

/** Loads once for each key. Everybody who waits hears of a failure, and the next one who asks tries again. */
export function loadOnce<K, T>(cache: Map<K, Promise<T>>, key: K, load: () => Promise<T>): Promise<T> {
  let kept = cache.get(key);
  if (!kept) {
    const started = load();
    kept = started;
    cache.set(key, started);
    started.catch(() => {
      if (cache.get(key) === started) cache.delete(key);
    });
  }
  return kept;
}

/** The same for what may not be there at all, which is null from then on. Only a failure that may pass is one. */
export function loadIfThere<K, T>(
  cache: Map<K, Promise<T | null>>,
  key: K,
  load: () => Promise<T | null>,
): Promise<T | null> {
  let kept = cache.get(key);
  if (!kept) {
    const started: Promise<T | null> = load().catch((error: unknown) => {
      if (!isRetryableLoadError(error)) return null;
      if (cache.get(key) === started) cache.delete(key);
      throw error;
    });
    kept = started;
    cache.set(key, started);
  }
  return kept;
}
