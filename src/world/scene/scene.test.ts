import { Document, WebIO } from "@gltf-transform/core";
import {
  AdditiveBlending,
  CanvasTexture,
  CustomBlending,
  DoubleSide,
  Mesh,
  type MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  Object3D,
  SkinnedMesh,
  Sprite,
  SpriteMaterial,
} from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { expect, it, vi } from "vitest";
import { isRetryableLoadError } from "../../core/assets/load-retry";
import { convertSceneGltf, disposeObjectTree, type LoadedScene } from "./scene";
import {
  convertMesh,
  convertSceneMaterial,
  type MaterialCache,
  terrainSplatMaterial,
} from "./scene-materials";

type NumberList = Float32ArrayConstructor | Uint8ArrayConstructor;

/** A map file with a fan, two doors, a lantern and a hidden box, as the asset server would send it. */
async function loadYard(): Promise<LoadedScene> {
  const file = new Document();
  const buffer = file.createBuffer();
  const accessor = (type: "SCALAR" | "VEC3" | "VEC4", values: number[], List = Float32Array as NumberList) =>
    file.createAccessor().setType(type).setArray(new List(values)).setBuffer(buffer);
  const times = accessor("SCALAR", [0, 1]);
  const rise = accessor("VEC3", [0, 0, 0, 0, 1, 0]);
  const triangle = file
    .createPrimitive()
    .setAttribute("POSITION", accessor("VEC3", [0, 0, 0, 1, 0, 0, 0, 1, 0]))
    .setAttribute("WEIGHTS_0", accessor("VEC4", [1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0]))
    .setAttribute("JOINTS_0", accessor("VEC4", Array(12).fill(0), Uint8Array));
  const mesh = file.createMesh().addPrimitive(triangle);
  const scene = file.createScene();
  const node = (name: string, extras: object, parent: { addChild(node: unknown): unknown } = scene) => {
    const made = file
      .createNode(name)
      .setMesh(mesh)
      .setExtras(extras as Record<string, unknown>);
    parent.addChild(made);
    return made;
  };
  const clip = (name: string, target: ReturnType<typeof node>, wrapMode?: number) => {
    const sampler = file.createAnimationSampler().setInput(times).setOutput(rise);
    const channel = file
      .createAnimationChannel()
      .setTargetNode(target)
      .setTargetPath("translation")
      .setSampler(sampler);
    const animation = file.createAnimation(name).addSampler(sampler).addChannel(channel);
    if (wrapMode !== undefined) animation.setExtras({ wrapMode });
  };
  const fan = node("Fan", { defaultClip: "spin" });
  clip("Fan|spin", node("Blade", {}, fan));
  for (const name of ["Door01", "Door02"]) {
    const door = node(name, { defaultClip: "open" });
    clip(`${name}|open`, door);
    clip(`${name}|close`, door, 0);
  }
  const lantern = node("Lantern 1", { defaultClip: "swing", manual: true });
  clip("Lantern 1|swing", lantern, 2);
  node("Box", { collider: true });
  // One use of the mesh has bones, so the loader makes skinned meshes of all of them.
  const pole = file.createNode("Pole");
  scene.addChild(pole);
  node("Flag", {}).setSkin(file.createSkin().addJoint(pole));
  const bytes = await new WebIO().writeBinary(file);
  return convertSceneGltf(await new GLTFLoader().parseAsync(bytes.buffer as ArrayBuffer, ""));
}

const height = (scene: LoadedScene, name: string) => scene.root.getObjectByName(name)?.position.y;

it("plays default clips from the start, and props only when they are used", async () => {
  const yard = await loadYard();
  yard.update(0.5);
  expect(["Blade", "Door01", "Lantern_1"].map((name) => height(yard, name))).toEqual([0.5, 0, 0]);
  yard.update(0.75);
  expect(height(yard, "Blade")).toBeCloseTo(0.25);

  yard.useProp("Door", "close");
  const door = yard.root.getObjectByName("Door01") as Object3D;
  expect(yard.playing(door)).toBe(true);
  yard.update(0.5);
  // Collisions ask for the place in the world before the next drawing.
  expect(door.matrixWorld.elements[13]).toBeCloseTo(0.5);
  yard.update(2);
  expect([height(yard, "Door01"), height(yard, "Door02"), yard.playing(door)]).toEqual([1, 1, false]);
  yard.useProp(door);
  yard.update(0.25);
  expect([height(yard, "Door01"), height(yard, "Door02")]).toEqual([0.25, 1]);
  yard.useProp("Nothing", "close");
});

