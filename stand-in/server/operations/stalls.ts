// Keeping a stall, looking at those of the town channel, and buying from them.
import { ownValue } from "../../../src/core/read";
import { highestPrice } from "../../../src/game/rules/economy/auctions";
import { mostMoney } from "../../../src/game/rules/economy/shop-prices";
import {
  longestStallTitle,
  stallRows,
  stallScenes,
  stallTitle,
} from "../../../src/game/rules/economy/stalls";
import { events, keys, ops, subs } from "../../../src/net/codes";
import { eventFrame } from "../frames";
import { addItem, entryAt, takePieces } from "../game/bag";
import { mayChangeHands } from "../game/hand-over";
import type { Player } from "../game/places";
import { intoPurse } from "../game/purse";
import { pushBag, pushMoney } from "../game/pushes";
import { checkStall, type StallRow, setStall, stallRow } from "../game/stalls";
import { inPlay } from "../operation";
import type { Params } from "../params";
import type { Realm } from "../realm";

const { ret } = keys.reply;

const keepersAround = ({ place }: Player): Player[] =>
  [...(place?.players.values() ?? [])].filter(checkStall);

function open({ tables }: Realm, params: Params, player: Player): boolean {
  const { account, mount, place } = player;
  if (!place?.isTown || !stallScenes.has(ownValue(tables.towns, place.town)?.scene ?? "")) return false;
  const prices = params.ints(24, stallRows);
  const rows: StallRow[] = [];
  for (const [i, slot] of params.ints(23, stallRows).entries()) {
    if (slot < 0) continue;
    const [entry, price = 0] = [entryAt(account, slot), prices[i]];
    if (!entry || !mayChangeHands(account, entry, { mount }) || entry.code.startsWith("k_")) return false;
    if (price < 1 || price > highestPrice || rows.some((row) => row.slot === slot)) return false;
    rows.push(stallRow(entry, price));
  }
  if (rows.length === 0) return false;
  setStall(player, {
    title: stallTitle(params.text(22)).slice(0, longestStallTitle),
    rows,
    lookers: new Set(),
  });
  return true;
}

function look(seller: Player | undefined, { account }: Player) {
  seller?.stall?.lookers.add(account.uid);
  const rows = Array.from({ length: stallRows }, (_, i) => seller?.stall?.rows[i]);
  const entries = rows.map((row) => row && seller && entryAt(seller.account, row.slot));
  return {
    [keys.stall.items]: entries.map((entry) => (entry ? `${entry.code}%n${entry.qty}` : "0")).join(),
    [keys.stall.prices]: Int32Array.from(rows, (row) => row?.price ?? 0),
  };
}

function buy(realm: Realm, params: Params, seller: Player, { account }: Player): boolean {
  const [qty, total] = [params.int(24), params.int(25)];
  const row = seller.stall?.rows[params.int(23)];
  const entry = row && entryAt(seller.account, row.slot);
  if (!entry || seller.account === account || !seller.stall?.lookers.has(account.uid)) return false;
  if (qty < 1 || qty > entry.qty || total !== row.price * qty) return false;
  if (total > account.gil || seller.account.gil + total > mostMoney) return false;
  if (!addItem(account, entry.code, qty, structuredClone(entry.meta))) return false;
  takePieces(seller.account, entry, qty);
  account.gil -= total;
  intoPurse(seller.account, "gil", total);
  realm.store.moved();
  realm.store.settle();
  seller.hear(
    eventFrame(events.stallSale, {
      [keys.stall.sold]: `${qty}x ${entry.code} sold`,
      [keys.money.gil]: seller.account.gil,
    }),
  );
  for (const one of [account, seller.account]) {
    const session = realm.sessionOf(one);
    if (!session) continue;
    pushBag(session);
    pushMoney(session);
  }
  checkStall(seller);
  return true;
}

export const stallTrade = {
  [ops.stalls]: inPlay((_realm, _session, _params, player) => ({
    [keys.stall.owners]:
      keepersAround(player)
        .map(({ account, character, stall }) => [account.uid, character.name, stall?.title].join("%"))
        .join() || "0",
  })),
  [ops.ownStall]: inPlay((realm, _session, params, player) => {
    if (params.int(21) === subs.ownStall.open) return { [ret]: Number(open(realm, params, player)) };
    setStall(player, null);
    return { [ret]: 1 };
  }),
  [ops.stall]: inPlay((realm, _session, params, player) => {
    const seller = keepersAround(player).find(({ account }) => account.uid === params.int(22));
    if (params.int(21) === subs.stall.look) return look(seller, player);
    return { [ret]: Number(seller !== undefined && buy(realm, params, seller, player)) };
  }),
};
