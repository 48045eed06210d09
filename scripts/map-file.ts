// Reads a finished map outside a browser, as the page would build it but without its pictures.
import { readFileSync } from "node:fs";
import { type Object3D, Texture } from "three";
import { GLTFLoader } from "three/addons/loaders/GLTFLoader.js";
import { convertSceneGltf } from "../src/world/scene/scene";

export async function readMapFile(name: string): Promise<Object3D> {
  // The loader asks for the page's window when a file has pictures; nobody looks at them here.
  Object.assign(globalThis, { self: globalThis });
  const file = readFileSync(`out/assets/maps/${name}.glb`);
  const errors = console.error;
  console.error = () => {};
  const gltf = await new GLTFLoader().parseAsync(new Uint8Array(file).buffer, "");
  console.error = errors;
  Object.assign(gltf.parser, { getDependency: async () => new Texture() });
  return (await convertSceneGltf(gltf)).root;
}
