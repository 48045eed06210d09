// What a character wears, as item codes in a text: laying fashion over gear, and picking what a model shows.
import { Settings } from "../../../core/settings";

/** Item codes joined by commas; the first letter of a code is its slot. */
export type LookString = string;

const codesOf = (look: LookString): string[] => look.split(",").filter((code) => code !== "");

/** The looks of a fashion string, slot by slot over those of the worn gear. */
export function mergeFashion(look: LookString, fashion: LookString): LookString {
  const slots = new Map<string, string>();
  for (const code of [...codesOf(look), ...codesOf(fashion)]) slots.set(code.charAt(0), code);
  return [...slots.values()].join(",");
}

/** The player's own fashion as others see it: empty while it is hidden. */
export const shownFashion = (character: {
  readonly fashion?: string | null;
  readonly fashionShow?: boolean;
}): string => (Settings.hideMyFashion || character.fashionShow === false ? "" : (character.fashion ?? ""));

const pick = (look: LookString, slot: string): string | null =>
  codesOf(look).find((code) => code.startsWith(slot)) ?? null;

export const lookArmor = (look: LookString, race: string): string => pick(look, "a_") ?? `a_${race}`;
export const lookWeapon = (look: LookString): string | null => pick(look, "w_");
export const lookHat = (look: LookString): string | null => pick(look, "c_");
export const lookTrinket = (look: LookString): string | null => pick(look, "t_");

/** The armour code to build a model with; "none" for the race's default armour. */
export function armorModelCode(look: LookString, race: string): string {
  const armor = lookArmor(look, race);
  return armor === `a_${race}` || armor === "a_none" ? "none" : armor;
}
