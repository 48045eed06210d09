// A keeper's shop: his goods on the left; on the right what is chosen, and the bag to sell from.

import { keepLoading } from "../../../../core/assets/load-retry";
import { isTouchUi } from "../../../../core/device";
import { clamp, groupDigits } from "../../../../core/numbers";
import { ownValue } from "../../../../core/read";
import { translate } from "../../../../core/text";
import { loadNpcLists, type NpcLists } from "../../../../game/rules/economy/npc-lists";
import {
  bargainOf,
  type Cost,
  currencyLetters,
  isRankTooLow,
  maxBuy,
  sellPrice,
  shopCost,
} from "../../../../game/rules/economy/shop-prices";
import type { BagEntry } from "../../../../game/rules/items/items";
import { rankShop } from "../../../../game/rules/npcs/npc-talk";
import { isItemLocked } from "../../../../net/lists/item-locks";
import type { ShopReply } from "../../../../net/session/session-town";
import { audioPlayer } from "../../../../world/sound/audio";
import { makeButton } from "../../../kit/elements";
import { guiSound } from "../../../kit/gui-sound";
import type { StackAction } from "../../shared/item-card";
import { moved, placeAt, placedImage, placedText } from "../../shared/placing";
import { itemIcon } from "../kit/cells";
import type { NpcWindowContext } from "../kit/context";
import {
  asChosen,
  asDeed,
  checkbox,
  hotButton,
  pager,
  pictureButton,
  stepButton,
  textButton,
} from "../kit/controls";
import { sellAction, stackNow, statValues } from "../kit/goods";
import { type Layer, NpcGuiWindow } from "../kit/npc-window";
import type { Portrait } from "../kit/portrait";
import { quickSellSetting, usableOnlySetting } from "../kit/preferences";
import { drawSpriteNumber } from "../kit/sprite-numbers";
import { shopPlaces as at, shopMoney, shopRowStep, shopRows, shopTouchPlaces, statSteps } from "./geometry";
import { shopSigns } from "./signs";
import "./shop.css";

// biome-ignore format: a keeper a line
const shopKeepers: Readonly<Record<string, Portrait>> = {
  Owl1:     ["owl1",     354, 448, 576],
  Owl2:     ["owl2",     364, 432, 592],
  Mouse:    ["mouse",    256, 447, 577],
  Warthog:  ["warthog",  449, 552, 472],
  Alpaca:   ["alpaca",   399, 709, 315],
  Koala:    ["koala",    443, 449, 575],
  Reindeer: ["reindeer", 344, 512, 512],
  Panther:  ["panther",  334, 600, 424],
  Fox:      ["fox",      396, 512, 512],
};
const rankIconSteps = [0, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65, 70, 100];

const shopErrors: Readonly<Record<string, string>> = {
  funds: "Not enough money",
  room: "Not enough slot",
  rank: "Rank too low!",
  notsold: translate("ร้านนี้ไม่ขายของชิ้นนี้"),
  currency: translate("สกุลเงินไม่ตรงกับสินค้า"),
  qty: translate("จำนวนไม่ถูกต้อง"),
  unknown: translate("ไม่พบไอเทมนี้"),
  locked: translate("ไอเทมนี้ถูกล็อกอยู่"),
  none: "Cannot Sell that item",
  cap: translate("เงินเต็มแล้ว"),
};
const tooPoor = { gil: "Not enough gil", jil: "Not enough jil", rp: "Not enough RP" } as const;

/** A good of the shop, or a stack of the bag. */
type Choice = { readonly code: string; readonly slot?: undefined } | BagEntry;

export interface ShopOptions {
  readonly npc: string;
  readonly shop: string;
  readonly ctx: NpcWindowContext;
  readonly wanted?: { readonly code: string; readonly missing: number };
}

export class ShopWindow extends NpcGuiWindow {
  private readonly shop: string;
  private readonly forRank: boolean;
  private lists: NpcLists | null = null;
  private qty = 1;
  private sel: Choice | null = null;
  /** After a sale Buy stands where Sell stood, and a second press of that must not buy. */
  private buySleeps = false;

