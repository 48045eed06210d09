// The browser's storage, which may be full, forbidden or absent. Then what is written lasts as long as the page, and
// writing says so.

export interface Store {
  get(key: string): string | null;
  /** False when the next page won't find it. */
  set(key: string, value: string): boolean;
  remove(key: string): void;
}

function storeOver(pick: () => Storage): Store {
  const unkept = new Map<string, string>();
  return {
    get(key) {
      try {
        return unkept.get(key) ?? pick().getItem(key);
      } catch {
        return null;
      }
    },
    set(key, value) {
      try {
        pick().setItem(key, value);
        unkept.delete(key);
        return true;
      } catch {
        unkept.set(key, value);
        return false;
      }
    },
    remove(key) {
      unkept.delete(key);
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
