// Gives the played character its quest and its daily tasks, and shows their changes wherever they are seen.
import { config } from "../../../core/config";
import { Listeners } from "../../../core/listeners";
import { numberOr, ownValue } from "../../../core/read";
import type { Scope } from "../../../core/scope";
import { translateAny } from "../../../core/text";
import { askAgain } from "../../../net/ask-again";
import { QuestTracker } from "../../../script/quests";
import { questAcceptedCard } from "../../../ui/windows/quest/announcements";
import { findNode } from "../../../world/scene/node-names";
import type { CharacterSlot } from "../../rules/characters/characters";
import { itemName } from "../../rules/items/item-traits";
import { loadMissions } from "../../rules/mission-table";
import { npcTitle } from "../../rules/npcs/npc-names";
import {
  buildQuestGuide,
  guideMissionName,
  loadQuestGuideData,
  noGuideData,
} from "../../rules/quests/quest-guide";
import { questItems, questRecord } from "../../rules/quests/quest-records";
import type { StaticData } from "../../rules/static-data";
import { characterReplaced } from "../character/account-slots";
import { sidePanel } from "../character/side-panel";
import type { Client } from "../client";
import { DailyTasks } from "./daily-tracker";

/** Called after every change of the quest's id or state. */
export const questChanges = new Listeners();

/** The character whose quest the tracker has read. */
let followed = 0;
export const knowsQuestOf = ({ cid }: CharacterSlot): boolean => cid === followed;
characterReplaced.add(() => {
  followed = 0;
});

/** At every entry; the trackers are made at the first. Settles when the quest is known, and never fails. */
export async function followQuests(client: Client, data: StaticData): Promise<void> {
  const { session, game, hud } = client;
  const shared = {
    session,
    data,
    notice: (text: string) => hud.gameMessage(text),
    chat: (text: string) => client.chat?.system(text),
  };
  const shownTab = () => (sidePanel.window?.menu === "quest" ? sidePanel.window : null);
  game.quest ??= new QuestTracker({
    ...shared,
    changed() {
      void shownTab()?.loadQuest();
      questChanges.call();
    },
  });
  game.daily ??= new DailyTasks({
    ...shared,
    missions: loadMissions,
    bag: () => game.bag,
    changed: () => shownTab()?.refresh(),
  });
  void game.daily.load();
  const { quest } = game;
  followed = game.ch?.cid ?? 0;
  await askAgain(session.net, () => quest.refresh()).catch(() => {});
}

/** The cat of Main Street is gone for as long as it is looked for. */
const lostCat = { scene: "T51_MainStreet", name: "MiniCat", quest: 5 };

function updateMiniCat({ state: { town }, game }: Client): void {
  if (town?.scene !== lostCat.scene) return;
  const away = Math.abs(game.quest?.id ?? 0) === lostCat.quest;
  const node = findNode(town.map.root, lostCat.name);
  if (node) {
    node.visible = !away;
    town.nav.setSolid(node, !away);
  }
  for (const npc of town.interact.npcs) if (npc.name === lostCat.name) npc.away = away;
}

/** Whose quest the card has told of last. The one that a character is first seen with is no news. */
let announced = { cid: 0, id: 0 };

/** What a town shows of the quest. One that was taken just before the place changed is told of here. */
export function showQuestsInTown(client: Client, scope: Scope): void {
  const { game, state, engine } = client;
  if (announced.cid !== followed) announced = { cid: followed, id: game.quest?.id ?? 0 };
  updateMiniCat(client);
  scope.add(questChanges.add(() => updateMiniCat(client)));
  scope.add(
    engine.onUpdate(() => {
      const id = game.quest?.id ?? 0;
      const talk = state.town?.talk;
      if (id === announced.id || (id !== 0 && (talk?.busy || talk?.quest.running))) return;
      announced.id = id;
      if (id !== 0) void showQuestAccepted(client, id);
    }),
  );
}

async function showQuestAccepted({ game, flow }: Client, id: number): Promise<void> {
  const guideData = await loadQuestGuideData().catch(() => noGuideData);
  const { data, quest: current = null, bag } = game;
  const quest = data && questRecord(data.quests, id);
  const guide = data && buildQuestGuide(data, guideData, current, bag, npcTitle);
  if (!quest || guide?.id !== id) return;
  const [step] = guide.steps;
  const town = ownValue(config.townTable, step?.places?.[0]?.town ?? 0);
  questAcceptedCard({
    name: guide.name,
    giver: quest.requester ?? "",
    // A step is one part of what has to be done.
    todo: guide.steps.length === 1 && step ? step.label : guide.obj,
    where: step?.mission ? guideMissionName(guideData, step.mission) : translateAny(town?.name ?? ""),
    exp: numberOr(quest["exp"]),
    gil: numberOr(quest["gil"]),
    items: questItems(quest["reward"]).map((item) => ({ ...item, name: itemName(data.items, item.code) })),
    auto: flow.autoQuest.on,
  });
}
