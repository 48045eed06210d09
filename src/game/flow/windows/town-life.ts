// The small windows of a town: life altar, message board, a guide's help, and what this client doesn't offer.

import { config } from "../../../core/config";
import { translate } from "../../../core/text";
import { skinImage } from "../../../ui/kit/skin";
import { LifeAltarWindow } from "../../../ui/windows/town/life-altar";
import { MessageBoardWindow } from "../../../ui/windows/town/message-board";
import { NotInBrowserWindow } from "../../../ui/windows/town/not-in-browser";
import { TutorialWindow } from "../../../ui/windows/town/tutorial-window";
import { audioPlayer } from "../../../world/sound/audio";
import { raceWord } from "../../rules/characters/races";
import type { Client } from "../client";
import { backToLobby } from "../town/back-to-lobby";
import { payFare } from "../town/fare";
import { npcWindowContext } from "./npc-context";

export function openLifeAltar(client: Client): void {
  const { state, game, flow } = client;
  const { town } = state;
  if (!town || !game.ch) return;

  async function warp(goal: number, fee: number): Promise<void> {
    if (!(await payFare(client, goal, fee, translate("วาร์ปไม่สำเร็จ")))) return;
    if (!game.ch || state.town?.id !== town?.id) return;
    audioPlayer.play("warp_ring");
    void flow.enterTown(game.ch, goal);
  }

  new LifeAltarWindow({
    towns: config.townTable,
    here: town.id,
    inGuild: Boolean(game.guild),
    gil: game.gil,
    slots: state.slots,
    current: game.ch.cid,
    portrait: (race) => skinImage(`avatar/avatar_${raceWord(race)}`),
    onWarp: (goal, fee) => void town.talk.holdFor(warp(goal, fee)),
    onPick(slot) {
      state.selected = state.slots.indexOf(slot);
      void flow.enterTown(slot, town.id);
    },
    onLobby: () => void backToLobby(client),
  });
}

export const openMessageBoard = (client: Client, npc: string) =>
  new MessageBoardWindow({
    npc,
    session: client.session,
    state: client.game,
    onChange: npcWindowContext(client).onTraded,
  });

export const openTutorial = (_client: Client, npc: string) =>
  new TutorialWindow({ npc, assets: config.assetBase });

export const openNotInBrowser = (_client: Client, npc: string, what: string) =>
  new NotInBrowserWindow(npc, what);