  /** What the player comes for is chosen, in the number that he lacks, if it is sold here. */
  constructor({ npc, shop, ctx, wanted }: ShopOptions) {
    super({
      title: npc,
      width: 1024,
      bg: ["shop/window", at.background[0], at.background[2]],
      portrait: ownValue(shopKeepers, shop) ?? shopKeepers["Owl1"],
      close: [...at.close, "shop/button_close_h"],
      notice: at.notice,
      signs: shopSigns,
      cut: 754,
      panes: [
        [74, 600],
        [550, 1024],
      ],
      paneNames: [translate("รายการสินค้า"), translate("ซื้อ / กระเป๋า")],
      chat: at.chat,
      ctx,
    });
    this.shop = shop;
    this.forRank = shop === rankShop.name;
    this.render();
    void keepLoading(loadNpcLists).then((lists) => {
      this.lists = lists;
      const place = wanted ? this.goods().indexOf(wanted.code) : -1;
      if (wanted && place >= 0) {
        this.sel = { code: wanted.code };
        this.qty = wanted.missing;
        this.page = Math.floor(place / shopRows);
      }
      this.render();
    });
  }

  override stackAction(entry: BagEntry): StackAction | null {
    return sellAction(entry, translate("ขายให้ร้านนี้"), () => {
      this.showPane(1);
      this.pickStack(entry);
    });
  }

  private cost(code: string): Cost {
    return shopCost(this.item(code), bargainOf(this.game.ch), this.forRank);
  }

  private sellPrice(code: string): number | null {
    return sellPrice(this.item(code), bargainOf(this.game.ch));
  }

  private tooLow(code: string): boolean {
    return isRankTooLow(this.item(code), this.rank, this.forRank);
  }

  private goods(): string[] {
    const catalog = ownValue(this.lists?.shops ?? {}, this.shop) ?? [];
    const known = catalog.filter((code) => ownValue(this.items, code));
    if (!usableOnlySetting.get()) return known;
    const gear = this.forRank ? /^[wact]/ : /^[wacbt]/;
    return known.filter((code) => {
      if (!gear.test(code)) return !this.tooLow(code);
      return this.canEquip(code) && (this.forRank || !this.tooLow(code));
    });
  }

  private choose(choice: Choice | null): void {
    this.sel = choice;
    this.qty = 1;
    this.buySleeps = false;
    this.render();
  }

  private chosenStack(): BagEntry | null {
    return this.sel?.slot === undefined ? null : stackNow(this.game.bag, this.sel);
  }

  private pickStack(entry: BagEntry): void {
    if (quickSellSetting.get()) {
      void this.sell(entry, entry.qty);
      return;
    }
    guiSound("shuffle");
    this.choose(entry);
  }

  protected override onNoticeGone(): void {
    if (!this.buySleeps) return;
    this.buySleeps = false;
    this.render();
  }

  protected draw(layer: Layer): void {
    if (this.sel?.slot !== undefined && !this.chosenStack()) this.sel = null;
    if (this.forRank) this.drawRank(layer);
    else this.money(layer, shopMoney.gilX, shopMoney.jilX, shopMoney.y);
    layer.push(
      ...checkbox(at.usableOnly, usableOnlySetting.get(), () => {
        usableOnlySetting.set(!usableOnlySetting.get());
        this.page = 0;
        this.choose(null);
      }),
    );
    this.drawGoods(layer);
    if (this.sel) this.drawChoice(layer, this.sel.code);
    this.bag(layer, at.bag, { sel: this.chosenStack(), pick: (entry) => this.pickStack(entry) });
    this.drawQuickSell(layer);
  }

  private drawRank(layer: Layer): void {
    const medal = rankIconSteps.findLast((step) => step <= this.rank) ?? 0;
    layer.push(
      placedImage("shop/rankshop_head", at.rankHead),
      placedImage("shop/rankshop_top", at.rankTop),
      drawSpriteNumber(this.rp, "s", 700, 38, 1, "left"),
      drawSpriteNumber(this.rank, "s", 855, 38, 1, "left"),
      placedImage(`rank/${medal}`, at.rankMedal),
    );
  }

