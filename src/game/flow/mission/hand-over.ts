// The end of a run: the jingle, and the window that tells how it went and deals the loot.

import { Scope, type Undo } from "../../../core/scope";
import { Settings } from "../../../core/settings";
import { events, keys } from "../../../net/codes";
import { numberIn, payloadOf, textIn } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";
import { chatChannels } from "../../../ui/chat/chat-channels";
import { showReleaseSpiritMenu } from "../../../ui/mission/death-menus";
import { MissionResultWindow } from "../../../ui/windows/result/result-window";
import type { HeroProgress, ResultWindowOptions } from "../../../ui/windows/result/types";
import { audioPlayer } from "../../../world/sound/audio";
import type { CharacterSlot } from "../../rules/characters/characters";
import { expForLevel } from "../../rules/characters/levels";
import { raceWord } from "../../rules/characters/races";
import { knownEmptySlots } from "../../rules/items/bag-state";
import type { MissionResult } from "../../rules/mission-result";
import { canRepeatMission, type MissionEntry } from "../../rules/mission-table";
import type { Client } from "../client";
import { currentEntry } from "../place-entry";
import { lootRank, lootRule } from "./auto-loot";
import { isAutoPlaying, sayForAuto } from "./auto-play";
import { repeatMission } from "./repeat";

const progressOf = ({ level, exp }: CharacterSlot): HeroProgress => ({
  level,
  exp,
  next: expForLevel(level),
});

function hear({ session }: Client, code: number, fn: (payload: WireParams) => void): Undo {
  return session.on(code, (event) => {
    const payload = payloadOf(event);
    if (payload) fn(payload);
  });
}

/** What every result window needs, whether a run or a pass has led to it. */
export function resultContext(
  client: Client,
  ch: CharacterSlot,
): Omit<ResultWindowOptions, "result" | "code" | "onGo"> {
  const { session, game } = client;
  const bagFree = (): number | null => knownEmptySlots(game.bagState, game.bag);
  return {
    place: currentEntry()?.scope ?? null,
    items: game.data?.items ?? {},
    inGuild: Boolean(game.guild),
    gil: () => game.gil,
    player: { name: ch.name, folder: raceWord(ch.race), skin: ch.skin, ...progressOf(ch) },
    live: () => progressOf(ch),
    bagFree,
    bagFull: () => bagFree() === 0,
    onChat: (text, channel = events.chatNearby) => session.chat(channel, text),
    listen(fn) {
      const scope = new Scope();
      const { from, text } = keys.chat;
      for (const channel of chatChannels.filter((code) => code !== events.chatWorld))
        scope.add(
          hear(client, channel, (line) => fn(textIn(line, from) ?? "", textIn(line, text) ?? "", channel)),
        );
      return () => scope.dispose();
    },
  };
}

function autoPicking(client: Client): ResultWindowOptions["auto"] {
  const { game } = client;
  if (!isAutoPlaying(client)) return null;
  if (!Settings.autoLoot) return { off: true };
  return {
    rank: (code) => lootRank(game, code),
    why: (code) => lootRule(game, code),
    notice: (text) => sayForAuto(client, text),
  };
}

export function handOverResult(
  client: Client,
  code: number,
  mission: MissionEntry,
  result: MissionResult,
): void {
  const { session, state, game, flow } = client;
  showReleaseSpiritMenu(null);
  audioPlayer.music(`Sound/Jingle/${result.win ? "MissionComplete" : "MissionFail"}`, { loop: false });
  if (!game.ch) return;
  new MissionResultWindow({
    ...resultContext(client, game.ch),
    result,
    code,
    pick: (cell) => session.lootPick("key" in result ? result.key : 0, cell),
    onTaken: (fn) =>
      hear(client, events.lootTaken, (taken) => fn(numberIn(taken, keys.lootTaken.cell) ?? -1)),
    auto: autoPicking(client),
    async onGo(where, fare) {
      const wanted =
        isAutoPlaying(client) && Settings.autoLoot && Settings.autoRepeat && !flow.autoQuest.running;
      const again = wanted && result.win && where === "camp" && canRepeatMission(code, mission);
      await state.leaveMission?.(where, fare);
      if (again) await repeatMission(client, code, mission);
    },
  });
}
