// Items and skills by command: what a trial needs, without playing for it.
import { ownValue } from "../../../src/core/read";
import { mostSkills } from "../../../src/game/rules/characters/characters";
import { isEquipmentCode } from "../../../src/game/rules/items/item-traits";
import type { ItemRecord } from "../../../src/game/rules/static-data";
import type { Account, Character } from "../accounts/records";
import { addItem } from "../game/bag";
import { pushBag, pushSkills } from "../game/pushes";
import type { Realm } from "../realm";

const ofType =
  (...types: string[]) =>
  (_code: string, { cType = "" }: ItemRecord): boolean =>
    types.includes(cType);
const ofCode =
  (pattern: RegExp) =>
  (code: string): boolean =>
    pattern.test(code);

/** Everything of a kind at once, since all of it is too much for one bag. */
const groups = {
  town: (code: string, item: ItemRecord) =>
    ofType("camera", "firework", "bomb", "flag", "bucket")(code, item) || /^f_(skl|ppl|wdv|wtb)\d/.test(code),
  mission: ofType("potion", "drug", "elixir", "tonic", "salve", "boost", "food", "desert", "drink"),
  boxes: ofType("prize"),
  gear: ofCode(/^(w_\w{3}(15|39|43|46|59|69)|w_bsn5|w_rab22|a_all47|c_all(19|27|46|56|66)|t_mal46)$/),
  wishes: ofType("krathong"),
  pets: ofCode(/^[po]_/),
  quick: ofCode(/^(f_rpb1|f_box1|k_bok1|f_arp5|r_rnw1|w_wlf2)$/),
} as const satisfies Record<string, (code: string, item: ItemRecord) => boolean>;

export const groupNames = Object.keys(groups).join("|");

/** A place of the bag holds no two pieces of gear. */
const inOnePlace = (code: string, count: number): number => (isEquipmentCode(code) ? 1 : count);

/** Gives a code, or twenty of each of a group; with a slot, in place of what lies there. Tells how many codes fitted. */
export function giveItems(
  realm: Realm,
  account: Account,
  what: string,
  count: number,
  slot?: number,
): number {
  const { items } = realm.tables;
  const group = ownValue<(code: string, item: ItemRecord) => boolean>(groups, what);
  const codes = group
    ? Object.keys(items).filter((code) => group(code, items[code] ?? {}))
    : ownValue(items, what)
      ? [what]
      : [];
  let given = 0;
  if (slot === undefined) {
    for (const code of codes) if (addItem(account, code, group ? inOnePlace(code, 20) : count)) given++;
  } else if (codes[0]) {
    const rest = account.bag.filter((entry) => entry.slot !== slot);
    account.bag = [...rest, { code: codes[0], qty: inOnePlace(codes[0], count), slot, meta: null }];
    given = 1;
  }
  realm.store.moved();
  realm.store.settle();
  const session = realm.sessionOf(account);
  if (session) pushBag(session);
  return given;
}

/** Learns skills whatever the level: active, passive, all, none, or a list of numbers. */
export function teachSkills(realm: Realm, account: Account, hero: Character, which: string): number {
  const table = ownValue(realm.tables.skills, hero.race) ?? {};
  const isWanted = (id: string): boolean => {
    const active = (table[id]?.mode ?? 0) > 0;
    return which === "all" || (which === "active" && active) || (which === "passive" && !active);
  };
  const ids = /^\d/.test(which) ? which.split(",") : Object.keys(table).filter(isWanted);
  hero.skills = ids
    .filter((id) => ownValue(table, id))
    .map(Number)
    .slice(0, mostSkills);
  realm.store.changed();
  const session = realm.sessionOf(account);
  if (session) pushSkills(session, hero);
  return hero.skills.length;
}
