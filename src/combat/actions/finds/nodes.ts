// The nodes of a map that can be found: looking them up, showing them, and being near them.
import { type Object3D, Vector3 } from "three";
import { nodeName } from "../../../world/scene/node-names";
import type { FindContext, FindGround } from "./types";

const reach = 2;

/** Each node whose name the table has, with that name's row. */
export function nodesNamed<Row>({ map }: FindGround, table: ReadonlyMap<string, Row>): [Object3D, Row][] {
  const found: [Object3D, Row][] = [];
  map.root.traverse((node) => {
    const row = table.get(nodeName(node));
    if (row !== undefined) found.push([node, row]);
  });
  return found;
}

/** What can't be seen must not stand in the way either. */
export function setPresent({ nav }: FindGround, node: Object3D, present: boolean): void {
  node.visible = present;
  nav.setSolid(node, present);
}

const place = new Vector3();

/** Where the node is, when the player can reach it. The vector is used again. */
export function withinReach({ player, playing }: FindContext, node: Object3D): Readonly<Vector3> | null {
  const isNear = place.setFromMatrixPosition(node.matrixWorld).distanceToSquared(player.pos) < reach * reach;
  return isNear && playing() ? place : null;
}

export const placeOf = (node: Object3D): Vector3 => node.getWorldPosition(new Vector3());

/** Its +z axis in the scene. */
export const facingOf = (node: Object3D): Vector3 => node.getWorldDirection(new Vector3());
