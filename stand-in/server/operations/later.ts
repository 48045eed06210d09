// What a page asks for on its way into a town and the server has nothing of yet: true answers, all of them empty.
import type { WireFields } from "../../../src/net/wire";
import { member } from "../operation";

const always = (reply: WireFields) => member(() => reply);

const emptyMall = { jil: 0, rows: [], items: {}, bag: { pages: 1, max: 1, slots: 30, quest: [] } };

export const emptyAnswers = {
  /** My guild. */
  27: always({ 47: 0 }),
  /** The quest: none, nothing done, an empty board. */
  104: always({ 31: 1, 58: [0, 0, 0], 150: "", 152: 0 }),
  /** Open stalls. */
  106: always({ 32: "0" }),
  /** A mission that waits for its player. */
  115: always({ 31: 0 }),
  /** The fishing catalogue. */
  116: always({ 31: 1 }),
  /** Daily tasks, events, the mission pass. */
  119: always({ 31: 0 }),
  126: always({ 31: 0 }),
  152: always({ 31: 0 }),
  /** The item mall. */
  137: member((_realm, _session, _params, account) => ({
    31: 1,
    150: JSON.stringify({ ...emptyMall, jil: account.jil }),
  })),
  /** The exchange counters. */
  140: always({ 31: 1, 150: JSON.stringify({ npcs: [], lists: [] }) }),
  /** Pet levels. */
  149: always({ 150: "null" }),
};
