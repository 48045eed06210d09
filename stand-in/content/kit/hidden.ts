// Finds triangles that nobody can see: backs of books on a shelf, chimneys inside roofs, what sticks in the ground.
import { BufferAttribute, BufferGeometry, DoubleSide, Ray, Vector3 } from "three";
import { MeshBVH } from "three-mesh-bvh";
import type { Mesh } from "./mesh";

/** Metres that light must be able to go from a place to make it worth painting. */
const free = 1.2;
/** Looks from a surface: straight up from it, then in two rings: degrees from its normal, and how many. */
const looks = [
  [0, 1],
  [40, 5],
  [72, 8],
].flatMap(([lean, count]) =>
  Array.from({ length: count }, (_, i) => {
    const [a, b] = [(lean * Math.PI) / 180, ((i + lean / 100) / count) * Math.PI * 2];
    return [Math.sin(a) * Math.cos(b), Math.sin(a) * Math.sin(b), Math.cos(a)] as const;
  }),
);
/** Places on a triangle, as shares of its corners. */
const samples = [
  [1 / 3, 1 / 3, 1 / 3], [0.9, 0.05, 0.05], [0.05, 0.9, 0.05], [0.05, 0.05, 0.9],
  [0.48, 0.48, 0.04], [0.48, 0.04, 0.48], [0.04, 0.48, 0.48],
] as const; // biome-ignore format: a table

/** Tells of triangles among all these meshes whether they can be seen. Nothing lies under the ground. */
export function sightAmong(
  meshes: readonly Mesh[],
  isUnderground: (at: Vector3) => boolean,
): (corners: readonly Vector3[]) => boolean {
  const positions = meshes.flatMap((mesh) =>
    mesh.indices.flatMap((v) => mesh.positions.slice(v * 3, v * 3 + 3)),
  );
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(new Float32Array(positions), 3));
  const tree = new MeshBVH(geometry);
  const [side, across, normal, end] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const ray = new Ray();

  return ([a, b, c]) => {
    side.subVectors(b, a);
    normal.subVectors(c, a).crossVectors(side, normal);
    // The samples say little about something as large as a wall.
    if (normal.length() > 6) return true;
    normal.normalize();
    side.normalize();
    across.crossVectors(normal, side);
    return samples.some(([u, v, w]) => {
      ray.origin.set(0, 0, 0).addScaledVector(a, u).addScaledVector(b, v).addScaledVector(c, w);
      ray.origin.addScaledVector(normal, 0.004);
      if (isUnderground(ray.origin)) return false;
      return looks.some(([x, y, z]) => {
        ray.direction
          .set(0, 0, 0)
          .addScaledVector(side, x)
          .addScaledVector(across, y)
          .addScaledVector(normal, z);
        return !isUnderground(ray.at(free, end)) && !tree.raycastFirst(ray, DoubleSide, 0, free);
      });
    });
  };
}

/** The round space that all eyes are in: metres from the map's middle, and the heights of its floor and ceiling. */
export interface Room {
  readonly radius: number;
  readonly low: number;
  readonly high: number;
}

/** Whether a triangle shows its front to any place in the room: backs of far trees and hills never do. */
export function facesRoom({ radius, low, high }: Room, [a, b, c]: readonly Vector3[]): boolean {
  const normal = c.clone().sub(a);
  normal.crossVectors(b.clone().sub(a), normal);
  const { x, y, z } = normal;
  return Math.hypot(x, z) * radius + y * (y > 0 ? high : low) > normal.dot(a);
}
