// The six places of what a character wears: its gear and pet, or in fashion mode the looks that lie over them.

import { deviceInUse } from "../../../../core/device";
import { ownValue } from "../../../../core/read";
import { translate } from "../../../../core/text";
import { raceWord } from "../../../../game/rules/characters/races";
import { type BagEntry, fashionWearError, findBagItem, splitCodes } from "../../../../game/rules/items/items";
import { heroesData } from "../../../../world/heroes/heroes";
import { menuPressHint, onMenuPress } from "../../../input/menu-press";
import { makeElement, makeImage } from "../../../kit/elements";
import { eyeIcon } from "../../../kit/icons";
import { skinImage } from "../../../kit/skin";
import { petLevelInfo } from "../../shared/pet-tips";
import type { CharacterGame } from "../context";
import { sheetLayout } from "../geometry";
import type { Panel, View } from "../panel";
import { bareButton } from "../widgets";
import { fillCell, type ItemCell, leaveEmpty, onCellClick } from "./cells";
import type { ItemMenu } from "./item-menu";

const equipSlotLetters = ["w", "a", "c", "b", "t", "p"] as const;

const wornCell = (body: HTMLElement, place: number): ItemCell =>
  bareButton(body, sheetLayout.worn(place), "eq");

export function drawEquipmentRow(
  panel: Panel,
  { body, data }: View,
  worn: readonly string[],
  menu: ItemMenu,
): void {
  const { ctx } = panel;
  equipSlotLetters.forEach((letter, place) => {
    const cell = wornCell(body, place);
    const code = worn.find((other) => other.startsWith(letter) && ownValue(data.items, other));
    if (!code) {
      leaveEmpty(cell);
      return;
    }
    // The plain suit lies in no bag.
    const own = findBagItem(ctx.game.bag, code, ctx.game.ch?.cid);
    const entry = own ?? { code, slot: -1, qty: 1, meta: null };
    const pet = petLevelInfo(code);
    fillCell(panel, cell, code, own?.meta, [
      pet?.out && pet.next ? translate("ได้ EXP {share}% ของ EXP ภารกิจ", { share: pet.share }) : "",
      translate("คลิกเพื่อถอด"),
      deviceInUse() === "fingers" ? "" : translate("คลิกขวา: เมนูไอเทม (ถอด ล็อก สารานุกรม)"),
    ]);
    if (pet?.out) cell.append(makeElement("span", "petlv", `Lv ${pet.lv}`));
    onCellClick(cell, () => ctx.onEquip(code));
    menu.offer(cell, entry, true);
    onMenuPress(cell, () => cell.itemMenu?.());
  });
}

/** Null when the character can wear the item as fashion, else why not. */
export function fashionError({ ch, data }: CharacterGame, code: string): string | null {
  const race = ch?.race ?? "";
  return fashionWearError(code, data && ownValue(data.items, code), race, ownValue(heroesData() ?? {}, race));
}

export function switchFashion({ ctx, tips }: Panel, code: string): void {
  tips.hide();
  ctx.onFashion(code);
}

export function drawFashionRow(panel: Panel, { body, ch }: View): void {
  const plainSuit = `a_${ch.race}`;
  equipSlotLetters.forEach((letter, place) => {
    const cell = wornCell(body, place);
    const code = splitCodes(ch.fashion).find((other) => other.startsWith(letter));
    if (letter === "p") {
      drawShowSwitch(panel, cell, ch.fashionShow);
      return;
    }
    cell.classList.toggle(letter === "b" ? "nofash" : "fashoff", letter === "b" || !ch.fashionShow);
    if (code === plainSuit) {
      const name = translate("ชุดธรรมดาของเผ่า");
      cell.classList.add("plain");
      cell.ariaLabel = name;
      cell.append(makeImage(skinImage(`avatar/avatar_${raceWord(ch.race)}`), "icon"));
      panel.tips.attach(cell, () => [name, translate("แฟชั่น: ใส่ทับชุดที่สวมอยู่"), translate("คลิกเพื่อถอดแฟชั่น")]);
    } else if (code) {
      const hint = translate("แฟชั่น: เปลี่ยนแค่รูปลักษณ์ ค่าสเตตัสมาจากของที่สวมอยู่ -- คลิกเพื่อถอด");
      fillCell(panel, cell, code, undefined, [hint]);
    } else if (letter === "a") {
      cell.title = menuPressHint("คลิกขวา: ใส่ชุดธรรมดาของเผ่า", "กดค้าง: ใส่ชุดธรรมดาของเผ่า");
      onMenuPress(cell, () => switchFashion(panel, plainSuit));
    } else {
      leaveEmpty(cell);
      if (letter === "b") cell.title = translate("ไม่มีช่องแฟชั่น");
    }
    if (code) onCellClick(cell, () => switchFashion(panel, code));
  });
}

function drawShowSwitch({ ctx, tips }: Panel, cell: ItemCell, shown: boolean): void {
  cell.classList.add("fashshow", shown ? "on" : "off");
  cell.append(eyeIcon(), makeElement("span", null, translate(shown ? "แสดง" : "ซ่อนอยู่")));
  tips.attach(cell, () => [
    translate(shown ? "แฟชั่น: ทุกคนเห็น" : "แฟชั่น: ซ่อนอยู่"),
    translate("แสดงชุดแฟชั่นให้ทุกคนเห็น / ซ่อนไว้แล้วแสดงอุปกรณ์จริง (ช่องแฟชั่นยังอยู่)"),
    translate(shown ? "คลิกเพื่อซ่อน" : "คลิกเพื่อแสดง"),
  ]);
  onCellClick(cell, () => {
    tips.hide();
    ctx.onFashionShow(!shown);
  });
}

/** A cell of the bag while fashion mode is on. */
export function fashionCell(panel: Panel, cell: ItemCell, { code, meta }: BagEntry): void {
  const why = fashionError(panel.ctx.game, code);
  fillCell(panel, cell, code, meta, [why ?? translate("คลิกเพื่อใส่เป็นแฟชั่น (เปลี่ยนแค่รูปลักษณ์)")]);
  if (why === null) onCellClick(cell, () => switchFashion(panel, code));
  else cell.classList.add("dim");
}
