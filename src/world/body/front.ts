// Bodies look along their +z, nodes and effects along their -z. Whatever hangs on a body hangs on its front, which looks
// as nodes do.
import { Object3D, Quaternion } from "three";

const halfTurn: Readonly<Quaternion> = new Quaternion(0, 1, 0, 0);

const fronts = new WeakMap<Object3D, Object3D>();

/** Made when something first hangs on the body. */
export function frontOf(body: Object3D): Object3D {
  let front = fronts.get(body);
  if (!front) {
    front = new Object3D();
    front.quaternion.copy(halfTurn);
    fronts.set(body, front);
  }
  // Whoever dresses a body anew may take everything off it.
  if (front.parent !== body) body.add(front);
  return front;
}

/** The rotation of a node that looks where a body of this rotation looks, and the other way round. */
export const nodeFacing = (rotation: Readonly<Quaternion>, out = new Quaternion()): Quaternion =>
  out.copy(rotation).multiply(halfTurn);
