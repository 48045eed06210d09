// What a player in a town hears of the start of his room's mission.

import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { events, keys } from "../../../net/codes";
import { cancelRoomStart, clearCurrentRoom, isAdvanced, startRoomCountdown } from "../../../net/current-room";
import { entryFailureText } from "../../../net/error-text";
import { isDone, numberIn, payloadOf, textIn } from "../../../net/replies";
import { readStart, type StartedMission } from "../../../net/session/session-mission";
import { loadMissions } from "../../rules/mission-table";
import type { Client } from "../client";

const cancelled = -2;
const counting = 0;

export function hearMissionStart(client: Client, scope: Scope): void {
  scope.add(
    client.session.on(events.missionStart, (event) => {
      const payload = payloadOf(event) ?? new Map();
      const step = numberIn(payload, keys.start.result);
      if (step === cancelled) client.chat?.system(cancelRoomStart(textIn(payload, keys.reply.why) ?? ""));
      else if (!isDone(payload)) return;
      else if (step === counting) startRoomCountdown();
      else void followStart(client, readStart(payload));
    }),
  );
}

/** Goes into a game that the server has just made of the own room. */
async function followStart(client: Client, started: StartedMission): Promise<void> {
  try {
    const mission = (await loadMissions()).get(started.code);
    const advance = isAdvanced(started, mission);
    clearCurrentRoom();
    await client.flow.enterMission({ ...started, advance }, mission);
  } catch (error) {
    client.chat?.system(translate("เข้าภารกิจไม่สำเร็จ: {err}", { err: entryFailureText(error) }));
  }
}
