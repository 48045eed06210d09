// The item mall: its offer, and purchases for Jil.
import { ownValue } from "../../../src/core/read";
import { raceRow } from "../../../src/game/rules/characters/races";
import {
  type MallOdds,
  type MallRow,
  MallRefusal as Refusal,
  setsLeft,
} from "../../../src/game/rules/economy/mall";
import { keys, subs } from "../../../src/net/codes";
import type { Account, Character } from "../accounts/records";
import { bagStateOf } from "../game/bag-state";
import { once } from "../game/once";
import { addCount, counted, midnightAfter } from "../game/periods";
import { petFacts } from "../game/pets";
import { giveRewards } from "../game/rewards";
import { member } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { lineText } from "../texts";
import { goodsName, goodsRecord } from "./goods";
import type { MallRowSeed } from "./seeds";

const periodWords = { day: "ต่อวัน", week: "ต่อสัปดาห์", month: "ต่อเดือน", ever: "ต่อไอดี" };
const boughtInMall = 1;

const onOffer = (realm: Realm): MallRowSeed[] =>
  (realm.tables.mall.rows ?? []).filter(({ code }) => goodsRecord(realm, code));

export const countPurchase = (
  realm: Realm,
  { counters }: Account,
  { id, per = "ever" }: MallRowSeed,
  sets: number,
): void => addCount(counters, `mall ${id}`, per, realm.now(), sets);

/** From the very table that the prize is drawn from. */
function oddsOf({ tables }: Realm, code: string): MallOdds | null {
  const box = ownValue(tables.odds, code);
  if (!box) return null;
  if (box.lv) return { kind: "raffle", lo: box.lv[0], hi: box.lv[1] };
  const even = 10_000 / box.rows.length;
  if (box.rows.every(([what, , chance]) => what === "gil" && Math.abs(chance - even) < 1))
    return { kind: "gil", gil: box.rows.map(([, amount]) => amount) };
  return { kind: "box", each: box.rows.map(([what, , chance]) => [what, chance]) };
}

function rowFor(realm: Realm, account: Account, hero: Character | undefined, seed: MallRowSeed): MallRow {
  const { id, code, per = "ever", races = [], sex = "" } = seed;
  const now = realm.now();
  const [from = 0, until = 0] = [seed.from, seed.until].map((days) =>
    days === undefined ? 0 : midnightAfter(realm.startedAt, days) / 1000,
  );
  return {
    ...{ count: 1, was: 0, limit: 0, tag: "", bound: false, days: 0, max: 1, ...seed },
    ...{ per, perTh: periodWords[per], races, sex, from, until },
    name: goodsName(realm, code),
    bought: counted(account.counters, `mall ${id}`, per, now),
    mine:
      !!hero && (races.length === 0 || races.includes(hero.race)) && (!sex || sex === raceRow(hero.race).sex),
    open: now >= from * 1000 && (until === 0 || now < until * 1000),
    odds: oddsOf(realm, code),
  };
}

function buy(realm: Realm, session: Session, params: Params): number | string {
  const [id, sets] = [params.int(22), params.int(23)];
  const { player } = session;
  const seed = onOffer(realm).find((row) => row.id === id);
  if (!realm.switches.mallOpen) return Refusal.closed;
  if (!seed) return Refusal.gone;
  if (!player) return Refusal.notFor;
  const { account, character } = player;
  const row = rowFor(realm, account, character, seed);
  const jil = row.jil * sets;
  if (!row.open) return Refusal.notNow;
  if (!row.mine) return Refusal.notFor;
  if (sets < 1 || sets > row.max) return Refusal.quantity;
  if (sets > setsLeft(row)) return Refusal.limit;
  if (jil > account.jil) return Refusal.short;
  account.jil -= jil;
  countPurchase(realm, account, seed, sets);
  const n = row.count * sets;
  const expires = row.days && Math.floor(realm.now() / 1000) + row.days * 86_400;
  const giver = { from: "Item Mall", subject: row.name, bindWhy: boughtInMall, expires };
  const [given] = giveRewards(realm, session, player, [{ k: "item", c: row.code, n, b: row.bound }], giver);
  const line = lineText("mallBought", account.language, {
    item: `${row.name} x${n}`,
    jil: jil.toLocaleString("en-US"),
  });
  return given?.mail ? line + lineText("byMail", account.language) : line;
}

export const itemMall = member((realm, session, params, account) => {
  const outcome =
    params.int(21) === subs.itemMall.buy
      ? once(realm, account, "mall", params.text(24, ""), () => buy(realm, session, params))
      : { [keys.reply.ret]: 1 };
  const state = {
    jil: account.jil,
    topup: account.guest ? "guest" : "preview",
    rows: onOffer(realm).map((seed) => rowFor(realm, account, session.player?.character, seed)),
    items: realm.tables.mall.items ?? {},
    pet: petFacts,
    bag: bagStateOf(account),
  };
  return { ...outcome, [keys.reply.state]: JSON.stringify(state) };
});
