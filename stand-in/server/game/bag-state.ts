// What a page is told about a bag beside its items: its pages, and the items that open or change something.

import { slotsPerPage } from "../../../src/game/rules/items/bag-state";
import { setQuestItemCodes } from "../../../src/game/rules/items/item-traits";
import { events, keys } from "../../../src/net/codes";
import type { Account } from "../accounts/records";
import type { Session } from "../session";

export const mostBagPages = 4;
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

export function pushBagState(session: Session): void {
  if (session.account)
    session.push(events.bagState, { [keys.reply.state]: JSON.stringify(bagStateOf(session.account)) });
}
