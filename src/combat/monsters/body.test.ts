import { AnimationClip, BoxGeometry, Mesh, Object3D, PerspectiveCamera, VectorKeyframeTrack } from "three";
import { expect, test } from "vitest";
import { makeBody } from "./body";

test("who stands at the tail of a long monster sees it, whichever clip has laid the tail there", () => {
  const node = new Object3D();
  const tail = new Mesh(new BoxGeometry());
  tail.name = "tail";
  node.add(new Mesh(new BoxGeometry()), tail);
  const stretch = new AnimationClip("rest", 2, [
    new VectorKeyframeTrack("tail.position", [0, 1, 2], [0, 0, 0, 0, 0, 20, 0, 0, 0]),
  ]);
  const { root } = makeBody({ node, clips: new Map([["rest", stretch]]), stats: null }, 1, false);
  const camera = new PerspectiveCamera();
  camera.position.set(0, 1, -26);
  camera.lookAt(10, 1, -20);
  camera.updateMatrixWorld();
  root.update(camera);
  expect(root.model.visible).toBe(true);
  camera.lookAt(0, 1, -90);
  camera.updateMatrixWorld();
  root.update(camera);
  expect(root.model.visible).toBe(false);
});
