// @vitest-environment happy-dom
import { Vector3 } from "three";
import { expect, test, vi } from "vitest";
import type { RenderEngine } from "../../world/engine/engine";
import type { PictureSheet } from "../../world/labels/picture-sheet";
import { clearDamageNumbers, type DamageKind, drawDamageNumbers, showDamage } from "./damage-numbers";

vi.mock("../../world/labels/overlay", () => ({
  installOverlay: () => {},
  addOverlayLayer: () => {},
  projectToScreen: () => true,
}));
vi.stubGlobal(
  "Image",
  class {
    complete = true;
    naturalWidth = 100;
    addEventListener(): void {}
  },
);

const engine = { camera: { position: new Vector3() }, canvas: { clientHeight: 1000 } } as RenderEngine;

/** The name and width of each picture that is drawn after those values were shown. */
function drawn(values: readonly (number | string)[], kind?: DamageKind, distance = 0): string[] {
  clearDamageNumbers();
  for (const value of values) showDamage(engine, new Vector3(distance), value, kind);
  const pictures: string[] = [];
  const draw = ({ src }: HTMLImageElement, _x: number, _y: number, width: number) =>
    pictures.push(`${/(\w+)\.webp/.exec(src)?.[1]}:${Math.round(width)}`);
  drawDamageNumbers({ draw } as unknown as PictureSheet, 0, 0);
  return pictures;
}

test.each<[number | string, DamageKind, string]>([
  [49.5, "hit", "w5:40 w0:40"],
  ["600", "hit", "w6:80 w0:80 w0:80"],
  [600, "heal", "g6:100 g0:100 g0:100"],
  [-5, "hurt", "r0:80"],
  [Number.NaN, "mine", "b0:80"],
  ["miss", "hit", "miss:-56"],
  ["BLOCK", "hit", ""],
])("%j as %s", (value, kind, pictures) => {
  expect(drawn([value], kind).join(" ")).toBe(pictures);
});

test("far numbers are never made, and a burst pushes the oldest out", () => {
  expect(drawn([1], "hit", 50.1)).toEqual([]);
  expect(drawn([7, ...Array<number>(80).fill(1)])).toEqual(Array(80).fill("w1:40"));
});
