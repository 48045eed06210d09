// The browser's storage, which may be full, forbidden or absent: reading gives null, writing says whether it worked.

export interface Store {
  get(key: string): string | null;
  set(key: string, value: string): boolean;
  remove(key: string): void;
}

function storeOver(pick: () => Storage): Store {
  return {
    get(key) {
      try {
        return pick().getItem(key);
      } catch {
        return null;
      }
    },
    set(key, value) {
      try {
        pick().setItem(key, value);
        return true;
      } catch {
        return false;
      }
    },
    remove(key) {
      try {
        pick().removeItem(key);
      } catch {
        // Nothing was stored, so nothing is left.
      }
    },
  };
}

/** Kept for the browser. */
export const safeLocalStorage: Store = storeOver(() => globalThis.localStorage);
/** Kept for this tab. */
export const tabStore: Store = storeOver(() => globalThis.sessionStorage);
