// The smith, the bistro and the two labs: a recipe, its materials, a fee for luck, and the attempt.
import { keepLoading } from "../../../../core/assets/load-retry";
import { clamp } from "../../../../core/numbers";
import { ownValue } from "../../../../core/read";
import type { Undo } from "../../../../core/scope";
import { translate } from "../../../../core/text";
import {
  CraftKind,
  craftChance,
  craftYield,
  isRecipeOff,
  isSameKind,
  isSlotMaterial,
  labLevel,
  luckMoney,
  mostLuck,
  workOf,
  workRefusal,
} from "../../../../game/rules/economy/crafting";
import { craftMaterials, type Material } from "../../../../game/rules/economy/materials";
import { loadNpcLists, type NpcLists } from "../../../../game/rules/economy/npc-lists";
import type { BagEntry } from "../../../../game/rules/items/items";
import { isItemLocked } from "../../../../net/lists/item-locks";
import type { CompoundReply } from "../../../../net/session/session-town";
import { guiSound } from "../../../kit/gui-sound";
import { beginSuspense } from "../../../kit/suspense";
import { moved, type Place, placedImage, placedText } from "../../shared/placing";
import { itemIcon } from "../kit/cells";
import type { NpcWindowContext } from "../kit/context";
import { asChosen, asDeed, hotButton, pager, pictureButton, stepButton } from "../kit/controls";
import { materialIcon, stackNow, tabRow } from "../kit/goods";
import { type Layer, NpcGuiWindow } from "../kit/npc-window";
import { drawSpriteNumber } from "../kit/sprite-numbers";
import { CraftResult, slotsOf } from "./craft-result";
import { craftPlaces as at, craftingStations, craftMoney, materialGrid, recipeGrid } from "./geometry";
import { craftingSigns, craftTabNames, makeNames } from "./signs";

const lockedText = translate("ไอเทมนี้ล็อกอยู่");
const craftingErrors: Readonly<Record<string, string>> = {
  materials: translate("วัตถุดิบไม่ครบ"),
  funds: translate("เงินไม่พอ"),
  locked: lockedText,
  unknown: "Compound Error!",
  off: translate("สูตรนี้ปิดอยู่ชั่วคราว"),
  lab: translate("ใช้ห้องแล็บนี้ไม่ได้"),
  lablevel: translate("ห้องแล็บยังไม่ถึงระดับของสูตรนี้"),
};

/** The piece to work on, and the one to copy. */
const drops = [
  { picture: "compound/drop", help: "คลิกไอเทมในกระเป๋าเพื่อใส่ชิ้นที่จะหลอม" },
  { picture: "compound/replica", help: "คลิกไอเทมในกระเป๋าเพื่อใส่ชิ้นที่จะคัดลอก" },
] as const;

const inGrid = (
  first: Place,
  i: number,
  { columns, across, down }: typeof recipeGrid | typeof materialGrid,
): Place => moved(first, (i % columns) * across, Math.floor(i / columns) * down);

export interface CraftingOptions {
  readonly npc: string;
  readonly type?: number;
  readonly ctx: NpcWindowContext;
  onResult(ok: boolean): void;
}

export class CraftingWindow extends NpcGuiWindow {
  private readonly type: number;
  private readonly onResult: CraftingOptions["onResult"];
  private lists: NpcLists | null = null;
  private tab: string;
  private sel: string | null = null;
  private result: CraftResult | null = null;
  private luck = 0;
  private drops: (BagEntry | null)[] = [];
  /** What the player had before the attempt, shown until its bar is full: his bag would tell how it went. */
  private before: NpcWindowContext["game"] | null = null;
  private reveal: Undo = () => {};

  constructor({ npc, type: asked = 0, ctx, onResult }: CraftingOptions) {
    const type = asked in craftingStations ? asked : 0;
    const { skin, portrait, tabs } = craftingStations[type];
    super({
      title: npc,
      width: 1024,
      bg: [`compound/${skin}`, at.background[0], at.background[2]],
      portrait,
      close: [...at.close, "compound/button_close_h"],
      notice: at.notice,
      signs: craftingSigns,
      used: at.used,
      cut: 754,
      panes: [
        [74, 600],
        [550, 1024],
      ],
      paneNames: [translate("สูตร"), translate("วัตถุดิบ / กระเป๋า")],
      chat: at.chat,
      ctx,
    });
    this.type = type;
    this.onResult = onResult;
    this.tab = tabs[0]?.[0] ?? "";
    this.scope.add(() => {
      this.result?.dispose();
      this.reveal();
    });
    this.render();
    void keepLoading(loadNpcLists).then((lists) => {
      this.lists = lists;
      this.render();
    });
  }

  override get game(): NpcWindowContext["game"] {
    return this.before ?? super.game;
  }