  private drawGoods(layer: Layer): void {
    const goods = this.goods();
    const { shown, pages } = this.pageOf(goods, shopRows);
    if (shown.length > 0) this.sel ??= { code: shown[0] };
    shown.forEach((code, row) => {
      this.drawGood(layer, code, row * shopRowStep);
    });
    if (this.lists && goods.length === 0) {
      const text = usableOnlySetting.get()
        ? translate("ไม่มีสินค้าที่ใช้ได้ (เอาเครื่องหมาย useable ออกเพื่อดูทั้งหมด)")
        : translate("ไม่มีสินค้า");
      layer.push(placedText(text, at.noGoods));
    }
    const label = placedText(String(this.page + 1), at.pageNumber, "ng-line bold");
    layer.push(...pager(at.pageBack, at.pageNext, label, (step) => this.turnPage(step, pages)));
  }

  private drawGood(layer: Layer, code: string, down: number): void {
    const { lv = 0 } = this.item(code);
    const { currency, unit } = this.cost(code);
    const tooLow = this.tooLow(code);
    const levelLook = lv < 0 ? "rank" : lv > (this.game.ch?.level ?? 1) ? "short" : "";
    const priceLook = unit > this[currency] ? "short" : currency;
    const pick = (): void => {
      guiSound("shuffle");
      this.showPane(1);
      this.choose({ code });
    };
    const isChosen = this.sel?.code === code && this.sel.slot === undefined;
    if (isChosen) layer.push(placedImage("shop/shophighlight", moved(at.row, 0, down)));
    if (!tooLow) {
      const row = hotButton(moved(at.rowButton, 0, down), "shop/button_shop_h", pick, this.name(code));
      layer.push(asChosen(row, isChosen));
    }
    layer.push(
      itemIcon(code, moved(at.rowIcon, 0, down)),
      placedText(this.name(code), moved(at.rowName, 0, down), "ng-line left small bold"),
      placedText(String(Math.abs(lv) || "--"), moved(at.rowLevel, 0, down), `ng-line ${levelLook}`),
      placedText(
        groupDigits(unit) + currencyLetters[currency],
        moved(at.rowPrice, 0, down),
        `ng-line right ${priceLook}`,
      ),
    );
    if (tooLow) layer.push(placedImage("shop/ranktoolow", moved(at.row, 0, down)));
  }

  private drawChoice(layer: Layer, code: string): void {
    const stack = this.chosenStack();
    const { currency, unit } = this.cost(code);
    const most = stack ? stack.qty : maxBuy(unit, this[currency]);
    this.qty = clamp(this.qty, 1, most);
    const count = (qty: number): void => {
      this.qty = qty;
      this.render();
    };
    const step = (by: number): void => count(this.qty + by);
    const touch = isTouchUi();
    const limit = (which: "least" | "most", label: string, qty: number): HTMLElement =>
      touch
        ? textButton(shopTouchPlaces[which], label, () => count(qty))
        : hotButton(at[which], null, () => count(qty), label);
    const deal = touch ? shopTouchPlaces : at;
    layer.push(
      placedText(this.name(code), at.name, "ng-line bold"),
      placedText(this.des(code), at.description, "ng-text"),
      ...statValues(code, this.item(code), at.stat, statSteps[0]),
      itemIcon(code, at.icon),
      placedText(String(this.qty), at.quantity, "ng-line bold"),
      stepButton(at.more, "common/button_numup_h", 1, step),
      stepButton(at.fewer, "common/button_numdown_h", -1, step),
      limit("least", "Min", 1),
      limit("most", "Max", most),
    );
    if (stack) {
      const price = this.sellPrice(code);
      layer.push(
        placedText(`${price === null ? "?" : groupDigits(price * this.qty)}g`, at.total, "ng-line bold"),
        asDeed(
          pictureButton(
            deal.sell,
            "shop/button_sell",
            () => void this.sell(stack, this.qty),
            translate("ขาย"),
          ),
        ),
      );
      return;
    }
    const total = unit * this.qty;
    const tooLow = this.tooLow(code);
    const look = tooLow || total > this[currency] ? "short" : currency;
    layer.push(
      placedText(
        tooLow ? "???" : groupDigits(total) + currencyLetters[currency],
        at.total,
        `ng-line bold ${look}`,
      ),
      asDeed(
        pictureButton(
          deal.buy,
          "shop/button_buy",
          this.buySleeps ? null : () => void this.buy(code),
          translate("ซื้อ"),
        ),
      ),
    );
  }

