// What the mole shoots and throws: shells, grenades, missiles, fire and dynamite.

import { MathUtils, type Vector3 } from "three";
import { percentOf } from "../../../core/numbers";
import type { CastContext, Foe, SkillFn } from "../../hero-api";
import { upAxis } from "../../space/directions";
import { flatDist } from "../../space/shapes";
import {
  beats,
  bodyKinds,
  bonus,
  hitFxAt,
  laterHere,
  passiveRunLength,
  pointAhead,
  randInt,
  strike,
} from "../common";
import { type At, blastRadius, blastTier, burns, falloff, knockFriends } from "./blasts";
import { passives } from "./passives";

/** It fires two shells, each a quarter weaker. */
const twinBarrel = "w_mol59";

/**
 * Gives a world point. When the weapon has no fire point, a spot 1 m up and 0.6 m ahead of him
 * stands in for it.
 */
const moleMuzzle = (c: CastContext): Vector3 =>
  c.weaponPoint("firePoint") ?? c.local(0.2, 1, 0.6).add(c.pos());

/** Positive degrees turn to the left. */
const turned = (dir: Vector3, degrees: number): Vector3 =>
  dir.applyAxisAngle(upAxis, MathUtils.degToRad(degrees));

interface Throw {
  readonly fx: string;
  /**
   * Metres a second. The same number serves to find the throwing direction and to scale it.
   */
  readonly speed: number;
  readonly high?: boolean;
  /** Seconds, before reach. */
  readonly life: number;
}

function lobTo(
  c: CastContext,
  spot: At,
  { fx, speed, high, life }: Throw,
  onHit: (point: Vector3, struck: Foe | null) => void,
): void {
  // The arc from throwDir holds for one speed only, so the velocity must be scaled by the same
  // speed, or the shell misses the spot.
  const from = moleMuzzle(c);
  c.lob({
    fx,
    from,
    vel: c.throwDir(from, spot, speed, high).multiplyScalar(speed),
    life: life * c.rm,
    onHit,
  });
}

// The normal attack ---------------------------------------------------------------------------------------

function shellBurst(c: CastContext, point: At, twin: boolean): void {
  // An attack of 200 gives 100, or 120 with heavyShells, and a twin shell three quarters of that.
  // The crit is taken once for the burst, so its foes share the result.
  const { rm } = c;
  const heavy = bonus(c, passives.heavyShells);
  const radius = blastRadius(c);
  const dmg = c.crit(Math.floor((twin ? 0.75 : 1) * Math.trunc(percentOf(c.s.atk, 50 + 10 * heavy))));
  hitFxAt(c, "nAttack", point);
  strike(c, c.area(radius * rm, 4, point), {
    // With rm at 1, a foe halfway out takes 0.75 of the damage, or 0.875 with heavyShells.
    dmg: (foe) => Math.floor(dmg * (1 - (heavy ? 0.25 : 0.5) * (foe.pos.distanceTo(point) / radius) * rm)),
    ko: 1,
    code: 1,
    force: (foe) => c.away3(foe, 0.3, point),
    procs: true,
    sp: 1,
  });
}

const shell =
  (release: number): SkillFn =>
  (c) => {
    // The line of fire is fixed as the move begins and laid onto the muzzle at release, so a foe
    // who walks off in between is not followed.
    const centre = c.aimAt(c.target);
    const aim = centre.clone().sub(c.pos());
    // He does not shoot at his own feet.
    const way = aim.length() < 3 ? c.away({ pos: centre }, 2) : aim;
    if (c.target) c.face(c.target);
    c.at(release, () => {
      const twin = c.weapon === twinBarrel;
      // Side 0 means no offset and no turn. The twin shells start 0.6 m apart and part by 18
      // degrees.
      for (const side of twin ? [-1, 1] : [0]) {
        const from = c.local(0.3 * side, 0, 0).add(moleMuzzle(c));
        // However high he holds his gun, or his bare hands, the shell comes down to small foes.
        const spot = way.clone().add(from).setY(centre.y);
        const vel = turned(c.throwDir(from, spot, 15), -9 * side).multiplyScalar(15);
        c.lob({
          fx: "nAttack_fire",
          from,
          vel,
          life: 10 * c.rm,
          // The burst keeps the twin value from release, so a change of weapon during the flight
          // does not alter the damage.
          onHit: (point) => shellBurst(c, point, twin),
        });
      }
    });
  };

