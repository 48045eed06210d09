// The pages' trade tables against the server's trade, with messages that take their time and one side that cheats.
import { expect, test } from "vitest";
import { pick, randomInt, seededRandom } from "../../src/core/random";
import { ScriptedClock } from "../../src/core/scripted-clock";
import { parseBag } from "../../src/game/rules/items/items";
import { events, keys, subs } from "../../src/net/codes";
import { payloadOf } from "../../src/net/replies";
import { decodeParams } from "../../src/net/wire";
import { TradeTable } from "../../src/ui/windows/trade/trade-table";
import { newCharacter } from "../../stand-in/server/accounts/records";
import { Player } from "../../stand-in/server/game/places";
import { tradeOf, watchTrades } from "../../stand-in/server/game/trades";
import { trade } from "../../stand-in/server/operations/trade";
import { Params } from "../../stand-in/server/params";
import { Realm } from "../../stand-in/server/realm";
import { Session } from "../../stand-in/server/session";

/** Milliseconds; there and back stays under the second for which the server holds a swap. */
const slowest = 450;

function play(seed: number): boolean {
  const random = seededRandom(seed);
  const clock = new ScriptedClock();
  const realm = new Realm({ clock, state: null, assets: "none", seed: "none" }, () => {});

  /** One direction of a line: late, but in order. */
  function slowLine(): (fn: () => void) => void {
    let last = 0;
    return (fn) => {
      last = Math.max(last + 0.001, clock.now() + random() * slowest);
      clock.setTimeout(fn, last - clock.now());
    };
  }

  function join(name: string, bag: string, partner: number) {
    const [up, down] = [slowLine(), slowLine()];
    const hero = newCharacter({ cid: 0, name, race: "wlf", skin: 0, base: [], fashion: "w_wlf1" });
    const account = realm.store.add({ id: name, gil: 1000, bag: parseBag(bag), characters: [hero] });
    const game = { ch: null, gil: account.gil, bag: parseBag(bag) };
    const request = (sub: number, slots: number[] = [], gil = 0, state = 0): void => {
      const cells = [0, 1, 2, 3, 4].map((i) => [21 + i, slots[i] ?? -1] as const);
      trade(
        realm,
        session,
        new Params(new Map([...cells, [26, gil], [27, state], [28, sub], [129, partner]])),
      );
    };
    const send = (...offer: [number[], number, number]) => up(() => request(subs.trade.offer, ...offer));
    const table = new TradeTable(game, send, () => account.characters);
    const hear = (bytes: Uint8Array): void => {
      const params = decodeParams(bytes, 3);
      if (params.get(keys.frame.code) === events.tradeOffer)
        down(() => table.update(payloadOf(params) ?? new Map()));
    };
    const session = new Session({ send: hear, close() {}, terminate() {} }, "", 0, realm.log);
    const player = new Player(account, hero, hear);
    Object.assign(session, { account, player });
    realm.sessions.add(session);
    realm.towns.channel(30, 0).enter(player);
    return { account, game, table, player, request, send };
  }

  const honest = join("Honest", "m_ore1%n5%s0,m_wood1%n9%s1,w_wlf1%n1%s2,w_wlf1%n1%s3", 2);
  const cheat = join("Cheat", "m_ore1%n50%s0,m_ore1%n1%s1,f_box1%n2%s2", 1);
  const holdings = ({ account }: typeof honest): Record<string, number> => {
    const counts: Record<string, number> = { gil: account.gil, m_ore1: 0, m_wood1: 0, w_wlf1: 0, f_box1: 0 };
    for (const { code, qty } of account.bag) counts[code] += qty;
    return counts;
  };
  const [mine, his] = [holdings(honest), holdings(cheat)];
  expect([honest.game.bag.length, his["m_ore1"]]).toEqual([4, 51]);
  honest.request(subs.trade.ask);
  cheat.request(subs.trade.accept);

  const { table } = honest;
  /** What the honest side would hold by what it saw when it last confirmed. */
  let agreed = mine;
  function honestMove(): void {
    if (table.mayConfirm) {
      agreed = { ...mine, gil: mine["gil"] - table.gold + table.theirGold };
      for (const { code, qty } of table.mine) agreed[code] -= qty;
      for (const cell of table.theirs) if (cell) agreed[cell.code] += cell.qty;
      table.setState(2);
    } else if (table.state > 0) return;
    else if (random() < 0.7) table.setState(1);
    else if (random() < 0.5) table.setGold(randomInt(0, 2000, random));
    else table.offer(pick(honest.game.bag, random), "");
  }

  let [slots, gil] = [[0], 0];
  function cheatMove(): void {
    if (random() < 0.2)
      [slots, gil] = [[randomInt(-1, 3, random), randomInt(-1, 3, random)], pick([-500, 0, 7, 5000], random)];
    // Behind the offer's back, a stack shrinks or takes another's place.
    if (random() < 0.05) for (const entry of cheat.account.bag) entry.slot = (entry.slot + 1) % 3;
    for (const state of pick([[1], [2], [1, 2], [1, 1, 2]], random)) cheat.send(slots, gil, state);
  }

  for (let step = 0; step < 300 && tradeOf(realm, honest.player); step++) {
    if (random() < 0.3) pick([honestMove, cheatMove], random)();
    clock.advance(100);
    watchTrades(realm);
  }
  const swapped = !tradeOf(realm, honest.player);
  expect(holdings(honest), `seed ${seed}`).toEqual(swapped ? agreed : mine);
  for (const what of Object.keys(mine))
    expect(holdings(honest)[what] + holdings(cheat)[what], `${what}, seed ${seed}`).toBe(
      mine[what] + his[what],
    );
  return swapped;
}

test("whatever the other side sends and however late, a player gets exactly what he confirmed", () => {
  const swaps = Array.from({ length: 300 }, (_, seed) => play(seed + 1)).filter(Boolean);
  expect(swaps.length).toBeGreaterThan(100);
});
