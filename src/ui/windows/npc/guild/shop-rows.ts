// The three lists of the guild's shop tab: things for the guild, things for GP, and what the guild takes.
import { groupDigits } from "../../../../core/numbers";
import { ownValue } from "../../../../core/read";
import { translate } from "../../../../core/text";
import {
  type GpOffer,
  type GuildItem,
  type GuildLevelState,
  setsLeft,
  type WantedItem,
} from "../../../../game/rules/guild/guild-level";
import { type BagEntry, printItemMeta } from "../../../../game/rules/items/items";
import { isItemLocked } from "../../../../net/lists/item-locks";
import type { Place } from "../../shared/placing";
import { itemIcon } from "../kit/cells";
import type { GuildWindow } from "./guild-window";
import { emblem, type RowWords } from "./rows";

export type ShopRow = RowWords & { readonly key: string; readonly code: string } & (
    | { readonly kind: "money"; readonly item: GuildItem }
    | { readonly kind: "gp"; readonly offer: GpOffer }
    | { readonly kind: "give"; readonly wanted: WantedItem; readonly stack: BagEntry }
  );

const periods: Readonly<Record<string, string>> = {
  day: translate("ต่อวัน"),
  week: translate("ต่อสัปดาห์"),
  month: translate("ต่อเดือน"),
  once: translate("ครั้งเดียว"),
};

export const needsLevel = (lv: number): string => translate("ต้องกิลด์เลเวล {lv}", { lv });
export const bindingOf = ({ bound }: GpOffer): string => translate(bound ? "ผูกบัญชี" : "แลกเปลี่ยนได้");

function guildItemRow({ lv }: GuildLevelState, item: GuildItem): ShopRow {
  const { i, c: code, name, des, money, unlock, owned } = item;
  const warn = !owned && lv < unlock;
  const about = warn ? needsLevel(unlock) : des || translate("ซื้อด้วยเงินกิลด์");
  const sub = owned ? translate("มีแล้ว (ของกิลด์)") : about;
  return { kind: "money", item, key: `m${i}`, code, name, sub, warn, price: `${groupDigits(money)} g` };
}

function gpRow(window: GuildWindow, { lv }: GuildLevelState, offer: GpOffer): ShopRow {
  const { i, c: code, n, gp, unlock, limit, per } = offer;
  const left = setsLeft(offer);
  const limitText =
    limit > 0
      ? translate("เหลือ {left}/{limit} ({per}, ต่อไอดี)", { left, limit, per: ownValue(periods, per) ?? per })
      : translate("ไม่จำกัด");
  return {
    kind: "gp",
    offer,
    key: `g${i}`,
    code,
    name: `${window.name(code)} x${n}`,
    sub: lv < unlock ? needsLevel(unlock) : `${limitText} · ${bindingOf(offer)}`,
    warn: lv < unlock || left === 0,
    price: `${groupDigits(gp)} GP`,
  };
}

function giveRow(window: GuildWindow, { donate }: GuildLevelState, stack: BagEntry): ShopRow | [] {
  const { code, qty, slot, meta } = stack;
  const wanted = donate.find(({ c }) => c === code);
  if (!wanted || qty <= 0 || isItemLocked(stack) || meta?.bound || meta?.expires) return [];
  return {
    kind: "give",
    wanted,
    stack,
    key: `s${slot} ${code} ${printItemMeta(meta)}`,
    code,
    name: `${window.name(code)} x${qty}`,
    sub: translate("{gxp} GXP ต่อ {per} ชิ้น (มี {have})", { ...wanted, have: window.have(code) }),
    warn: false,
    price: `+${wanted.gxp} GXP`,
  };
}

export function shopRows(window: GuildWindow, state: GuildLevelState): ShopRow[] {
  if (window.view === "money") return state.items.map((item) => guildItemRow(state, item));
  if (window.view === "gp") return state.shop.map((offer) => gpRow(window, state, offer));
  return window.game.bag.flatMap((stack) => giveRow(window, state, stack));
}

/** A thing for the guild shows the guild's own emblem. */
export const rowPicture = ({ guild }: GuildWindow, { kind, code }: ShopRow, [x, y]: Place): HTMLElement[] =>
  kind === "money" ? emblem(guild?.icon ?? 0, [x + 8, y + 8, 48, 48]) : [itemIcon(code, [x, y])];
