import { Group, Object3D, PerspectiveCamera, Vector3 } from "three";
import { expect, it } from "vitest";
import { attachSceneEffects, type SceneMonster, type SceneTrackSpec } from "./scene-effects";

const unturned = [0, 0, 0, 1] as const;

function scene(tracks: readonly Omit<SceneTrackSpec, "c">[]) {
  const map = new Group();
  const stove = Object.assign(new Object3D(), { name: "Stove12" });
  stove.position.set(10, 0, 0);
  map.add(stove);
  const camera = new PerspectiveCamera();
  const effects = attachSceneEffects(
    "/assets",
    map,
    camera,
    tracks.map((track) => ({ c: {}, ...track })),
  );
  /** Where the emitters of a name are in the world. */
  const places = (name: string) =>
    effects.named(name).map(({ node }) => node?.getWorldPosition(new Vector3()).toArray().map(Math.round));
  return { map, stove, camera, effects, places };
}

function monster(name: string, x: number, dead = false): SceneMonster {
  const root = new Object3D();
  root.position.set(x, 0, 0);
  return { name, root, pos: root.position, dead };
}

it("places particles in the map, and on the first of its nodes that there is", () => {
  const { map, stove, effects, places } = scene([
    { n: "dust", at: [1, 2, 3, ...unturned] },
    { n: "smoke", at: [10, 2, 0, ...unturned], up: ["Chimney", "Stove12"] },
  ]);
  expect([places("dust"), places("smoke"), places("none")]).toEqual([[[1, 2, 3]], [[10, 2, 0]], []]);
  expect(effects.named("dust")[0].node?.parent).toBe(map);
  stove.position.x = 20;
  expect(places("smoke")).toEqual([[20, 2, 0]]);
});

it("keeps particles before the camera, also in a map that stands elsewhere", () => {
  const { map, camera, effects, places } = scene([{ n: "seeds", cam: [0, 0, -5, ...unturned] }]);
  map.position.set(0, 0, 50);
  camera.position.set(3, 1, 0);
  camera.rotation.y = Math.PI / 2;
  effects.update(null);
  expect(places("seeds")).toEqual([[-2, 1, 0]]);
});

it("gives every living monster of a name its particles once, and the one at a node those of the node", () => {
  const { effects, places } = scene([
    { n: "sparks", actor: "Pebblit", local: [0, 1, 0, ...unturned] },
    { n: "smoke", at: [10, 2, 0, ...unturned], up: ["Stove12"] },
  ]);
  const monsters = [
    monster("Pebblit", 1),
    monster("Pebblit", 2, true),
    monster("Stove", 15),
    monster("Stove", 13),
    monster("Stove", 12),
  ];
  const byActor = new Map(monsters.map((one) => [one, one]));
  effects.update({ byActor });
  effects.update({ byActor });
  expect(places("sparks")).toEqual([[1, 1, 0]]);
  // The first that is seen within four metres of the stove.
  expect(places("smoke")).toEqual([
    [10, 2, 0],
    [13, 2, 0],
  ]);
});
