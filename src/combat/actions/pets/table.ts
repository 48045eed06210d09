// What each family of pets does for its owner, by the pet's level.
import type { MonsterStatusPayload } from "../../buffs/payloads";
import { luckAdjustedChance } from "../../rules/formulas";
import type { StatusRecord } from "../../rules/status-record";

export interface PetRaySpec {
  /** Seconds between two ticks. */
  readonly every: number;
  readonly dmg: number;
  readonly ticks: number;
}

export interface PetAbility {
  /** Seconds between two firings, the per cent of them that happen, and the share of hit points below which they do. */
  readonly every: number;
  readonly chance?: number;
  readonly below?: number;

  // For the owner
  readonly chat?: string;
  readonly mana?: number;
  readonly buff?: StatusRecord;
  readonly cleanse?: true;

  // Whom it strikes: the nearest within the radius, around the owner unless told otherwise
  readonly from?: "pet" | "kite";
  readonly radius?: number;
  readonly max?: number;
  readonly all?: true;
  /** Without a monster it strikes an ally. */
  readonly mad?: true;

  // What they suffer
  readonly dmg?: number;
  /** By the target's rank, from 1 for the nearest. */
  dmgN?(rank: number): number;
  readonly ko?: number;
  /** Never knocks down. */
  readonly effectDmg?: number;
  readonly mark?: MonsterStatusPayload;
  readonly splash?: { readonly radius: number; readonly dmg: number };
  readonly ray?: PetRaySpec;

  // How it looks: an effect so many metres above each target, or one at the pet
  readonly fx?: string;
  readonly lift?: number;
  readonly fxAt?: "pet";
}

const says = (every: number, chat: string) => (): PetAbility => ({ every, chat });

const kite = (L: number): PetAbility => ({
  every: 45 - 2 * L,
  from: "kite",
  radius: 15,
  all: true,
  fx: "smallAwareness",
});

// biome-ignore format: a family a line
export const petAbilities: Readonly<Record<string, (L: number) => PetAbility>> = {
  p_all1: () => ({ every: 60, mana: 1, chat: "Go Go AlphaTester!" }),
  p_lcr: says(240, "Little Carron is happy"),
  p_lmp: says(210, "Little Mupo is getting sleepy"),
  p_lpp: says(300, "Little Peppon starts to complain"),
  p_lct: says(360, "Little Cacton is rolling around"),
  p_lcc: says(300, "Little Cocon is smiling"),
  p_lpk: says(360, "Little Pumpkon is hungry"),
  p_srp: says(240, "Small RedPanda wishes you luck"),

  p_lcs: (L) => ({ every: 32 - 2 * L, chance: 4 + 2 * L, buff: { name: "float", time: 3 } }),
  p_skm: () =>  ({ every: 15, chance: 30, cleanse: true }),
  p_sfb: (L) => ({ every: 60, buff: { name: "bless", time: 11 + L }, chat: "Small FlowerBug wish you happy Mother's Day" }),
  p_sam: (L) => ({ every: 120, buff: { name: "bubbleShield", time: 11 + L, absorb: 15 * L + 15 },
                   chat: `Small Ammonite shields you with bubble (${15 * L + 15}hp)` }),
  p_spg: (L) => ({ every: 60, below: (11 + L) / 100, buff: { name: "iceShield", time: 11 + L, absorb: 30 + 10 * L, block: true },
                   chat: `IcePenguin shields you with ice (${30 + 10 * L}hp)` }),

  p_lmc: (L) => ({ every: 6, from: "pet", radius: 0.5 + 0.5 * L, mad: true, dmg: 31 + 4 * L,      fx: "miniPunch_hit" }),
  p_lmn: (L) => ({ every: 3, from: "pet", radius: 0.5 + 0.5 * L, mad: true, dmg: 11 + 4 * L,      fx: "miniFan_hit" }),
  p_lmo: (L) => ({ every: 9, from: "pet", radius: 3 + L,         mad: true, effectDmg: 6 + 3 * L, fx: "miniBubble_hit" }),
  p_skr: kite, p_skg: kite, p_sky: kite, p_skb: kite, p_skk: kite,
  p_sim: (L) => ({ every: 45, from: "pet", radius: 5, all: true, mark: { slow: 0.7, time: L + 1, of: "ice", lv: 2 }, fx: "smallIceField", fxAt: "pet" }),

  p_msb: (L) => ({ every: 21 - L, radius: 12, max: 3,    effectDmg: 12 + 2 * L,                   fx: "miniLightning", lift: 12 }),
  p_mcb: (L) => ({ every: 21 - L, radius:  8, max: 2,    dmg: 20 + 4 * L, ko: 2,                  fx: "miniCrystalDrop" }),
  p_mab: (L) => ({ every: 21 - L, radius: 24,            dmg: 24 + 4 * L, ko: 5,                  fx: "miniThornStrike" }),
  p_mrb: (L) => ({ every: 60,     radius: 18,            splash: { radius: 6, dmg: 40 + 20 * L }, fx: "miniMeteora" }),
  p_mmb: (L) => ({ every: 21 - L, radius:  6, all: true, dmg: L + 4, ko: L + 4,                   fx: "miniEarthQuake", fxAt: "pet" }),
  p_mgb: (L) => ({ every: 21 - L, radius: 18, max: 4,    dmgN: (n) => 12 + 4 * L + 4 * n, ko: 2,  fx: "miniMultiStrike" }),
  p_mnb: (L) => ({ every: 60 - L, radius:  9,            ray: { every: 0.4, dmg: 15 + 5 * L, ticks: 8 }, fx: "miniChaosRay", fxAt: "pet" }),
};

/** Chances in per cent. */
export interface PetGuard {
  /** At most once in `gap` seconds. */
  readonly revive?: number;
  readonly gap?: number;
  /** To swallow a hit of at most `upTo`. */
  readonly block?: number;
  readonly upTo?: number;
  readonly noKo?: number;
}

// biome-ignore format: a family a line
export const petGuards: Readonly<Record<string, (L: number, luck: number) => PetGuard>> = {
  p_sab: (L, luck) => ({ revive: luckAdjustedChance(3 + L, luck) + 1, gap: 12 }),
  p_skz: (_, luck) => ({ block: luckAdjustedChance(30, luck), upTo: 30 }),
  p_spf: (_, luck) => ({ noKo: luckAdjustedChance(4, luck) }),
};
