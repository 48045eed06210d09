// Whether the player may use an item now, and what the use does. It only decides: the town or the mission acts.
import { random as pageRandom, type Random } from "../../core/random";
import { translate } from "../../core/text";
import { levelCap } from "../../game/rules/characters/levels";
import type { ItemRecord } from "../../game/rules/static-data";
import type { SupportPayload } from "../buffs/payloads";
import { itemCooldown, lastDigit } from "./item-cooldowns";
import { buffFromTuple, consumableFx, consumablePayload, type ItemStatus, isFoodKind } from "./item-payloads";
import { isCameraFilter, specialItemEffectIds } from "./special-items";
import type { ItemUseDecision, ItemUsePlan, ItemUseRefusal, ItemUseState } from "./types";

// biome-ignore format: a list of words
const townOnlyItemPrefixes: readonly string[] = [
  "gld", "jil", "exp", "arp", "key", "rss", "rsk", "rfc", "rsc", "rfl", "box", "ori", "smb", "bdb", "hlb", "rpb",
  "lkp", "nyb", "vlb",
];
/**
 * Families that also pass outside a mission. placeRefusal looks at the town-only families, at
 * "ktg" and at the towns without lanterns first, so this list has the last word only for what
 * those let through.
 */
const anywhereItemPrefixes: readonly string[] = ["fwk", "wtb", "ppl", "wdv", "ibk", "skl", "cam"];
/**
 * Each of these is in the town-only list as well. A mission therefore refuses them by place, and
 * in town serverEffect refuses them with its own notice.
 */
const unservedPrefixes = ["ori", "smb", "hlb", "nyb", "vlb"];

/** From key 1 on. */
const inventoryKeyNames: readonly string[] = ["Copper", "Silver", "Gold", "Platinum"];

/**
 * Compared with gameCode, the only place where placeRefusal lets the "ktg" family through.
 */
const lightPark = 54;
/**
 * The highest y at which a "ktg" item still works: 46 passes, 46.1 is refused.
 */
const waterLevel = 46;
const townsWithoutLanterns = [51, 52, 53];
/**
 * Seconds, as the refusal in giveToTarget tells the player.
 */
const reviveAfter = 5;
/**
 * Takes the place of itemCooldown for plans with `team`. Gifts to a single target keep the
 * cooldown of their item.
 */
const teamCooldown = 150;

/** A plan without what every plan has. */
type Effect = Omit<ItemUsePlan, "kind" | "cooldown">;

/**
 * Refuses without a message to the player, for a busy state, a missing item or a running cooldown.
 */
export const quietRefusal: ItemUseRefusal = { refuse: "", quiet: true };
/**
 * Goes by the presence of the key, not by its text, so a refusal without words still counts as
 * one. A plan or effect must therefore never carry a key named `refuse`.
 */
export const isRefusal = (decision: ItemUseDecision | Effect): decision is ItemUseRefusal =>
  "refuse" in decision;

const notice = (refuse: string): ItemUseRefusal => ({ refuse, notice: true });
/**
 * Compares the three characters after "f_" with the families: "f_key3" is of "key". A code without
 * that prefix is of no family.
 */
const isOf = (code: string, ...families: readonly string[]): boolean =>
  code.startsWith("f_") && families.includes(code.slice(2, 5));

/**
 * A tuple for which buffFromTuple gives null or undefined drops out, because flatMap flattens the
 * empty list put in its place.
 */
const buffs = (...tuples: ItemStatus[]): SupportPayload => ({
  buffs: tuples.flatMap((tuple) => buffFromTuple(tuple) ?? []),
});
/**
 * One part serves both pools: pools(0.3, 30) gives [0.3, 0, 1e9] for hpPart and for mpPart, and sp
 * 30.
 */
const pools = (part: number, sp: number): SupportPayload => ({
  hpPart: [part, 0, 1e9],
  mpPart: [part, 0, 1e9],
  sp,
});
/**
 * Only the immunity lasts for the given time; the cleanse keeps its fixed 6.
 */
const warded = (time: number): SupportPayload => ({
  buffs: [
    { name: "cleanse", lv: 4, time: 6 },
    { name: "immunity", lv: 4, time },
  ],
});

/**
 * One shape for gifts to the whole team and to a single target, so both tables below can share the
 * payload helpers.
 */
type Gift = NonNullable<ItemUsePlan["team"]>;

