// The end of a mission, exactly once: grades and pay for a won one, the reason for a lost one.

import { levelCap } from "../../../src/game/rules/characters/levels";
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account, Character } from "../accounts/records";
import { boosted } from "../events/boosts";
import { countDaily, servedByWin } from "../game/dailies";
import { addExp, tellLevels } from "../game/exp";
import { guildBuffOf } from "../game/guild-growth";
import { feedPet, pushPets, withPetBonus } from "../game/pets";
import { intoPurse } from "../game/purse";
import { pushHero, pushLine, pushMoney } from "../game/pushes";
import type { Realm } from "../realm";
import type { Session } from "../session";
import type { Game, GameSeat } from "./game";
import { dropLoot, keepResult, type Loot, printLoot, rollLoot } from "./loot";
import { recordOf } from "./records";

/** The last fall is seen before the result covers it. */
const endDelay = 1000;
/** The result has room for so many heroes. */
const shownRows = 5;
const worstGrade = 4;

/** Milliseconds. A page whose line was cut, or that is loaded again, is usually back by then. */
const wayBack = 10_000;

/** Decides the end now and tells it a moment later to those who are in then, and to whoever is on his way back. */
export function finish(realm: Realm, game: Game, tell: (seats: GameSeat[]) => void): void {
  if (game.isOver) return;
  game.isOver = true;
  const lately = realm.clock.now() - wayBack;
  const wereIn = game.seats.filter(({ state, lostAt }) => state === "in" || lostAt > lately);
  game.tellEnd = () => {
    if (game.isTold) return;
    game.isTold = true;
    const seats = game.seats.filter(
      (seat) => seat.state === "in" || (seat.state !== "left" && wereIn.includes(seat)),
    );
    // A page that has joined again and wasn't let in any more hears nothing of the game.
    for (const seat of seats) if (seat.state !== "in") seat.session = null;
    tell(seats);
    realm.store.changed();
  };
  realm.after(endDelay, game.tellEnd);
}

/** `why` is "time", "protect" with the name of who fell, or "script". */
export function failGame(realm: Realm, game: Game, why: string, name = ""): void {
  const { missionFailed } = keys;
  finish(realm, game, (seats) => {
    for (const { session, account } of seats) {
      recordOf(account, game.code).losses++;
      session?.push(events.missionFailed, {
        [missionFailed.why]: why,
        ...(name && { [missionFailed.name]: name }),
      });
    }
  });
}

/** Time used, own falls, own share of the kills, the party's falls, and the mean of these: 0 is the best. */
function gradesOf(game: Game, seat: GameSeat, players: number, seconds: number): number[] {
  const used = game.limit > 0 && !game.rules.survive ? seconds / game.limit : 0;
  const share = game.kills > 0 ? (seat.kills * players) / game.kills : 1;
  const falls = game.seats.reduce((sum, other) => sum + other.falls, 0);
  const grades = [
    [0.4, 0.55, 0.7, 0.85].filter((mark) => used > mark).length,
    Math.min(worstGrade, seat.falls),
    [0.9, 0.7, 0.5, 0.25].filter((mark) => share < mark).length,
    Math.min(worstGrade, Math.ceil(falls / players)),
  ];
  return [...grades, Math.floor(grades.reduce((sum, grade) => sum + grade) / grades.length)];
}

interface Row {
  readonly uid: number;
  readonly name: string;
  readonly race: string;
  readonly skin: number;
  readonly level: number;
  readonly exp: number;
  readonly gained: number;
}

/** The party as it was before the pay, with the receiver among those who are shown. */
function partyFields(rows: readonly Row[], own: number): WireFields {
  const shown = [...rows];
  if (own >= shownRows) shown.splice(shownRows - 1, 0, ...shown.splice(own, 1));
  const column = (name: keyof Row) => shown.map((row) => row[name]);
  const key = keys.missionEnd;
  return {
    [key.uids]: column("uid").map(String),
    [key.names]: column("name"),
    [key.races]: column("race"),
    [key.skins]: column("skin"),
    [key.levels]: column("level"),
    [key.expBefore]: column("exp"),
    [key.expGained]: column("gained"),
  };
}

