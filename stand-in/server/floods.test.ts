import { afterEach, beforeEach, expect, test } from "vitest";
import { WebSocket } from "ws";
import { events, keys, ops } from "../../src/net/codes";
import { FrameKind } from "../../src/net/wire";
import type { LocalServer } from "./index";
import { startTrial, TrialPlayer } from "./test-kit";

let server: LocalServer;
let log: string[];

beforeEach(async () => {
  log = [];
  server = await startTrial({ log: (line) => log.push(line) });
});
afterEach(() => server.close());

const opens = (origin: string): Promise<boolean> =>
  new Promise((done) =>
    new WebSocket(server.socketUrl, { origin }).on("open", () => done(true)).on("error", () => done(false)),
  );

test("only the game's own pages may open a socket", async () => {
  const origins = [server.url, "https://localhost", "https://elsewhere.example", "null"];
  expect(await Promise.all(origins.map(opens))).toEqual([true, true, false, false]);
});

test("a heartbeat of any size gets nine bytes back", async () => {
  const socket = new WebSocket(server.socketUrl);
  socket.on("open", () => socket.send(new Uint8Array(100_000).fill(FrameKind.heartbeat)));
  expect(await new Promise((done) => socket.on("message", done))).toHaveLength(9);
});

test("guessing a password ends after five tries, also by many sockets at once", async () => {
  const [owner, ...guessers] = await Promise.all(
    Array.from({ length: 7 }, () => TrialPlayer.connect(server)),
  );
  await owner.op(ops.register, { [keys.logIn.user]: "hazel1", [keys.logIn.password]: "a-good-secret-7" });
  await Promise.all(guessers.map((guesser, i) => guesser.logIn("hazel1", `guess-${i}`)));
  expect(await owner.logIn("hazel1", "a-good-secret-7")).toBe(-6);
});

test("the others hear little of somebody who chats or changes his look without end, and the console nothing raw", async () => {
  const [loud, other] = [await TrialPlayer.join(server, "Loud"), await TrialPlayer.join(server, "Other")];
  for (const player of [loud, other]) await player.enter(30, 2);
  loud.send(ops.wear, { [keys.hero.equipment]: `\u001b[2J\n${"x".repeat(5000)}` });
  for (let i = 0; i < 500; i++) {
    loud.send(ops.chatNearby, { [keys.chat.text]: "hello" });
    loud.send(ops.fashion, { [keys.hero.fashionShown]: i % 2 });
  }
  await loud.settled();
  await other.settled();
  expect(other.heard(events.chatNearby).length).toBeLessThan(100);
  expect(other.heard(events.look).length).toBeLessThan(100);
  expect(log.at(-1)).toMatch(/^Operation \d+ refused: [ -~]{20,200}$/);
});
