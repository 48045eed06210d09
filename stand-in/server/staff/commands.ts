// The commands that testers and the staff type into the chat.

import { clamp } from "../../../src/core/numbers";
import { ownValue } from "../../../src/core/read";
import { levelCap } from "../../../src/game/rules/characters/levels";
import { mostMoney } from "../../../src/game/rules/economy/shop-prices";
import { noBonus } from "../../../src/game/rules/events/records";
import { isEquipmentCode } from "../../../src/game/rules/items/item-traits";
import { questRecord } from "../../../src/game/rules/quests/quest-records";
import { monstersTeam } from "../../../src/game/rules/sides";
import { keys } from "../../../src/net/codes";
import { teachSkills } from "../console/give";
import { resetToday } from "../events/daily-rewards";
import { serverSeconds, tellSchedule } from "../events/schedule";
import { addItem } from "../game/bag";
import { highestPetLevel, pushPets, setPetLevel } from "../game/pets";
import type { Player } from "../game/places";
import { intoPurse, type Purse } from "../game/purse";
import { pushBag, pushHero, pushLine, pushMoney } from "../game/pushes";
import { setQuest } from "../game/quests";
import { winGame } from "../missions/end";
import { type Game, gameOf } from "../missions/game";
import { spawn } from "../missions/monsters";
import type { Realm } from "../realm";
import type { Session } from "../session";
import type { LineName } from "../texts";
import { announce, logDeed } from "./deeds";
import { hasTools, switchOwnState } from "./own-state";

/** A command can't be carried out; its line says why. */
class Complaint extends Error {
  constructor(readonly line: LineName) {
    super(line);
  }
}

interface Call {
  readonly realm: Realm;
  readonly session: Session;
  readonly player: Player;
  /** The words after the command. */
  readonly words: readonly string[];
}

interface Command {
  /** What has to follow it. */
  readonly takes?: string;
  readonly staffOnly?: boolean;
  run(call: Call): void;
}

/** Three metres, in wire numbers. */
const spawnDistance = 150;

function whole(word: string | undefined, least: number, most: number): number {
  const value = Number(word);
  if (!Number.isInteger(value) || value < least || value > most) throw new Complaint("commandUsage");
  return value;
}

function missionOf(player: Player): Game {
  const game = gameOf(player)?.game;
  if (!game || game.isMatch) throw new Complaint(game ? "notInMatch" : "onlyInMission");
  return game;
}

const might = (on: boolean): Command => ({
  run({ realm, session, player }) {
    if (!switchOwnState(realm, session, player, { god: on, mighty: on })) throw new Complaint("notInMatch");
  },
});

const money = (kind: Purse): Command => ({
  takes: `1-${mostMoney}`,
  run({ realm, session, player, words }) {
    const { account, character } = player;
    const amount = clamp(mostMoney - account[kind], 0, whole(words[0], 1, mostMoney));
    intoPurse(account, kind, amount);
    pushMoney(session);
    logDeed(realm, player, "self", character.name, `${amount} ${kind}`);
  },
});

function level({ session, player: { character }, words }: Call): void {
  const wanted = whole(words[0], 1, levelCap);
  // The points of the levels that are taken away would still be spent.
  if (wanted < character.level) character.spent = character.spent.map(() => 0);
  Object.assign(character, { level: wanted, exp: 0 });
  pushHero(session);
}

function item({ realm, session, player, words: [code = "", count = "1"] }: Call): void {
  const qty = whole(count, 1, 999);
  if (!ownValue(realm.tables.items, code)) throw new Complaint("noSuchItem");
  const each = isEquipmentCode(code) ? 1 : qty;
  let given = 0;
  while (given < qty && addItem(player.account, code, each)) given += each;
  if (given === 0) throw new Complaint("bagFull");
  pushBag(session);
  logDeed(realm, player, "self", player.character.name, `${code} x${given}`);
}