it("repeats a prop's clip when its wrap mode says so", async () => {
  const yard = await loadYard();
  const lantern = yard.root.getObjectByName("Lantern_1") as Object3D;
  expect(lantern.userData["contentName"]).toBe("Lantern 1");
  yard.useProp("Lantern");
  yard.update(5.5);
  expect([lantern.position.y, yard.playing(lantern)]).toEqual([expect.closeTo(0.5), true]);
});

it("hides colliders and frees what it loaded, a moment after it has left", async () => {
  const yard = await loadYard();
  expect(yard.root.getObjectByName("Box")?.visible).toBe(false);
  const freed = vi.fn();
  (yard.root.getObjectByName("Fan") as Mesh).geometry.addEventListener("dispose", freed);
  new Object3D().add(yard.root);
  yard.dispose();
  expect([yard.root.parent, freed.mock.calls.length]).toEqual([null, 0]);
  await new Promise((done) => setTimeout(done, 1));
  expect(freed).toHaveBeenCalledTimes(1);
});

const source = (shader?: string, tint?: number[]) => {
  const material = new MeshStandardMaterial({ name: "m", color: 0x336699, transparent: false });
  material.userData = { shader, tint };
  return convertSceneMaterial(material, new Map());
};

it.each<[string | undefined, object]>([
  [undefined, { transparent: false, alphaTest: 0, depthWrite: true }],
  ["Diffuse", { transparent: false, alphaTest: 0, depthWrite: true }],
  ["AlphaTest-Diffuse", { alphaTest: 0.5, transparent: false }],
  ["TreeSoftOcclusionLeaves", { alphaTest: 0.3, side: DoubleSide }],
  ["Flower", { alphaTest: 0.3, side: DoubleSide }],
  ["Flowers", { alphaTest: 0 }],
  ["AdditiveGlow", { transparent: true, depthWrite: false, blending: AdditiveBlending }],
  ["Alpha-Glass", { transparent: true, depthWrite: false }],
  ["FX/WaterSimple", { transparent: true, depthWrite: false }],
  ["Ocean", { transparent: true, depthWrite: false }],
  ["OceanFloor", { transparent: false, depthWrite: true }],
])("converts the shader %s", (shader, expected) => {
  const material = source(shader);
  expect(material).toBeInstanceOf(MeshLambertMaterial);
  expect(material).toMatchObject({ name: "m", ...expected });
});

it("draws particle cards unlit, at twice their tint", () => {
  const card = source("Particle Add", [0.5, 0.5, 0.5, 0.7]) as MeshBasicMaterial;
  expect([card.color.toArray(), card.opacity, card.blending, card.fog]).toEqual([
    [1, 1, 1],
    1,
    AdditiveBlending,
    false,
  ]);
  expect((source("Particle Add", [0.1, 0.2, 0.3, 0.2]) as MeshBasicMaterial).opacity).toBeCloseTo(0.4);
  expect(source("Particle AddSmooth", [0, 0, 0, 0])).toMatchObject({ opacity: 1, blending: CustomBlending });
});

it("frees what a model owns and leaves what it shares", () => {
  const freed: string[] = [];
  const watch = <T extends { addEventListener(type: "dispose", fn: () => void): void }>(
    name: string,
    thing: T,
  ): T => {
    thing.addEventListener("dispose", () => freed.push(name));
    return thing;
  };
  const tag = new Sprite(
    new SpriteMaterial({ map: watch("tag", new CanvasTexture({} as HTMLCanvasElement)) }),
  );
  const own = new Object3D() as Mesh;
  own.geometry = watch("own", new Sprite().geometry.clone());
  own.userData["ownGeometry"] = true;
  const shared = new Object3D() as Mesh;
  shared.geometry = watch("shared", new Sprite().geometry.clone());
  disposeObjectTree(new Object3D().add(tag, own, shared));
  disposeObjectTree(null);
  expect(freed).toEqual(["tag", "own"]);
});

it("loads a map again whose ground came without a picture", async () => {
  const parser = { getDependency: async () => null };
  const ground = terrainSplatMaterial(parser, { layers: [{ texture: 1 }], alphamaps: [0], size: [9, 1, 9] });
  await expect(ground).rejects.toSatisfy(isRetryableLoadError);
});

it("keeps the fog on plain meshes that share a material with one that has bones", () => {
  const shared = new MeshStandardMaterial();
  const meshes = [
    new Mesh(undefined, shared),
    new SkinnedMesh(undefined, shared),
    new Mesh(undefined, shared),
  ];
  const cache: MaterialCache = new Map();
  for (const mesh of meshes) convertMesh(mesh, cache);
  expect(meshes.map(({ material }) => material.fog)).toEqual([true, false, true]);
  expect(meshes[0]?.material).toBe(meshes[2]?.material);
});
