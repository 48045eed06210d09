// Loads maps and props: a file of the asset server becomes a scene with its materials, props and animations.
import type { AnimationClip, Object3D } from "three";

export interface LoadedScene {
  readonly root: Object3D;
  /** By full name: node, "|", clip. */
  readonly clips: ReadonlyMap<string, AnimationClip>;
  readonly animations: readonly AnimationClip[];
  /** Plays a prop's clip (its default one when none is named); a text means every prop whose name starts so. */
  useProp(nameOrNode: string | Object3D, clip?: string | null): void;
  playing(node: Object3D): boolean;
  update(dt: number): void;
  dispose(): void;
}

export declare function loadMap(assetBase: string, map: string): Promise<LoadedScene>;
export declare function loadSceneFile(assetBase: string, path: string): Promise<LoadedScene>;
export declare function trimClipToModel(clip: AnimationClip, model: Object3D): AnimationClip;
export declare function disposeObjectTree(node: Object3D | null | undefined): void;