/** Items for one player of the own team; those with `dead` revive him. */
// biome-ignore format: an item a line
const targetItems: ReadonlyMap<string, Gift> = new Map<string, Gift>([
  ["f_exl1", { fx: 21, payload: pools(1, 100) }],
  ["f_exl2", { fx: 22, payload: warded(300) }],
  ["f_exl3", { fx: 23, payload: { revive: 100, healPct: 50 }, dead: true }],
  ["f_ton1", { fx: 17, payload: pools(0.3, 30) }],
  ["f_ton2", { fx: 18, payload: warded(30) }],
  ["f_ton3", { fx: 19, payload: { revive: 100, heal: 100 }, dead: true }],
]);

// biome-ignore format: an item a line
const teamItems: ReadonlyMap<string, Gift> = new Map<string, Gift>([
  ["f_dem1", { fx: 11, payload: buffs(["hpRegen", 1, 12, 300]) }],
  ["f_dem2", { fx: 12, payload: buffs(["mpRegen", 1, 12, 100]) }],
  ["f_dem3", { fx: 19, payload: { revive: 100, heal: 100 }, dead: true }],
]);

/** The boxes, each with the effect that it opens with. */
// biome-ignore format: a family a line
const boxEffects: ReadonlyMap<string, number | undefined> = new Map([
  ["f_rfl1", 51], ["f_rfl2", 52], ["f_rfl3", 53], ["f_rfl4", 54], ["f_rfl5", undefined],
  ["f_rpb1", 51], ["f_rpb2", 52], ["f_rpb3", 53],
  ["f_bdb1", 53], ["f_box1", 54], ["f_lkp1", 54],
]);

/**
 * Refusals of user and place come first and the effect is worked out last, so `random` is not
 * drawn from for an item that those checks refuse. Nothing in the state is changed here.
 */
export function decideItemUse(
  code: string,
  item: ItemRecord | null | undefined,
  state: ItemUseState,
  random: Random = pageRandom,
): ItemUseDecision {
  if (state.busy || !item) return quietRefusal;
  const kind = item.cType ?? "";
  // Food skips the checks of level, rank and place; foodRefusal itself insists on a mission. For
  // other items the user is checked before the place, so his notice wins when both would refuse.
  const refusal = isFoodKind(kind)
    ? foodRefusal(state)
    : (userRefusal(item, state) ?? placeRefusal(code, state));
  if (refusal) return refusal;
  const effect = effectOf(code, item, state, random);
  if (isRefusal(effect)) return effect;
  // The effect must be known before the cooldown, since a plan for the team has a fixed one.
  const cooldown = effect.team ? teamCooldown : itemCooldown(kind, code, state.race, state.has);
  return { kind, cooldown, ...effect };
}

/**
 * Being outside a mission gives the same notice as a mission that forbids items.
 */
function foodRefusal(state: ItemUseState): ItemUseRefusal | null {
  if (!state.canUseItem || state.place !== "mission") return notice("Cannot use item in this mission");
  if (state.specialForm) return notice("Cannot use item in this form");
  return state.transformed ? notice("Cannot use item during mount") : null;
}

/**
 * The sign of lv chooses the demand: 10 asks for level 10, -3 asks for rank 3, and 0 or a missing
 * lv asks for nothing. An unknown level counts as 1 and an unknown rank as 0.
 */
function userRefusal({ lv = 0 }: ItemRecord, state: ItemUseState): ItemUseRefusal | null {
  if (!state.canUseItem) return notice("Cannot use item in this mission");
  if (state.specialForm) return notice("Cannot use item in this mode");
  if (state.transformed) return notice("Cannot use item while transformed");
  if (lv > (state.level ?? 1)) return notice("Not enough level to use this item");
  return lv < 0 && -lv > (state.rank ?? 0) ? notice("Not enough rank to use this item") : null;
}

/**
 * The first family that matches decides, so the order of the checks matters. What matches none of
 * them needs a mission.
 */
function placeRefusal(code: string, { place, gameCode, y }: ItemUseState): ItemUseRefusal | null {
  const notHere = notice("Cannot use this item here");
  if (isOf(code, ...townOnlyItemPrefixes)) return place === "mission" ? notHere : null;
  if (isOf(code, "ktg")) {
    if (gameCode !== lightPark) return notice("Can only be used in LightPark");
    return y > waterLevel ? { refuse: "Need to be inside water area", sound: true } : null;
  }
  // Must stand before the last line, which would let "skl" through as an anywhere family.
  if (isOf(code, "skl") && townsWithoutLanterns.includes(gameCode)) return notice("Cannot use this in town");
  return place === "mission" || isOf(code, ...anywhereItemPrefixes) ? null : notHere;
}