  private get kind(): number {
    return this.tab === "special" ? CraftKind.slotWork : this.type + 1;
  }

  private recipes(): string[] {
    const { lists, type, game } = this;
    if (!lists) return [];
    const table = [lists.compound, lists.cooking, lists.alchemist, lists.gadget][type];
    const codes = ownValue(table, this.tab || labLevel(type, game.ch?.skills ?? [])) ?? [];
    return codes.filter((code) => ownValue(this.items, code) && !isRecipeOff(game.bagState.compound, code));
  }

  private materials(code: string): Material[] {
    return craftMaterials(this.game.data?.recipes["compound"], code);
  }

  private possible(code: string): boolean {
    const materials = this.materials(code);
    return (
      materials.length > 0 && materials.every(([one, qty]) => isSlotMaterial(one) || this.have(one) >= qty)
    );
  }

  private choose(code: string | null): void {
    this.sel = code;
    this.drops = [];
    this.showResult(null);
  }

  private showResult(result: CraftResult | null): void {
    if (!result !== !this.result) this.lookAt(result ? at.resultUsed : at.used);
    const last = this.result;
    this.result = result;
    last?.dispose();
    if (last) this.reveal();
    this.render();
  }

  private hideOutcome(): void {
    const endSuspense = beginSuspense();
    this.before = { ...super.game };
    this.reveal = () => {
      this.before = null;
      endSuspense();
    };
  }

  protected draw(layer: Layer): void {
    const { sel, result } = this;
    const { tabs, make } = craftingStations[this.type];
    this.drops = this.drops.map((entry) => stackNow(this.game.bag, entry));
    this.money(layer, craftMoney.gilX, craftMoney.jilX, craftMoney.y);
    layer.push(
      ...tabRow(tabs, craftTabNames, this.tab, (tab) => {
        this.tab = tab;
        this.page = 0;
        this.choose(null);
      }),
    );
    this.drawRecipes(layer);
    this.drawLuck(layer);
    const [picture, place] = make;
    const begin = !result && sel && this.possible(sel) ? () => void this.make(sel) : null;
    layer.push(asDeed(pictureButton(place, `compound/${picture}`, begin, translate(makeNames[picture]))));
    result?.draw(layer);
    if (sel) this.drawIngredients(layer, sel);
    else if (this.recipes().length > 0)
      layer.push(placedText(translate("เลือกสูตรเพื่อดูวัตถุดิบ"), at.description, "ng-text"));
    const takesPieces = this.kind === CraftKind.slotWork && sel && !result;
    const pieces = {
      pick: (entry: BagEntry) => this.dropIn(entry),
      dim: (entry: BagEntry) => this.drops.includes(entry),
    };
    this.bag(layer, at.bag, takesPieces ? pieces : {});
  }

  private drawRecipes(layer: Layer): void {
    const { shown, pages } = this.pageOf(this.recipes(), recipeGrid.columns * recipeGrid.rows);
    shown.forEach((code, i) => {
      const place = inGrid(at.firstRecipe, i, recipeGrid);
      const possible = this.possible(code);
      const mark = code === this.sel ? (possible ? "a" : "h") : possible && "p";
      const pick = (): void => {
        guiSound("click");
        this.showPane(1);
        this.choose(code);
      };
      if (mark) layer.push(placedImage(`compound/recipe_${mark}`, [place[0] - 6, place[1] - 6, 75, 75]));
      const title = this.name(code) + (possible ? "" : `\n${translate("(วัตถุดิบไม่ครบ)")}`);
      layer.push(itemIcon(code, place), asChosen(hotButton(place, null, pick, title), code === this.sel));
    });
    if (this.lists && shown.length === 0) {
      const text = translate(this.tab ? "ไม่มีสูตร" : "ห้องแล็บยังไม่มีสูตร (เรียนทักษะห้องแล็บก่อน)");
      layer.push(placedText(text, at.noRecipes));
    }
    const forget = (): void => {
      this.sel = null;
    };
    const label = placedText(`${this.page + 1}/${pages}`, at.pageNumber, "ng-line bold");
    layer.push(
      ...pager(at.pageBack, at.pageNext, label, (step) => this.turnPage(step, pages, forget, "select")),
    );
  }

  private drawLuck(layer: Layer): void {
    const change = (by: number): void => {
      guiSound("shuffle");
      const most = by > 0 ? Math.min(mostLuck, this[luckMoney(this.kind)]) : mostLuck;
      this.luck = clamp(this.luck + by, 0, most);
      this.render();
    };
    layer.push(
      placedText(String(this.luck), at.luck, "ng-line bold"),
      stepButton(at.moreLuck, "compound/numup", 10, change),
      stepButton(at.lessLuck, "compound/numdown", -10, change),
    );
  }

