// What lies on the table of one trade, and when a side's lock falls. The swap itself is the server's.
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import { stackPrint, TradeState, tradeCells } from "../../../game/rules/economy/trade";
import { isQuestItem } from "../../../game/rules/items/item-traits";
import { type BagEntry, splitCodes } from "../../../game/rules/items/items";
import { keys } from "../../../net/codes";
import { isItemLocked } from "../../../net/lists/item-locks";
import { numberIn, textIn } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";

const { choosing, locked, confirmed } = TradeState;

export interface Trader {
  readonly ch: Pick<CharacterSlot, "equipment" | "pet" | "mount"> | null;
  readonly gil: number;
  readonly bag: readonly BagEntry[];
}

/** All of the account's, with what each calls and shows. */
export type Heroes = () => readonly Pick<CharacterSlot, "pet" | "fashion">[];

export type TradeCell = Pick<BagEntry, "code" | "qty"> | null;

/** What an update has changed on the partner's side. */
export interface PartnerChange {
  readonly cells: readonly boolean[];
  readonly gold: boolean;
  readonly state: boolean;
}

export const ownedGearCodes = ({ ch }: Trader): Set<string> =>
  new Set([...splitCodes(ch?.equipment), ch?.pet ?? "", ch?.mount ?? ""]);

export const untradeableText = translate("ของที่ล็อก ผูกไอดี หรือมีวันหมดอายุแลกไม่ได้");

/** Why a stack stays with its owner whatever he wears; null when it may go. */
export function whyUntradeable(entry: BagEntry, item: string): string | null {
  if (isItemLocked(entry)) return translate("{item} ถูกล็อกอยู่ (ปลดล็อกที่แม่กุญแจในกระเป๋าก่อน)", { item });
  if (isQuestItem(entry.code)) return translate("{item} เป็นของเควส แลกเปลี่ยนไม่ได้", { item });
  return entry.meta?.bound || entry.meta?.expires ? untradeableText : null;
}

function readCell(text: string | null): TradeCell {
  const match = /^([^%]+)%n(\d+)/.exec(text ?? "");
  return match && { code: match[1], qty: Number(match[2]) };
}

export class TradeTable {
  /** Copies of the offered stacks, in the order offered. */
  mine: BagEntry[] = [];
  gold = 0;
  state: number = choosing;
  theirs: TradeCell[] = new Array<TradeCell>(tradeCells).fill(null);
  theirGold = 0;
  theirState: number = choosing;

  /** Every change of the own side is told at once, with the whole offer. */
  constructor(
    private readonly game: Trader,
    private readonly tell: (slots: number[], gold: number, state: number) => void,
    private readonly heroes: Heroes,
  ) {}

  get isEmpty(): boolean {
    return this.mine.length + this.gold + this.theirGold === 0 && !this.theirs.some(Boolean);
  }

  get mayConfirm(): boolean {
    return this.state === locked && this.theirState >= locked && !this.isEmpty;
  }

  /** Why the own side can't be changed now. */
  get lockText(): string | null {
    if (this.state === choosing) return null;
    return translate(
      this.state === confirmed
        ? "ยืนยันแล้ว เปลี่ยนของไม่ได้ (กด ยกเลิก ได้ถ้าไม่แลก)"
        : "ล็อกอยู่ กด ปลดล็อก ก่อนถ้าจะเปลี่ยนของ",
    );
  }

  isOffered({ slot }: BagEntry): boolean {
    return this.mine.some((offered) => offered.slot === slot);
  }

  /** Also by another of the account's heroes, or as the last piece of what one of them calls or wears for show. */
  private isInUse({ code, meta }: BagEntry): boolean {
    const isLast =
      this.game.bag.filter((entry) => entry.code === code && !this.isOffered(entry)).length === 1;
    const isShown = this.heroes().some(
      ({ pet, fashion }) => pet === code || splitCodes(fashion).includes(code),
    );
    return ownedGearCodes(this.game).has(code) || Boolean(meta?.worn) || (isLast && isShown);
  }

