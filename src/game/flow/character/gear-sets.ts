// Changes into a saved set of gear, and keeps the sets of the settings and those of the server alike.
import { type GearSet, saveSettings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { askAgain } from "../../../net/ask-again";
import { subs } from "../../../net/codes";
import { messageOf } from "../../../net/error-text";
import { guiSound } from "../../../ui/kit/gui-sound";
import { nameOf } from "../../../ui/windows/character/items/item-press";
import type { CharacterSlot } from "../../rules/characters/characters";
import {
  bestBagSlot,
  type GearChange,
  gearSetSlots,
  gearSetsOf,
  isFilled,
  nextGearSet,
  planGearChange,
} from "../../rules/items/gear-sets";
import { itemFitsRace } from "../../rules/items/item-catalog";
import type { Client } from "../client";
import { refreshCharacterViews } from "./character-views";
import { activeGearSet, activeGearSets, renderHotbar } from "./hotbar";
import { rereadBag } from "./reread-bag";
import { equipBlockReason, inTurn, pillagedText, takeEquipment, takePet } from "./wearing";

/** Gives what there is to say about it, also after a failure. */
export function equipSet(client: Client, set: GearSet | undefined): Promise<string> {
  return inTurn(`set:${set?.items}`, async () => {
    const { game, state, session, hud } = client;
    // The pieces go by their slots.
    if (!session.isBagSettled) await rereadBag(client);
    const { ch } = game;
    if (!ch || !set || !isFilled(set)) return translate("ชุดนี้ว่าง");
    const reason = equipBlockReason(client);
    if (reason) {
      hud.gameMessage(reason);
      return reason;
    }
    markActive(client, ch, set);
    const change = planGearChange(ch, game.bag, set.items, Boolean(state.mission?.support.find("pillage")));
    const isSame = change.equipment === ch.equipment && change.pet === ch.pet && change.missing.length === 0;
    try {
      await carryOut(client, ch, change);
    } catch (error) {
      return translate("ใส่ชุดไม่สำเร็จ: {err}", { err: messageOf(error) });
    }
    refreshCharacterViews(client);
    if (change.suitBlocked) hud.gameMessage(pillagedText);
    if (change.suitBlocked && isSame) return pillagedText;
    guiSound("click");
    const items = change.missing.map((code) => nameOf(game, code)).join(", ");
    const done = items ? translate("ใส่ชุดแล้ว ยกเว้น {items} (ไม่อยู่ในกระเป๋า)", { items }) : translate("ใส่ชุดแล้ว");
    return change.suitBlocked
      ? translate("{done} -- ชุดเกราะไม่ได้ใส่: You have been pillaged!", { done })
      : done;
  });
}

function markActive(client: Client, ch: CharacterSlot, set: GearSet): void {
  const index = gearSetsOf(ch).indexOf(set);
  if (index < 0) return;
  activeGearSets.set(ch.cid, index);
  client.session.gearSet(subs.gearSets.activate, index).catch(() => {});
  renderHotbar(client);
}

async function carryOut(
  client: Client,
  ch: CharacterSlot,
  { equipment, tags, pet }: GearChange,
): Promise<void> {
  const { session, game } = client;
  if (equipment !== ch.equipment) takeEquipment(client, ch, await session.equip(equipment, tags));
  if (pet !== ch.pet) takePet(client, ch, await session.setPet(pet, bestBagSlot(game.bag, ch.cid, pet)));
}

export async function swapToNextSet(client: Client): Promise<void> {
  const { game, hud } = client;
  const sets = gearSetsOf(game.ch);
  const next = nextGearSet(sets, activeGearSet(client));
  if (next < 0) hud.gameMessage(translate("ยังไม่ได้บันทึกเซ็ตอุปกรณ์ (System Menu > Gear Sets)"));
  else
    hud.gameMessage(translate("เซ็ต {n}: {line}", { n: next + 1, line: await equipSet(client, sets[next]) }));
}

const sixCodes = (items: readonly string[]): string[] => gearSetSlots.map((_, i) => items[i] ?? "");

export function saveGearSet(client: Client, index: number, codes: readonly string[]): void {
  client.session.gearSet(subs.gearSets.save, index, sixCodes(codes)).catch(() => {});
  renderHotbar(client);
}

/** Once for each character. The server's sets hold; where it has none, it is given those of this device. */
export async function syncGearSets(client: Client, ch: CharacterSlot): Promise<void> {
  const { session, game } = client;
  if (activeGearSets.has(ch.cid)) return;
  const kept = await askAgain(session.net, () => session.gearSet(subs.gearSets.read)).catch(() => null);
  if (!kept || kept.ret < 0 || game.ch !== ch) return;
  const sets = gearSetsOf(ch);
  const codes = sets.flatMap(({ items }) => items).filter(Boolean);
  // Sets that don't fit were those of a deleted character with the same number.
  const areOwn = codes.length > 0 && codes.every((code) => itemFitsRace(code, ch.race));
  if (areOwn && !kept.sets.flat().some(Boolean)) {
    const all = sets.map(({ items }) => sixCodes(items));
    if (!(await session.gearSet(subs.gearSets.replace, -1, null, all).catch(() => null))) return;
  } else {
    for (const [i, set] of sets.entries()) set.items = kept.sets[i]?.some(Boolean) ? kept.sets[i] : [];
    saveSettings();
  }
  activeGearSets.set(ch.cid, kept.active);
  renderHotbar(client);
}