export const moleAttacks = { nAttack1: shell(0.3), nAttack2: shell(0.22) };

// Skills --------------------------------------------------------------------------------------------------

/** Whoever a shell has struck is in its blast, also when it came down on his head high above. */
function blast(c: CastContext, radius: number, point: At, struck: Foe | null): Foe[] {
  // The struck foe is added only when the area did not find him, so he is not hit twice.
  const near = c.area(radius, 4, point);
  return struck && !near.includes(struck) ? [struck, ...near] : near;
}

const mortarShot: SkillFn = (c) => {
  if (!c.target) return;
  // The spot is a copy and the radius is read once: all shells of the cast fall where the target
  // stood at its start.
  const [spot, radius] = [c.target.pos.clone(), blastRadius(c)];
  const burst = (point: At, struck: Foe | null): void => {
    // A shell can strike a head far above the feet from which distance is measured. With a radius
    // of 4 and feet 6 m off, the struck foe counts as 4 m away, not 6.
    const distance = (foe: Foe): number =>
      Math.min(foe.pos.distanceTo(point), foe === struck ? radius : Number.POSITIVE_INFINITY);
    hitFxAt(c, "mortarShot", point);
    // The share is rounded down before a structure doubles it: 10.7 becomes 10 and then 20, not
    // 21.
    strike(c, blast(c, radius, point, struck), {
      dmg: (foe) =>
        Math.floor(falloff(distance(foe), radius) * (0.5 * c.s.atk + c.tal(15))) *
        (c.raceOf(foe) === bodyKinds.structure ? 2 : 1),
      ko: 1,
      code: 1,
      force: (foe) => c.away3(foe, 0.3, point),
      sp: 1,
    });
  };
  // At level 3 seven shells follow, from 0.3 s to 1.5 s in steps of 0.2 s.
  c.face(c.target);
  for (const time of beats(0.3, 0.2, 2 * c.sLv + 1))
    c.at(time, () => lobTo(c, spot, { fx: "mortarShot_fire", speed: 20, high: true, life: 5 }, burst));
};

/** Its level only says how far it is thrown. */
const tnt: SkillFn = (c) =>
  c.at(0.5, () => {
    const { rm, sLv } = c;
    const [ahead, radius] = [pointAhead(c, 8 * sLv), blastRadius(c)];
    // Where no ground is found, the point ahead itself is used.
    const spot = c.ground(ahead) ?? ahead;
    const tier = 1 + passiveRunLength(c, passives.dynamite);
    const talent = Math.trunc(20 + 10 * tier + bonus(c, passives.superTnt) * (0.1 * sLv + 0.1) * c.level);
    // Two dynamite passives in a row make tier 3, so the talent is 50 and the code 223. With
    // superTnt at skill level 2 and hero level 50, 15 more make it 65. Distance is taken flat, so
    // a foe's height does not lessen his share.
    strike(c, c.area(radius * rm, 3 * rm, spot), {
      dmg: (foe) => Math.trunc(falloff(flatDist(foe.pos, spot), radius) * c.tal(talent)),
      ko: 5,
      code: 220 + tier,
      force: (foe) => c.away3(foe, 2, spot),
      sp: 1,
    });
  });

const stunGrenade: SkillFn = (c) => {
  // The passive counts as one more level, for foes and friends alike: level 3 then knocks foes
  // with 40, and friends with 40, or 20 when the shells are smart.
  const level = c.sLv + bonus(c, passives.heavyStun);
  const smart = c.has(passives.smartShells);
  if (c.target) c.face(c.target);
  const spot = c.target?.pos.clone() ?? pointAhead(c, 12);
  const burst = (centre: At): void => {
    const radius = 6 * c.rm;
    hitFxAt(c, "stunGrenade", centre);
    for (const foe of c.area(radius, 4, centre)) {
      // The blow itself deals no damage. Only smart shells hurt, through the effect that follows.
      c.hit(foe, 0, 10 * level, 242 + level);
      if (smart) c.effect(foe, 30);
    }
    knockFriends(c, { centre, radius, height: 4 }, (smart ? 5 : 10) * level);
  };
  c.at(0.6, () => lobTo(c, spot, { fx: "stunGrenade", speed: 15, life: 3 }, burst));
};

/** By level: the first missile's angle to the right, and the step to the next. */
// biome-ignore format: a table
const missileFans = [[0, 0], [-60, 120], [-60, 120], [-45, 90], [0, 36]] as const;

