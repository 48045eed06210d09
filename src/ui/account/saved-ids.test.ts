import { beforeEach, describe, expect, it, vi } from "vitest";
import { forgetLoginId, rememberLoginId, savedLoginIds, wantsIdsRemembered } from "./saved-ids";
import { offeredIds } from "./saved-ids-list";

const kept = new Map<string, string>();
beforeEach(() => {
  kept.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
    removeItem: (key: string) => kept.delete(key),
  });
});

describe("remembered ids", () => {
  it("are the five newest, each of them once, in the letters typed last", () => {
    for (const id of ["one", "two", "three", "four", "five", "six", "TWO"]) rememberLoginId(id);
    expect(savedLoginIds()).toEqual(["TWO", "six", "five", "four", "three"]);
    forgetLoginId("SIX");
    expect(savedLoginIds()).toEqual(["TWO", "five", "four", "three"]);
    expect(wantsIdsRemembered()).toBe(false);
  });

  it("are never those of guests", () => {
    rememberLoginId("guest123");
    rememberLoginId("");
    expect([...kept.keys()].filter((key) => key !== "brm.ids")).toEqual([]);
    expect(savedLoginIds()).toEqual([]);
  });

  it("take over the one id that an older client kept", () => {
    kept.set("brm.id", "bob").set("brm.ids", '["Bob","carol"]').set("brm.remember", "0");
    expect(savedLoginIds()).toEqual(["bob", "carol"]);
    expect(kept.has("brm.id")).toBe(false);
    expect(wantsIdsRemembered()).toBe(true);
  });

  it.each([
    ['{"0":"bob"}', []],
    ['["bob",7,"",null,"eve"]', ["bob", "eve"]],
  ])("are tidied when %s was stored", (stored, ids) => {
    kept.set("brm.ids", stored);
    expect(savedLoginIds()).toEqual(ids);
    expect(kept.get("brm.ids")).toBe(JSON.stringify(ids));
  });

  it("are none when the store is broken", () => {
    kept.set("brm.ids", "[bob");
    expect(savedLoginIds()).toEqual([]);
    vi.stubGlobal("localStorage", undefined);
    expect(savedLoginIds()).toEqual([]);
    expect(() => rememberLoginId("bob")).not.toThrow();
  });
});

describe("ids offered while typing", () => {
  const ids = ["alice", "albert", "bob"];
  it.each([
    ["", ids],
    [" AL", ["alice", "albert"]],
    ["Bob", ids],
    ["zz", []],
  ])("for %j", (typed, offered) => {
    expect(offeredIds(ids, typed)).toEqual(offered);
  });
});
