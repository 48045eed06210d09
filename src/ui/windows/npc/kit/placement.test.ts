import { expect, test } from "vitest";
import { placeFrame } from "./placement";

const panes = [
  [74, 600],
  [550, 1024],
] as const;
const shop = { width: 1024, left: 74, cut: 754, panes };

test.each([
  ["wide", shop, 1920, 1024, { scale: 1, offset: 896, showsPortrait: true, view: 1 - 754 / 1920 }],
  ["nearly square", shop, 1100, 1024, { onePane: false, showsPortrait: false, view: 1 }],
  [
    "upright",
    shop,
    500,
    1000,
    { onePane: true, scale: 500 / 526, offset: expect.closeTo((-74 * 500) / 526) },
  ],
  ["upright, without panes", { width: 1024, left: 74 }, 500, 1000, { onePane: false, scale: 500 / 950 }],
  ["wide, with a centre", { width: 800, left: 0, centre: 400 }, 2000, 1024, { offset: 600 }],
])("a window on a screen that is %s", (_, shape, width, height, placement) => {
  expect(placeFrame(shape, 0, { width, height, zoom: 1 })).toMatchObject(placement);
});
