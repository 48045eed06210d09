// Every operation that the server knows, by its code.
import type { Operation } from "../operation";
import { account, register } from "./account";
import { inGameAction, relay } from "./actions";
import { createCharacter, deleteCharacter, readSlot, suggest } from "./characters";
import { chat } from "./chat";
import { addFriend, blocks, readFriends, removeFriend } from "./friends";
import { changeFashion, changeGear, gearSets } from "./gear";
import { saveSkills } from "./growth";
import { emptyAnswers } from "./later";
import { itemLocks, lootFilter, privacy } from "./lists";
import { logIn } from "./log-in";
import { channels, enterTown, leaveForTown, prepareTown, readBag, status } from "./towns";

export const operations: Readonly<Record<number, Operation>> = {
  ...emptyAnswers,
  ...chat,
  21: logIn,
  23: register,
  24: readSlot,
  25: createCharacter,
  26: deleteCharacter,
  42: leaveForTown,
  43: prepareTown,
  61: enterTown,
  92: relay,
  101: saveSkills,
  102: changeGear,
  103: readFriends,
  111: privacy,
  114: changeFashion,
  117: itemLocks,
  118: blocks,
  145: channels,
  151: account,
  161: gearSets,
  170: lootFilter,
  183: status,
  186: suggest,
  216: addFriend,
  217: removeFriend,
  224: readBag,
  253: inGameAction,
};

const sends = new Set([63, 92, 101, 141, 202, 203, 204, 205, 206, 207, 253]);

/** Messages that no client waits for: an answer could complete another request. */
export const isSend = (op: number, sub: unknown): boolean => sends.has(op) || (op === 115 && sub === 3);
