import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { loadCode } from "./code";

const failure = new TypeError("Failed to fetch dynamically imported module");
let reply: () => Response;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.stubGlobal("location", { href: "https://x/" });
  vi.stubGlobal("fetch", async () => reply());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it.each([
  ["comes at the second try", () => new Response(), [failure], "code"],
  ["is lost to this page", () => new Response(), [failure, failure], "lost"],
  ["waits for a server that is silent", () => new Response(null, { status: 503 }), [failure], "503"],
])("late code that %s", async (_, answer, failures, outcome) => {
  reply = answer;
  const load = vi.fn(async () => {
    const next = failures.shift();
    if (next) throw next;
    return "code";
  });
  const result = loadCode(load, { lost: async () => "lost" }).catch((error: Error) => error.message);
  await vi.runAllTimersAsync();
  expect(await result).toContain(outcome);
});
