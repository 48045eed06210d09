// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from "vitest";
import { pageSeconds } from "../../../core/clock";
import { CharacterChangeOverlay } from "./character-change";

afterEach(() => vi.useRealTimers());

test("a face can be picked once the overlay is ready, unless its level or its cooldown closes it", () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "setInterval", "clearInterval", "performance"] });
  const hero = { empty: false, race: "wlf", name: "A", level: 30 };
  const slots = [
    { ...hero, cid: 1 },
    { ...hero, cid: 2, level: 15 },
    { ...hero, cid: 3, altarUntil: pageSeconds() + 7 },
  ];
  const [onPick, onClose] = [vi.fn(), vi.fn()];
  const overlay = new CharacterChangeOverlay({
    slots,
    current: 1,
    missionLv: 20,
    portrait: () => "",
    onPick,
    onClose,
  });
  const [own, low, resting] = document.querySelectorAll<HTMLElement>(".changechars > button");
  own.click();
  expect([overlay.state, low.title, resting.textContent]).toEqual([1, "A  Lv.15  (ภารกิจนี้ต้อง Lv.20)", "7"]);
  vi.advanceTimersByTime(1250);
  for (const cell of [low, resting]) cell.click();
  expect([overlay.state, resting.textContent]).toEqual([2, "6"]);
  vi.advanceTimersByTime(6000);
  resting.click();
  resting.click();
  expect(onPick.mock.calls).toEqual([[slots[2]]]);
  overlay.close();
  overlay.close();
  vi.advanceTimersByTime(1000);
  expect([onClose.mock.calls.length, document.body.children.length]).toEqual([1, 0]);
});
