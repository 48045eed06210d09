// The monkey's earth: stones that pin and crush, a pulse that his summon feeds, and a volcano that spares no friend.
import type { Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import type { CastContext, SkillFn } from "../../hero-api";
import {
  beats,
  bonus,
  hitFxAt,
  laterHere,
  lives,
  passiveTier,
  pointAhead,
  speedBlur,
  strike,
} from "../common";
import { memoryOf } from "./memory";
import { passives } from "./passives";

/** Metres ahead at which a volcano without a target stands. */
export const volcanoDistance = 20;
/**
 * Seconds. It is both the wait for the second stone and the shortest lock for which one falls.
 */
const secondStoneAfter = 3;

export const groundLock: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target, sLv } = c;
    if (!lives(target)) return;
    const second = bonus(c, passives.secondStone);
    const time = c.debuff(3 + passiveTier(c, passives.stoneShield), target);
    // The lock is laid before the hit and does not depend on it. With the second stone its level
    // is two higher: 3 becomes 5.
    c.status(target, "groundLock", sLv + 2 * second, time);
    // Only a blow that does damage gives sp and shows the hit. The second stone below comes either
    // way.
    if (c.hit(target, c.tal(8 * sLv + 12), 1, 300 + sLv, c.up(0.5)) > 0) {
      c.sp(1);
      void c.fxAt("groundLock_hit", target.pos);
    }
    // c.debuff sets the final time. If that is 2.5 s the foe is free before the stone could fall,
    // so none is sent.
    if (!second || time < secondStoneAfter) return;
    laterHere(c, secondStoneAfter, () => {
      if (!lives(target)) return;
      void c.fxAt("secondStone", target.pos);
      strike(c, c.area(0.5, 1, target.pos), { dmg: () => c.tal(48), ko: 10, code: 403, force: c.up(0.5) });
    });
  });

export const stoneHammer: SkillFn = (c) =>
  c.at(0.4, () => {
    const { target, sLv } = c;
    if (!lives(target)) return;
    // A copy, so the stone falls where the target stood a second earlier and he can step out of
    // it.
    const spot = target.pos.clone();
    const great = bonus(c, passives.stoneSentinel);
    laterHere(c, 1, () => {
      c.shake(0.2 + 0.2 * sLv);
      // At level 3 with stoneSentinel: 2.5 m radius, tal(125) and a knock of 50.
      strike(c, c.area(1 + 0.5 * sLv, 6, spot), {
        dmg: () => c.tal(25 * sLv + 20 + 30 * great),
        ko: 10 * (sLv + 1 + great),
        code: 340 + sLv,
        sp: 1,
      });
    });
  });

/** Five rings, each wider than the last: who stands in the middle is in all of them. */
function pulseBurst(c: CastContext, point: Vector3, dmg: number): void {
  c.shake(3);
  hitFxAt(c, "earthPulse", point);
  // The radii go from 1 to 5 m, 0.2 s apart. Someone standing 3.5 m off is reached by the last two
  // rings only, if the pull does not bring him further in.
  for (const [ring, time] of beats(0, 0.2, 5).entries())
    laterHere(c, time, () =>
      strike(c, c.area(ring + 1, 6, point), {
        dmg,
        ko: 10,
        code: 334,
        // The minus draws foes towards the middle.
        force: (foe) => c.away3(foe, -1, point),
      }),
    );
}

export const earthPulse: SkillFn = (c) => {
  const summon = c.ownSummon();
  // The summon's health must be read before it is dropped on the next line. 1000 health gives 350,
  // and 6000 would give 2100 but is held at 1999. Without a summon it is 250.
  const dmg = summon ? Math.floor(clamp((35 * summon.hp) / 100, 1, 1999)) : 250;
  c.dropSummon();
  // The summon is gone at once, but the pulse flies only after 5 s.
  c.at(5, () => {
    speedBlur(c, 6, 4, [0.1, 0, 0, 0.1]);
    c.fly({
      from: c.local(0, 1, 5).add(c.pos()),
      vel: c.ahead(15),
      life: 3,
      onGround: (point) => pulseBurst(c, point, dmg),
      onTouch(_, point) {
        pulseBurst(c, point, dmg);
        return false;
      },
    });
  });
};

export const volcanicEruption: SkillFn = (c) => {
  const memory = memoryOf(c);
  // A stored spot is good for one cast. It is cleared right away, so the next cast without a new
  // one goes straight ahead.
  const spot = memory.volcano ?? pointAhead(c, volcanoDistance);
  memory.volcano = null;
  // The 22 blows that follow run from 0.8 s to 11.3 s, and each looks up its victims anew.
  c.at(0.3, () => void c.fxAt("volcanicEruption", spot, null, true));
  for (const time of beats(0.8, 0.5, 22))
    c.at(time, () => {
      const victims = [...c.area(12, 6, spot), ...c.alliesNear(12, spot)];
      // Squares are compared: 900 is 30 m squared, so beyond 30 m nothing shakes. At 29 m the
      // shake is 0.59, and from 28 m inwards it is full.
      const nearness = 900 - c.pos().distanceToSquared(spot);
      strike(c, victims, { dmg: c.tal(99), ko: 1, code: 344, force: c.up(0.2) });
      if (nearness > 0) c.shake(clamp(0.01 * nearness, 0.3, 1));
    });
};
