// How the use of a special item is told to the other players, and read by them.
import type { Vector3 } from "three";
import { config } from "../../core/config";
import { numberOr } from "../../core/read";
import { keys } from "../../net/codes";
import type { GameSession } from "../../net/session/session";
import type { Payload } from "../../world/remotes/remote-events";
import { contentPoint, wirePoint } from "../../world/space";

export interface SpecialItemAction {
  readonly id: number;
  readonly pos: Vector3;
  readonly dir: Vector3;
  readonly extra: readonly (number | null)[];
}

export function sendItemAction(
  session: Pick<GameSession, "itemAction">,
  id: number,
  position: Readonly<Vector3>,
  direction: Readonly<Vector3>,
  extra: readonly number[] = [],
): void {
  const mirrored = ({ x, y, z }: Readonly<Vector3>): Vector3 => contentPoint(x, y, z);
  session.itemAction(id, mirrored(position), mirrored(direction), extra);
}

export function readItemAction(action: Payload): SpecialItemAction {
  const { act } = keys;
  const read = (key: number): number => numberOr(action.get(key));
  const dir = contentPoint(read(act.directionX), read(act.directionY), read(act.directionZ));
  return {
    id: read(act.target),
    pos: wirePoint(read(act.x), read(act.y), read(act.z)),
    dir: dir.divideScalar(config.facingScale),
    extra: [act.first, act.second].map((key) => (action.has(key) ? read(key) : null)),
  };
}
