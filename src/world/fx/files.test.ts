/*
 * Feeds small hand-made scenes to `effectPair` and looks at what it does to them. It changes the
 * given meshes themselves, so two of the tests ignore its answer and inspect the nodes they passed
 * in; the last one reads the name tables it returns.
 */
import { BoxGeometry, Group, Mesh, MeshBasicMaterial, type Object3D, Texture } from "three";
import { expect, it } from "vitest";
import type { GLTF } from "../scene/gltf";
import { effectPair } from "./files";

const materialOf = (shader: string, map: Texture | null = null) =>
  Object.assign(new MeshBasicMaterial({ map }), { userData: { shader, tex: "other" } });

function boxOf(name: string, material: MeshBasicMaterial): Mesh {
  return Object.assign(new Mesh(new BoxGeometry(), material), { name });
}

/**
 * Only the scene and the animations of a GLTF are filled in, hence the cast.
 */
const pairOf = (json: object, ...nodes: Object3D[]) => {
  const scene = new Group();
  for (const node of nodes) scene.add(node);
  return effectPair("/assets", { scene, animations: [] } as unknown as GLTF, json);
};

it("gives prefabs the materials that their shaders name, one for all that share it", () => {
  const map = new Texture();
  const shared = materialOf("Particle Add", map);
  const [one, two] = [boxOf("one", shared), boxOf("two", shared)];
  const kept = materialOf("Additive");
  const other = boxOf("other", kept);
  pairOf({}, one, two, other);
  // `toBe` asks for the very same object: the two boxes shared a material before, and must share
  // the new one too.
  expect(one.material).toBe(two.material);
  expect([one.material === shared, (one.material as MeshBasicMaterial).map === map]).toEqual([false, true]);
  expect(other.material).toBe(kept);
});

it("splits a mesh with glass into its solid part and a twin that is drawn later", () => {
  const flask = boxOf("flask", materialOf("Opaque2"));
  flask.position.set(1, 2, 3);
  const holder = new Group().add(flask);
  pairOf({}, holder);
  // Searched from the holder, so the twin must hang somewhere below the flask's own parent.
  const glass = holder.getObjectByName("flask#glass") as Mesh<BoxGeometry, MeshBasicMaterial>;
  const solid = flask.material as MeshBasicMaterial;
  expect([glass.geometry === flask.geometry, glass.renderOrder, glass.position.toArray()]).toEqual([
    true,
    1,
    [1, 2, 3],
  ]);
  // The solid part drops whatever has an alpha below 0.95, and the twin blends with no such limit.
  // Its render order of 1 puts it after the solid part, which has the default 0.
  expect([solid.transparent, solid.alphaTest]).toEqual([false, 0.95]);
  expect([glass.material.transparent, glass.material.alphaTest]).toEqual([true, 0]);
});

it("names prefabs by their properties first, and finds descriptions in small letters", () => {
  const first = boxOf("node", materialOf("Additive"));
  first.userData["fxName"] = "Flash";
  const { byName, lower } = pairOf({ Flash: {} }, first, boxOf("Plain", materialOf("Additive")));
  // "Flash" wins over the node's name "node", while "Plain" has no property and keeps its own. The
  // small-letter table leads back to the spelling in the description.
  expect([...byName.keys(), lower.get("flash")]).toEqual(["Flash", "Plain", "Flash"]);
});
