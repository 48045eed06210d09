// What a press on an item of the bag does, be it in its cell, in its menu or on the hotbar.
import { isUsableItem } from "../../../../combat/rules/consumables";
import { realClock } from "../../../../core/clock";
import { ownValue } from "../../../../core/read";
import { Scope } from "../../../../core/scope";
import { translate } from "../../../../core/text";
import { econItem } from "../../../../game/rules/items/bag-state";
import { itemName } from "../../../../game/rules/items/item-traits";
import { type BagEntry, gearWearError, notGearText } from "../../../../game/rules/items/items";
import { recipeItemCode } from "../../../../game/rules/items/recipe-codes";
import { events } from "../../../../net/codes";
import { isItemLocked } from "../../../../net/lists/item-locks";
import { useStack } from "../../../../net/shown-stacks";
import { guiSound } from "../../../kit/gui-sound";
import type { CharacterContext, CharacterGame } from "../context";

export interface ItemRole {
  /** Null for an item that a press does nothing with. */
  readonly action: "wear" | "learn" | "ride" | "use" | null;
  /** Why a piece of gear can't be worn; empty for everything else. */
  readonly why: string;
}

export function itemRole({ ch, data, bagState }: CharacterGame, code: string): ItemRole {
  const item = data && ownValue(data.items, code);
  const why = gearWearError(code, item, ch?.race ?? "", ch?.level ?? 1);
  if (why === null) return { action: "wear", why: "" };
  if (code.startsWith("r_")) return { action: "learn", why: "" };
  if (code.startsWith("o_")) return { action: "ride", why: "" };
  if (isUsableItem(item) || econItem(bagState, code)) return { action: "use", why: "" };
  return { action: null, why: why === notGearText ? "" : why };
}

export const nameOf = ({ data }: CharacterGame, code: string): string => itemName(data?.items ?? {}, code);

/** True when the press did something. */
export function pressItem(ctx: CharacterContext, entry: BagEntry): boolean {
  const { action, why } = itemRole(ctx.game, entry.code);
  if (action === "wear") ctx.onEquip(entry.code, entry.slot);
  else if (action === "learn") learnRecipe(ctx, entry);
  else if (action) ctx.onUse(entry);
  else ctx.hud.gameMessage(why);
  return action !== null;
}

export function lockedNotice({ hud, chat }: CharacterContext, name: string): void {
  guiSound("cancel");
  hud.gameMessage(translate("{name} ถูกล็อกอยู่", { name }));
  chat?.system(translate("ไอเท็มถูกล็อก: {name} (ปลดล็อกที่แม่กุญแจในกระเป๋าก่อน)", { name }));
}

/** Scrolls that were used, and of which the server hasn't yet said that they are learnt. */
const awaited = new Map<string, Scope>();
const patience = 60_000;

function learnRecipe(ctx: CharacterContext, entry: BagEntry): void {
  const { game, session } = ctx;
  const { code } = entry;
  const name = nameOf(game, code);
  const isLearnt = (): boolean => game.recipes.some((id) => recipeItemCode(id) === code);
  if (isLearnt()) {
    ctx.chat?.system(translate("เรียน {name} แล้ว", { name }));
    return;
  }
  if (isItemLocked(entry)) {
    lockedNotice(ctx, name);
    return;
  }
  awaited.get(code)?.dispose();
  const wait = new Scope();
  awaited.set(code, wait);
  wait.add(() => awaited.delete(code));
  const timer = realClock.setTimeout(() => wait.dispose(), patience);
  wait.add(() => realClock.clearTimeout(timer));
  wait.add(
    session.on(events.account, () => {
      if (!isLearnt()) return;
      wait.dispose();
      guiSound("learn");
      ctx.chat?.system(translate("เรียนสูตร {name} แล้ว (ดูในหน้า Recipe)", { name }));
    }),
  );
  void useStack(session, entry);
}
