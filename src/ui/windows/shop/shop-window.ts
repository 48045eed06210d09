// The window of the item mall, the market, the exchange and gift codes: its tabs, and what their pages share.

import { isSafeName, type Outside, ownValue, recordOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { itemName } from "../../../game/rules/items/item-traits";
import { type BagEntry, itemIconUrl } from "../../../game/rules/items/items";
import type { ItemRecord, ItemTable } from "../../../game/rules/static-data";
import { makeImage } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { isTyping, keyRanks, onKeyDown } from "../../kit/key-stack";
import { GameWindow } from "../shared/game-window";
import type { StackAction } from "../shared/item-card";
import { attachPetTooltip } from "../shared/pet-tips";
import { redraw } from "../shared/placing";
import type { ShopContext, ShopFrame, ShopOptions, ShopTab } from "./context";
import { ExchangePage } from "./exchange-page";
import { drawGiftPage } from "./gift-page";
import { MallPage } from "./mall-page";
import { MarketPage } from "./market-page";
import { type Choice, choiceButtons, emptyNote, group, span } from "./parts";
import "./shop.css";

/**
 * Builds the shop window, switches between its four tabs and gives their pages what they share:
 * the item table, icons and a message line. The constructor lays out the body, creates the pages,
 * takes over some keys and opens the first tab through show. Loading is asynchronous, so show
 * records the tab first, and shows tells later whether an answer still belongs on the screen.
 * keepItems adds outside records to the table from which item and icon draw.
 */
const shopTabs: readonly Choice<ShopTab>[] = [
  ["mall", "Item Mall"],
  ["market", translate("ตลาดกลาง")],
  ["exchange", translate("แลกของ")],
  ["gift", translate("โค้ดของขวัญ")],
];

export class ShopMarketWindow extends GameWindow implements ShopFrame {
  readonly page = group("ecpage");
  /** The static data's own table: what the server adds to it is known to the whole page. */
  readonly items: ItemTable;
  private readonly tabs = group("ectabs");
  private readonly msg = group("ecmsg");
  private readonly mall: MallPage;
  private readonly market: MarketPage;
  /**
   * Created right after super returns, before the constructor has set items, so its own
   * constructor can't use the table yet.
   */
  private readonly exchange = new ExchangePage(this);

  constructor(
    readonly ctx: ShopContext,
    private tab: ShopTab = "mall",
    { sell, focus }: ShopOptions = {},
  ) {
    super(translate("ร้านค้าและตลาด"));
    // Without static data the window starts with an empty table of its own, which keepItems can
    // still fill.
    this.items = ctx.game.data?.items ?? {};
    this.root.classList.add("ecwin", "shopwin");
    this.msg.setAttribute("role", "status");
    this.body.append(this.tabs, this.page, this.msg);
    this.mall = new MallPage(this, focus);
    this.market = new MarketPage(this, sell);
    this.scope.listen(this.root, "keydown", (event: KeyboardEvent) => {
      // What is typed, and what presses a control, is no key of the game.
      const { key, target, isComposing } = event;
      if (key === " " || isTyping(target)) event.stopPropagation();
      // The first press leaves the field, the next one the window.
      if (key === "Escape" && !isComposing && isTyping(target)) (target as HTMLElement).blur();
    });
    this.scope.add(onKeyDown(keyRanks.list, (event) => this.pressByKey(event)));
    void this.show(tab);
  }

  /** Enter would otherwise open the chat, and a card is no button of the browser's. */
  private pressByKey({ key, target, repeat }: KeyboardEvent): boolean {
    if (!(target instanceof HTMLElement) || !this.root.contains(target) || isTyping(target)) return false;
    // Enter presses whatever has the focus inside the window, while the space bar does so only for
    // elements with the role of a button.
    if (key !== "Enter" && !(key === " " && target.matches("[role=button]"))) return false;
    // A held key is still claimed but doesn't click again, so one long press counts once.
    if (!repeat) target.click();
    return true;
  }

  shows(tab: ShopTab): boolean {
    return this.tab === tab && !this.closed;
  }

  async show(tab: ShopTab): Promise<void> {
    if (this.closed) return;
    this.tab = tab;
    const choose = (next: ShopTab): void => {
      this.say("");
      void this.show(next);
    };
    redraw(this.tabs, choiceButtons("ectab", shopTabs, tab, choose));
    this.market.tip.hide();
    // All tabs share this one element, so a busy mark left by the last page would carry over to
    // the next.
    this.page.classList.remove("ecbusy");
    this.page.replaceChildren(emptyNote(translate("กำลังโหลด...")));
    try {
      // The other tabs' names are also the names of the fields that hold their pages.
      if (tab === "gift") drawGiftPage(this);
      else await this[tab].load();
    } catch (error) {
      // If the player has moved from the mall to the market, a late failure of the mall is logged
      // but doesn't overwrite the market's page.
      console.warn("[shop]", error);
      if (this.shows(tab)) this.page.replaceChildren(emptyNote(translate("โหลดไม่สำเร็จ")));
    }
  }

  /**
   * An empty text clears the line without a sound. After closing, nothing happens, so late answers
   * stay silent.
   */
  say(text: string, bad = false): void {
    if (this.closed) return;
    this.msg.textContent = text;
    this.msg.classList.toggle("bad", bad);
    if (text) guiSound(bad ? "cancel" : "tick");
  }

  /**
   * Returns a fresh object, so setting a field on it doesn't touch the table. An unknown code
   * still gives an object with a name.
   */
  item(code: string): ItemRecord & { name: string } {
    return { ...ownValue(this.items, code), name: itemName(this.items, code) };
  }

  /**
   * A new record is taken only if its code starts with one small letter and an underscore: "a_1"
   * passes, "A_1" and "1" don't. A known item keeps its record and gains at most a des_th it
   * lacked.
   */
  keepItems(records: Outside): void {
    for (const [code, record] of Object.entries(recordOr(records))) {
      const known = ownValue(this.items, code);
      const { des_th } = recordOr(record);
      if (!known && /^[a-z]_/.test(code)) this.items[code] = recordOr(record);
      else if (known && !known.des_th && typeof des_th === "string") known.des_th = des_th;
    }
  }

  /**
   * Gil and codes that aren't safe names get an empty box of the same class instead of a picture.
   */
  icon(code: string): HTMLElement {
    const image =
      isSafeName(code) && code !== "gil" ? makeImage(itemIconUrl(code), "ecicon") : span("ecicon", "");
    return attachPetTooltip<HTMLElement>(image, code, this.item(code).name);
  }

  /**
   * Runs for both pages whichever tab is open. The exchange and the gift page aren't redrawn here.
   */
  override render(): void {
    this.mall.render();
    this.market.render();
  }

  override stackAction(entry: BagEntry): StackAction | null {
    return this.market.stackAction(entry);
  }
}
