/*
 * Plays the renderer's part by hand to see which bodies are drawn in a crowd and which alone. A
 * look opens the gathering, updates the bodies, reads the crowds' matrices and closes the
 * gathering again. The scene lives on between looks, so each expectation builds on the changes
 * before it.
 */
import {
  BoxGeometry,
  Group,
  Matrix4,
  MeshBasicMaterial,
  PerspectiveCamera,
  Scene,
  Skeleton,
  SkinnedMesh,
} from "three";
import { expect, it } from "vitest";
import { type Crowd, drawInCrowds, looksLike } from "./crowd";
import { bodyTemplate, PosedBody } from "./posed-body";

const camera = new PerspectiveCamera(50, 1, 0.1, 500);
camera.position.set(0, 1, 12);
camera.updateMatrixWorld();

/** Four bodies of one kind, and a way to let the renderer go through their scene. */
function fourOfAKind() {
  const mesh = Object.assign(new SkinnedMesh(new BoxGeometry(), new MeshBasicMaterial()), { name: "Skin" });
  const file = new Group().add(mesh);
  mesh.bind(new Skeleton([]), new Matrix4());
  const template = bodyTemplate(file);
  const scene = new Scene();
  drawInCrowds(scene);
  const bodies = [-3, -1, 1, 3].map((x) => {
    const body = new PosedBody(template);
    body.position.x = x;
    scene.add(body);
    return { body, skin: body.getObjectByName("Skin") as SkinnedMesh };
  });
  const look = () => {
    scene.updateMatrixWorld();
    // Must come before the bodies update: without an open gathering joinCrowd turns every body
    // away.
    (scene.onBeforeRender as () => void)();
    for (const { body } of bodies) body.update(camera);
    const crowds = (scene.children.at(-1)?.children ?? []) as Crowd[];
    // Element 12 of a matrix is its x translation. Entries from count onwards may be left over
    // from an earlier look.
    const places = crowds
      .filter((crowd) => crowd.visible)
      .map(({ count, instanceMatrix }) =>
        Array.from({ length: count }, (_, i) => instanceMatrix.getComponent(i, 12)),
      );
    (scene.onAfterRender as () => void)();
    return { places, alone: bodies.flatMap(({ body }, i) => (body.model.visible ? i : [])) };
  };
  return { bodies, look, mesh };
}

it("draws a body with its kin only while it looks like them", () => {
  const { bodies, look, mesh } = fourOfAKind();
  expect(look()).toEqual({ places: [[-3, -1, 1, 3]], alone: [] });

  // A clone is another key than the shared material, so body 1 stands alone. Body 2 is hidden and
  // in neither list, and the mirroring gives body 3 a negative determinant.
  const red = mesh.material.clone();
  bodies[1].skin.material = red;
  bodies[2].skin.visible = false;
  bodies[3].body.scale.x = -1;
  expect(look()).toEqual({ places: [[-3]], alone: [1, 3] });

  looksLike(red, mesh.material);
  expect(look().places).toEqual([[-3, -1]]);

  // Those who are hit together flash together.
  looksLike(red, mesh.material.clone());
  bodies[2].skin.visible = true;
  bodies[2].skin.material = red;
  expect(look()).toEqual({ places: [[-3], [-1, 1]], alone: [3] });
});

it("forgets a crowd with its model file", () => {
  const { look, mesh } = fourOfAKind();
  look();
  // The dispose event throws the old crowd away, so the next look has to open a new one.
  mesh.geometry.dispose();
  expect(look().places).toEqual([[-3, -1, 1, 3]]);
});
