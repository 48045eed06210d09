import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  isRetryableLoadError,
  keepLoading,
  loadIfThere,
  loadOnce,
  RetryableError,
  retryLoad,
} from "./load-retry";

const reply = (status: number) => new Error(`fetch for "https://x/a.glb" responded with ${status}: no`);

it.each([
  [reply(503), true],
  [reply(408), true],
  [reply(429), true],
  [reply(404), false],
  [Object.assign(new Error("gone"), { response: { status: 410 } }), false],
  [Object.assign(new Error("busy"), { response: { status: 500 } }), true],
  [new RetryableError("image https://x/face.webp"), true],
  [new TypeError("x is not a function"), false],
  [new Error("Unexpected token < in JSON"), false],
  [new DOMException("The operation timed out", "AbortError"), false],
  [null, false],
])("judges %s", (error, retryable) => {
  expect(isRetryableLoadError(error)).toBe(retryable);
});

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

it("tries four times in ten seconds, and says so before each wait", async () => {
  const loader = vi.fn(() => Promise.reject(new RetryableError("the network")));
  const say = vi.fn();
  const started = Date.now();
  const result = retryLoad(loader, { say }).catch((error: Error) => [error.message, Date.now() - started]);
  await vi.runAllTimersAsync();
  expect(await result).toEqual(["the network", 10_000]);
  expect(loader).toHaveBeenCalledTimes(4);
  expect(say.mock.calls.map(([retry, retries]) => `${retry}/${retries}`)).toEqual(["1/3", "2/3", "3/3"]);
});

it("gives up at once on other failures and on results that nobody wants any more", async () => {
  const say = vi.fn();
  await expect(retryLoad(() => Promise.reject(reply(404)), { say })).rejects.toThrow("404");
  await expect(retryLoad(() => Promise.reject(reply(503)), { say, stale: () => true })).rejects.toThrow(
    "503",
  );
  expect(say).not.toHaveBeenCalled();
});

it("goes on asking for what the world lacks, ever more rarely, until nobody wants it", async () => {
  const started = Date.now();
  const tries: number[] = [];
  const load = async () => {
    tries.push((Date.now() - started) / 1000);
    throw reply(503);
  };
  const result = keepLoading(load, () => Date.now() - started > 100_000).catch((error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toContain("503");
  expect(tries).toEqual([0, 1, 4, 10, 16, 28, 52, 82]);
});

it("knows for good only that there is no such file", async () => {
  const cache = new Map<string, Promise<string | null>>();
  const load = vi.fn().mockRejectedValueOnce(reply(500)).mockRejectedValueOnce(reply(404));
  const ask = () => loadIfThere(cache, "a", load).catch(() => "later");
  expect([await ask(), await ask(), await ask(), load.mock.calls.length]).toEqual(["later", null, null, 2]);
});

it("loads once for all who ask, and again only after a failure that may pass", async () => {
  const cache = new Map<string, Promise<string>>();
  const load = vi.fn().mockRejectedValueOnce(reply(500)).mockResolvedValue("model");
  const first = [loadOnce(cache, "a", load), loadOnce(cache, "a", load)];
  expect((await Promise.allSettled(first)).map(({ status }) => status)).toEqual(["rejected", "rejected"]);
  expect(await loadOnce(cache, "a", load)).toBe("model");
  expect(load).toHaveBeenCalledTimes(2);
});
