// The item menu: the character's sheet and what it wears above, the bag or the recipe book below.
import { numberOr } from "../../../../core/read";
import { Settings } from "../../../../core/settings";
import { translate } from "../../../../core/text";
import { splitCodes } from "../../../../game/rules/items/items";
import { keys } from "../../../../net/codes";
import { guiSound } from "../../../kit/gui-sound";
import { sheetLayout as at, type Spot } from "../geometry";
import type { Panel, View } from "../panel";
import { hotControl, numberImage, picture, pictureOf } from "../widgets";
import { BagGrid } from "./bag-grid";
import { Discard } from "./discard";
import { ItemMenu } from "./item-menu";
import { RecipeBook } from "./recipe-book";
import { drawSheet } from "./stat-sheet";
import { drawEquipmentRow, drawFashionRow } from "./worn-rows";
import "./items.css";

/** More digits than the place has room for are drawn smaller. They end where others do. */
function drawMoney(body: HTMLElement, money: number, [x, y]: Spot, room: number): void {
  const digits = String(Math.floor(money)).length;
  // A comma is half as wide as a digit.
  const scale = Math.min(1, room / (digits + Math.floor((digits - 1) / 3) / 2));
  numberImage(body, money, "s", [x + 15 * (1 - scale), y + 13 * (1 - scale)], scale);
}

export class ItemTab {
  /** The row of worn things shows the fashion, and a click in the bag puts a look on. */
  private fashion = false;
  private readonly discard: Discard;
  private readonly menu: ItemMenu;
  private readonly bag: BagGrid;
  private readonly recipes: RecipeBook;

  constructor(private readonly panel: Panel) {
    this.discard = new Discard(panel);
    this.menu = new ItemMenu(panel, this.discard);
    this.bag = new BagGrid(panel, this.menu, this.discard);
    this.recipes = new RecipeBook(panel);
  }

  leave(): void {
    this.menu.close();
    this.discard.drop();
  }

  draw(view: View): void {
    const { panel } = this;
    const { game, session } = panel.ctx;
    const { body, ch } = view;
    const isBook = view.tab === "recipe";
    drawSheet(panel, view);
    if (!isBook) this.drawFashionSwitch(body);
    if (this.fashion && !isBook) {
      drawFashionRow(panel, view);
      this.bag.draw(view, splitCodes(ch.fashion), true);
    } else {
      const worn = splitCodes(`${ch.equipment},${ch.pet}`);
      drawEquipmentRow(panel, view, worn, this.menu);
      if (isBook) this.recipes.draw(view);
      else this.bag.draw(view, worn, false);
    }
    drawMoney(body, game.gil, at.gil, 6.6);
    drawMoney(body, numberOr(session.login?.get(keys.money.jil)), at.jil, 5.6);
    this.menu.reopen(view);
  }

  private drawFashionSwitch(body: HTMLElement): void {
    const { panel } = this;
    const title =
      translate(this.fashion ? "กลับไปหน้าอุปกรณ์" : "แฟชั่น: ใส่ชุดทับอุปกรณ์ (เปลี่ยนแค่รูปลักษณ์)") +
      (Settings.hideMyFashion ? translate(" -- ซ่อนแฟชั่นบนจอของเราอยู่ (System Menu > Extras) คนอื่นยังเห็น") : "");
    picture(body, at.fashion, pictureOf(at.fashion));
    const button = hotControl(body, at.fashion, title, () => {
      this.fashion = !this.fashion;
      panel.sel = null;
      panel.tips.hide();
      guiSound("toggle", 0.6);
      panel.render();
    });
    button.classList.add("fashion");
    button.ariaPressed = String(this.fashion);
  }
}
