// Every operation that the server knows, by its code.

import { ops, subs } from "../../../src/net/codes";
import { dailyRewards } from "../events/daily-rewards";
import { duelQueue } from "../events/duel-queue";
import { miniGame } from "../events/mini-games";
import { giftCode } from "../market/gift-codes";
import { itemMall } from "../market/mall";
import { market } from "../market/market";
import type { Operation } from "../operation";
import { staffTool } from "../staff/tool";
import { account, register } from "./account";
import { inGameAction, relay } from "./actions";
import { auctionHouse } from "./auctions";
import { bagTool, itemInfo, petLevels, prizeOdds } from "./bag";
import { bank } from "./bank";
import { changeHero } from "./change-hero";
import { createCharacter, deleteCharacter, readSlot, suggest } from "./characters";
import { chat } from "./chat";
import { collect, petUpgrade } from "./collector";
import { compound } from "./crafting";
import { dailyTasks } from "./dailies";
import { exchange } from "./exchange";
import { fishing } from "./fishing";
import { addFriend, blocks, readFriends, removeFriend } from "./friends";
import { gameReady, joinGame, leaveGame, lootPick, missionInfo, missionRecords, spawnMonster } from "./games";
import { changeFashion, changeGear, gearSets } from "./gear";
import { saveSkills } from "./growth";
import { foundGuild, guildMember, leaveGuild, myGuild } from "./guild";
import { guildGrowth } from "./guild-level";
import { iceMixer } from "./ice-mixer";
import { inspect, report } from "./inspect";
import { itemLocks, lootFilter, privacy } from "./lists";
import { logIn } from "./log-in";
import { claimMail, mailbox, sendMail } from "./mail";
import { messageBoard } from "./message-board";
import { missionPass } from "./mission-pass";
import { questBoard } from "./quests";
import { rankings } from "./rankings";
import { resume } from "./resume";
import { startRoom } from "./room-start";
import { createRoom, joinRoom, listRooms, quitRoom, roomSlot } from "./rooms";
import { scriptEvent } from "./script-events";
import { shopBuy, shopSell } from "./shop";
import { skillGil } from "./skill-gil";
import { stallTrade } from "./stalls";
import { moveStorage, readStorage } from "./storage";
import { changeRace, rename } from "./tickets";
import { channels, createPlayer, leaveForTown, prepareTown, readBag, status } from "./towns";
import { trade } from "./trade";
import { transport } from "./travel";

export const operations: Readonly<Record<number, Operation>> = {
  ...chat,
  ...questBoard,
  ...dailyTasks,
  ...dailyRewards,
  ...auctionHouse,
  ...stallTrade,
  [ops.guildLevel]: guildGrowth,
  [ops.logIn]: logIn,
  [ops.register]: register,
  [ops.character]: readSlot,
  [ops.createCharacter]: createCharacter,
  [ops.deleteCharacter]: deleteCharacter,
  [ops.myGuild]: myGuild,
  [ops.leaveForTown]: leaveForTown,
  [ops.openTown]: prepareTown,
  [ops.joinGame]: joinGame,
  [ops.gameReady]: gameReady,
  [ops.leaveGame]: leaveGame,
  [ops.createPlayer]: createPlayer,
  [ops.changePlayer]: changeHero,
  [ops.spawnMonster]: spawnMonster,
  [ops.relay]: relay,
  [ops.saveSkills]: saveSkills,
  [ops.wear]: changeGear,
  [ops.friends]: readFriends,
  [ops.missionInfo]: missionInfo,
  [ops.missionPass]: missionPass,
  [ops.missionRecords]: missionRecords,
  [ops.inspectPrivacy]: privacy,
  [ops.skillGil]: skillGil,
  [ops.fashion]: changeFashion,
  [ops.itemLock]: itemLocks,
  [ops.block]: blocks,
  [ops.rooms]: listRooms,
  [ops.createRoom]: createRoom,
  [ops.joinRoom]: joinRoom,
  [ops.roomSlot]: roomSlot,
  [ops.startMission]: startRoom,
  [ops.leaveRoom]: quitRoom,
  [ops.scriptEvent]: scriptEvent,
  [ops.lootPick]: lootPick,
  [ops.resume]: resume,
  [ops.channels]: channels,
  [ops.account]: account,
  [ops.gearSets]: gearSets,
  [ops.bagTool]: bagTool,
  [ops.petLevel]: petLevels,
  [ops.itemInfo]: itemInfo,
  [ops.prizeOdds]: prizeOdds,
  [ops.lootFilter]: lootFilter,
  [ops.serverStatus]: status,
  [ops.nameSuggest]: suggest,
  [ops.addFriend]: addFriend,
  [ops.removeFriend]: removeFriend,
  [ops.shopBuy]: shopBuy,
  [ops.shopSell]: shopSell,
  [ops.compound]: compound,
  [ops.collect]: collect,
  [ops.petUpgrade]: petUpgrade,
  [ops.bank]: bank,
  [ops.exchange]: exchange,
  [ops.itemMall]: itemMall,
  [ops.market]: market,
  [ops.giftCode]: giftCode,
  [ops.board]: messageBoard,
  [ops.inspect]: inspect,
  [ops.report]: report,
  [ops.rankings]: rankings,
  [ops.trade]: trade,
  [ops.moveStorage]: moveStorage,
  [ops.mailbox]: mailbox,
  [ops.claimMail]: claimMail,
  [ops.mailSend]: sendMail,
  [ops.raceChange]: changeRace,
  [ops.rename]: rename,
  [ops.gmTool]: staffTool,
  [ops.transport]: transport,
  [ops.miniGame]: miniGame,
  [ops.duelQueue]: duelQueue,
  [ops.fishing]: fishing,
  [ops.iceMixer]: iceMixer,
  [ops.storage]: readStorage,
  [ops.bag]: readBag,
  [ops.createGuild]: foundGuild,
  [ops.guildMember]: guildMember,
  [ops.leaveGuild]: leaveGuild,
  [ops.action]: inGameAction,
};

const sends = new Set<number>([
  ops.spawnMonster,
  ops.relay,
  ops.saveSkills,
  ops.scriptEvent,
  ops.chatNearby,
  ops.chatGuild,
  ops.chatParty,
  ops.whisper,
  ops.chatMission,
  ops.chatWorld,
  ops.action,
]);

/** Messages that no client waits for: an answer could complete another request. */
export const isSend = (op: number, sub: unknown): boolean =>
  sends.has(op) || (op === ops.resume && sub === subs.resume.snapshot);
