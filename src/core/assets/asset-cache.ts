// Keeps what comes from the asset server in the browser's response store, from one visit to the next, once it
// is installed. The start doesn't do that: files are left to the browser's own cache, and the settings hide this one's row.
import { config } from "../config";
import { translate } from "../text";

const storeName = "brm-assets-v1";

/** The platform's own fetch; there once the cache is installed. */
let plainFetch: typeof fetch | null = null;
let store: Promise<Cache> | null = null;
/** Whether a stored copy is still good: asked of the server once in a page's life. */
const freshness = new Map<string, Promise<boolean>>();
const pendingWrites = new Set<Promise<void>>();

/** The progress text of a running download of the town maps, else empty. */
export const prefetchProgress = { busy: "" };

const openStore = (): Promise<Cache> => {
  store ??= caches.open(storeName).catch((error: unknown) => {
    store = null;
    throw error;
  });
  return store;
};

const assetRoot = (): string => new URL(`${config.assetBase.replace(/\/$/, "")}/`, location.href).href;

const networkFetch: typeof fetch = (input, options) => (plainFetch ?? fetch)(input, options);

/** All builds share one entry for each file, so the build stamp doesn't count. */
export function cacheKey(address: string): string {
  const url = new URL(address, location.href);
  url.searchParams.delete("v");
  return url.href;
}

/** Asks the server whether the stored copy is still the newest. Without an answer the copy is good enough. */
export async function isCacheFresh(key: string, stored: Response): Promise<boolean> {
  let reply: Response;
  try {
    reply = await networkFetch(key, { method: "HEAD", cache: "no-store" });
  } catch {
    return true;
  }
  if (!reply.ok) return reply.status >= 500;
  const date = reply.headers.get("last-modified");
  return date !== null && date === stored.headers.get("last-modified");
}

function write(cache: Cache, key: string, response: Response): void {
  const writing = cache
    .put(key, response)
    .catch(() => {
      // A full store only means that the file is fetched again next time.
    })
    .finally(() => pendingWrites.delete(writing));
  pendingWrites.add(writing);
}

/** One read through the cache. */
export async function cachedFetch(
  address: string,
  input: RequestInfo | URL,
  options?: RequestInit,
): Promise<Response> {
  const cache = await openStore();
  const key = cacheKey(address);
  const stored = await cache.match(key);
  if (stored) {
    let fresh = freshness.get(key);
    if (!fresh) {
      fresh = isCacheFresh(key, stored);
      freshness.set(key, fresh);
    }
    // The answer may have taken a while; what is stored now is the newest.
    const copy = (await fresh) && (await cache.match(key));
    if (copy) return copy;
  }
  const response = await networkFetch(input, options);
  if (response.status === 200 && response.type !== "opaque") {
    freshness.set(key, Promise.resolve(true));
    write(cache, key, response.clone());
  }
  return response;
}

export const assetCacheOn = (): boolean => plainFetch !== null;

/** Puts the cache underneath every read of the page. Gives false where it cannot be, or is already. */
export function installAssetCache({ enabled = () => true }: { enabled?: () => boolean } = {}): boolean {
  if (plainFetch || typeof caches === "undefined" || typeof globalThis.fetch !== "function") return false;
  const root = assetRoot();
  const platformFetch = globalThis.fetch.bind(globalThis);
  plainFetch = platformFetch;

  globalThis.fetch = async (input, options) => {
    const request = input instanceof Request ? input : null;
    const method = (options?.method ?? request?.method ?? "GET").toUpperCase();
    if (method !== "GET" || options?.cache === "no-store") return platformFetch(input, options);
    let address: string;
    try {
      address = new URL(request?.url ?? String(input), location.href).href;
    } catch {
      return platformFetch(input, options);
    }
    if (!address.startsWith(root) || !enabled()) return platformFetch(input, options);
    try {
      return await cachedFetch(address, input, options);
    } catch {
      return platformFetch(input, options);
    }
  };
  // Asks the browser not to clear the store when space runs short; it may refuse.
  navigator.storage?.persist?.().catch(() => false);
  return true;
}

async function entrySize(cache: Cache, request: Request): Promise<number> {
  try {
    const response = await cache.match(request);
    if (!response) return 0;
    const length = Number(response.headers.get("content-length"));
    return length > 0 ? length : (await response.blob()).size;
  } catch {
    return 0;
  }
}

/** The bytes in the store. */
export async function assetCacheSize(): Promise<number> {
  try {
    const cache = await openStore();
    let total = 0;
    for (const request of await cache.keys()) total += await entrySize(cache, request);
    return total;
  } catch {
    return 0;
  }
}

export async function clearAssetCache(): Promise<void> {
  freshness.clear();
  store = null;
  try {
    await caches.delete(storeName);
  } catch {
    // What cannot be deleted is checked again before it is used.
  }
}

/** Downloads paths under the asset base, two at a time so that the game's own loads get through. */
export async function fetchAll(
  paths: readonly string[],
  onProgress?: (done: number, total: number) => void,
): Promise<number> {
  const root = assetRoot();
  let next = 0;
  let done = 0;
  let successes = 0;
  const work = async (): Promise<void> => {
    while (next < paths.length) {
      const path = paths[next++] ?? "";
      try {
        const response = await fetch(root + path);
        if (response.ok) {
          await response.arrayBuffer();
          successes++;
        }
      } catch {
        // The game fetches it again when it needs it.
      }
      onProgress?.(++done, paths.length);
    }
  };
  await Promise.all([work(), work()]);
  return successes;
}

/** Downloads the map of every town ahead of play; onChange is called whenever prefetchProgress has changed. */
export async function prefetchTownMaps(onChange?: () => void): Promise<void> {
  if (prefetchProgress.busy || !assetCacheOn()) return;
  const maps = new Set(Object.values(config.townTable).map((town) => town.map));
  const paths = Array.from(maps, (map) => `maps/${map}.glb`);
  const show = (d: number, total: number): void => {
    prefetchProgress.busy = translate("ดาวน์โหลดเมือง {d} / {total}", { d, total });
    onChange?.();
  };
  try {
    show(0, paths.length);
    await fetchAll(paths, show);
    await Promise.all(pendingWrites);
  } finally {
    prefetchProgress.busy = "";
    onChange?.();
  }
}
