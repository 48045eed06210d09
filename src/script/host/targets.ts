// Who stands in the four-sided area that a script strikes.
import type { Vector3 } from "three";
import type { Point } from "../../world/space";
import type { ScriptGameObject } from "./game-object";
import { passesMask, type ScriptObjects } from "./objects";

/** In scene space. The widths are to each side. */
export interface StrikeArea {
  readonly origin: Vector3;
  readonly direction: Vector3;
  readonly nearWidth: number;
  readonly farWidth: number;
  readonly length: number;
  readonly height: number;
}

const bodyRadius = 0.5;
const bodyHeight = 2;

function inStrikeArea(area: StrikeArea, point: Readonly<Point>): boolean {
  const { origin, direction, nearWidth, farWidth, length, height } = area;
  if (point.y > origin.y + height || point.y + bodyHeight < origin.y - height / 2) return false;
  const flat = Math.hypot(direction.x, direction.z) || 1;
  const dx = direction.x / flat;
  const dz = direction.z / flat;
  const farX = origin.x + length * dx;
  const farZ = origin.z + length * dz;
  const gap = Math.hypot(farX - point.x, farZ - point.z);
  if (gap <= bodyRadius) return true;
  // A body reaches towards the far end by its radius.
  const x = point.x + ((farX - point.x) * bodyRadius) / gap;
  const z = point.z + ((farZ - point.z) * bodyRadius) / gap;
  const corners = [
    [origin.x - nearWidth * dz, origin.z + nearWidth * dx],
    [origin.x + nearWidth * dz, origin.z - nearWidth * dx],
    [farX + farWidth * dz, farZ - farWidth * dx],
    [farX - farWidth * dz, farZ + farWidth * dx],
  ];
  const sides = corners.map(([ax, az], i) => {
    const [bx, bz] = corners[(i + 1) % corners.length];
    return (bx - ax) * (z - az) - (bz - az) * (x - ax);
  });
  return sides.every((side) => side >= 0) || sides.every((side) => side <= 0);
}

/** The monsters in the area, and the player last. */
export function recTargets(
  objects: ScriptObjects,
  area: StrikeArea,
  mask: number | null,
): ScriptGameObject[] {
  const reach = area.length + Math.max(area.nearWidth, area.farWidth) + 2;
  return [...objects.around(area.origin, reach, mask), objects.playerGO].filter((go) => {
    const body = go.monster ?? go.player;
    return body && passesMask(go, mask) && inStrikeArea(area, body.pos);
  });
}
