// What the mole lays on the ground to wait for a foe: mines and the flame trap. They stay behind with their stage.
import { clamp } from "../../../core/numbers";
import type { CastContext, Foe, PlacedEffect, SkillFn } from "../../hero-api";
import { beats, bonus, hitFxAt, laterHere, pointAhead, sameStage, strike } from "../common";
import { type At, blastRadius, burns, friendsIn, heroIn, knockFriends, unwary } from "./blasts";
import { passives } from "./passives";

/**
 * How long a trap lives, and whether it needs its owner alive.
 */
interface Watch {
  /** Seconds until it is armed, and for how long it waits then. */
  readonly arming: number;
  readonly life: number;
  /** It goes when its owner dies. */
  readonly mortal: boolean;
}

/** Springs once, when a foe comes within 4 m. */
function watch(
  c: CastContext,
  trap: PlacedEffect,
  { arming, life, mortal }: Watch,
  spring: () => void,
): void {
  // Time runs from this call, so watch must be called at the moment the trap is placed.
  const [armed, here] = [c.now() + arming, sameStage(c)];
  c.every(() => {
    // The end is tested before the spring, so a trap whose time is up does not go off, even with a
    // foe beside it. Returning false stops the watch.
    if (trap.gone || !here() || c.now() >= armed + life || (mortal && c.hp <= 0)) {
      trap.remove();
      return false;
    }
    if (c.now() < armed || c.area(4, 4, trap.at).length === 0) return true;
    // The watch ends here without removing the trap. That is left to the spring callback, which
    // still needs it on the ground.
    spring();
    return false;
  });
}

interface Mine {
  readonly name: string;
  /** Without and with the passive. */
  readonly cooldowns: readonly [number, number];
  readonly mortal: boolean;
  /**
   * Asked once when the mine is laid, so later changes to the hero do not stretch or shorten it.
   */
  life(c: CastContext): number;
  /**
   * Gets the foes already picked by radius and by unwary().
   */
  burst(c: CastContext, spot: At, foes: readonly Foe[]): void;
}

/**
 * Rounded down: 50 becomes 62.
 */
const heavier = (c: CastContext, amount: number): number =>
  c.has(passives.heavyMines) ? Math.floor(1.25 * amount) : amount;

const layMine =
  ({ name, cooldowns, mortal, life: lifeOf, burst }: Mine): SkillFn =>
  (c) => {
    const spot = pointAhead(c, 0.5);
    const explode = (): void => {
      // Foes are picked at the explosion, half a second after the trigger. One who runs out in
      // time escapes, and one who runs in is hit.
      const foes = c.area(blastRadius(c), 4, spot).filter((foe) => unwary(c, foe));
      hitFxAt(c, name, spot);
      burst(c, spot, foes);
      if (!c.has(passives.smartShells)) return;
      hitFxAt(c, "smartShell", spot);
      for (const foe of foes) c.effect(foe, 30);
    };
    // The bonus serves as index into the pair, so it must be 0 or 1.
    c.cooldown(name, c.agi(cooldowns[bonus(c, passives.heavyMines)]));
    c.at(0.3, () => {
      // The effect stays for life plus the 0.3 s of arming, which is just when the watch gives up.
      const life = lifeOf(c);
      const placed = c.place(`${name}${c.sLv}`, spot, { abs: [270, 90, 0], life: life + 0.3 });
      watch(c, placed, { arming: 0.3, life, mortal }, () =>
        laterHere(c, 0.5, () => {
          placed.remove();
          explode();
        }),
      );
    });
  };

const mine = layMine({
  name: "mine",
  cooldowns: [15, 8],
  mortal: true,
  life: (c) => c.cha(60),
  // At level 3 the base is tal(40), and heavyMines raises the result by a quarter.
  burst: (c, spot, foes) =>
    strike(c, foes, {
      dmg: heavier(c, c.tal(10 * c.sLv + 10)),
      ko: 1,
      code: 200 + c.sLv,
      force: (foe) => c.away3(foe, 0.5, spot),
    }),
});

const stunMine = layMine({
  name: "stunMine",
  cooldowns: [45, 23],
  mortal: false,
  life: (c) => c.tal(60),
  burst(c, centre, foes) {
    // At level 2 with both passives this is 10 * 3 * 1.25, rounded down to 37. Smart shells spare
    // friends most of it: they get 5 a level, here 10, whatever the other passives add.
    const ko = heavier(c, 10 * (c.sLv + bonus(c, passives.heavyStun)));
    const blast = { centre, radius: blastRadius(c), height: 4, trap: true };
    strike(c, foes, { dmg: 0, ko, code: 242 + c.sLv, force: (foe) => c.away3(foe, 0.5, centre) });
    if (c.has(passives.smartShells)) knockFriends(c, blast, 5 * c.sLv);
    else knockFriends(c, blast, ko, 0.5);
  },
});

function flamePulse(c: CastContext, centre: At, radius: number): void {
  const blast = { centre, radius, height: 2, trap: true };
  // Smart shells halve only what friends and the mole himself take: 25 for a foe is 12 for them.
  const onFriends = (): number => Math.floor((c.has(passives.smartShells) ? 0.5 : 1) * c.tal(10));
  for (const foe of c.area(radius, blast.height, centre))
    if (burns(c, foe) && unwary(c, foe)) c.raw(foe, c.tal(10));
  for (const ally of friendsIn(c, blast)) c.allyBlow(ally, onFriends(), 0, null, true);
  if (heroIn(c, blast)) c.selfRaw(onFriends());
}

const flameCarnival: SkillFn = (c) => {
  const spot = pointAhead(c, 1);
  c.at(0.3, () => {
    const life = c.cha(90);
    // The 7 s on top let a trap that springs at the last moment play out, as it is removed 6.8 s
    // after springing.
    const trap = c.place("flameCarnival", spot, { life: life + 7 });
    watch(c, trap, { arming: 0, life, mortal: true }, () => {
      // Twenty pulses run from 0.3 s to 6 s. Their radius goes 3, 3, 4 and then stays at 5 m, so
      // the fire spreads from the middle. The lid closes after the last one.
      trap.clip("open");
      laterHere(c, 0.3, () => c.fxAt("flameCarnival_fire", spot));
      for (const [k, time] of beats(0.3, 0.3, 20).entries())
        laterHere(c, time, () => flamePulse(c, spot, clamp(2 + k, 3, 5)));
      c.later(6.3, () => trap.clip("close"));
      c.later(6.8, () => trap.remove());
    });
  });
};

export const trapSkills = { mine, stunMine, flameCarnival };
