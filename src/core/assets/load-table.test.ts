import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { recordOr } from "../read";
import { watchFetches } from "./fetch-watch";
import { loadOptionalTable } from "./load-table";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  ["one lost request", [new TypeError("Failed to fetch")], { a: 1 }, 2],
  ["a server that is down for long", Array(5).fill(new Response("", { status: 503 })), {}, 5],
  ["a file that there isn't", [new Response("", { status: 404 })], {}, 1],
])("an optional table after %s", async (name, faults, table, asked) => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const fetchFile = vi.fn(async () => {
    const fault = faults.shift();
    if (fault instanceof Error) throw fault;
    return fault ?? Response.json({ a: 1 });
  });
  vi.stubGlobal("fetch", fetchFile);
  watchFetches();
  const result = loadOptionalTable(`${name}.json`, recordOr, "https://x");
  await vi.runAllTimersAsync();
  expect([await result, fetchFile.mock.calls.length]).toEqual([table, asked]);
});
