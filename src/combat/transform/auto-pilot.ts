// The swimmer's own auto-hunt: it follows the marked path to a march, fetches tridents, and throws them.
import { Vector3 } from "three";
import { flatDirectionTo } from "../space/directions";
import type { BodyContext } from "./context";
import { tridentFlight } from "./flying";
import { mostTridents, type Swimmer } from "./swim";
import type { March } from "./types";

const pathMarkers = 16;
/** Where it waits while there is no march. */
const waitingMarker = 13;
const throwRange = 30;

/** Gives a function that answers with the next goal, and may throw a trident. */
export function autoPilot({ host }: BodyContext, swimmer: Swimmer): () => Vector3 | null {
  const { pos } = host.player;
  const away = (point: Readonly<Vector3>): number => point.distanceTo(pos);
  let path: (Vector3 | null)[] | null = null;

  function along(markers: readonly (Vector3 | null)[], march: March | undefined): Vector3 | null {
    const distances = markers.map((marker) => (marker ? away(marker) : Number.POSITIVE_INFINITY));
    const near = markers.some(Boolean) ? distances.indexOf(Math.min(...distances)) : -1;
    if (march && (near < 0 || Math.abs(march.pathIndex - near) <= 1)) return march.pos;
    const first = march ? near + Math.sign(march.pathIndex - near) : waitingMarker;
    const onward = first < near ? markers.slice(0, first + 1).reverse() : markers.slice(first);
    return onward.find(Boolean) ?? null;
  }

  /** It leads the march by the time that the trident takes. */
  function shoot({ pos: at, heading, speed }: March): void {
    const aim = at.clone();
    if (heading)
      aim.addScaledVector(
        flatDirectionTo(at, { ...heading, y: 0 }, 0),
        (speed * away(at)) / tridentFlight.speed,
      );
    if (swimmer.facing.angleTo(new Vector3().subVectors(aim, pos)) < 0.6) swimmer.fire(aim);
  }

  return () => {
    const script = host.getScript();
    if (!script) return null;
    path ??= Array.from({ length: pathMarkers }, (_, i) => script.marker(`Path${i}`));
    const ammo = script.tridents() ?? mostTridents;
    const marches = script.marches().sort((a, b) => b.pathIndex - a.pathIndex || away(a.pos) - away(b.pos));
    // Each of the party chases another one.
    const party = host.party();
    const place = party.filter((actor) => actor < party[0]).length;
    const [pickUp] = script.pickUps().sort((a, b) => away(a) - away(b));
    const fetches = pickUp && (ammo === 0 || (ammo < 8 && away(pickUp) < 40));
    const prey = marches.find((march) => away(march.pos) < throwRange);
    if (prey && ammo > 0) shoot(prey);
    return fetches ? pickUp : along(path, marches[place % marches.length]);
  };
}
