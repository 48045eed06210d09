import { getEventListeners } from "node:events";
import { afterEach, expect, test, vi } from "vitest";
import { isRetryableLoadError } from "./load-retry";
import { watchDownloads } from "./stall-watch";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** A body whose pieces come after so many seconds each. */
const trickle = (gaps: number[]): ReadableStream =>
  new ReadableStream({
    async pull(stream) {
      const gap = gaps.shift();
      if (gap === undefined) return stream.close();
      await new Promise((done) => setTimeout(done, gap * 1000));
      stream.enqueue(new Uint8Array([65]));
    },
  });

test.each([
  ["never answers", () => new Promise(() => {}), "again"],
  ["stops half way", async () => new Response(trickle([1, 20])), "again"],
  ["is slow but goes on", async () => new Response(trickle([10, 10, 10])), "AAA"],
])("a download that %s", async (_, download, outcome) => {
  vi.useFakeTimers();
  vi.stubGlobal("fetch", download);
  watchDownloads();
  const { signal } = new AbortController();
  const result = fetch("/file", { signal })
    .then((reply) => reply.text())
    .catch((error) => isRetryableLoadError(error) && "again");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await result).toBe(outcome);
  expect(getEventListeners(signal, "abort")).toEqual([]);
});
