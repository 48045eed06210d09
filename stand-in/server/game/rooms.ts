// Mission rooms: the parties that form on the board. A room lives while somebody sits in it, wherever its members walk.
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account, Character } from "../accounts/records";
import type { Realm } from "../realm";

export interface RoomMember {
  readonly account: Account;
  readonly character: Character;
  ready: boolean;
  /** When the line was lost, by the server's clock. */
  lostAt: number;
}

export const SeatState = { closed: 0, public: 1, private: 2 } as const;

/** A seat keeps its state while somebody has it, for the next one. */
export interface Seat {
  state: number;
  member: RoomMember | null;
}

export interface Room {
  readonly id: number;
  /** The mission's. */
  readonly code: number;
  readonly town: number;
  /** The host has the first. */
  readonly seats: Seat[];
  randomLoot: boolean;
  /** Accounts that the host has sent away. */
  readonly removed: Set<number>;
}

/** Somebody whose line is lost keeps the seat for so long. */
const lostTime = 30_000;

export const membersOf = ({ seats }: Room): RoomMember[] => seats.flatMap(({ member }) => member ?? []);

export const isHost = ({ seats }: Room, account: Account): boolean => seats[0]?.member?.account === account;

export const seatOf = ({ seats }: Room, account: Account): Seat | undefined =>
  seats.find(({ member }) => member?.account === account);

export function roomOf({ rooms }: Realm, account: Account): Room | undefined {
  for (const room of rooms.values()) if (seatOf(room, account)) return room;
  return undefined;
}

export const roomFields = (room: Room): WireFields => ({
  [keys.room.id]: room.id,
  [keys.room.slots]: room.seats
    .map(({ state, member }) =>
      member
        ? [member.account.uid, member.character.name, 0, member.character.level, Number(member.ready)].join()
        : `0,${state}`,
    )
    .join("%"),
  [keys.room.races]: membersOf(room)
    .map(({ account, character }) => `${account.uid}%${character.race}`)
    .join(),
});

/** Shows somebody the room as it is now. */
export const showRoom = (realm: Realm, room: Room, account: Account): void =>
  realm
    .sessionOf(account)
    ?.push(events.room, { ...roomFields(room), [keys.room.randomLoot]: Number(room.randomLoot) });

export function tellRoom(realm: Realm, room: Room): void {
  for (const { account } of membersOf(room)) showRoom(realm, room, account);
}

/** The next member becomes host when the host goes; the last one ends the room. */
export function freeSeat(realm: Realm, room: Room, seat: Seat): void {
  seat.member = null;
  const [first] = room.seats;
  const next = room.seats.find(({ member }) => member);
  if (!next) realm.rooms.delete(room.id);
  else if (first && !first.member) {
    first.member = next.member;
    next.member = null;
    if (first.member) first.member.ready = false;
  }
}

/** Gives up the account's seat, if it has one. */
export function leaveRoom(realm: Realm, account: Account): void {
  const room = roomOf(realm, account);
  const seat = room && seatOf(room, account);
  if (!seat) return;
  freeSeat(realm, room, seat);
  tellRoom(realm, room);
}

/** A seat belongs to one character: who comes back as another one gives it up. */
export function leaveRoomUnlessAs(realm: Realm, account: Account, character: Character): void {
  const room = roomOf(realm, account);
  if (!room || seatOf(room, account)?.member?.character === character) return;
  leaveRoom(realm, account);
  showRoom(realm, room, account);
}

/** The line of a member is lost: the seat waits for a while. */
export function keepSeat(realm: Realm, account: Account): void {
  const room = roomOf(realm, account);
  const member = room && seatOf(room, account)?.member;
  if (!member) return;
  const lostAt = realm.clock.now();
  member.lostAt = lostAt;
  realm.after(lostTime, () => {
    const isBack = realm.sessionOf(account) !== undefined || member.lostAt !== lostAt;
    if (!isBack && seatOf(room, account)?.member === member) leaveRoom(realm, account);
  });
}
