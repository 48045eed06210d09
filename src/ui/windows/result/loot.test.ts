import { expect, test } from "vitest";
import { expForLevel } from "../../../game/rules/characters/levels";
import { returnToGuildFee } from "../../../game/rules/mission-result";
import { AutoPicker } from "./auto-pick";
import { CellState, Loot } from "./loot";
import { growthBefore } from "./players-page";

function lootOf(codes: readonly string[], { deal = 0, slot = 1, players = 1 } = {}) {
  const time = { ms: 0 };
  const items = codes.map((code) => `${code}%n2%s0`).join();
  return {
    time,
    loot: new Loot({ items: `junk,${items}`, deal, slot, players }, [], { now: () => time.ms }),
  };
}

const many = Array.from({ length: 25 }, (_, i) => `m_${i}`);

test("dealt cells open after twelve seconds, a pick pauses by the party's size, and seven are the most", () => {
  const { loot, time } = lootOf(many, { deal: 3, slot: 2, players: 4 });
  const own = () => loot.cells.filter((cell) => !loot.isReserved(cell)).map(({ index }) => index);
  expect(own()).toEqual([1, 4, 7, 10, 13, 16, 19]);
  loot.lock();
  time.ms = 1999;
  expect(loot.canPick).toBe(false);
  time.ms = 12_000;
  expect([loot.canPick, own().length]).toEqual([true, 21]);
  loot.settle(0, CellState.gone);
  expect([loot.settle(0, CellState.mine), loot.settle(1, null), loot.settle(1, 0)]).toEqual([
    false,
    false,
    false,
  ]);
  for (let index = 1; index <= 7; index++) loot.settle(index, CellState.mine);
  expect([loot.canPick, loot.open.length]).toEqual([false, 13]);
});

test("the auto battle takes the best first, waits for a deal, tries nothing twice and tells what it left", () => {
  const { loot, time } = lootOf(["cheap", "best", "good", "mud", "mud"], { deal: 2 });
  const ranks = new Map(Object.entries({ cheap: 1, best: 9, good: 5 }));
  const rules = { rank: (code: string) => ranks.get(code) ?? null, notice() {} };
  const picker = new AutoPicker(loot, { ...rules, why: (code) => (code === "mud" ? "never" : null) });
  const next = () => {
    const step = picker.next(false);
    return typeof step === "string" ? step : step.code;
  };
  expect([next(), next(), next()]).toEqual(["good", "cheap", "wait"]);
  expect(picker.next(true)).toBe("done");
  time.ms = 12_000;
  expect([next(), next()]).toEqual(["best", "done"]);
  expect(picker.report(true, (code) => code.toUpperCase())).toEqual([
    "กระเป๋าเต็ม: ไม่ได้เก็บของ 3 ชิ้นจากหน้าสรุปผล",
    "ไม่เก็บ MUD (อยู่ในรายการไม่เก็บ)",
  ]);
});

test("a hero who has reached a level by the pay is shown growing into it", () => {
  const next = expForLevel(9);
  expect(growthBefore({ level: 10, exp: 50, next: 306 }, 80)).toEqual({
    level: 9,
    next,
    before: next - 30,
    gained: 80,
  });
  expect(growthBefore({ level: 99, exp: 0, next: 9 }, 80)).toMatchObject({ level: 99, gained: 0 });
});

test("the way to the guild costs more from later chapters", () => {
  const codes = [105, 300, 305, 500, 699, 801, 919, 921, 941, 971, 972, 973];
  expect(codes.map(returnToGuildFee)).toEqual([0, 0, 10, 0, 20, 40, 70, 100, 0, 40, 20, 0]);
});