/** A mission's pay with all the bonuses of one hero. */
export function earnedBy(
  realm: Realm,
  account: Account,
  character: Character,
  what: "gil" | "exp",
  base: number,
): number {
  const percent = 100 + (guildBuffOf(realm, account)?.[what] ?? 0);
  return boosted(realm, character, what, withPetBonus(character, Math.floor((base * percent) / 100)));
}

/** Whoever has used the powers of the staff sees the result, and gets nothing. */
function tellUnpaid({ session, player }: GameSeat, result: WireFields): void {
  const { gil, exp, rp, items } = keys.missionEnd;
  session?.push(events.missionEnd, { ...result, [gil]: 0, [exp]: 0, [rp]: 0, [items]: "0" });
  if (session && player) pushLine(player, "unpaid");
}

function tellPaid(
  session: Session,
  result: WireFields,
  pay: Readonly<Record<"gil" | "exp" | "rp", number>>,
  loot: Loot,
  place: number,
): void {
  const key = keys.missionEnd;
  session.push(events.missionEnd, {
    ...result,
    [key.gil]: pay.gil,
    [key.exp]: pay.exp,
    [key.rp]: pay.rp,
    [key.items]: printLoot(loot),
    [key.deal]: loot.deal,
    [key.slot]: loot.deal > 0 ? place : 1,
  });
}

function pay(realm: Realm, game: Game, seats: GameSeat[], seconds: number): void {
  const { exp, rp } = game.rules.reward;
  const { boss } = game.setup;
  const earned = (account: Account, character: Character, what: "gil" | "exp"): number =>
    earnedBy(realm, account, character, what, (game.rules.reward[what] * (boss?.pay ?? 100)) / 100);
  const paid = seats.filter(({ isUnpaid }) => !isUnpaid);
  boss?.reward(paid.map(({ account }) => account));
  const present = paid.filter(({ session }) => session);
  const loot = dropLoot(realm, game, present);
  const rows = seats.flatMap(({ account, character, isUnpaid }) => {
    if (!character) return [];
    const { name, race, skin, level, exp } = character;
    const gained = level < levelCap && !isUnpaid ? earned(account, character, "exp") : 0;
    return { uid: account.uid, name, race, skin, level, exp, gained };
  });
  const key = keys.missionEnd;
  seats.forEach((seat, i) => {
    const { session, account, character } = seat;
    const row = rows[i];
    if (!character || !row) return;
    const grades = gradesOf(game, seat, seats.length, seconds);
    const result = { [key.won]: 1, [key.grades]: grades, ...partyFields(rows, i) };
    if (seat.isUnpaid) {
      tellUnpaid(seat, result);
      return;
    }
    const record = recordOf(account, game.code);
    record.wins++;
    record.best = Math.min(record.best, grades.at(-1) ?? worstGrade);
    const [ownGil, ownExp] = [earned(account, character, "gil"), earned(account, character, "exp")];
    intoPurse(account, "gil", ownGil);
    intoPurse(account, "rp", rp);
    const levels = addExp(character, ownExp);
    const hasFedPet = feedPet(character, exp);
    const outcome = { code: game.code, away: true, row, grades, gil: ownGil, exp: ownExp, rp };
    if (session) {
      seat.outcome = outcome;
      if (hasFedPet) pushPets(session);
      tellPaid(session, result, outcome, loot, present.indexOf(seat) + 1);
    } else {
      const items = rollLoot(realm, game, [seat]).map(({ code, qty }) => [code, qty] as const);
      keepResult(realm, account, { ...outcome, items });
    }
    // Who was away may be in the town already.
    const line = realm.sessionOf(account);
    if (line?.player) {
      if (line.player.character === character) tellLevels(line, levels);
      pushHero(line);
      pushMoney(line);
    }
    countDaily(realm, { account, character }, servedByWin(game.code, grades.at(-1) ?? worstGrade));
  });
  realm.store.moved();
  realm.store.settle();
}

export function winGame(realm: Realm, game: Game): void {
  const seconds = game.elapsed;
  finish(realm, game, (seats) => pay(realm, game, seats, seconds));
}
