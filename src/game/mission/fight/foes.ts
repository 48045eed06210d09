// Which foe players a blow, a shape or an aim can reach.
import { isMonster, type Mate, type MonsterRecord } from "../../../combat/bodies";
import { flatDist, inTrapezoid, playerRadius } from "../../../combat/space/shapes";
import type { Point } from "../../../world/space";
import type { FoesView, MatesView, SidesView } from "../views";

/** Somebody this near is in front from any side. */
const touching = 0.8;
/** The cosine of the widest angle that still is in front. */
const frontCone = 0.35;

export interface FoesOptions {
  readonly mates: Pick<MatesView, "all">;
  readonly sides: Pick<SidesView, "isFoe">;
  readonly player: { readonly pos: Readonly<Point>; readonly yaw: number };
  bodyRadius(monster: MonsterRecord): number;
}

export function makeFoes({ mates, sides, player, bodyRadius }: FoesOptions): FoesView {
  function isAhead({ pos }: Mate, distance: number): boolean {
    const along =
      (pos.x - player.pos.x) * Math.sin(player.yaw) + (pos.z - player.pos.z) * Math.cos(player.yaw);
    return distance < touching || along / distance > frontCone;
  }

  function foePlayers(range: number, front = false, includeDown = false): Mate[] {
    return mates.all.filter((mate) => {
      const out = mate.ko && (!includeDown || typeof mate.deadAt === "number");
      if (out || mate.benched || !sides.isFoe(mate)) return false;
      const distance = flatDist(mate.pos, player.pos);
      return distance < range && (!front || isAhead(mate, distance));
    });
  }

  return {
    foePlayers,
    rectPlayers(start, yaw, near, far, length, height, includeDown = false) {
      const shape = { start, yaw, near, far, length, height };
      return foePlayers(Number.POSITIVE_INFINITY, false, includeDown).filter(({ pos }) =>
        inTrapezoid(pos, shape, playerRadius),
      );
    },
    gapToPlayer: (body) =>
      Math.max(0, flatDist(body.pos, player.pos) - (isMonster(body) ? bodyRadius(body) : 0)),
  };
}
