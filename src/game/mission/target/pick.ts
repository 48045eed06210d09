// Which body lies under a point of the page, and whether a point of the world is on the screen.

import { Box3, type Camera, type Object3D, Raycaster, Vector2, Vector3 } from "three";
import { isMonster, type Mate, type MonsterRecord } from "../../../combat/bodies";
import type { CollisionWorld } from "../../../world/collision/collision";
import type { Point } from "../../../world/space";

type Pickable = Mate | MonsterRecord;

export interface PickView {
  readonly canvas: HTMLElement;
  readonly camera: Camera;
}

const caster = new Raycaster();
const onView = new Vector2();
const point = new Vector3();
const box = new Box3();

/** Whether the point so far above a place is in the picture. */
export function isOnScreen(camera: Camera, { x, y, z }: Readonly<Point>, above: number): boolean {
  point.set(x, y + above, z).project(camera);
  return Math.max(Math.abs(point.x), Math.abs(point.y), Math.abs(point.z)) <= 1;
}

/** The body that the point shows; else, for a finger, the one whose middle is nearest within `near` pixels. */
export function pickBody(
  { canvas, camera }: PickView,
  bodies: Iterable<Pickable>,
  x: number,
  y: number,
  near: number,
): Pickable | null {
  const byRoot = new Map<Object3D, Pickable>();
  for (const body of bodies) {
    const root = isMonster(body) ? (body.dead ? null : body.root) : body.avatar?.root;
    if (root?.visible) byRoot.set(root, body);
  }
  const { left, top, width, height } = canvas.getBoundingClientRect();
  caster.setFromCamera(onView.set(((x - left) / width) * 2 - 1, 1 - ((y - top) / height) * 2), camera);
  const [hit] = caster.intersectObjects([...byRoot.keys()], true);
  for (let node: Object3D | null = hit?.object ?? null; node; node = node.parent) {
    const body = byRoot.get(node);
    if (body) return body;
  }

  let nearest: Pickable | null = null;
  let least = near;
  for (const [root, body] of near > 0 ? byRoot : []) {
    if ((isMonster(body) && (body.hidden || body.untargetable)) || box.setFromObject(root).isEmpty())
      continue;
    if (Math.abs(box.getCenter(point).project(camera).z) > 1) continue;
    const distance = Math.hypot(
      left + ((point.x + 1) / 2) * width - x,
      top + ((1 - point.y) / 2) * height - y,
    );
    if (distance >= least) continue;
    least = distance;
    nearest = body;
  }
  return nearest;
}

/** What a point of the page aims at: a monster's chest, else the map. */
export function aimUnder(
  view: PickView,
  monsters: Iterable<MonsterRecord>,
  nav: CollisionWorld,
  x: number,
  y: number,
): Vector3 | null {
  const monster = pickBody(view, monsters, x, y, 0);
  return monster ? new Vector3(0, 1, 0).add(monster.pos) : (nav.pick(caster)?.point.clone() ?? null);
}
