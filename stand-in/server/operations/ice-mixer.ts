// The ice mixer. It notes the turns as they are reported, and gives no better prize than their speed can have shown.
import { iceMixerFee, iceMixerPrizes, prizeAt, slowDown } from "../../../src/game/rules/games/ice-mixer";
import { itemName } from "../../../src/game/rules/items/item-traits";
import { keys, subs } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";
import { addItem, freeSlot } from "../game/bag";
import { pushBag, pushMoney } from "../game/pushes";
import { inPlay } from "../operation";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { type LineName, lineText } from "../texts";

const mostTurnsASecond = 5;
const shortestGame = 25_000;
/** The page adds up to 6 by chance, and its reports come a little late. */
const leeway = 8;

interface Crank {
  speed: number;
  /** Of the last note, in milliseconds. */
  at: number;
}

const cranks = new WeakMap<Session, Crank>();

function crankNow(session: Session, now: number): Crank {
  const crank = cranks.get(session) ?? { speed: 0, at: now };
  for (; crank.at < now && crank.speed > 0; crank.at += 100) crank.speed = slowDown(crank.speed, 0.1);
  if (crank.speed === 0) crank.at = now;
  cranks.set(session, crank);
  return crank;
}

function mix(realm: Realm, session: Session, account: Account, asked: number): WireFields {
  const now = realm.clock.now();
  const index = Math.max(0, Math.min(asked, prizeAt(crankNow(session, now).speed + leeway)));
  cranks.delete(session);
  const answer = (ret: number, line: LineName, values?: Record<string, string>): WireFields => ({
    [keys.reply.ret]: ret,
    [keys.iceMixer.line]: lineText(line, account.language, values),
    [keys.money.jil]: account.jil,
  });
  if (account.jil < iceMixerFee) return answer(0, "noJil");
  if (freeSlot(account) < 0) return answer(0, "bagFull");
  if (!session.mayDo("mix", 1, shortestGame, now)) return answer(0, "mixerRests");
  const code = iceMixerPrizes[index];
  addItem(account, code, 1);
  account.jil -= iceMixerFee;
  realm.store.moved();
  pushBag(session);
  pushMoney(session);
  return {
    ...answer(1, "mixed", { name: itemName(realm.tables.items, code) }),
    [keys.iceMixer.item]: code,
    [keys.iceMixer.prize]: index,
  };
}

export const iceMixer = inPlay((realm, session, params, { account }) => {
  if (params.int(21) === subs.iceMixer.mix) return mix(realm, session, account, params.int(23));
  const now = realm.clock.now();
  const crank = crankNow(session, now);
  for (let turns = params.short(23); turns > 0 && session.mayDo("turn", mostTurnsASecond, 1000, now); turns--)
    crank.speed++;
  return {};
});
