// The mission board's rooms: finding, making, joining and leaving them, and what the host arranges.
import { ownValue } from "../../../src/core/read";
import { keys, refusals, subs } from "../../../src/net/codes";
import { type Account, uidOf } from "../accounts/records";
import { areGuildMates, memberOf } from "../game/guilds";
import {
  freeSeat,
  isCounting,
  isFestivalClosed,
  isHost,
  leaveRoom,
  membersOf,
  newMember,
  openRoom,
  type Room,
  roomFields,
  roomOf,
  type Seat,
  SeatState,
  seatOf,
  shownRoomOf,
  showRoom,
  tellRoom,
  waitingRooms,
} from "../game/rooms";
import { giveUp } from "../missions/seats";
import { inPlay, member } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";

const { reply } = keys;
const key = keys.room;

const Refusal = refusals.joinRoom;

const knows = (realm: Realm, account: Account, other: Account): boolean =>
  account.friends.some(({ cid }) => uidOf(cid) === other.uid) || areGuildMates(realm, account, other);

/** Private seats are there only for those whom the host knows. */
function isFor(realm: Realm, { seats }: Room, { state }: Seat, account: Account): boolean {
  const host = seats[0]?.member?.account;
  return (
    state === SeatState.public ||
    (state === SeatState.private && host !== undefined && knows(realm, host, account))
  );
}

export const listRooms = member((realm, _session, _params, account) => {
  const rooms = waitingRooms(realm).filter(
    (room) =>
      seatOf(room, account) ||
      (!room.boss && room.seats.slice(1).some((seat) => isFor(realm, room, seat, account))),
  );
  const own = shownRoomOf(realm, account);
  const matesIn = (room: Room) =>
    membersOf(room)
      .filter((other) => other.account !== account && knows(realm, account, other.account))
      .map(({ character }) => character.name);
  return {
    [key.list]:
      rooms
        .map((room) => {
          const members = membersOf(room);
          return [room.id, room.code, members.length, members[0]?.character.name].join("%");
        })
        .join() || "0",
    [reply.state]: JSON.stringify(rooms.map((room) => [room.id, room.town, matesIn(room)])),
    ...(own ? roomFields(realm, own) : { [key.id]: 0 }),
  };
});

export const createRoom = inPlay((realm, _session, params, player) => {
  const { character, place } = player;
  const code = params.amount(key.code);
  const state = params.flag(key.private, false) ? SeatState.private : SeatState.public;
  const { lv = 1 } = ownValue(realm.tables.missions, String(code)) ?? {};
  if (!place?.isTown || character.level < lv) return { [key.id]: 0 };
  if (isFestivalClosed(realm, code)) return { [key.id]: 0, [reply.why]: "festival" };
  return roomFields(realm, openRoom(realm, player, code, state));
});

/** Joins a room, or reads the own one again. */
export const joinRoom = inPlay((realm, _session, params, { account, character }) => {
  const room = realm.rooms.get(params.int(key.id));
  if (!room) return { [key.id]: Refusal.gone };
  if (seatOf(room, account)) return roomFields(realm, room);
  if (room.removed.has(account.uid)) return { [key.id]: Refusal.removed };
  if (room.game || !params.flag(key.join, false)) return { [key.id]: Refusal.gone };
  const seat = room.seats.find((free) => !free.member && isFor(realm, room, free, account));
  const isStranger = room.boss && !memberOf(room.boss.guild, account);
  if (!seat || isStranger || isCounting(realm, room)) return { [key.id]: Refusal.noSeat };
  leaveRoom(realm, account);
  seat.member = newMember(account, character);
  tellRoom(realm, room);
  return roomFields(realm, room);
});

/** Closing a seat sends away who has it; he can't come back. */
function setSeat(realm: Realm, room: Room, seat: Seat, state: number): void {
  seat.state = state;
  const removed = seat.member?.account;
  if (state !== SeatState.closed || !removed) return;
  room.removed.add(removed.uid);
  freeSeat(realm, room, seat);
  showRoom(realm, room, removed);
}

/** Carries out what a member asks for; gives why not, or nothing when it is done. */
function arrange(realm: Realm, room: Room, account: Account, params: Params): string {
  const { seats } = room;
  const { state, swap, ready } = subs.roomSlot;
  const sub = params.int(21, 0);
  if (sub === ready) {
    const own = seats[params.int(22)]?.member;
    if (own?.account !== account) return "seat";
    own.ready = true;
    return "";
  }
  if (!isHost(room, account)) return "member";
  if (sub === 0) {
    room.randomLoot = params.flag(key.randomLoot);
    return "";
  }
  if (isCounting(realm, room)) return "count";
  const [a, b] = [params.int(22), params.int(23)];
  if (a === 0 || (sub === swap && b === 0)) return "host";
  const [seat, other] = [seats[a], seats[b]];
  if (sub === swap && seat && other) [seats[a], seats[b]] = [other, seat];
  else if (sub === state && seat && Object.values<number>(SeatState).includes(b))
    setSeat(realm, room, seat, b);
  else return "seat";
  return "";
}

export const roomSlot = member((realm, _session, params, account) => {
  const room = roomOf(realm, account);
  if (!room || room.id !== params.int(key.id)) return { [reply.ret]: 0 };
  const why = arrange(realm, room, account, params);
  if (why === "") tellRoom(realm, room);
  return { ...roomFields(realm, room), [reply.ret]: Number(why === ""), ...(why && { [reply.why]: why }) };
});

/** Also one that has started while his line was lost. */
export const quitRoom = member((realm, _session, params, account) => {
  const room = shownRoomOf(realm, account);
  if (room?.id === params.int(key.id)) {
    leaveRoom(realm, account);
    const seat = room.game?.seatOf(account);
    if (room.game && seat?.state === "invited") giveUp(realm, room.game, seat);
  }
  return { [reply.ret]: 1 };
});
