/*
 * Checks that a look sent between players is completed from its stats, and that one wrong value
 * drops the whole message.
 */
import { expect, test } from "vitest";
import { keys } from "../../net/codes";
import { handsEvent } from "./hands";

const read = (message: unknown) =>
  handsEvent.read(new Map([[keys.control.order, JSON.stringify(message)]]), new Map())?.message;

const look = { k: "look", race: "wlf", st: { vit: 20, mag: 10 }, sk: [101] };

// A vit of 20 gives 10 * 20 = 200 mhp, a mag of 10 gives 3 * 10 = 30 mmp, and mp follows mmp.
test("a look lacks nothing that its stats can tell", () => {
  expect(read(look)).toMatchObject({ skin: 100, mhp: 200, mmp: 30, mp: 30, sp: 10, ko: 10, sk: [101] });
});

test.each([
  { race: "../x" },
  { mhp: 1e9 },
  { mhp: "200" },
  { mhp: 0 },
  { st: { atk: 1e6 } },
  { st: { def: null } },
  { sk: ["101"] },
  { k: "a", a: "constructor" },
])("a message with %j is dropped", (wrong) => {
  expect(read({ ...look, ...wrong })).toBeUndefined();
});
