// Makes the HUD's buttons, the game's keys and the extra mouse buttons work, in towns and in missions alike.
import { actionForKey, mouseCode } from "../../../core/bindings";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import { setItemMenuHandler } from "../../../ui/windows/shared/item-cell";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client } from "../client";
import { hearBagState, loadBagState, loadPetLevels } from "./bag-state";
import { characterViews } from "./character-views";
import {
  clearHotbarWhere,
  fillTouchHotbar,
  forgetHotbar,
  pendingCommand,
  pickCommand,
  placeCommand,
  renderHotbar,
} from "./hotbar";
import { itemCardActions } from "./item-card";
import { sidePanel, toggleCharacterWindow } from "./side-panel";
import { useSlot } from "./use-slot";

const menus = ["item", "skill", "quest", "network"] as const;
/** The wheel and the two side buttons. */
const extraButtons = [1, 3, 4];
/** What closes by itself on Escape. */
const closesItself = ".win, .inspect, .npcgui, .evroot, .changegui";

let started = false;
/** The character that the hotbar's memory and the odds of boxes belong to. */
let known = 0;

/** At every entry into a town or a mission. */
export function readyControlsFor(client: Client, ch: CharacterSlot): void {
  if (!started) startControls(client);
  started = true;
  if (ch.cid !== known) sidePanel.window?.close();
  fillTouchHotbar(client, ch);
  void loadBagState(client);
  void loadPetLevels(client);
}

function startControls(client: Client): void {
  wireHud(client);
  listenToInput(client);
  hearBagState(client);
  characterViews.add(() => showCharacter(client));
  setItemMenuHandler((code, record, at) => itemCardActions(client, code, record, at));
}

/** The player may have become another character, also in the middle of a mission. */
function showCharacter(client: Client): void {
  const { game } = client;
  if (game.ch && game.ch.cid !== known) {
    known = game.ch.cid;
    forgetHotbar();
    delete game.prizeOdds;
  }
  renderHotbar(client);
}

function wireHud(client: Client): void {
  const { hud, state, flow } = client;
  hud.onSlot = (_, slot) => useSlot(client, slot);
  hud.onCommandDrop = (command, from, to) => placeCommand(client, command, from, to);
  hud.onCommandOff = (from) => clearHotbarWhere(client, (_, slot) => slot === from);
  hud.onPage = () => renderHotbar(client);
  hud.onMenu = (menu) => toggleCharacterWindow(client, menu);
  hud.onOption = () => flow.toggleSettings?.();
  hud.onAttack = () => {
    if (state.mission) state.mission.attack();
    else if (state.town?.ride.root) flow.stepDown?.();
  };
}

const inPlay = ({ state }: Client): boolean => Boolean(state.town ?? state.mission);

/** Does what a bound action stands for; false for one that is somebody else's. */
export function runAction(client: Client, action: string | null): boolean {
  const { hud, state } = client;
  if (!action || !inPlay(client)) return false;
  const menu = menus.find((name) => name === action);
  const slot = /^cmd(\d)$/.exec(action)?.[1];
  if (menu) toggleCharacterWindow(client, menu);
  else if (slot) useSlot(client, hud.page * hud.slots.length + Number(slot));
  else if (action === "attack" && state.mission) state.mission.attack();
  else if (action === "auto" && state.mission && !hud.autoBtn.hidden) hud.autoBtn.click();
  else return false;
  return true;
}

/** Backs out of one thing at a time. */
function stepBack(client: Client): boolean {
  const { flow } = client;
  if (document.querySelector(closesItself)) return false;
  if (pendingCommand !== null) pickCommand(client, null);
  else if (sidePanel.window?.menu && !flow.isSettingsOpen?.()) sidePanel.window.close();
  else flow.toggleSettings?.();
  return true;
}

function listenToInput(client: Client): void {
  const { flow } = client;
  onKeyDown(keyRanks.game, (event) => {
    if (isTyping(event.target) || !inPlay(client) || event.repeat) return false;
    if (event.key === "Escape") return stepBack(client);
    return flow.runHotkey?.(event) || runAction(client, actionForKey(event));
  });
  addEventListener("mousedown", (event) => {
    if (!extraButtons.includes(event.button) || !inPlay(client)) return;
    const code = mouseCode(event);
    if (flow.runHotkey?.(code) || runAction(client, actionForKey(code))) event.preventDefault();
  });
  addEventListener("contextmenu", (event) => {
    if (!isTyping(event.target)) event.preventDefault();
  });
}
