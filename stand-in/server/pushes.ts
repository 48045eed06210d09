// The few ways in which players are told of changes. No handler writes a bag, a balance or a line by itself.
import { printBag } from "../../src/game/rules/items";
import { eventFrame } from "./frames";
import { type LineName, lineText } from "./lines";
import type { Player } from "./places";
import { type Account, type Character, rankOf, statsOf } from "./records";
import type { Session } from "./session";

export const statFields = (character: Character): Record<number, number> =>
  Object.fromEntries(statsOf(character).map((value, i) => [105 + i, value]));

/** The eight stats as "base%points put in". The base never grows with the level. */
export const statPairs = (character: Character): string =>
  character.base.map((value, i) => `${value}%${character.spent[i] ?? 0}`).join();

/** The bag has changed. On the character screen nobody looks at it. */
export function pushBag(session: Session): void {
  const { player } = session;
  if (player) session.push(12, { 71: player.character.cid, 117: printBag(player.account.bag) });
}

const balances = (account: Account): Record<number, number> => ({
  48: account.gil,
  49: account.jil,
  53: account.rp,
});

/** Takes the balances as known: the log-in has just told them. */
export function noteMoney(session: Session, account: Account): void {
  session.told = new Map(Object.entries(balances(account)).map(([key, value]) => [Number(key), value]));
}

/** Whatever has changed of Gil, Jil and RP. */
export function pushMoney(session: Session): void {
  const { account } = session;
  if (!account) return;
  const changed = Object.fromEntries(
    Object.entries(balances(account)).filter(([key, value]) => session.told.get(Number(key)) !== value),
  );
  if (Object.keys(changed).length === 0) return;
  noteMoney(session, account);
  session.push(11, { ...changed, ...("53" in changed && { 52: rankOf(account), 54: account.rpEver }) });
}

export function pushHero(session: Session): void {
  const character = session.player?.character;
  if (!character) return;
  session.push(12, {
    71: character.cid,
    76: character.level,
    77: character.exp,
    ...statFields(character),
    115: statPairs(character),
  });
}

/** A system line to oneself, in the account's language. */
export function pushLine(player: Player, line: LineName, values?: Record<string, string>): void {
  player.hear(eventFrame(202, { 22: lineText(line, player.account.language, values), 153: 1 }));
}
