// What the market's sub-tabs work with, and the rules and controls that several of them share.
import { translate } from "../../../core/text";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import {
  largestAmount,
  type MarketConfig,
  MarketRefusal,
  type MarketState,
  marketErrorText,
} from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { isQuestItem } from "../../../game/rules/items/item-traits";
import { type BagEntry, splitCodes } from "../../../game/rules/items/items";
import type { ItemRecord } from "../../../game/rules/static-data";
import { isItemLocked } from "../../../net/lists/item-locks";
import type { MarketRequest } from "../../../net/pending/market-request";
import type { MarketReply } from "../../../net/session/session-market";
import { areAsShown } from "../../../net/shown-stacks";
import { redraw } from "../shared/placing";
import type { Question } from "./confirm-box";
import type { ShopFrame } from "./context";
import type { ItemDetails } from "./item-details";
import { marketSubTab } from "./market-memory";
import { button, type Choice, choiceButtons, group, keyed, muted, span } from "./parts";

export interface MarketDesk {
  readonly frame: ShopFrame;
  readonly tip: ItemDetails;
  /** Texts that have been typed and not yet used, by the keys of their fields. Other players' deals redraw the page. */
  readonly drafts: Map<string, string>;
  /** Each runs when the player's Gil changes, until the next drawing. */
  readonly onGil: (() => void)[];
  /** The bag slot that the selling page brings forward. */
  readonly focusSlot: number | undefined;
  orderFormOpen: boolean;
  /** Asks the server for the view, and draws it. */
  browse(): Promise<void>;
  /** Browses once the player has stopped typing. */
  searchSoon(apply: () => void): void;
  draw(): void;
  confirm(question: Question): Promise<boolean>;
  /** Disables the pressed button until the next drawing. Null without an answer. */
  mkDo(pressed: HTMLButtonElement, request: MarketRequest): Promise<MarketReply | null>;
}

export const takesBusiness = ({ town, cfg }: MarketState): boolean => town && cfg.open;

export const hoursText = (h: number): string => translate("{h} ชม.", { h });
export const priceEach = (price: number): HTMLElement =>
  span("ecprice", translate("{price} Gil/ชิ้น", { price: formatAmount(price) }));
export const shopPrice = ({ price = 1 }: ItemRecord): number => Math.max(1, Math.abs(price));

/** Makes a field keep what is typed into it across drawings. */
export function drafted(
  { drafts }: MarketDesk,
  field: HTMLInputElement,
  onInput?: () => void,
): HTMLInputElement {
  const key = field.dataset["key"] ?? "";
  field.value = drafts.get(key) ?? field.value;
  field.addEventListener("input", () => {
    drafts.set(key, field.value);
    onInput?.();
  });
  return field;
}

/** Why a stack can't be sold; empty when it can. */
export function whyNot(entry: BagEntry, ch: CharacterSlot | null): string {
  const { code, meta } = entry;
  if (isItemLocked(entry)) return translate("ล็อกอยู่: ปลดล็อกที่แม่กุญแจในกระเป๋าก่อน");
  if (isQuestItem(code)) return translate("ของเควส: ขายให้ผู้เล่นอื่นไม่ได้");
  if (meta?.bound) return translate("ผูกไอดี: ขายให้ผู้เล่นอื่นไม่ได้");
  if (meta?.expires) return translate("มีวันหมดอายุ: ขายให้ผู้เล่นอื่นไม่ได้");
  return (meta ? meta.worn : splitCodes(ch?.equipment).includes(code)) ? translate("สวมอยู่: ถอดก่อน") : "";
}

/** Sends a request about a stack of the bag, unless that has moved or changed since it was drawn. Tells the player so. */
export async function handOver(
  desk: MarketDesk,
  shown: BagEntry,
  pressed: HTMLButtonElement,
  request: MarketRequest,
): Promise<void> {
  const { frame } = desk;
  pressed.disabled = true;
  const isThere = await areAsShown(frame.ctx.session, [shown]);
  if (isThere) {
    await desk.mkDo(pressed, request);
    return;
  }
  desk.draw();
  frame.say(isThere === null ? translate("ติดต่อเซิร์ฟเวอร์ไม่ได้") : marketErrorText(MarketRefusal.noItem), true);
}

/** False, and the player is told, for more Gil than a request can carry. */
export function isSendable({ frame }: MarketDesk, gil: number): boolean {
  if (gil > largestAmount) frame.say(marketErrorText(MarketRefusal.price), true);
  return gil <= largestAmount;
}

/** Null unless there is a choice. */
export function hourButtons({ durations, hours }: MarketConfig, key: "hours" | "ohours"): HTMLElement | null {
  if (durations.length < 2) return null;
  if (!durations.includes(marketSubTab[key]))
    marketSubTab[key] = hours || durations[Math.floor(durations.length / 2)];
  const row = group("ecdur");
  const choices = durations.map((h): Choice<number> => [h, hoursText(h)]);
  const choose = (chosen: number): void => {
    marketSubTab[key] = chosen;
    const buttons = choiceButtons("eckind", choices, chosen, choose).map((choice, i) =>
      keyed(choice, `${key} ${i}`),
    );
    redraw(row, [muted(translate("ระยะเวลา")), ...buttons]);
  };
  choose(marketSubTab[key]);
  return row;
}

/** For the staff. The first press only arms it. */
export function removeButton(desk: MarketDesk, hint: string, request: MarketRequest): HTMLElement {
  const control = button("ecbtn ghost ecrm", translate("นำออก"), `remove ${request.a}`, () => {
    if (control.classList.contains("ask")) void desk.mkDo(control, request);
    control.classList.add("ask");
    control.textContent = translate("ยืนยันนำออก");
  });
  control.title = hint;
  return control;
}
