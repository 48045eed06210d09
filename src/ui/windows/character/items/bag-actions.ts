// Moving, splitting and locking stacks. The page only asks: the bag changes when the server says so.
import { translate } from "../../../../core/text";
import { itemCommand } from "../../../../game/rules/characters/commands";
import { firstFreeBagSlot, pageOfSlot } from "../../../../game/rules/items/bag-state";
import type { BagEntry } from "../../../../game/rules/items/items";
import { isItemLocked, switchItemLock } from "../../../../net/lists/item-locks";
import { guiSound } from "../../../kit/gui-sound";
import type { CharacterContext } from "../context";
import type { Panel } from "../panel";
import { nameOf } from "./item-press";

/** What becomes of a stack that lies there is the server's to say. */
export function moveStack({ game, session }: CharacterContext, entry: BagEntry, target: number): void {
  if (target === entry.slot || pageOfSlot(target) >= game.bagState.pages) return;
  guiSound("tick");
  session.moveItem(entry.slot, target);
}

export function dropOnPage(ctx: CharacterContext, entry: BagEntry, to: number): void {
  const { game, hud } = ctx;
  const page = to + 1;
  const refuse = (text: string): void => {
    guiSound("cancel");
    hud.gameMessage(text);
  };
  const free = firstFreeBagSlot(game.bag, to, to + 1);
  if (to >= game.bagState.pages)
    refuse(translate("กระเป๋าหน้า {page} ยังล็อกอยู่ (ใช้ตั๋วขยายกระเป๋าจาก Item Mall)", { page }));
  else if (pageOfSlot(entry.slot) === to) return;
  else if (free < 0) refuse(translate("กระเป๋าหน้า {page} เต็ม", { page }));
  else {
    moveStack(ctx, entry, free);
    hud.gameMessage(translate("ย้ายไปกระเป๋าหน้า {page} แล้ว", { page }));
  }
}

export function splitStack({ game, session, hud }: CharacterContext, entry: BagEntry, count: number): void {
  guiSound("toggle");
  if (count < 1 || entry.qty <= count) return;
  const free = firstFreeBagSlot(game.bag, 0, game.bagState.pages);
  if (free < 0) hud.gameMessage(translate("กระเป๋าเต็ม"));
  else session.splitItem(entry.slot, count, free);
}

export const halveStack = (ctx: CharacterContext, entry: BagEntry): void =>
  splitStack(ctx, entry, Math.floor(entry.qty / 2));

/** `slot` counts over all three pages of the bar. */
export function putOnBar({ hud }: CharacterContext, entry: BagEntry, slot: number): void {
  const command = itemCommand(entry.slot);
  if (command === null) hud.gameMessage(translate("ช่องลัดรับไอเทมจากหน้าแรกของกระเป๋า (30 ช่อง)"));
  else hud.onCommandDrop?.(command, null, slot);
}

export async function toggleLock(panel: Panel, entry: BagEntry): Promise<void> {
  const { ctx } = panel;
  if (!(await switchItemLock(ctx.session, entry))) return;
  const text = isItemLocked(entry)
    ? "ล็อก {name} แล้ว: ใช้ ขาย ทิ้ง เทรด ส่งจดหมาย ลงประมูล หรือใช้เป็นวัตถุดิบไม่ได้จนกว่าจะปลดล็อก (ใส่ ย้าย และฝากคลังได้)"
    : "ปลดล็อก {name} แล้ว";
  guiSound("toggle");
  ctx.chat?.system(translate(text, { name: nameOf(ctx.game, entry.code) }));
  panel.refresh();
}
