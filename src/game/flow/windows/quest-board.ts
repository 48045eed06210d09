// Opens the quest board, whose keeper has a word for every quest that is taken, done or dropped.
import { QuestBoardWindow } from "../../../ui/windows/quest/board-window";
import { npcTitle } from "../../rules/npcs/npc-names";
import type { Client } from "../client";
import type { NpcVisit } from "../town/npc-services";
import { npcWindowContext } from "./npc-context";

export function openQuestBoard(client: Client, { npc, lines, talk }: NpcVisit): QuestBoardWindow | null {
  const { game, flow } = client;
  if (!game.quest) return null;
  const paid = talk.pendingQuestPaid;
  talk.pendingQuestPaid = null;
  return new QuestBoardWindow({
    npc: npcTitle(npc),
    ctx: npcWindowContext(client),
    tracker: game.quest,
    paid,
    auto: () => flow.autoQuest.running,
    onAutoPause: (reason) => flow.autoQuest.pause(reason),
    onTalk:
      lines &&
      ((outcome, line, pay) => {
        client.chat?.system(line);
        talk.pendingQuestPaid = pay;
        talk.sayVoiceLine(npc, lines, outcome);
      }),
  });
}
