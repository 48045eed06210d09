import { afterEach, expect, test, vi } from "vitest";
import { safeLocalStorage as store } from "./storage";

afterEach(() => vi.unstubAllGlobals());

test("what the browser doesn't keep lasts as long as the page, and gives way to what it keeps", () => {
  const kept = new Map([["a", "old"]]);
  let isFull = true;
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem(key: string, value: string) {
      if (isFull) throw new Error("QuotaExceededError");
      kept.set(key, value);
    },
    removeItem: (key: string) => kept.delete(key),
  });
  expect([store.set("a", "new"), store.get("a")]).toEqual([false, "new"]);
  isFull = false;
  expect([store.set("a", "newest"), kept.get("a"), store.get("a")]).toEqual([true, "newest", "newest"]);
  isFull = true;
  store.set("a", "last");
  store.remove("a");
  expect(store.get("a")).toBeNull();
});
