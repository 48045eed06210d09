// A character's quest: what the board offers him, what he is told of it, and the kills that count for it.
import { killCounts, printQuestItems, type QuestItem } from "../../../src/game/rules/quests/quest-records";
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Realm } from "../realm";
import type { Session } from "../session";

export interface QuestLog {
  /** 0 for none, negative in a second round. */
  id: number;
  state: number;
  done: number[];
  /** Rewards not taken yet; those for bound items are bound. */
  owed: (QuestItem & { bound: boolean })[];
}

const boardSize = 8;
const key = keys.quest;

/** First rounds by number, then the second rounds of those that are done. The current quest is always there. */
export function boardOf({ tables }: Realm, { id, done }: QuestLog): number[] {
  const all = Object.entries(tables.quests);
  const again = all
    .filter(
      ([first, quest]) => done.includes(Number(first)) && (quest["request2"] || quest["completeState2"]),
    )
    .map(([first]) => -Number(first));
  const open = [...all.map(([first]) => Number(first)), ...again].filter((one) => !done.includes(one));
  const shown = open.slice(0, boardSize);
  return id === 0 || shown.includes(id) ? shown : [...shown.slice(0, boardSize - 1), id];
}

const listOf = (realm: Realm, log: QuestLog): number[] => [
  log.id,
  log.state,
  log.done.length,
  ...boardOf(realm, log),
];

/** What every reply about the quest carries, a refusal too. */
export const questFields = (realm: Realm, log: QuestLog): WireFields => ({
  [key.list]: listOf(realm, log),
  [key.owed]: printQuestItems(log.owed),
  [key.highest]: Math.max(0, ...log.done.map(Math.abs)),
});

/** For the staff and the console. `session` is that of the character in play, if he is. */
export function setQuest(realm: Realm, log: QuestLog, id: number, state: number, session?: Session): void {
  Object.assign(log, { id, state });
  realm.store.changed();
  session?.push(events.account, { [key.id]: id, [key.state]: state, [key.list]: listOf(realm, log) });
}

export function countQuestKill(realm: Realm, session: Session, monster: string): void {
  const log = session.player?.character.quest;
  if (!log) return;
  const name = monster.toLowerCase();
  const row = killCounts(realm.tables.questTalk, log.id, log.state).find(
    ({ stems, n, cap }) => n < cap && stems.some((stem) => name.startsWith(stem.toLowerCase())),
  );
  if (!row) return;
  log.state += row.unit;
  realm.store.changed();
  session.push(events.account, { [key.id]: log.id, [key.state]: log.state });
}
