// The operation behind the staff menu. Every page offers that menu, so every request has its right tested.
import { config } from "../../../src/core/config";
import { ownValue } from "../../../src/core/read";
import { raceRow } from "../../../src/game/rules/characters/races";
import { events, keys, subs } from "../../../src/net/codes";
import { windowRefusals } from "../../../src/net/window-refusals";
import type { WireFields } from "../../../src/net/wire";
import { uidOf } from "../accounts/records";
import { plainLine } from "../game/mail";
import { nameRefusal, nameTaken, renameCharacter } from "../game/names";
import type { Player } from "../game/places";
import { gameOf } from "../missions/game";
import { member } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { lineText } from "../texts";
import { kickOut, logDeed } from "./deeds";
import { hasTools, type OwnState, ownStateOf, switchOwnState } from "./own-state";

const { ret, state } = keys.reply;
const told = keys.gmTool;
const Refusal = windowRefusals.gmTool;
const mostListed = 200;

/** Gives the result alone, or what a success tells. */
type Tool = (realm: Realm, me: Player, params: Params, session: Session) => number | WireFields;

const sees = (me: Player, other: Player): boolean => !other.hidden || me.account.staff > 0;
const reasonOf = (params: Params): string => plainLine(params.text(26, ""), 200);

/** For the tools that name another player in play. */
const withPlayer =
  (run: (realm: Realm, me: Player, other: Player, params: Params) => number | WireFields): Tool =>
  (realm, me, params) => {
    const other = realm.playerNamed(params.text(22));
    if (!other || !sees(me, other)) return Refusal.nobody;
    return other === me ? Refusal.oneself : run(realm, me, other, params);
  };

/** In metres; null in a mission. */
function spotOf({ place, motion }: Player) {
  if (!place?.isTown) return null;
  const [x, y, z] = [motion.x, motion.y, motion.z].map((value) => value / config.positionScale);
  return { town: place.town, ch: place.channel, x, y, z };
}

const list: Tool = (realm, me) => {
  const players = [...realm.players()].filter((other) => sees(me, other)).slice(0, mostListed);
  const rows = players.map((player) => ({
    n: player.character.name,
    lv: player.character.level,
    r: raceRow(player.character.race).name,
    t: spotOf(player)?.town ?? -1,
    c: player.place?.channel ?? 0,
    m: gameOf(player)?.game.code ?? 0,
    s: player.account.staff,
    w: true,
    h: player.hidden,
    me: player === me,
  }));
  return { [state]: JSON.stringify(rows), [told.own]: JSON.stringify(ownStateOf(me)) };
};

const goTo = withPlayer((_realm, _me, other) => {
  const spot = spotOf(other);
  return spot ? { [state]: JSON.stringify(spot) } : Refusal.inMission;
});

const summon = withPlayer((realm, me, other) => {
  const spot = spotOf(me);
  const session = realm.sessionOf(other.account);
  if (!spot || !spotOf(other)) return Refusal.inMission;
  if (!session) return Refusal.cannotFollow;
  session.push(events.summon, { [state]: JSON.stringify({ ...spot, x: spot.x + 1, by: me.character.name }) });
  return 1;
});

const kick = withPlayer((realm, me, other, params) => {
  const session = realm.sessionOf(other.account);
  if (!session) return Refusal.nobody;
  const reason = reasonOf(params);
  kickOut(realm, session, reason);
  logDeed(realm, me, "kick", other.character.name, "", reason);
  return 1;
});

// biome-ignore format: a word a line
const switches: Readonly<Record<string, Partial<OwnState>>> = {
  hide:    { hidden: true },
  show:    { hidden: false },
  badge:   { badge: true },
  nobadge: { badge: false },
  god:     { god: true },
  mortal:  { god: false },
};

const ownState: Tool = (realm, me, params, session) => {
  const change = ownValue(switches, params.text(23));
  if (me.account.staff === 0 && change?.god === undefined) return Refusal.staffOnly;
  if (!change) return 0;
  return switchOwnState(realm, session, me, change)
    ? { [state]: JSON.stringify(ownStateOf(me)) }
    : Refusal.match;
};

const rename: Tool = (realm, me, params) => {
  const character = realm.store.characterNamed(params.text(22));
  const account = character && realm.store.accounts.get(uidOf(character.cid));
  if (!character || !account) return Refusal.nobody;
  const [old, name, reason] = [character.name, params.text(23), reasonOf(params)];
  const refusal = nameRefusal(realm, name, account);
  if (refusal !== 0) return refusal === nameTaken ? Refusal.taken : Refusal.name;
  renameCharacter(realm, account, character, name);
  realm.sessionOf(account)?.push(events.staff, {
    [keys.staff.what]: "rename",
    [keys.staff.line]: lineText("renamed", account.language, { old, name }),
    [keys.staff.name]: name,
    [keys.staff.cid]: character.cid,
  });
  logDeed(realm, me, "rename", old, name, reason);
  return 1;
};

const tools: Readonly<Record<number, Tool>> = {
  [subs.gmTool.list]: list,
  [subs.gmTool.goTo]: goTo,
  [subs.gmTool.summon]: summon,
  [subs.gmTool.kick]: kick,
  [subs.gmTool.ownState]: ownState,
  [subs.gmTool.rename]: rename,
  [subs.gmTool.log]: ({ store }) => ({ [state]: JSON.stringify(store.staffLog) }),
};
const testersTools: readonly number[] = [subs.gmTool.list, subs.gmTool.goTo, subs.gmTool.ownState];

export const staffTool = member((realm, session, params, account) => {
  const sub = params.int(21);
  const { player } = session;
  function run(): number | WireFields {
    if (!hasTools(account)) return Refusal.noRights;
    if (account.staff === 0 && !testersTools.includes(sub)) return Refusal.staffOnly;
    return (player && ownValue(tools, sub)?.(realm, player, params, session)) ?? 0;
  }
  const result = run();
  return {
    ...(typeof result === "number" ? { [ret]: result } : { [ret]: 1, ...result }),
    [told.staff]: Number(account.staff > 0),
    [told.rank]: account.staff,
  };
});
