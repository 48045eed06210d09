import { describe, expect, it } from "vitest";
import type { CreationRule } from "../../rules/characters/start-stats";
import { createPointsText, raceBeside, radarPolygon, spreadRefusal } from "./create-rules";
import { speedAndWeight } from "./create-spread";

const rule = (mode: "add" | "move", points: number): CreationRule => ({
  mode,
  points,
  min: 3,
  max: 12,
  start: [],
});

describe("what is left to spread", () => {
  it.each([
    ["add", 5, 2, 0, "เหลือ 3 แต้ม จัดสรรให้ครบก่อนสร้าง (ช่วง 3-12)", "ยังเหลือ 3 แต้ม จัดสรรให้ครบก่อนสร้าง"],
    ["add", 5, 5, 0, "จัดสรรครบ 5 แต้มแล้ว", null],
    ["move", 4, 3, 1, "ต้องลดค่าอื่นอีก 2 แต้ม", "ต้องลดค่าอื่นอีก 2 แต้มก่อนสร้าง"],
    ["move", 4, 1, 3, "เหลือ 2 แต้ม ใส่ให้ค่าที่ต้องการ", "ยังเหลือ 2 แต้ม ใส่ให้ค่าที่ต้องการก่อนสร้าง"],
    ["move", 4, 2, 2, "ย้ายได้ 4 แต้ม: ลดค่าหนึ่ง เพิ่มอีกค่า (ย้ายแล้ว 2/4)", null],
  ] as const)("in mode %s with %i points, %i up and %i down", (mode, points, up, down, text, refusal) => {
    expect(createPointsText(rule(mode, points), up, down)).toBe(text);
    if (refusal !== null) expect(spreadRefusal(rule(mode, points), up, down)).toBe(refusal);
  });
});

describe("the creation screen", () => {
  it("browses the races in a circle", () => {
    expect(raceBeside("bat", 1)).toBe("wlf");
    expect(raceBeside("wlf", -1)).toBe("bat");
    expect(raceBeside("rab", 1)).toBe("mol");
  });

  it("keeps the radar inside its ring and off its middle", () => {
    // Attack points straight up, luck is next on the way round, defence last.
    const corners = radarPolygon([20, 12, 6, 6, 6, 6, 6, 0]).split(" ");
    expect(corners[0]).toBe("110.0,27.0");
    expect(corners[1]).toBe("114.7,105.3");
    expect(corners[7]).toBe("51.3,51.3");
  });

  it.each([
    // 4 + 0.02 * 8 - 0.04 * 18 = 3.44
    ["wlf", 8, { speed: "3.4", weight: "18" }],
    // 4 + 0.02 * 8 - 0.04 * 14 is 3.6 exactly, though not in binary numbers.
    ["cat", 8, { speed: "3.6", weight: "14" }],
  ] as const)("tells how %s runs with an agility of %i", (race, agi, told) => {
    expect(speedAndWeight(race, agi)).toEqual(told);
  });
});