  private drawQuickSell(layer: Layer): void {
    const toggle = (): void => {
      quickSellSetting.set(!quickSellSetting.get());
      this.choose(null);
    };
    const title = translate("ขายในคลิกเดียว: คลิกกองไอเทมในกระเป๋าเพื่อขายทั้งกองทันที");
    const label = placeAt(makeButton("ng-quicksell", translate("ขายในคลิกเดียว (ขายทั้งกองทันที)")), at.quickLabel);
    label.title = title;
    // The checkbox stands for both among the keys.
    label.tabIndex = -1;
    label.addEventListener("click", () => {
      guiSound("toggle");
      toggle();
    });
    layer.push(label, ...checkbox(at.quickSell, quickSellSetting.get(), toggle, title));
  }

  private buyRefusal(code: string, total: number): string | null {
    const { currency } = this.cost(code);
    if (this.forRank && this.tooLow(code)) return "Rank too low!";
    if (total > this[currency]) return tooPoor[currency];
    return this.freeSlot() ? null : "Not enough slot";
  }

  private async buy(code: string): Promise<void> {
    guiSound("beep");
    const { qty, rank } = this;
    const { currency, unit } = this.cost(code);
    const refusal = this.buyRefusal(code, unit * qty);
    if (refusal) return this.notice(refusal);
    const request = () => this.ctx.session.shopBuy(code, qty, { [currency]: unit * qty, rank });
    if (!(await this.trade(request, translate("ซื้อไม่สำเร็จ")))) return;
    this.choose(this.sel);
    this.notice(translate("ได้รับ {name} x{n}", { name: this.name(code), n: qty }));
  }

  private async sell(entry: BagEntry, wanted: number): Promise<void> {
    guiSound("beep");
    const { code, slot } = entry;
    const price = this.sellPrice(code);
    if (code.startsWith("k")) return this.notice("Cannot sell key item");
    if (isItemLocked(entry)) return this.notice(translate("ไอเทมนี้ถูกล็อกอยู่"));
    if (price === 0) return this.notice(translate("ขายไอเทมนี้ไม่ได้"));
    const qty = Math.min(wanted, entry.qty);
    const before = this.gil;
    const request = () => this.ctx.session.sellSlot(code, slot, qty);
    const reply = await this.trade(request, "Cannot Sell that item", [entry]);
    if (!reply) return;
    const n = reply.done ?? qty;
    const gil = reply.gil === null ? (price ?? 0) * n : reply.gil - before;
    this.sel = null;
    this.qty = 1;
    this.buySleeps = true;
    this.notice(translate("ขาย {name} x{n} ได้ {gil}g", { name: this.name(code), n, gil: groupDigits(gil) }));
    this.render();
  }

  /** Gives the reply when the trade was made. Money and bag are taken from a refusal, too. */
  private trade(
    request: () => Promise<ShopReply>,
    refusal: string,
    sold: readonly BagEntry[] = [],
  ): Promise<ShopReply | null> {
    return this.actWith(sold, async () => {
      this.notice("processing request...");
      const reply = await request();
      this.ctx.onChange(reply);
      if (reply.ok === false) {
        this.notice(ownValue(shopErrors, reply.why ?? "") ?? refusal);
        return null;
      }
      audioPlayer.play("coin");
      return reply;
    });
  }
}