const missile: SkillFn = (c) => {
  const [first, step] = missileFans[c.sLv - 1] ?? missileFans[0];
  // Level 2 gives -60 and 60, level 4 gives -45, 45, 135 and 225. A level outside the table takes
  // the first row.
  const angles = beats(first, step, c.sLv);
  const onHit = (point: At, body: Foe | null, dir: At): void => {
    hitFxAt(c, "missile", point);
    // Without a body there is only the flash. The direction is cloned because setLength would
    // change the vector that was handed in.
    if (body) c.defHit(body, c.tal(30), 3, c.forceAdj(dir.clone().setLength(0.3)));
  };
  c.at(0.1, () => {
    for (const angle of angles)
      c.fxAt("missileBase", c.pos(), [270, 270 - MathUtils.radToDeg(c.yaw()) + angle, 0], true);
  });
  c.at(0.6, () => {
    // Foes are looked up once, at launch. Each missile draws its own, so several may chase the
    // same one, and with nobody near it has nothing to home on.
    const foes = c.area(32, 10);
    for (const angle of angles) {
      // The table counts to the right and turned() to the left, hence the minus.
      const dir = turned(c.ahead(1, 0.3), -angle).normalize();
      // The order matters: multiplyScalar changes dir itself, so the starting point must be worked
      // out before the velocity, or the missile would start 8 m away.
      c.lob({
        fx: "missile_fire",
        from: dir.clone().add(c.pos()),
        vel: dir.multiplyScalar(8),
        gravity: false,
        life: 5 * c.rm,
        home: foes[randInt(c, foes.length)],
        onHit,
        onEnd: (pos) => hitFxAt(c, "missile", pos),
      });
    }
  });
};

/** Metres from the target, by the compass. */
// biome-ignore format: a table
const napalmSpots = [[0, 0], [-5, 5], [-5, -5], [5, 5], [5, -5]] as const;

const napalm: SkillFn = (c) => {
  if (!c.target) return;
  const centre = c.target.pos.clone();
  // Runs once for each bomb that lands. Foes are looked up anew at every beat, so one who walks in
  // later burns and one who has left does not. Staying from the landing to 2.5 s means one burn of
  // 30 and five of 5.
  const spread = (point: At): void => {
    const burn = (talent: number): void => {
      for (const foe of c.area(blastRadius(c), 4, point)) if (burns(c, foe)) c.raw(foe, c.tal(talent));
    };
    hitFxAt(c, "napalm", point);
    burn(30);
    for (const time of beats(0.5, 0.5, 5)) laterHere(c, time, () => burn(5));
  };
  c.face(c.target);
  // The centre is cloned for each bomb, as add would otherwise shift it from one spot to the next.
  c.at(0.3, () => {
    c.fxAt("napalm_ring", moleMuzzle(c), "f", true);
    for (const [x, z] of napalmSpots)
      lobTo(c, centre.clone().add({ x, y: 0, z }), { fx: "napalm", speed: 20, high: true, life: 5 }, spread);
  });
};

const grenadeCluster: SkillFn = (c) =>
  c.at(0.5, () => {
    // Only every second tier widens it: tiers 0 and 1 give 4 m, tiers 2 and 3 give 5 m.
    const radius = Math.trunc(4 + 0.5 * blastTier(c));
    const onHit = (point: At): void => {
      // One share rules both damage and push, so foes farther out are also thrown less.
      const share = (foe: Foe): number => falloff(foe.pos.distanceTo(point), radius);
      hitFxAt(c, "grenadeCluster", point);
      strike(c, c.area(radius, 3, point), {
        dmg: (foe) => Math.floor(share(foe) * (c.s.atk + c.tal(30))),
        ko: 10,
        code: 342,
        force: (foe) => c.away3(foe, share(foe), point),
      });
    };
    for (const angle of beats(0, 45, 8)) {
      // Each of the eight gets its own random rise, from 0.3 to 0.9 for every metre ahead, so they
      // land at different distances.
      const dir = turned(c.ahead(1, 0.1 * (3 + randInt(c, 7))), angle).normalize();
      const from = c.local(0, 1, 0.5).add(c.pos()).addScaledVector(dir, 0.5);
      c.lob({ fx: "grenadeCluster_fire", from, vel: dir.multiplyScalar(6), life: 5 * c.rm, onHit });
    }
  });

export const shellSkills = { mortarShot, tnt, stunGrenade, missile, napalm, grenadeCluster };
