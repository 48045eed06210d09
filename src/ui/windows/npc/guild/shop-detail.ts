// What is chosen in the guild's shop tab: its terms, the amount, and the purchase or the gift itself.
import { clamp, groupDigits } from "../../../../core/numbers";
import { translate } from "../../../../core/text";
import {
  type GpOffer,
  type GuildItem,
  type GuildLevelState,
  setsLeft,
  setsToGive,
  type WantedItem,
} from "../../../../game/rules/guild/guild-level";
import { GuildRank } from "../../../../game/rules/guild/guild-ranks";
import type { BagEntry } from "../../../../game/rules/items/items";
import { subs } from "../../../../net/codes";
import type { GuildRecord } from "../../../../net/session/session-social";
import { placedImage, placedText } from "../../shared/placing";
import { asDeed, pictureButton, textButton } from "../kit/controls";
import type { Layer } from "../kit/npc-window";
import { guildPlaces as at } from "./geometry";
import type { GuildWindow } from "./guild-window";
import { bindingOf, needsLevel, rowPicture, type ShopRow, shopRows } from "./shop-rows";

interface Terms {
  readonly about: string;
  readonly cost: string;
  /** Why it can't be done; empty when it can. */
  readonly refusal: string;
  /** The amount runs from one step to `most`. */
  readonly amount?: { readonly step: number; readonly most: number; readonly label: string };
  go(): Promise<void>;
}

function guildItemTerms(window: GuildWindow, { lv }: GuildLevelState, item: GuildItem, have: number): Terms {
  const refusal = (): string => {
    if (item.owned) return translate("มีแล้ว");
    if (lv < item.unlock) return needsLevel(item.unlock);
    return window.myRank > GuildRank.subLeader ? translate("เฉพาะหัวหน้า / รองหัวหน้า") : "";
  };
  return {
    about: item.des || translate("ของกิลด์ ซื้อครั้งเดียว"),
    cost: translate("{money} เงินกิลด์ (มี {have})", { money: groupDigits(item.money), have: groupDigits(have) }),
    refusal: refusal(),
    go: () => buyItem(window, item),
  };
}

function gpTerms(window: GuildWindow, state: GuildLevelState, offer: GpOffer): Terms {
  const { n, gp, max, unlock } = offer;
  const allowed = Math.min(max, setsLeft(offer));
  const most = Math.max(1, Math.min(allowed, gp > 0 ? Math.floor(state.gp / gp) : allowed));
  const sets = clamp(window.lots, 1, most);
  window.lots = sets;
  const atOnce = max < 99 ? translate(" · ครั้งละไม่เกิน {max}", { max }) : "";
  const cost = { gp: groupDigits(gp * sets), have: groupDigits(state.gp), n: n * sets };
  return {
    about: `${translate("{n} ชิ้นต่อชุด", { n })} · ${bindingOf(offer)}${atOnce}`,
    cost: translate("{gp} GP (มี {have}) · ได้ {n} ชิ้น", cost),
    refusal: state.lv < unlock ? needsLevel(unlock) : allowed > 0 ? "" : translate("ซื้อครบแล้ว"),
    amount: { step: 1, most, label: translate("{n} ชุด", { n: sets }) },
    go: () => buy(window, offer, sets),
  };
}

function giveTerms(
  window: GuildWindow,
  state: GuildLevelState,
  row: Extract<ShopRow, { kind: "give" }>,
): Terms {
  const { wanted, stack } = row;
  const { sets, dayIsFull } = setsToGive(state, wanted, stack.qty);
  const most = Math.max(1, sets) * wanted.per;
  const pieces = clamp(Math.round(window.lots / wanted.per) * wanted.per, wanted.per, most);
  window.lots = pieces;
  const cost = { gxp: (pieces / wanted.per) * wanted.gxp, done: state.today.item, cap: state.today.itemCap };
  return {
    about: row.sub,
    cost: translate("= {gxp} GXP (วันนี้ {done}/{cap})", cost),
    refusal: sets > 0 ? "" : translate(dayIsFull ? "วันนี้บริจาคครบแล้ว" : "ไม่พอหนึ่งชุด"),
    amount: { step: wanted.per, most, label: translate("{n} ชิ้น", { n: pieces }) },
    go: () => give(window, wanted, stack, pieces),
  };
}

