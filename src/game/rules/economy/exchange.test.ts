import { expect, test } from "vitest";
import { npcNameWithTown } from "../npcs/npc-places";
import {
  canExchange,
  exchangeHindrance,
  exchangeNpcKey,
  exchangeUntilText,
  markPayable,
  readExchangeState,
} from "./exchange";

test.each([
  [{}, 500, null],
  [{}, 499, "ของไม่ครบ"],
  [{ daily: 3, used: 3 }, 500, "วันนี้แลกครบแล้ว"],
  [{ daily: 3, used: 3, total: 10, usedTotal: 10 }, 500, "แลกครบจำนวนแล้ว"],
  [{ open: false, from: 90 }, 500, "หมดเวลาแล้ว"],
  [{ open: false, from: 110 }, 500, "เปิด 1 ม.ค."],
])("an offer with %j, for somebody with %d Gil", (fields, gil, why) => {
  const offers = [{ open: true, give: [{ k: "gil", n: 500 }], ...fields }];
  const [list] = readExchangeState({ lists: [{ offers }] })?.lists ?? [];
  const [offer] = list.offers;
  const can = canExchange(
    list,
    offer,
    markPayable(offer, () => 0, { gil, jil: 0 }),
  );
  expect(can ? null : exchangeHindrance(list, offer, 100)).toBe(why);
});

test("what ends at midnight in Bangkok has the day before as its last", () => {
  expect(exchangeUntilText(Date.UTC(2026, 5, 10, 17) / 1000)).toBe("แลกได้ถึง 10 มิ.ย.");
});

test("an NPC is known by his scene first, and named with his town", () => {
  const known = new Set(["fox1", "square:fox1"]);
  expect(["Square", "Camp"].map((scene) => exchangeNpcKey({ name: "Fox1" }, scene, known))).toEqual([
    "square:fox1",
    "fox1",
  ]);
  const town = (scene: string, gui?: string) => ({
    scene,
    start: {},
    interact: [
      { kind: "npc", name: "Fox1", pos: [0, 0, 0] as [number, number, number], ...(gui && { gui }) },
    ],
  });
  const towns = { 1: town("Camp"), 2: town("Square", "BoardGui") };
  expect(["fox1", "CAMP:fox1", "Camp:Owl"].map((key) => npcNameWithTown(key, towns))).toEqual([
    "Fox1 (Square)",
    "Fox1 (Camp)",
    "Owl",
  ]);
});
