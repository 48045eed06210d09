// What the monkey keeps between his casts, and the runes that pay him back for fire and for pain.
import type { Vector3 } from "three";
import type { MonsterRecord } from "../../bodies";
import type { Foe, HeroApi, LentWeapon } from "../../hero-api";
import { luckRoll, passiveTier, raceMemory } from "../common";
import { passives } from "./passives";

export interface IgnitionWatch {
  readonly monster: MonsterRecord;
  readonly lv: number;
  readonly until: number;
  /** The damage that is still wanted, and the monster's total at the last look. */
  left: number;
  took: number;
}

export type TrailKind = "runicFlame" | "runicSand";

interface TrailPiece {
  readonly kind: TrailKind;
  readonly yaw: number;
  readonly origin: Vector3;
  readonly until: number;
  inside: readonly Foe[];
}

interface MonkeyMemory {
  /** Of the cast under way: its fireball is to be kept; he doesn't turn; the place of its eruption. */
  fireKeep: boolean;
  noFace: boolean;
  volcano: Vector3 | null;
  /** When he last did something, and when his cast bar strikes next. */
  actAt: number;
  dcAt: number;
  /** Until when each rune rests. */
  readonly runeAt: { fireRune: number; earthRune: number };
  /** Where his weapon has blinked to, and its loan. */
  mike: Vector3 | null;
  mikeOut: LentWeapon | null;
  readonly ignite: Set<IgnitionWatch>;
  /** Where each trail's last piece was dropped, and when the way is measured next. */
  readonly walks: Record<TrailKind, { readonly from: Vector3; at: number } | null>;
  readonly trail: Set<TrailPiece>;
  /** The stage that the trails lie in. */
  nav: HeroApi["nav"];
}

const never = Number.NEGATIVE_INFINITY;

export const memoryOf = raceMemory<MonkeyMemory>("mnk", () => ({
  fireKeep: false,
  noFace: false,
  volcano: null,
  actAt: never,
  dcAt: 0,
  runeAt: { fireRune: never, earthRune: never },
  mike: null,
  mikeOut: null,
  ignite: new Set(),
  walks: { runicFlame: null, runicSand: null },
  trail: new Set(),
  nav: null,
}));

const rune =
  (name: "fireRune" | "earthRune", word: string) =>
  (hero: HeroApi): void => {
    const { runeAt } = memoryOf(hero);
    const tier = passiveTier(hero, passives[name]);
    if (tier === 0 || runeAt[name] >= hero.now() || !luckRoll(hero, 12)) return;
    runeAt[name] = hero.now() + 1;
    hero.useMana(-4 * tier);
    hero.sp(4 * tier);
    hero.say(word);
    void hero.fxAt(`${name}_hit`, hero.pos());
  };

export const fireRune = rune("fireRune", "FireRune!");
export const earthRune = rune("earthRune", "EarthRune!");
