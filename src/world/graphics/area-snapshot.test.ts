/*
 * Takes a snapshot with a fake renderer that throws in the middle of the drawing, and compares the
 * scene at that moment with the scene after the failure.
 */
import { Fog, Group, Scene, Sprite, Vector3, type WebGLRenderer } from "three";
import { expect, test } from "vitest";
import { renderAreaSnapshot } from "./area-snapshot";

test("a shot that fails leaves fog, background, bodies and the render target as they were", () => {
  const scene = new Scene();
  const [map, hero, label, fog] = [new Group(), new Group(), new Sprite(), new Fog(0, 10, 50)];
  scene.fog = fog;
  scene.add(map.add(label), hero);
  let target: unknown = null;
  const look = () => [
    fog.near,
    fog.far,
    scene.background !== null,
    hero.visible,
    label.visible,
    target !== null,
  ];
  let during: unknown;
  const renderer = {
    getRenderTarget: () => target,
    setRenderTarget(next: unknown) {
      target = next;
    },
    // Noted before the throw, to prove that the scene really was changed and then put back.
    render() {
      during = look();
      throw new Error("lost");
    },
  } as unknown as WebGLRenderer;
  expect(() => renderAreaSnapshot({ renderer, scene }, "a", map, [new Vector3()], 0)).toThrow("lost");
  // The first row is the state inside render, the second the state from before the call.
  expect([during, look()]).toEqual([
    [1e6, 2e6, true, false, false, true],
    [10, 50, false, true, true, false],
  ]);
});
