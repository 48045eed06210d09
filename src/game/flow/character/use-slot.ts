// What a press on a slot of the hotbar does.

import { translate } from "../../../core/text";
import { pressItem } from "../../../ui/windows/character/items/item-press";
import {
  gearSetOf,
  isEmote,
  isGearSetCommand,
  isItemCommand,
  isLentSkill,
  nextGearSetCommand,
} from "../../rules/characters/commands";
import { gearSetsOf } from "../../rules/items/gear-sets";
import type { Client } from "../client";
import { playEmote } from "./emotes";
import { equipSet, swapToNextSet } from "./gear-sets";
import { entryOfCommand, lentSkillOf, pendingCommand, pickCommand, placeCommand } from "./hotbar";
import { openRabbitStall } from "./rabbit-stall";
import { sidePanel } from "./side-panel";
import { sortingBag } from "./sort-bag";
import { characterContext } from "./window-context";

/** By its place on the whole bar, 0 to 29. */
export function useSlot(client: Client, slot: number): void {
  const { game, hud, chat } = client;
  const command = game.ch?.hotbar[slot] ?? 0;
  if (pendingCommand !== null) {
    placeCommand(client, pendingCommand, null, slot);
    pickCommand(client, null);
    sidePanel.window?.closeCard();
  } else if (isItemCommand(command)) useItemSlot(client, command);
  else if (isEmote(command)) {
    if (!playEmote(client, command)) chat?.system(translate("ทำท่าทางไม่ได้ตอนนี้"));
  } else if (isGearSetCommand(command))
    void equipSet(client, gearSetsOf(game.ch)[gearSetOf(command)]).then((text) => hud.gameMessage(text));
  else if (command === nextGearSetCommand) void swapToNextSet(client);
  else useSkillSlot(client, command, slot);
}

function useItemSlot(client: Client, command: number): void {
  if (sortingBag) return;
  const entry = entryOfCommand(client, command);
  if (entry) pressItem(characterContext(client), entry);
  else client.hud.gameMessage(translate("ไม่มีไอเทมในช่องนี้แล้ว"));
}

function useSkillSlot(client: Client, command: number, slot: number): void {
  const { mission } = client.state;
  const lent = isLentSkill(command) ? lentSkillOf(client, command) : null;
  if (lent === undefined) client.hud.gameMessage(translate("ไม่มีตัวละครให้ยืมสกิลในช่องนี้"));
  else if (mission && lent) mission.useSupport(lent);
  else if (mission) mission.useSkill(slot);
  else if (command !== 0 && !openRabbitStall(client, command)) refuseInTown(client);
}

/** Pressed again and again, it would fill the chat. */
function refuseInTown({ hud, chat }: Client): void {
  const text = translate("ใช้สกิลได้ในภารกิจ");
  if (chat?.history.at(-1)?.text === text) hud.gameMessage(text);
  else chat?.system(text);
}
