// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from "vitest";
import { loadResumeLocal, pickResume, startResumeSaver } from "./run-saver";
import { readSnapshot } from "./snapshot";
import type { MissionSnapshot } from "./types";

const now = 1_800_000_000_000;
const copy = (more: object) => ({ v: 1, at: now, gameId: 1001, code: 101, cid: 31, ...more });

afterEach(() => vi.useRealTimers());

// biome-ignore format: one case a line
it.each([
  ["the newer",                  { hp: 1, at: now - 3000 },      { hp: 2 },  2],
  ["the local one at a tie",     { hp: 1 },                      { hp: 2 },  1],
  ["one just young enough",      { hp: 1, at: now - 1_199_000 }, "{",        1],
  ["none that is too old",       { hp: 1, at: now - 1_200_000 }, "",         undefined],
  ["none of another version",    { hp: 1, v: 2 },                "",         undefined],
  ["none of another character",  { hp: 1, cid: 32 },             { hp: 2, at: now - 9000 }, 2],
])("resumes from %s", (_, local, server, hp) => {
  vi.useFakeTimers({ now });
  const snapshot = typeof server === "string" ? server : JSON.stringify(copy(server));
  expect(pickResume({ gameId: 1001, code: 101, cid: 31, snapshot }, copy(local))?.hp).toBe(hp);
});

it("saves often on the device, sends what has changed and fits the wire, and forgets a run that has ended", () => {
  // Node's own has no file to write to, and hides the page's.
  vi.stubGlobal("localStorage", new Storage());
  vi.useFakeTimers({ now });
  const saveRun = vi.fn();
  let script = "a";
  let resumable = true;
  const snapshot = () => readSnapshot(copy({ script })) as MissionSnapshot;
  const run = { held: false, canResume: () => resumable, snapshot };
  startResumeSaver({ session: { uid: 3, saveRun }, getRun: () => run });
  const after = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    return [readSnapshot(loadResumeLocal(3))?.script, saveRun.mock.calls.length];
  };
  expect([after(3), after(6), after(54), after(9)]).toEqual([
    ["a", 0],
    ["a", 1],
    ["a", 1],
    ["a", 2],
  ]);
  script = "ก".repeat(11_000);
  expect(after(9)).toEqual([script, 2]);
  run.held = true;
  script = "b";
  expect(after(9)[0]).not.toBe("b");
  resumable = false;
  expect(after(3)).toEqual([undefined, 2]);
});
