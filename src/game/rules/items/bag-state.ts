// What the server keeps about a bag beside its items: its pages, and the codes of its service items.
import { clamp } from "../../../core/numbers";
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import type { BagEntry } from "./items";

export const slotsPerPage = 30;
/** Beyond any bag, and few enough to draw. */
const mostPages = 99;

export interface BagState {
  /** False until the server has told of it. Then there may be more pages than the first. */
  readonly isKnown: boolean;
  /** Pages that are open to the player, and pages that exist. */
  readonly pages: number;
  readonly max: number;
  /** Item codes, empty when the server has none: for one more page, another race, a mission, more storage. */
  readonly ticket: string;
  readonly scroll: string;
  readonly pass: string;
  readonly storageTicket: string;
  readonly boosts: readonly string[];
  /** Codes of quest items. */
  readonly quest: Outside;
  /** Pages of the storage box beyond those that keys open. */
  readonly storageExtra: number;
  /** The crafting window's own. */
  readonly compound: Outside;
}

export function readBagState(record: Outside): BagState {
  const { pages, max, ticket, scroll, pass, storageTicket, boosts, quest, storageExtra, compound } =
    recordOr(record);
  return {
    isKnown: record !== null,
    pages: clamp(Math.floor(numberOr(pages)), 1, mostPages),
    max: clamp(Math.floor(numberOr(max)), 1, mostPages),
    ticket: textOr(ticket),
    scroll: textOr(scroll),
    pass: textOr(pass),
    storageTicket: textOr(storageTicket),
    boosts: listOr(boosts).map((code) => textOr(code)),
    quest,
    storageExtra: numberOr(storageExtra),
    compound,
  };
}

export const renameTickets = { character: "f_rnmc1", guild: "f_rnmg1" } as const;

/** The server does all that there is to do with these: the page only says that one is used. */
export const isServerItem = ({ ticket, storageTicket, boosts }: BagState, code: string): boolean =>
  [ticket, storageTicket, ...boosts].includes(code);

/** An item that is used whatever the item table says of it. */
export const econItem = (state: BagState, code: string): boolean =>
  isServerItem(state, code) || [state.scroll, state.pass, ...Object.values(renameTickets)].includes(code);

export const pageOfSlot = (slot: number): number => Math.floor(slot / slotsPerPage);

/** Without end while only the server knows: it refuses what doesn't fit. */
export const emptySlots = (
  { pages, isKnown }: Pick<BagState, "pages" | "isKnown">,
  bag: readonly BagEntry[],
): number => (isKnown ? Math.max(0, pages * slotsPerPage - bag.length) : Number.POSITIVE_INFINITY);

/** For windows that tell the number: null while there is none. */
export const knownEmptySlots = (state: BagState, bag: readonly BagEntry[]): number | null =>
  state.isKnown ? emptySlots(state, bag) : null;

/** The lowest slot that holds nothing, from one page up to but not including another; -1 when all are taken. */
export function firstFreeBagSlot(bag: readonly BagEntry[], fromPage: number, toPage: number): number {
  const taken = new Set(bag.map(({ slot }) => slot));
  for (let slot = fromPage * slotsPerPage; slot < toPage * slotsPerPage; slot++)
    if (!taken.has(slot)) return slot;
  return -1;
}
