import {
  BoxGeometry,
  Group,
  Matrix4,
  MeshLambertMaterial,
  PerspectiveCamera,
  Scene,
  Skeleton,
  SkinnedMesh,
  Texture,
} from "three";
import { expect, it } from "vitest";
import { type Crowd, drawInCrowds } from "../../world/body/crowd";
import { bodyTemplate, PosedBody } from "../../world/body/posed-body";
import { Lifetime } from "../../world/engine/lifetime";
import { MeshPass } from "../../world/graphics/mesh-pass";
import { flash } from "./looks";
import type { MonsterRecord } from "./record";

it("keeps a crowd that is hit together red when its new meshes are looked over", () => {
  const skin = new SkinnedMesh(new BoxGeometry(), new MeshLambertMaterial({ map: new Texture() }));
  skin.bind(new Skeleton([]), new Matrix4());
  const template = bodyTemplate(new Group().add(skin));
  const scene = new Scene();
  drawInCrowds(scene);
  const camera = new PerspectiveCamera();
  camera.position.z = 12;
  camera.updateMatrixWorld();
  const bodies = [-1, 0, 1].map((x) => {
    const body = new PosedBody(template);
    body.position.x = x;
    scene.add(body);
    return body;
  });
  /** How many are drawn in each go, and how red they glow. */
  const draw = () => {
    scene.updateMatrixWorld();
    (scene.onBeforeRender as () => void)();
    for (const body of bodies) body.update(camera);
    (scene.onAfterRender as () => void)();
    const crowds = (scene.children.at(-1)?.children ?? []) as Crowd[];
    return crowds.map(({ count, material }) => [count, (material as MeshLambertMaterial).emissive.r]);
  };

  const life = new Lifetime();
  for (const root of bodies.slice(1)) flash(life, { root } as unknown as MonsterRecord);
  draw();
  new MeshPass().run(scene, "off", 1);
  expect(draw()).toEqual([
    [1, 0],
    [2, 0.6],
  ]);
  life.dispose();
  expect(draw()[0]).toEqual([3, 0]);
});
