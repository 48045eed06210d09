/*
 * Checks what players in the same town learn of one another: arrivals, departures, moves, emotes
 * and relayed effects, and who is refused entry. One server with two lasting players serves the
 * whole file, and before each test both go back to channel 0 of town 30 with empty memories. The
 * server runs on a scripted clock, so its delays pass when a test advances it, while the messages
 * still travel over real sockets. To show that nothing was sent, a test first awaits `settled` or
 * a later event, because an empty list proves nothing while messages may be under way.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { ScriptedClock } from "../../src/core/scripted-clock";
import { byteMap, typed } from "../../src/net/wire";
import type { LocalServer } from "./index";
import { startTrial, TrialPlayer } from "./test-kit";

let server: LocalServer;
let a: TrialPlayer;
let b: TrialPlayer;
const clock = new ScriptedClock();

beforeAll(async () => {
  // Two players fill a channel, so Anna and Bobby together leave no room in channel 0.
  server = await startTrial({ clock, cap: 2 });
  a = await TrialPlayer.join(server, "Anna");
  b = await TrialPlayer.join(server, "Bobby", "rab");
});
afterAll(() => server.close());
beforeEach(async () => {
  await a.enter(30, 0);
  await b.enter(30, 0);
  // The news of Bobby's arrival may still be on its way to Anna; without this round trip it could
  // land after `forget` and count in the test.
  await a.settled();
  a.forget();
  b.forget();
});

/**
 * The inner code 71 is also the code under which the others hear the move, with the same six
 * numbers in its payload.
 */
const move = (player: TrialPlayer, x: number, speed: number) =>
  player.send(253, {
    244: typed.byte(71),
    245: byteMap({
      122: typed.short(x),
      123: typed.short(2400),
      124: typed.short(0),
      125: typed.short(speed),
      126: typed.short(1000),
      128: typed.short(0),
    }),
  });

const emote = (player: TrialPlayer, code: number) =>
  player.send(253, { 244: typed.byte(74), 245: byteMap({ 120: typed.short(code) }) });

/**
 * Pairs of channel and number of players, sent as JSON text in parameter 150.
 */
const channelCounts = async (player: TrialPlayer): Promise<number[][]> =>
  JSON.parse(String((await player.op(145, { 21: 30 })).get(150)));

test("each hears once of the other, and of nobody in another channel", async () => {
  expect(await a.enter(30, 3)).toBe(3);
  expect((await b.hears(62)).actor).toBeTypeOf("number");
  expect((await channelCounts(b)).slice(0, 4)).toEqual([
    [0, 1],
    [1, 0],
    [2, 0],
    [3, 1],
  ]);
  b.forget();
  await a.enter(30, 0);
  await b.settled();
  expect(b.heard(66).map(({ actor, payload }) => [actor, payload.get(72), payload.get(81)])).toEqual([
    [a.actor, "Anna", a.uid],
  ]);
  // Anna's memory wasn't emptied when she left for channel 3, so this single entry also shows that
  // nobody was announced to her there.
  expect(a.heard(66).map(({ payload }) => payload.get(72))).toEqual(["Bobby"]);
});

test("a full channel leads to the next one", async () => {
  const c = await TrialPlayer.join(server, "Cleopatra", "cat");
  expect(await c.enter(30, 0)).toBe(1);
  c.close();
});

test("moves reach the others as they are; a runner who falls silent stands still", async () => {
  move(a, 500, 4000);
  const heard = await b.hears(71);
  expect(heard.actor).toBe(a.actor);
  expect(Object.fromEntries(heard.payload)).toEqual({
    122: 500,
    123: 2400,
    124: 0,
    125: 4000,
    126: 1000,
    128: 0,
  });
  b.forget();
  // The stop comes after more than 900 ms of silence and by 1200 ms (900 + 300).
  clock.advance(900);
  await b.settled();
  expect(b.heard(71)).toEqual([]);
  clock.advance(300);
  expect((await b.hears(71)).payload.get(125)).toBe(0);
  clock.advance(5000);
  await b.settled();
  // Still the one stop: five more seconds of silence don't repeat it.
  expect(b.heard(71)).toHaveLength(1);
  expect(a.heard(71)).toEqual([]);
});

test("who comes later sees a sitting player sit, unless he has got up", async () => {
  emote(a, 503);
  expect((await a.hears(74)).payload.get(120)).toBe(503);
  await b.enter(30, 0);
  b.forget();
  clock.advance(4000);
  await b.settled();
  expect(b.heard(74)).toEqual([]);
  // Makes 5100 ms since Bobby came back, where 4000 weren't enough.
  clock.advance(1100);
  expect((await b.hears(74)).actor).toBe(a.actor);

  await b.enter(30, 0);
  b.forget();
  move(a, 0, 4000);
  // The server has handled the move once Bobby hears it; advancing the clock sooner could let the
  // sitting pose go out first.
  await b.hears(71);
  clock.advance(6000);
  await b.settled();
  expect(b.heard(74)).toEqual([]);
});

test("only effects pass between the pages of a town", async () => {
  const relay = (code: number, payload: Record<number, number>) =>
    a.send(92, { 60: typed.byte(code), 42: byteMap(payload) });
  // These go out before the 88 on the same socket, so any that passed would be in Bobby's memory
  // by the time the 88 arrives.
  for (const code of [11, 62, 66, 143, 194, 198, 201]) relay(code, { 9: b.actor, 120: 5 });
  relay(88, { 9: b.actor, 120: 1113 });
  const thrown = await b.hears(88);
  expect([thrown.actor, thrown.payload.get(9), thrown.payload.get(120)]).toEqual([b.actor, b.actor, 1113]);
  await a.hears(88);
  expect(b.events).toHaveLength(1);
});

test("a player who is gone, however that happens, is gone for the others", async () => {
  const c = await TrialPlayer.join(server, "Dora", "bat");
  await a.enter(51, 0);
  await c.enter(30, 0);
  b.forget();
  c.close();
  expect((await b.hears(62)).actor).toBe(c.actor);
  const status = JSON.parse(String((await b.op(183)).get(150)));
  expect(status).toMatchObject({ online: 2, here: 1, inTowns: 2, select: 0, channel: 0 });
  expect(status.towns).toEqual(
    expect.arrayContaining([
      [30, 1],
      [51, 1],
    ]),
  );
});

test("nobody enters with another's character or a town that isn't there", async () => {
  const entry = { 75: 0, 122: 0, 123: 0, 124: 0, 126: 0, 127: 0, 128: 200 };
  // In turn: Bobby's character, a slot where Anna has none, an unknown town, and a coordinate
  // beyond the 32,767 that a signed 16-bit number can hold.
  for (const wrong of [
    { 71: b.uid * 10 + 1, 131: 30 },
    { 71: a.uid * 10 + 2, 131: 30 },
    { 71: a.uid * 10 + 1, 131: 99 },
    { 71: a.uid * 10 + 1, 131: 30, 122: 40_000 },
  ]) {
    const reply = await a.op(61, { ...entry, ...wrong });
    expect([reply.get(31), reply.get(9)]).toEqual([0, undefined]);
  }
});
