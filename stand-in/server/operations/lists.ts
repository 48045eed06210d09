// Small lists that the server keeps for the client: locked items, what to pick up, what others may see.
import { ownValue } from "../../../src/core/read";
import { keys, refusals, subs } from "../../../src/net/codes";
import { metaOf } from "../game/bag";
import { pushBag } from "../game/pushes";
import { member } from "../operation";

const { reply } = keys;

/** Reads the locked codes; with a slot (or a code) and a flag it locks or unlocks first. */
export const itemLocks = member((realm, session, params, account) => {
  let result = 1;
  if (params.has(22)) {
    const locked = params.flag(22);
    const entries = params.has(23)
      ? account.bag.filter(({ slot }) => slot === params.int(23))
      : account.bag.filter(({ code }) => code === params.text(21));
    for (const entry of entries) metaOf(entry).locked = locked;
    result = Number(entries.length > 0);
    realm.store.moved();
    pushBag(session);
  }
  const codes = new Set(account.bag.filter(({ meta }) => meta?.locked).map(({ code }) => code));
  return { [reply.ret]: result, [reply.state]: [...codes].join() };
});

const longestFilter = 100;

/** 0 reads both lists, 1 puts a code on or off one, 2 clears one. A code stands on one list at most. */
export const lootFilter = member((realm, session, params) => {
  const character = session.player?.character;
  const { noCharacter, unknown, full } = refusals.lootFilter;
  if (!character) {
    const state = { skip: [], keep: [], max: longestFilter };
    return { [reply.ret]: noCharacter, [reply.state]: JSON.stringify(state) };
  }
  const sub = params.int(21);
  const list = params.int(22, 0) === 1 ? "lootKeep" : "lootSkip";
  const other = list === "lootKeep" ? "lootSkip" : "lootKeep";
  let result = 1;
  if (sub === subs.lootFilter.clear) character[list] = [];
  else if (sub === subs.lootFilter.set) {
    const code = params.text(23);
    const rest = character[list].filter((entry) => entry !== code);
    if (!params.flag(24)) character[list] = rest;
    else if (!ownValue(realm.tables.items, code)) result = unknown;
    else if (rest.length >= longestFilter) result = full;
    else {
      character[list] = [...rest, code];
      character[other] = character[other].filter((entry) => entry !== code);
    }
  }
  realm.store.changed();
  const state = { skip: character.lootSkip, keep: character.lootKeep, max: longestFilter };
  return { [reply.ret]: result, [reply.state]: JSON.stringify(state) };
});

/** What others may see when they look at a character: 1 gear, 2 stats, 4 fashion. */
export const privacy = member((realm, _session, params, account) => {
  account.inspect = params.int(21) & 7;
  realm.store.changed();
  return {};
});
