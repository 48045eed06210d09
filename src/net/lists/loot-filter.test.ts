import { beforeEach, expect, test, vi } from "vitest";

/** A server with two lists, whose line is cut for some entries. */
function server(skip: string[] = [], { max = 100, lost = (_code: string): boolean => false } = {}) {
  const state = { skip, keep: [] as string[], max };
  const asked: string[] = [];
  const lootFilter = async (sub: number, list = 0, code = "", _on = true) => {
    if (sub === 1) {
      asked.push(code);
      if (lost(code)) throw new Error("connection closed");
      (list === 1 ? state.keep : state.skip).push(code);
    }
    return { ret: 1, state: structuredClone(state) } as never;
  };
  return { state, asked, session: { lootFilter } };
}

let filter: typeof import("./loot-filter");
beforeEach(async () => {
  // Each test is a page of its own.
  vi.resetModules();
  filter = await import("./loot-filter");
  const settings = (await import("../../core/settings")).Settings;
  Object.assign(settings, { lootNever: ["m_a1", "m_b1"], lootFirst: ["m_c1"] });
  delete settings.lootMoving;
});
const left = async () => {
  const { Settings: now } = await import("../../core/settings");
  return [...now.lootNever, ...now.lootFirst];
};

test("old lists move to an empty server", async () => {
  const { session, state } = server();
  await filter.loadLootFilter(session);
  expect([state.skip, state.keep, await left()]).toEqual([["m_a1", "m_b1"], ["m_c1"], []]);
  expect([filter.isLootSkipped("m_a1"), filter.isLootKept("m_c1")]).toEqual([true, true]);
});

test("old lists stay at home when the server has its own", async () => {
  const { session, asked } = server(["m_x1"]);
  await filter.loadLootFilter(session);
  expect([asked, await left()]).toEqual([[], ["m_a1", "m_b1", "m_c1"]]);
});

test("what a lost line kept back follows at the next load", async () => {
  let down = true;
  const { session, state } = server([], { lost: (code) => down && code !== "m_a1" });
  await filter.loadLootFilter(session);
  expect(await left()).toEqual(["m_b1", "m_c1"]);
  down = false;
  await filter.loadLootFilter(session);
  expect([state.skip, state.keep, await left()]).toEqual([["m_a1", "m_b1"], ["m_c1"], []]);
});

test("sends no more than fits into both lists", async () => {
  const { session, asked } = server([], { max: 1 });
  await filter.loadLootFilter(session);
  expect([asked, await left()]).toEqual([["m_a1", "m_b1"], ["m_c1"]]);
});

test("changes nothing before a character is there", async () => {
  expect(await filter.setLootFilterEntry("m_a1", "skip")).toBe(0);
  expect(filter.currentLootFilter.skip).toEqual([]);
});
