// Opens the mission board for the town that the player stands in.
import { entryFailureText } from "../../../net/error-text";
import { MissionBoardWindow } from "../../../ui/windows/board/board-window";
import type { AutoQuestHandle } from "../../../ui/windows/board/types";
import { missionBoardPortraits, withNpcPortrait } from "../../../ui/windows/npc/kit/portrait";
import { knownEmptySlots } from "../../rules/items/bag-state";
import { loadMissions } from "../../rules/mission-table";
import type { Client } from "../client";
import { showPassResult } from "../mission/pass-result";
import { questSteps } from "../quests/quest-steps";
import { watchWish } from "./wishes";

export interface BoardRequest {
  readonly npc: string;
  /** The keeper's: 0 is the red panda, 1 the skunk of the guilds. */
  readonly type?: number;
}

/** Of the quest step that has walked the player here, if one has. */
function questErrand(client: Client): AutoQuestHandle | null {
  const { autoQuest } = client.flow;
  const steps = questSteps(client);
  const step = steps.walks.takeMissionPick();
  if (!step?.mission) return null;
  return {
    code: step.mission,
    hint: steps.questHint(step),
    item: step.item !== undefined,
    on: () => autoQuest.running,
    pause: (reason) => autoQuest.pause(reason),
  };
}

/** Null when the table of missions hasn't come, or too late. */
export async function openMissionBoard(
  client: Client,
  { type = 0, ...request }: BoardRequest,
): Promise<MissionBoardWindow | null> {
  const { session, state, game, chat, flow } = client;
  const { town } = state;
  flow.expectMission();
  const quest = questErrand(client);
  const isWanted = watchWish();
  const missions = await loadMissions().catch((error) => chat?.system(entryFailureText(error)));
  if (!missions || !town || state.town !== town || !isWanted()) return null;
  const board = new MissionBoardWindow({
    ...request,
    quest,
    onPass: (result, code) => showPassResult(client, result, code),
    missions,
    level: game.ch?.level ?? 1,
    session,
    chat,
    town: town.id,
    bagFree: () => knownEmptySlots(game.bagState, game.bag),
    onStart: (start) => void flow.enterMission(start, missions.get(start.code)),
  });
  withNpcPortrait(board, missionBoardPortraits[type]);
  return board;
}
