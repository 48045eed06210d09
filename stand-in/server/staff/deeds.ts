// What both the staff and the console can do to players, and the log of what the staff has done.
import { events, keys } from "../../../src/net/codes";
import type { StaffDeed } from "../accounts/store";
import { eventFrame } from "../frames";
import { plainLine } from "../game/mail";
import type { Player } from "../game/places";
import { endSession } from "../game/presence";
import type { Realm } from "../realm";
import type { Session } from "../session";

const kickTime = 60_000;
const keptDeeds = 50;
const longestText = 80;

export function logDeed(
  realm: Realm,
  by: Player,
  act: string,
  target: string,
  detail = "",
  reason = "",
): void {
  const { staffLog } = realm.store;
  const deed: StaffDeed = {
    at: Math.floor(realm.now() / 1000),
    gm: by.character.name,
    act,
    target,
    detail: plainLine(detail, longestText),
    reason: plainLine(reason, longestText),
  };
  staffLog.unshift(deed);
  staffLog.splice(keptDeeds);
  realm.store.changed();
}

export function kickOut(realm: Realm, session: Session, reason: string): void {
  const { account } = session;
  if (!account) return;
  realm.kicked.set(account.uid, realm.now() + kickTime);
  account.tickets = [];
  session.push(events.staff, { [keys.staff.what]: "kick", [keys.staff.line]: reason });
  // A client that doesn't answer the close must not play on meanwhile.
  endSession(realm, session);
  session.socket.close();
}

/** A text or the id of one, in all towns and for those who enter. */
export function announce(realm: Realm, text: string): void {
  realm.announcement = text || "0";
  const frame = eventFrame(events.announcement, { [keys.reply.line]: realm.announcement });
  for (const player of realm.towns.players()) player.hear(frame);
}
