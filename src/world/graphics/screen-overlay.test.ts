// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from "vitest";
import { pageClock } from "../../core/clock";
import { canvasLooksOf } from "./canvas-looks";
import { ScreenOverlay } from "./screen-overlay";
import { screenTexture } from "./screen-ramps";

afterEach(() => vi.restoreAllMocks());

it("fades looks in and out beside those of the settings and of another overlay", () => {
  const now = vi.spyOn(pageClock, "now").mockReturnValue(0);
  const canvas = document.body.appendChild(document.createElement("canvas"));
  const engine = { canvas, onUpdate: () => () => {}, onRender: () => () => {} };
  const [mission, camera] = [new ScreenOverlay(engine), new ScreenOverlay(engine)];
  const looks = canvasLooksOf(canvas);
  const at = (seconds: number): string[] => {
    now.mockReturnValue(1000 * seconds);
    mission.update();
    camera.update();
    return [canvas.style.filter, canvas.style.transform];
  };
  looks.setSettings(["brightness(1.2)"]);
  mission.add("contrastRamp", "halfMask", { x: 1, y: 2, z: 1, w: 2 });
  mission.add("constructor", "halfMask", { z: 9 });
  mission.warp(0.5, "zoomMask", 0, { z: 1 });
  mission.warp(0.99, "speedMask", 0, { z: 9 });
  camera.warp(0.95, "zoomMask", 0, { z: 0.5 });
  camera.add("redRamp", "burstMask", { z: 9 });
  expect(at(0)).toEqual(["brightness(1.2)", "scale(10.0000)"]);
  expect(at(0.9)).toEqual(["brightness(1.2)", "scale(2.0000)"]);
  expect([...at(2), looks.drawn]).toEqual(["contrast(1.300) brightness(1.2)", "", []]);

  // The page's filter can't lay a colour through a mask, so all of them are drawn.
  screenTexture("burstMask").image = canvas;
  expect([at(2)[0], looks.drawn]).toEqual([
    "",
    ["contrast(1.300)", "brightness(1.2)", expect.objectContaining({ blend: "multiply", level: 0.75 })],
  ]);
  camera.dispose();
  expect([at(3.5)[0], looks.drawn]).toEqual(["contrast(1.600) brightness(1.2)", []]);
  mission.advance(5);
  expect(at(3.6)).toEqual(["brightness(1.2)", ""]);

  // One that doesn't fade is gone at its very end, after which nobody looks again.
  mission.add("contrastRamp", "halfMask", { z: 0.4 });
  expect(at(3.9)[0]).toBe("contrast(1.600) brightness(1.2)");
  at(4.0005);
  expect(at(9)[0]).toBe("brightness(1.2)");
});
