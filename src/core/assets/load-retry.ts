// Loads that fail because of the network: which those are, trying them again, and forgetting them in caches.
import { pageClock } from "../clock";
import { translate } from "../text";

const retryDelays = [1000, 3000, 6000] as const;

/** Hears of each retry before its wait: its number, how many there are, and what went wrong. */
export type RetryReporter = (retry: number, retries: number, error: unknown) => void;

let reporter: RetryReporter = (retry, retries) => console.warn(`[load] retry ${retry}/${retries}`);

export function setRetryReporter(fn: RetryReporter): void {
  reporter = fn;
}

export const retryNoticeText = (n: number, max: number = retryDelays.length): string =>
  translate("การเชื่อมต่อขัดข้อง กำลังลองใหม่... ({n}/{max})", { n, max });

const networkWording = new RegExp(
  [
    "load failed",
    "failed to fetch",
    "network error",
    "networkerror",
    "network connection",
    "timed out",
    "timeout",
    "internet connection",
    "err_network",
    "connection (was )?(reset|refused|closed)",
  ].join("|"),
  "i",
);

/** Whether a load may succeed when it is tried again. */
export function isRetryableLoadError(error: unknown): boolean {
  if (error === null || error === undefined) return false;
  const { name, message = "", response } = error as Partial<Error> & { response?: { status?: unknown } };
  if (name === "AbortError") return false;
  const text = typeof error === "string" ? error : String(message);
  const status = response?.status ?? /responded with (\d+)/.exec(text)?.[1];
  if (status !== undefined) {
    const code = Number(status);
    return code >= 500 || code === 408 || code === 429 || code === 0;
  }
  const isTypeError = error instanceof TypeError || name === "TypeError";
  return networkWording.test(text) || (!isTypeError && text.startsWith("image "));
}

/** Runs a loader, again after 1, 3 and 6 seconds when the network is at fault and the result is still wanted. */
export async function retryLoad<T>(
  loader: () => Promise<T>,
  { stale = () => false, say }: { stale?: () => boolean; say?: RetryReporter } = {},
): Promise<T> {
  for (let retry = 1; ; retry += 1) {
    try {
      return await loader();
    } catch (error) {
      const delay = retryDelays[retry - 1];
      if (delay === undefined || !isRetryableLoadError(error) || stale()) throw error;
      (say ?? reporter)(retry, retryDelays.length, error);
      await pageClock.wait(delay);
      if (stale()) throw error;
    }
  }
}

/**
 * Turns a failed load into a fallback. One that may succeed next time leaves the cache, so that the next request loads
 * again. Callers store what they get back under the key.
 */
export function forgetFailedLoad<K, T, F = null>(
  cache: Map<K, Promise<T | F>>,
  key: K,
  promise: Promise<T>,
  fallback: F = null as F,
): Promise<T | F> {
  const kept: Promise<T | F> = promise.catch((error: unknown) => {
    if (isRetryableLoadError(error) && cache.get(key) === kept) cache.delete(key);
    return fallback;
  });
  return kept;
}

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
