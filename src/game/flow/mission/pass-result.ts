// Shows what an instant-clear pass has brought, in the window of a mission's result.

import { config } from "../../../core/config";
import { numberOr, type Outside, ownValue, textOr } from "../../../core/read";
import { MissionResultWindow } from "../../../ui/windows/result/result-window";
import { GameWindow } from "../../../ui/windows/shared/game-window";
import { audioPlayer } from "../../../world/sound/audio";
import { raceWord } from "../../rules/characters/races";
import { readPassResult } from "../../rules/mission-pass";
import type { Client } from "../client";
import { resultContext } from "./hand-over";
import { openKeptResult } from "./kept-result";

export function showPassResult(client: Client, reply: Outside, askedCode = 0): void {
  const { session, state, game } = client;
  const { ch } = game;
  if (!ch || GameWindow.current instanceof MissionResultWindow) return;
  const { row, code, ...pay } = readPassResult(reply);
  const member = {
    uid: session.uid,
    name: textOr(row["name"], ch.name),
    folder: raceWord(textOr(row["race"], ch.race)),
    skin: numberOr(row["skin"], ch.skin || 100),
    level: numberOr(row["level"], ch.level),
    exp: numberOr(row["exp"]),
    gained: numberOr(row["gained"], pay.exp),
  };
  const { live: _, ...context } = resultContext(client, ch);
  audioPlayer.music("Sound/Jingle/MissionComplete", { loop: false });
  new MissionResultWindow({
    ...context,
    result: { ...pay, win: true, pass: true, kills: 0, deal: 0, slot: 1, players: 1, members: [member] },
    code: code || askedCode,
    inGuild: false,
    pick: (cell) => session.passPick(cell, pay.key),
    async onGo() {
      const town = ownValue(config.townTable, state.town?.id ?? 0);
      if (town) audioPlayer.music(town.map);
      // Another one may be waiting.
      if (await session.passClose(pay.key)) await openKeptResult(client);
    },
  });
}