function termsOf(window: GuildWindow, state: GuildLevelState, guild: GuildRecord, row: ShopRow): Terms {
  if (row.kind === "money") return guildItemTerms(window, state, row.item, guild.money);
  return row.kind === "gp" ? gpTerms(window, state, row.offer) : giveTerms(window, state, row);
}

export function itemInfo(
  window: GuildWindow,
  layer: Layer,
  state: GuildLevelState,
  guild: GuildRecord,
): void {
  const row = shopRows(window, state).find(({ key }) => key === window.sel);
  const terms = row && termsOf(window, state, guild, row);
  layer.push(
    placedText(row?.name ?? "n/a", at.itemName, "ng-line left wrap bold"),
    placedText(terms?.about ?? translate("เลือกรายการทางขวา"), at.itemText, "ng-text"),
  );
  if (!row || !terms) return;
  const { amount, refusal } = terms;
  layer.push(
    ...rowPicture(window, row, at.itemIcon),
    placedText(refusal || terms.cost, at.status, `ng-line wrap small${refusal ? " short" : ""}`),
  );
  if (amount) {
    const step = (by: number) => (): void => {
      window.lots += by;
      window.render();
    };
    layer.push(
      textButton(at.fewer, "-", window.lots > amount.step ? step(-amount.step) : null),
      placedText(amount.label, at.lots, "ng-line bold"),
      textButton(at.more, "+", window.lots < amount.most ? step(amount.step) : null),
    );
  }
  const go = refusal ? null : (): void => void terms.go();
  if (row.kind === "give") layer.push(asDeed(textButton(at.buy, translate("บริจาค"), go)));
  else if (go) layer.push(asDeed(pictureButton(at.buy, "guildwindow/buy", go, translate("ซื้อ"))));
  else layer.push(placedImage("guildwindow/buy_off", at.buy));
}

async function buy(window: GuildWindow, offer: GpOffer, sets: number): Promise<void> {
  const [item, n] = [window.name(offer.c), offer.n * sets];
  const lines = [translate("ซื้อ {item} x{n} ด้วย {gp} GP?", { item, n, gp: groupDigits(offer.gp * sets) })];
  if (offer.bound) lines.push(translate("(ผูกบัญชี: แลกเปลี่ยน / ขายให้ผู้เล่นอื่นไม่ได้)"));
  if (await window.confirm(lines.join("\n")))
    await window.level(
      [subs.guildLevel.buy, offer.i, sets],
      translate("ได้รับ {name} x{n}", { name: item, n }),
    );
}

async function buyItem(window: GuildWindow, { i, name: item, money }: GuildItem): Promise<void> {
  const question = translate("ซื้อ {item} ให้กิลด์ด้วยเงินกิลด์ {money} g?", { item, money: groupDigits(money) });
  if (!(await window.confirm(question))) return;
  await window.level([subs.guildLevel.buyForGuild, i], translate("กิลด์ได้รับ {item} แล้ว", { item }), {
    ownReasons: { limit: "กิลด์มีไอเทมนี้แล้ว", rank: "ซื้อได้เฉพาะหัวหน้าและรองหัวหน้า" },
  });
}

async function give(
  window: GuildWindow,
  { per, gxp }: WantedItem,
  stack: BagEntry,
  n: number,
): Promise<void> {
  const item = window.name(stack.code);
  if (
    !(await window.confirm(
      translate("บริจาค {item} x{n}? (+{gxp} GXP)", { item, n, gxp: Math.floor(n / per) * gxp }),
    ))
  )
    return;
  await window.level(
    [subs.guildLevel.giveItems, stack.slot, n],
    ({ gained }) => translate("บริจาค {item} แล้ว +{gxp} GXP", { item, gxp: gained }),
    { given: [stack] },
  );
}
