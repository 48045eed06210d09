// Tickets that stand in for a password: one-use links, and the resume ticket that each log-in hands out.
import type { Realm } from "../realm";
import type { Session } from "../session";
import type { Account } from "./records";
import { hashTicket, newTicket } from "./secrets";

const linkTime = 10 * 60_000;
/** How long a resume ticket outlives its socket. */
const resumeTime = 30 * 60_000;

/** Makes a ticket that logs the account in once. */
export function newLink(realm: Realm, account: Account): string {
  const ticket = newTicket();
  realm.links.set(hashTicket(ticket), { uid: account.uid, until: realm.now() + linkTime });
  return ticket;
}

/** The account that a "#ticket" or "#resume" log-in means. */
export function accountOfTicket(realm: Realm, id: string, ticket: string): Account | undefined {
  const hash = hashTicket(ticket);
  const now = realm.now();
  if (id === "#ticket") {
    const link = realm.links.get(hash);
    return link && link.until > now ? realm.store.accounts.get(link.uid) : undefined;
  }
  return realm.store.find((account) =>
    account.tickets.some((kept) => kept.hash === hash && (kept.until === 0 || kept.until > now)),
  );
}

/**
 * A new resume ticket. The one before stays good until the client shows that it has got the answer: above all the one
 * that it has come with, however many answers are lost.
 */
export function renewTicket(realm: Realm, session: Session, account: Account, cameWith: string): string {
  const ticket = newTicket();
  session.resumeHash = hashTicket(ticket);
  session.oldTicketsHold = true;
  const known = account.tickets.filter(({ hash }) => hash === hashTicket(cameWith));
  const kept = known.length > 0 ? known : account.tickets.slice(-2);
  account.tickets = [...kept, { hash: session.resumeHash, until: 0 }];
  realm.store.changed();
  return ticket;
}

/** The client's next request after a log-in: the tickets before it are spent. */
export function spendOldTickets(realm: Realm, session: Session): void {
  if (!session.oldTicketsHold || !session.account) return;
  session.oldTicketsHold = false;
  session.account.tickets = session.account.tickets.filter(({ hash }) => hash === session.resumeHash);
  realm.store.changed();
}

/** The session has ended: from now on its ticket runs out. */
export function expireTicket(realm: Realm, session: Session): void {
  const ticket = session.account?.tickets.find(({ hash }) => hash === session.resumeHash);
  if (!ticket) return;
  ticket.until = realm.now() + resumeTime;
  realm.store.changed();
}

/** After a restart no session lives: every ticket of the last run gets its time now. */
export function expireAllTickets(realm: Realm): void {
  for (const account of realm.store.accounts.values())
    for (const ticket of account.tickets) if (ticket.until === 0) ticket.until = realm.now() + resumeTime;
}
