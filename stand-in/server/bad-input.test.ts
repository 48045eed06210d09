import { afterAll, beforeAll, expect, test } from "vitest";
import { seededRandom } from "../../src/core/random";
import { keys, ops, relays } from "../../src/net/codes";
import { byteMap, encodeRequest, typed, type WireInput } from "../../src/net/wire";
import type { LocalServer } from "./index";
import { startTrial, TrialPlayer } from "./test-kit";

const failures: string[] = [];
let server: LocalServer;
let player: TrialPlayer;
let witness: TrialPlayer;

beforeAll(async () => {
  server = await startTrial({ log: (line) => line.includes("failed") && failures.push(line) });
  player = await TrialPlayer.join(server, "Liar");
  witness = await TrialPlayer.join(server, "Witness", "rab");
  await witness.enter();
  await player.enter();
  await witness.hears(66);
  witness.forget();
});
afterAll(() => server.close());

test("an effect on an actor beyond all numbers is refused", async () => {
  const { code, payload, actor } = keys.frame;
  const effect = byteMap({ [actor]: typed.double(2 ** 40), [keys.act.id]: typed.short(1) });
  player.send(ops.relay, { [code]: typed.byte(relays.itemEffect), [payload]: effect });
  await player.settled();
  expect(failures).toEqual([]);
});

test("random bytes, and requests cut short, change nothing", async () => {
  const random = seededRandom(7);
  const whole = encodeRequest(9, ops.account, { 21: 5, 22: "Name", 23: "", 24: "" });
  for (let i = 0; i < 2000; i++) {
    const bytes = new Uint8Array(Math.floor(random() * 40)).map(() => random() * 256);
    if (i % 2) bytes[0] = 2;
    player.raw(bytes);
  }
  for (let length = 0; length < whole.length; length++) player.raw(whole.slice(0, length));
  await player.settled();
  await witness.settled();
  expect(failures).toEqual([]);
});

test("every operation stands values of any type under any key", async () => {
  const random = seededRandom(11);
  const values: WireInput[] = [
    null,
    true,
    -1,
    0,
    1,
    2_000_000_000,
    0.5,
    Number.NaN,
    typed.long(2 ** 40),
    "",
    "a,b%c@d#e|f",
    "constructor",
    "__proto__",
    "x".repeat(9000),
    [],
    ["a", "b"],
    [1, "a"],
    new Int32Array([5, -5]),
    new Uint8Array(3),
    byteMap({ 9: 1, 120: 503, 122: "x" }),
    { a: 1 },
  ];
  const pick = (): WireInput => values[Math.floor(random() * values.length)];
  const left = new Set<number>([ops.logIn, ops.account]);
  for (const op of Object.values(ops))
    for (let round = 0; round < 25 && !left.has(op); round++) {
      const keys = [21, 22, 23, 24, 25, 41, 42, 60, 71, 72, 73, 116, 118, 131, 160, 161, 166, 244, 245];
      player.send(op, Object.fromEntries(keys.filter(() => random() < 0.6).map((key) => [key, pick()])));
    }
  await player.settled();
  expect(failures).toEqual([]);
});

test("nobody acts for somebody else, and nobody outside acts at all", async () => {
  const foreign = witness.uid * 10 + 1;
  expect((await player.op(ops.deleteCharacter, { 71: foreign, 23: "" })).get(31)).toBe(0);
  expect((await player.create(1, "Mine", "wlf")).get(72)).toBeUndefined();
  const stranger = await TrialPlayer.connect(server);
  for (const op of Object.values(ops)) {
    const open: number[] = [ops.logIn, ops.register, ops.account, ops.serverStatus];
    const silent = op === ops.action || op === ops.relay || op === ops.spawnMonster || op === ops.saveSkills;
    if (open.includes(op) || silent || op === ops.scriptEvent || (op >= 202 && op <= 207)) continue;
    // These three say with a 0 that it is done.
    const refusal = op === ops.guildLevel || op === ops.collect || op === ops.petUpgrade ? 1 : 0;
    expect([op, (await stranger.op(op, { 21: 0 })).get(31)]).toEqual([op, refusal]);
  }
  expect((await witness.op(ops.character)).get(72)).toBe("Witness");
});