  /** Lays a whole stack on the table, or gives the reason why not. */
  offer(entry: BagEntry, name: string): string | null {
    if (this.lockText || this.isOffered(entry)) return this.lockText;
    if (this.isInUse(entry)) return translate("ของที่สวมหรือใช้อยู่แลกไม่ได้ (ถอดก่อน)");
    if (this.mine.length >= tradeCells) return translate("ช่องของคุณเต็มแล้ว (5 ช่อง) คลิกไอเทมในช่องเพื่อเอาออกก่อน");
    const refusal = whyUntradeable(entry, name);
    if (refusal) return refusal;
    this.mine.push(structuredClone(entry));
    this.setState(choosing);
    return null;
  }

  takeBack(entry: BagEntry): void {
    this.mine = this.mine.filter((offered) => offered !== entry);
    this.setState(choosing);
  }

  setGold(amount: number): void {
    this.gold = clamp(Math.floor(amount) || 0, 0, this.game.gil);
    this.setState(choosing);
  }

  setState(state: number): void {
    this.state = state;
    this.tell(
      this.mine.map(({ slot }) => slot),
      this.gold,
      state,
    );
  }

  /** An offer goes by slot numbers: what is no longer in its slot, or in the purse, leaves the table. So does a mount got on. */
  followBag(): void {
    const { bag, gil, ch } = this.game;
    const prints = new Set(bag.map(stackPrint));
    const kept = this.mine.filter((entry) => prints.has(stackPrint(entry)) && entry.code !== ch?.mount);
    if (kept.length === this.mine.length && this.gold <= gil) return;
    this.mine = kept;
    this.setGold(this.gold);
  }

  /** Nobody stays locked to something that he hasn't seen, whatever state the change comes with. */
  update(payload: WireParams): PartnerChange {
    const theirs = this.theirs.map((_, i) => readCell(textIn(payload, keys.trade.offer + i)));
    const theirGold = numberIn(payload, keys.trade.gil) ?? 0;
    const theirState = clamp(Math.floor(numberIn(payload, keys.trade.state) ?? 0), choosing, confirmed);
    const change = {
      cells: theirs.map(
        (cell, i) => cell?.code !== this.theirs[i]?.code || cell?.qty !== this.theirs[i]?.qty,
      ),
      gold: theirGold !== this.theirGold,
      state: theirState !== this.theirState,
    };
    this.theirs = theirs;
    this.theirGold = theirGold;
    this.theirState = theirState;
    const isUndone = theirState === choosing || change.gold || change.cells.includes(true);
    if (isUndone && this.state !== choosing) this.setState(choosing);
    return change;
  }

  /** What the player should do now, and the class that it is shown with. */
  nextStep(name: string): readonly [className: string, text: string] {
    const { state, theirState } = this;
    // biome-ignore format: a rule a line; the first that fits counts
    const steps = [
      [state === choosing && theirState !== choosing, "tr-go",    "{name} ล็อกแล้ว ดูของให้ดี แล้วกด ล็อก ฝั่งคุณ"],
      [state === choosing,                            "tr-go",    "ใส่ไอเทมหรือเงินที่จะให้ แล้วกด ล็อก"],
      [state === locked && theirState === choosing,   "tr-wait",  "คุณล็อกแล้ว รอ {name} ล็อก"],
      [state === locked && this.isEmpty,              "tr-go",    "ยังไม่มีอะไรให้แลก ปลดล็อกแล้วใส่ไอเทมหรือเงินก่อน"],
      [state === locked && theirState === confirmed,  "tr-ready", "{name} ยืนยันแล้ว กด ยืนยัน เพื่อแลก"],
      [state === locked,                              "tr-ready", "ล็อกทั้งคู่แล้ว ดูของอีกครั้ง แล้วกด ยืนยัน"],
      [theirState === confirmed,                      "tr-wait",  "กำลังแลก..."],
    ] as const;
    const [, className = "tr-wait", text = "คุณยืนยันแล้ว รอ {name} ยืนยัน"] = steps.find(([fits]) => fits) ?? [];
    return [className, translate(text, { name })];
  }
}
