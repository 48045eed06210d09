// The shared loader of binary glTF files: maps, heroes, pets, mounts, monsters.
import { type GLTF, GLTFLoader } from "three/addons/loaders/GLTFLoader.js";

export type { GLTF };

const loader = new GLTFLoader();

/** Every call reads the file anew; whoever shows a model often keeps the result and copies it. */
export const loadGltf = (url: string): Promise<GLTF> => loader.loadAsync(url);
