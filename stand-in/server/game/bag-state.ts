// What a page is told about a bag beside its items: its pages, and the items that open or change something.

import { firstFreeBagSlot, slotsPerPage } from "../../../src/game/rules/items/bag-state";
import { setQuestItemCodes } from "../../../src/game/rules/items/item-traits";
import { events, keys } from "../../../src/net/codes";
import type { Account } from "../accounts/records";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { lineText } from "../texts";
import { sendLetter } from "./mail";

/** Moves between bag and storage box call the box's slots 100 and up, so a bag must end below that. */
export const mostBagPages = 3;
export const mostExtraStorage = 3;

export const serviceItems = {
  ticket: "f_bagx1",
  scroll: "s_race1",
  pass: "f_pass1",
  storageTicket: "f_stox1",
  boosts: ["f_bexp1", "f_bexp2", "f_bgil1"],
};

/** With digits after them too. */
export const questItemCodes: readonly string[] = ["k_map", "k_bok"];
// The rules that the server shares with the page ask this list, too.
setQuestItemCodes(questItemCodes);

/** Chances and yields of crafting, which the page shows. */
export const craftingRules = {
  off: [],
  rates: { d_pie1: 90, d_tea1: 90, m_bar1: 80 },
  base: 40,
  max: 99,
  div: 2,
  recipeMakes: { m_bar1: [1, 1] },
  makes: { 1: [1, 2], 2: [2, 3], 3: [2, 2], 4: [1, 3], 5: [1, 1] },
};

export const bagStateOf = ({ bagPages, storageExtra }: Account) => ({
  pages: bagPages,
  max: Math.max(bagPages, mostBagPages),
  slots: slotsPerPage,
  ...serviceItems,
  quest: questItemCodes,
  storageExtra,
  compound: craftingRules,
});

/** Accounts of an older server may have a fourth page. What lies there moves to free slots, or comes by mail. */
export function closeFourthPages(realm: Realm): void {
  const slots = mostBagPages * slotsPerPage;
  for (const account of realm.store.accounts.values()) {
    if (account.bagPages <= mostBagPages) continue;
    account.bagPages = mostBagPages;
    // What a hero wears stays with him.
    const stacks = account.bag.toSorted(
      (a, b) => Number(b.meta?.worn ?? false) - Number(a.meta?.worn ?? false) || a.slot - b.slot,
    );
    account.bag = stacks.slice(0, slots);
    for (const stack of account.bag)
      if (stack.slot >= slots) stack.slot = firstFreeBagSlot(account.bag, 0, mostBagPages);
    const from = lineText("bagDesk", account.language);
    for (const { slot: _, ...item } of stacks.slice(slots))
      sendLetter(realm, account, { from, subject: lineText("pageGone", account.language), item });
    realm.store.moved();
  }
}

export function pushBagState(session: Session): void {
  if (session.account)
    session.push(events.bagState, { [keys.reply.state]: JSON.stringify(bagStateOf(session.account)) });
}
