import { getEventListeners } from "node:events";
import { afterEach, expect, test, vi } from "vitest";
import { watchFetches } from "./fetch-watch";
import { isRetryableLoadError } from "./load-retry";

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

const breaksOff = new ReadableStream({
  start: (stream) => stream.enqueue(new Uint8Array([65])),
  pull: (stream) => stream.error(new DOMException("The operation was aborted.", "AbortError")),
});
const sized = (size: number) => ({ headers: { "X-File-Size": `${size}` } });

test.each([
  ["isn't answered", () => new Promise(() => {}), "again"],
  ["finds no network", () => Promise.reject(new TypeError("Load failed")), "again"],
  ["stops half way", async () => new Response(trickle([1, 20])), "again"],
  ["breaks off", async () => new Response(breaksOff), "again"],
  ["ends too early", async () => new Response("AA", sized(3)), "again"],
  ["is slow but goes on", async () => new Response(trickle([10, 10, 10]), sized(3)), "AAA"],
])("a download that %s", async (_, download, outcome) => {
  vi.useFakeTimers();
  vi.stubGlobal("fetch", download);
  watchFetches();
  const { signal } = new AbortController();
  const result = fetch("/file", { signal })
    .then((reply) => reply.text())
    .catch((error) => isRetryableLoadError(error) && "again");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await result).toBe(outcome);
  expect(getEventListeners(signal, "abort")).toEqual([]);
});

test("a download that waits until others have left it a connection isn't given up", async () => {
  vi.useFakeTimers();
  const later = new Promise((done) => setTimeout(done, 45_000));
  vi.stubGlobal("fetch", async (file: string) =>
    file === "/slow" ? new Response(trickle([10, 10, 10, 10])) : later.then(() => new Response("B")),
  );
  watchFetches();
  const results = ["/slow", "/next"].map(async (file) => (await fetch(file)).text());
  const both = Promise.allSettled(results);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await both).toMatchObject([{ value: "AAAA" }, { value: "B" }]);
});

test("a question for a file's date needs no body", async () => {
  vi.stubGlobal("fetch", async () => new Response("", sized(3)));
  watchFetches();
  expect((await fetch("/file", { method: "HEAD" })).ok).toBe(true);
});

test("a download that nobody wants any more isn't tried again", async () => {
  vi.stubGlobal("fetch", async (_: string, { signal }: RequestInit) => {
    await new Promise((_, fail) => signal?.addEventListener("abort", () => fail(signal.reason)));
  });
  watchFetches();
  const stop = new AbortController();
  const download = fetch("/file", { signal: stop.signal });
  stop.abort();
  await expect(download).rejects.not.toSatisfy(isRetryableLoadError);
});