  private drawIngredients(layer: Layer, code: string): void {
    const rules = this.game.bagState.compound;
    const [lo, hi] = craftYield(rules, code, this.kind);
    const [x, y, width, height] = at.description;
    layer.push(
      placedText(this.name(code), at.name, "ng-line bold"),
      placedText(this.des(code), [x, y, width, hi > 1 ? 70 : height], "ng-text"),
      drawSpriteNumber(craftChance(rules, code, this.luck), "s", ...at.chance),
    );
    const pieces =
      lo === hi ? translate("สำเร็จได้ {n} ชิ้น", { n: hi }) : translate("สำเร็จได้ {lo}~{hi} ชิ้น", { lo, hi });
    if (hi > 1) layer.push(placedText(pieces, at.yield, "ng-line left small bold jil"));
    if (!this.possible(code))
      layer.push(placedText(craftingErrors["materials"] ?? "", at.missing, "ng-line wrap small bold short"));
    const shown = this.materials(code).slice(0, materialGrid.columns * materialGrid.rows);
    shown.forEach((material, i) => {
      const place = inGrid(at.material, i, materialGrid);
      const isSlot = isSlotMaterial(material[0]);
      if (isSlot && i >= drops.length) return;
      if (i % materialGrid.columns > 0)
        layer.push(placedImage("compound/plus_h", inGrid(at.plus, i, materialGrid)));
      if (isSlot) this.drawDrop(layer, i, place);
      else layer.push(...materialIcon(this, material, this.have(material[0]), place));
    });
  }

  private drawDrop(layer: Layer, index: number, [x, y]: Place): void {
    const { picture, help } = drops[index];
    const entry = this.drops[index];
    const takeOut = (): void => {
      this.drops[index] = null;
      this.render();
    };
    layer.push(placedImage(entry ? `${picture}_h` : picture, [x - 4, y - 14, 72, 81]));
    if (!entry) {
      const text = translate(help);
      layer.push(hotButton([x, y, 64, 64], null, () => this.notice(text), text));
      return;
    }
    const title = `${this.name(entry.code)}${slotsOf(entry.meta)}\n${translate("คลิกเพื่อเอาออก")}`;
    layer.push(itemIcon(entry.code, [x, y]), hotButton([x, y, 64, 64], null, takeOut, title));
  }

  private needsModel(code: string): boolean {
    return isSlotMaterial(this.materials(code)[1]?.[0]);
  }

  private dropIn(entry: BagEntry): void {
    const { sel } = this;
    if (!sel || this.drops.includes(entry)) return;
    const isModel = Boolean(this.drops[0]) && this.needsModel(sel);
    const refusal = isItemLocked(entry)
      ? lockedText
      : workRefusal(sel, entry, this.item(entry.code).lv ?? 0, isModel);
    if (refusal) {
      this.notice(refusal);
      return;
    }
    guiSound("click");
    this.drops[Number(isModel)] = entry;
    this.render();
  }

  private refusal(code: string): string | null {
    const [piece, model] = this.drops;
    if (!this.possible(code)) return craftingErrors["materials"];
    if (!this.freeSlot()) return "Need an empty slot";
    if (this.kind === CraftKind.slotWork) {
      if (!piece) return "Please select item for compounding";
      if (!model && this.needsModel(code)) return "Please select repricate item";
      if (model && workOf(code) === "s_rpc" && !isSameKind(piece, model)) return "Items not the same type";
    }
    const money = luckMoney(this.kind);
    return this.luck > this[money] ? `Not enough ${money}` : null;
  }

  private async make(recipe: string): Promise<void> {
    const refusal = this.refusal(recipe);
    if (refusal) return this.notice(refusal);
    guiSound("click");
    const pieces = this.drops.filter((piece) => piece !== null);
    const [slot1, slot2] = [this.drops[0]?.slot, this.drops[1]?.slot];
    const wanted = { type: this.kind, recipe, luck: this.luck, slot1, slot2 };
    await this.actWith(pieces, async () => {
      if (this.closed) return;
      this.hideOutcome();
      try {
        this.take(await this.ctx.session.compound(wanted));
      } finally {
        if (!this.result) this.reveal();
      }
    });
  }

  private take(reply: CompoundReply): void {
    this.ctx.onChange(reply);
    const why = String(reply.why ?? "");
    if (reply.result === 0) this.notice(ownValue(craftingErrors, why) ?? (why || "Compound Error!"));
    if (reply.result === 0 || this.closed) return;
    const ok = reply.result === 1;
    const onShown = (): void => {
      this.reveal();
      this.onResult(ok);
    };
    this.drops = [];
    this.showResult(
      new CraftResult({ window: this, item: reply.item, ok, onShown, onDone: () => this.showResult(null) }),
    );
  }
}
