// The swimmer's tridents: what they are aimed at, and their flight.
import { Box3, Line3, type Ray, Vector3 } from "three";
import { flatDirectionTo, forward, raised } from "../space/directions";
import { wallRay } from "../space/rays";
import type { BodyContext } from "./context";
import { fly, tridentFlight } from "./flying";
import { flyingOf } from "./projectiles";
import type { March } from "./types";

const path = new Line3();
const bounds = new Box3();
const point = new Vector3();

const marchesOf = ({ host }: BodyContext): March[] => host.getScript()?.marches() ?? [];

/** The nearest march ahead, else straight on. */
function aimAhead(c: BodyContext, origin: Readonly<Vector3>): Vector3 {
  const ahead = forward(c.yaw);
  const away = ({ pos }: March): number => pos.distanceTo(origin);
  const [nearest] = marchesOf(c)
    .filter((march) => away(march) < 60 && flatDirectionTo(origin, march.pos, c.yaw).dot(ahead) > 0.7)
    .sort((a, b) => away(a) - away(b));
  return nearest ? raised(nearest.pos, 1) : ahead.multiplyScalar(30).add(origin);
}

/** Where a click's ray meets a march or the map; else a point far along it. */
export function pointUnder(c: BodyContext, ray: Ray): Vector3 {
  const far = 120;
  const hits = marchesOf(c).map(({ node }) => ray.intersectBox(bounds.setFromObject(node), new Vector3()));
  const [first] = [...hits, wallRay(c.host.getNav(), ray.origin, ray.direction, far)?.point]
    .filter((hit): hit is Vector3 => !!hit && hit.distanceTo(ray.origin) <= far)
    .sort((a, b) => a.distanceTo(ray.origin) - b.distanceTo(ray.origin));
  return first ?? ray.at(60, new Vector3());
}

/** Where the path is nearest to a march that it touches. */
function touches({ node }: March): boolean {
  bounds.setFromObject(node).expandByScalar(0.3);
  return bounds.containsPoint(path.closestPointToPoint(bounds.getCenter(point), true, point));
}

export function throwTrident(c: BodyContext, at: Readonly<Vector3> | null): void {
  const { host } = c;
  const origin = raised(host.player.pos, 1);
  const aim = at ?? aimAhead(c, origin);
  const dir = new Vector3().subVectors(aim, origin).normalize();
  const from = origin.add(dir);
  host.sendAction("nAttack_fire", null, 1, [from, aim]);
  fly(flyingOf(c), "nAttack_fire", from, ({ pos }, dt, flown) => {
    const step = tridentFlight.speed * dt;
    const wall = wallRay(host.getNav(), pos, dir, step);
    path.start.copy(pos);
    path.end.copy(pos.addScaledVector(dir, wall?.d ?? step));
    if (marchesOf(c).some(touches)) pos.copy(point);
    else if (!wall) return flown < tridentFlight.life;
    host.getScript()?.hitAround(pos);
    c.fxAt("nAttack_hit", [pos]);
    return false;
  }).aim(dir);
}