function spawnAround({ player, words }: Call): void {
  const game = missionOf(player);
  const hasCount = words.length > 1 && /^\d+$/.test(words.at(-1) ?? "");
  const count = hasCount ? whole(words.at(-1), 1, 10) : 1;
  const name = words.slice(0, hasCount ? -1 : undefined).join(" ");
  if (name === "") throw new Complaint("commandUsage");
  const { motion, account } = player;
  const { x, y, z, facingX, facingY, facingZ } = keys.monster;
  for (let i = 0; i < count; i++) {
    const [dx, dz] = [Math.sin, Math.cos].map((part) =>
      Math.round(part((2 * Math.PI * i) / count) * spawnDistance),
    );
    const at = { [x]: motion.x + dx, [y]: motion.y, [z]: motion.z + dz };
    const pose = { ...at, [facingX]: -dx, [facingY]: 0, [facingZ]: -dz };
    spawn(game, { name, team: monstersTeam, pose, asker: account.uid });
  }
}

function finishQuest({ realm, session, player: { character }, words: [word = "0"] }: Call): void {
  const id = whole(word, -99_999, 99_999) || character.quest.id;
  const quest = questRecord(realm.tables.quests, id);
  if (!quest) throw new Complaint("noSuchQuest");
  setQuest(realm, character.quest, id, quest.cs, session);
}

function petLevel({ session, player: { character }, words }: Call): void {
  const lv = whole(words[0] === "lv" ? words[1] : undefined, 1, highestPetLevel);
  if (!character.pet) throw new Complaint("noPetOut");
  setPetLevel(character, lv);
  pushPets(session);
}

function notice({ realm, player, words }: Call): void {
  if (words.length === 0) throw new Complaint("commandUsage");
  announce(realm, words.join(" "));
  logDeed(realm, player, "announce", "", realm.announcement);
}

function buff({ realm, player, words }: Call): void {
  const [kind = "", pct, minutes] = words;
  const raised = Object.keys(noBonus).filter((name) => kind === "all" || kind === name);
  if (kind === "off") realm.events.buff = null;
  else if (raised.length === 0) throw new Complaint("commandUsage");
  else
    realm.events.buff = {
      ...noBonus,
      ...Object.fromEntries(raised.map((name) => [name, whole(pct, 100, 1000)])),
      until: serverSeconds(realm) + 60 * whole(minutes, 1, 1440),
    };
  tellSchedule(realm);
  logDeed(realm, player, "festival", "", words.join(" "));
}

function resetEvents({ realm, session, player, words }: Call): void {
  if (words[0] !== "reset") throw new Complaint("commandUsage");
  resetToday(realm, session, player.account);
}

// biome-ignore format: a command a line
const commands: Readonly<Record<string, Command>> = {
  "/je86":   might(true),
  "/je69":   might(false),
  "/lv":     { takes: `1-${levelCap}`, run: level },
  "/gil":    money("gil"),
  "/jil":    money("jil"),
  "/rp":     money("rp"),
  "/item":   { takes: "CODE 1-999", run: item },
  "/skill":  { run: ({ realm, player }) => void teachSkills(realm, player.account, player.character, "all") },
  "/spawn":  { takes: "NAME 1-10", run: spawnAround },
  "/win":    { run: ({ realm, player }) => winGame(realm, missionOf(player)) },
  "/quest":  { takes: "ID", run: finishQuest },
  "/pet":    { takes: `lv 1-${highestPetLevel}`, run: petLevel },
  "/event":  { takes: "reset", run: resetEvents },
  "/buff":   { takes: "exp|gil|drop|gp|all 100-1000 1-1440, off", staffOnly: true, run: buff },
  "/notice": { takes: "TEXT", staffOnly: true, run: notice },
};

export function runChatCommand(realm: Realm, session: Session, player: Player, line: string): void {
  const [name = "", ...words] = line.split(/\s+/);
  const command = ownValue(commands, name.toLowerCase());
  const { account } = player;
  try {
    if (!command) throw new Complaint("noCommand");
    if (command.staffOnly ? account.staff === 0 : !hasTools(account)) throw new Complaint("noRight");
    command.run({ realm, session, player, words });
    realm.store.moved();
    realm.store.settle();
  } catch (error) {
    if (!(error instanceof Complaint)) throw error;
    pushLine(player, error.line, { name, takes: command?.takes ?? "" });
  }
}
