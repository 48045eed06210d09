// The loot of a won mission: one grid of cells for the whole party, each taken by whoever asks first.

import { randomInt } from "../../../src/core/random";
import { ownValue } from "../../../src/core/read";
import { dealSeconds, mostLoot, mostPicks } from "../../../src/game/rules/mission-result";
import { events, keys } from "../../../src/net/codes";
import type { Account, KeptResult } from "../accounts/records";
import { multipliersOf } from "../events/schedule";
import { addItem } from "../game/bag";
import { guildBuffOf } from "../game/guild-growth";
import { pushBag } from "../game/pushes";
import type { Realm } from "../realm";
import type { Session } from "../session";
import type { Game, GameSeat } from "./game";
import { certain } from "./rules";

interface Cell {
  readonly code: string;
  readonly qty: number;
  takenBy: Account | null;
}

export interface Loot {
  readonly cells: readonly Cell[];
  /** In the order of the deal. */
  readonly takers: readonly Account[];
  /** Among how many the cells are dealt out at first; 0 when all are open to everybody. */
  readonly deal: number;
  readonly droppedAt: number;
}

export const Pick = { refused: 0, yours: 2, gone: 3 } as const;

const keptTime = 600_000;

/** Rolls every drop once for each player. */
export function rollLoot(realm: Realm, { rules, code }: Game, seats: readonly GameSeat[]): Cell[] {
  const drops = rules.drops.filter((drop) => {
    const isKnown = ownValue(realm.tables.items, drop.code) !== undefined;
    if (!isKnown) realm.log(`Mission ${code} drops ${drop.code}, which is no item`);
    return isKnown;
  });
  const raised = multipliersOf(realm).drop / 100;
  // Row by row, so that a deal gives everybody one of each.
  return drops
    .flatMap((drop) =>
      seats.map(({ account }) => ({ ...drop, luck: guildBuffOf(realm, account)?.drop ?? 0 })),
    )
    .filter(({ chance, luck }) => realm.random() * certain < chance * raised * (1 + luck / 100))
    .map((drop) => ({ code: drop.code, qty: randomInt(drop.least, drop.most, realm.random), takenBy: null }))
    .slice(0, mostLoot);
}

/** The cells are the last loot of each of them. */
export function dropLoot(realm: Realm, game: Game, seats: readonly GameSeat[]): Loot {
  const cells = rollLoot(realm, game, seats);
  const takers = seats.map(({ account }) => account);
  const deal = game.setup.randomLoot ? seats.length : 0;
  const loot = { cells, takers, deal, droppedAt: realm.clock.now() };
  for (const account of takers) realm.loots.set(account, loot);
  realm.after(keptTime, () => {
    for (const account of takers) if (realm.loots.get(account) === loot) realm.loots.delete(account);
  });
  return loot;
}

/** He reads it in his next town, and picks his items there. */
export function keepResult(
  realm: Realm,
  account: Account,
  result: Omit<KeptResult, "key" | "taken">,
  taken: number[] = [],
): void {
  account.results.push({ ...result, key: randomInt(1, 2 ** 30, realm.random), taken });
}

/** Whoever has lost his line before he was done finds the result in town, with his share of what is left. */
export function keepShare(realm: Realm, { account, outcome }: GameSeat): void {
  const loot = realm.loots.get(account);
  if (!loot || !outcome) return;
  const { cells, takers } = loot;
  const taken = cells.filter(({ takenBy }) => takenBy === account);
  const share = cells.filter(({ takenBy }, i) => !takenBy && takers[i % takers.length] === account);
  // The line may have been dead before the end was told. Only who has picked has surely read it.
  if (taken.length >= mostPicks || (taken.length > 0 && share.length === 0)) return;
  for (const cell of share) take(realm, loot, cell, account);
  const items = [...taken, ...share].map(({ code, qty }) => [code, qty] as const);
  keepResult(realm, account, { ...outcome, items }, [...taken.keys()]);
  realm.store.moved();
}

function take(realm: Realm, loot: Loot, cell: Cell, account: Account): void {
  cell.takenBy = account;
  for (const other of loot.takers)
    if (other !== account && realm.loots.get(other) === loot)
      realm.sessionOf(other)?.push(events.lootTaken, { [keys.lootTaken.cell]: loot.cells.indexOf(cell) });
}

export const printLoot = ({ cells }: Loot): string =>
  cells.map(({ code, qty }) => `${code}%n${qty}%s0`).join() || "0";

export function pickLoot(realm: Realm, session: Session, account: Account, index: number): number {
  const loot = realm.loots.get(account);
  const cell = loot?.cells[index];
  if (!loot || !cell) return Pick.refused;
  // A page whose answer was lost asks again.
  if (cell.takenBy) return cell.takenBy === account ? Pick.yours : Pick.gone;
  const isDealt = loot.deal > 0 && realm.clock.now() - loot.droppedAt < dealSeconds * 1000;
  if (isDealt && loot.takers[index % loot.deal] !== account) return Pick.refused;
  const taken = loot.cells.filter(({ takenBy }) => takenBy === account).length;
  if (taken >= mostPicks || !addItem(account, cell.code, cell.qty)) return Pick.refused;
  take(realm, loot, cell, account);
  realm.store.moved();
  pushBag(session);
  return Pick.yours;
}