/**
 * The order carries rules. Camera filters come before the cooldown and so never wait for it,
 * target gifts report it in their own words, and everything after them is refused quietly while it
 * runs.
 */
function effectOf(
  code: string,
  item: ItemRecord,
  state: ItemUseState,
  random: Random,
): Effect | ItemUseRefusal {
  if (isCameraFilter(code)) return { here: true, keep: true };
  const kind = item.cType ?? "";
  const cooling = state.timeLeft(kind) > 0;
  const gift = targetItems.get(code);
  // Asked before the quiet refusal, because giveToTarget names a wrong target first and only then
  // the cooldown.
  if (gift) return giveToTarget(gift, state, cooling);
  if (cooling) return quietRefusal;
  if (code === "f_fwk7") return { keep: true, fx: 1111 };
  if (code === "f_ibk1") return { fx: 1112 };
  // Any player will do here, also one outside the team. Once playerRefusal gives null there is a
  // target to spread.
  if (code === "f_ibk2")
    return playerRefusal(state) ?? { onTarget: { ...state.target, payload: {}, fx: 1113 } };
  const team = teamItems.get(code);
  if (team) return { team };
  const useItem = specialItemEffectIds.get(code);
  if (useItem) return { useItem };
  // Town-only families can be of any kind, so the code is tested besides the kind.
  if (isOf(code, "ktg", ...townOnlyItemPrefixes) || ["special", "prize", "key"].includes(kind))
    return serverEffect(code, state);
  const fx = consumableFx(code, kind);
  // The spread adds no fx key at all when consumableFx finds no effect.
  return { ...(fx && { fx }), self: consumablePayload(code, item, state, random) };
}

function playerRefusal({ target }: ItemUseState): ItemUseRefusal | null {
  if (!target) return { refuse: "No target selected" };
  return target.monster ? { refuse: "Can only be used on player" } : null;
}

/**
 * Checks run from the target's nature to the passing conditions: a player, of the own team, no
 * cooldown, then dead or alive as the gift demands.
 */
function giveToTarget(
  { payload, fx, dead }: Gift,
  state: ItemUseState,
  cooling: boolean,
): Effect | ItemUseRefusal {
  const refusal = playerRefusal(state);
  if (refusal) return refusal;
  // The fallback only satisfies the type, as playerRefusal has already turned a missing target
  // away.
  const target = state.target ?? {};
  if (!target.self && !target.ally) return { refuse: "Can only be used on player's team" };
  if (cooling) return { refuse: "Time out!" };
  if (dead) {
    // The user himself is refused even if he counts as dead, so nobody revives himself with these.
    if (target.self || !target.dead) return { refuse: "Can only use item on dead player" };
    // An unknown time counts as 0 and is refused; 4.9 is too early and 5 passes.
    if ((target.deadFor ?? 0) < reviveAfter) return { refuse: "Target must be dead for 5 seconds." };
  } else if (target.dead) return { refuse: "Cannot use item on dead player" };
  return { onTarget: { ...target, payload, fx } };
}

/** Items of which the server knows what they give. */
function serverEffect(code: string, state: ItemUseState): Effect | ItemUseRefusal {
  const digit = lastDigit(code);
  // Keys are won one by one. With 1 key, "f_key3" finds 1 < 2 and asks for inventoryKeyNames[1],
  // the Silver one; with 2 it passes, and with 3 it is already owned. "f_key1" can't fail the
  // second test, so the index never falls below 0.
  if (/^f_key[1-5]$/.test(code)) {
    const keys = state.keys ?? 0;
    if (keys >= digit) return { refuse: "You already have this inventory key" };
    if (keys < digit - 1) return { refuse: `${inventoryKeyNames[digit - 2]} key is required` };
  }
  if (isOf(code, "exp") && (state.level ?? 1) >= levelCap) return notice(translate("เลเวลสูงสุดแล้ว"));
  if (isOf(code, ...unservedPrefixes)) return notice(translate("ไอเทมนี้ยังใช้ไม่ได้ในเซิร์ฟเวอร์นี้"));
  if (code === "f_ktg5") return { here: true, ride: code };
  // Asks `has` and not `get`, since "f_rfl5" is a box without an effect and needs the free slot
  // all the same. An unknown number of slots counts as none.
  if (boxEffects.has(code) && !state.emptySlots) return notice("Need one empty inventory slot");
  // "f_ktg3" gives 1103; boxes take theirs from the table, and other codes get no fx.
  const fx = /^f_ktg[1-4]$/.test(code) ? 1100 + digit : boxEffects.get(code);
  return { here: true, ...(fx && { fx }) };
}
