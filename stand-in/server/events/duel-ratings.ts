// The ratings of the ranked duel, and the prizes at the end of each month's season.
import type { Account } from "../accounts/records";
import { sendLetter } from "../game/mail";
import { addCount, counted, periodAt } from "../game/periods";
import { intoPurse } from "../game/purse";
import { pushMoney } from "../game/pushes";
import type { Realm } from "../realm";
import { lineText } from "../texts";
import type { DuelRecord } from "./records";

export interface Duellist {
  readonly account: Account;
  readonly name: string;
}

type Ranked = readonly [Account, DuelRecord];

/** The most that one duel moves a rating. */
const swing = { newcomer: 40, settled: 20 };

function seasonAt(time: number): number {
  const month = periodAt("month", time);
  return Math.floor(month / 12) * 100 + (month % 12) + 1;
}

/** In Unix seconds: midnight in UTC+7 before the first of the next month. */
export const endOfSeason = (season: number): number =>
  Date.UTC(Math.floor(season / 100), season % 100, 1, -7) / 1000;

export const matchesOf = ({ wins, losses, draws }: DuelRecord): number => wins + losses + draws;

const tierAt = ({ tables }: Realm, rating: number) =>
  tables.events.duel.tiers.findLast(([, least]) => rating >= least);
export const tierName = (realm: Realm, { rating }: DuelRecord): string => tierAt(realm, rating)?.[0] ?? "";

const rankedIn = ({ store }: Realm, season: number): Ranked[] =>
  [...store.accounts.values()]
    .flatMap((account): Ranked[] => (account.duel?.season === season ? [[account, account.duel]] : []))
    .sort(([, a], [, b]) => b.rating - a.rating || b.wins - a.wins);

/** Only those who have fought often enough have a place among the prizes. */
export function prizeOf(
  realm: Realm,
  ranked: readonly Ranked[],
  record: DuelRecord,
): { place: number; jil: number } {
  const { minMatches, top } = realm.tables.events.duel;
  const place =
    ranked.filter(([, other]) => matchesOf(other) >= minMatches).findIndex(([, other]) => other === record) +
    1;
  if (place === 0) return { place, jil: 0 };
  const forPlace = top[[1, 3, 10].findIndex((last) => place <= last)] ?? 0;
  return { place, jil: forPlace + (tierAt(realm, record.rating)?.[2] ?? 0) };
}

function paySeason(realm: Realm, season: number): void {
  const ranked = rankedIn(realm, season);
  for (const [account, record] of ranked) {
    const { place, jil } = prizeOf(realm, ranked, record);
    const tier = tierName(realm, record);
    account.lastSeason = {
      season,
      eligible: place > 0,
      place,
      tier,
      jil,
      paid: true,
      matches: matchesOf(record),
    };
    delete account.duel;
    realm.store.moved();
    if (jil === 0) continue;
    intoPurse(account, "jil", jil);
    const { language } = account;
    const text = lineText("seasonPaid", language, { place: String(place), tier, jil: String(jil) });
    sendLetter(realm, account, {
      from: lineText("eventDesk", language),
      subject: lineText("seasonPrize", language),
      text,
    });
    const session = realm.sessionOf(account);
    if (session) pushMoney(session);
  }
}

/** The running season. Those before it are paid first, also when they ended while the server was down. */
export function currentSeason(realm: Realm): number {
  const season = seasonAt(realm.now());
  if (realm.events.season === season) return season;
  realm.events.season = season;
  for (const { duel } of realm.store.accounts.values())
    if (duel && duel.season < season) paySeason(realm, duel.season);
  return season;
}

/** Everybody who has fought this season, the best first. */
export const duelRanking = (realm: Realm): Ranked[] => rankedIn(realm, currentSeason(realm));

export function duelRecordOf(realm: Realm, account: Account): DuelRecord {
  const season = currentSeason(realm);
  const { start } = realm.tables.events.duel;
  return (
    account.duel ?? { season, name: "", rating: start, best: start, wins: 0, losses: 0, draws: 0, streak: 0 }
  );
}

/** No winner is a draw. Two who meet too often in a day fight for nothing. */
export function rateDuel(realm: Realm, pair: readonly [Duellist, Duellist], winner: Account | null): void {
  const { pairDaily, newMatches } = realm.tables.events.duel;
  const [first, second] = pair.map(({ account }) => account).sort((a, b) => a.uid - b.uid);
  const meetings = `duel:${second.uid}`;
  if (counted(first.counters, meetings, "day", realm.now()) >= pairDaily) return;
  addCount(first.counters, meetings, "day", realm.now());
  const ratings = pair.map(({ account }) => duelRecordOf(realm, account).rating);
  pair.forEach(({ account, name }, side) => {
    const record = duelRecordOf(realm, account);
    const expected = 1 / (1 + 10 ** ((ratings[1 - side] - ratings[side]) / 400));
    const [result, score] = winner
      ? winner === account
        ? (["wins", 1] as const)
        : (["losses", 0] as const)
      : (["draws", 0.5] as const);
    record.rating += Math.round(
      (matchesOf(record) < newMatches ? swing.newcomer : swing.settled) * (score - expected),
    );
    record.best = Math.max(record.best, record.rating);
    record.streak = result === "wins" ? record.streak + 1 : 0;
    record[result]++;
    record.name = name;
    account.duel = record;
  });
  realm.store.moved();
}
