import { PerspectiveCamera, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { isTextInBand } from "./announcement";
import { expText } from "./character-bar";
import { clampBlockScale, hudBlocks } from "./layout";
import { boxesOverlap } from "./layout-editor";
import { placeOnMap } from "./minimap";
import { pingBars } from "./status-chip";
import { readStatus, relationOf, targetBarLength } from "./target-bar";
import { shortDuration } from "./team-panel";

describe("minimap", () => {
  const camera = new PerspectiveCamera();
  const look = new Vector3();
  const right = new Vector3();

  it.each([0, 90, 180, 270])(
    "shows what lies ahead above the middle, looking %i degrees round",
    (degrees) => {
      camera.rotation.set(0, (degrees / 180) * Math.PI, 0);
      camera.updateMatrixWorld();
      camera.getWorldDirection(look);
      right.set(1, 0, 0).applyQuaternion(camera.quaternion);
      const point = { x: 0, y: 0 };
      expect(placeOnMap(look.x * 20, look.z * 20, look.x, look.z, point)).toBe(true);
      expect(point.x).toBeCloseTo(100);
      expect(point.y).toBeCloseTo(54);
      expect(placeOnMap(right.x * 20, right.z * 20, look.x, look.z, point)).toBe(true);
      expect(point.x).toBeCloseTo(120);
      expect(point.y).toBeCloseTo(74);
    },
  );

  it("ends at 50 metres", () => {
    const point = { x: 0, y: 0 };
    expect(placeOnMap(49, 0, 0, -1, point)).toBe(true);
    expect(placeOnMap(50, 0, 0, -1, point)).toBe(false);
  });
});

describe("target", () => {
  it.each([
    [0, 122],
    [99, 122],
    [150, 141],
    [6000, 318],
    [50_000, 488],
    [100_000, 610],
  ])("has a bar for %i points of %i pixels", (max, length) => {
    expect(targetBarLength(max)).toBe(length);
  });

  it("reads a status with and without its level", () => {
    expect(readStatus("poison 3")).toEqual({ name: "poison", lv: 3 });
    expect(readStatus("stun")).toEqual({ name: "stun", lv: 1 });
  });

  it("knows friend from foe", () => {
    const somebody = { icon: "", name: "" };
    expect(relationOf({ ...somebody, player: true, self: true, foe: true })).toBe("self");
    expect(relationOf({ ...somebody, player: true })).toBe("ally");
    expect(relationOf({ ...somebody, player: true, foe: true })).toBe("enemy");
    expect(relationOf(somebody)).toBe("enemy");
    expect(relationOf({ ...somebody, ally: true })).toBe("ally");
    expect(relationOf({ ...somebody, npc: true })).toBe("npc");
  });
});

it.each([
  [0, 0, "EXP MAX"],
  [5, 4, "EXP 100.0%"],
  [1234, 10_000, "EXP 12.3%"],
  [9999, 10_000, "EXP 99.9%"],
])("tells the experience %i of %i as %s", (exp, next, text) => {
  expect(expText(exp, next)).toBe(text);
});

it("lights three signal bars below 80 ms, two below 200", () => {
  expect([0, 79, 80, 199, 200].map(pingBars)).toEqual([0, 3, 2, 2, 1]);
});

it("knows when an announcement's text is inside the band, in every round", () => {
  // A text of 400 in a band of 640: in after 560 pixels, out after 1566, at 50 a second.
  const seen = [11, 12, 31, 32, 131, 132].map((seconds) => isTextInBand(seconds, 400, 640));
  expect(seen).toEqual([false, true, true, false, false, true]);
});

it("writes durations in minutes from a minute on", () => {
  expect([59.2, 60, 125.9].map(shortDuration)).toEqual(["60 วิ", "1:00", "2:05"]);
});

describe("layout", () => {
  it("bounds a block's size and rounds it", () => {
    const bounds = (key: string, scale: number) => {
      const block = hudBlocks.find((one) => one.key === key);
      return block && clampBlockScale(block, scale);
    };
    expect([bounds("map", 9), bounds("team", 0), bounds("chat", 0), bounds("cmd", 1.2345)]).toEqual([
      1.6, 0.5, 0.6, 1.23,
    ]);
  });

  it("takes boxes for overlapping only when they do by more than 2 pixels", () => {
    const box = { left: 0, top: 0, right: 100, bottom: 50 };
    expect(boxesOverlap(box, { left: 98, top: 0, right: 200, bottom: 50 })).toBe(false);
    expect(boxesOverlap(box, { left: 97, top: 47, right: 200, bottom: 90 })).toBe(true);
    expect(boxesOverlap(box, { left: 97, top: 48, right: 200, bottom: 90 })).toBe(false);
  });
});
