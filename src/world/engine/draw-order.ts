// The order in which things are drawn: three.js's own, by comparisons that answer in whole numbers. Its own ones
// answer with distances, and each of those is garbage.
import type { WebGLRenderer } from "three";

interface Drawn {
  readonly id: number;
  readonly groupOrder: number;
  readonly renderOrder: number;
  readonly material: { readonly id: number };
  readonly materialVariant: number;
  /** The distance. */
  readonly z: number;
}

/** Solid things by material, so that it changes rarely, and then the nearest first, since they hide others. */
function bySolidOrder(a: Drawn, b: Drawn): number {
  if (a.groupOrder !== b.groupOrder) return a.groupOrder < b.groupOrder ? -1 : 1;
  if (a.renderOrder !== b.renderOrder) return a.renderOrder < b.renderOrder ? -1 : 1;
  if (a.material.id !== b.material.id) return a.material.id - b.material.id;
  if (a.materialVariant !== b.materialVariant) return a.materialVariant - b.materialVariant;
  if (a.z !== b.z) return a.z < b.z ? -1 : 1;
  return a.id - b.id;
}

/** See-through things from the farthest on, since each is laid over what is behind it. */
function bySeeThroughOrder(a: Drawn, b: Drawn): number {
  if (a.groupOrder !== b.groupOrder) return a.groupOrder < b.groupOrder ? -1 : 1;
  if (a.renderOrder !== b.renderOrder) return a.renderOrder < b.renderOrder ? -1 : 1;
  if (a.z !== b.z) return a.z > b.z ? -1 : 1;
  return a.id - b.id;
}

export function sortWithoutGarbage(renderer: WebGLRenderer): void {
  renderer.setOpaqueSort(bySolidOrder);
  renderer.setTransparentSort(bySeeThroughOrder);
}
