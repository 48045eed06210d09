// How long a move takes from one player to the others when a town channel is full and everybody runs.
import { fork } from "node:child_process";
import { fileURLToPath } from "node:url";
import { WebSocket } from "ws";
import { actions, events, keys, ops } from "../src/net/codes";
import { byteMap, typed } from "../src/net/wire";
import type { LocalServer } from "../stand-in/server/index";
import { startTrial, TrialPlayer } from "../stand-in/server/test-kit";

const players = 120;
const movesASecond = 5;
const seconds = 6;
const aim = 20;

// The server has a process of its own, as it has beside real players.
if (process.argv[2] === "serve") process.send?.((await startTrial()).socketUrl);

function sendMove(player: TrialPlayer, mark: number): void {
  const { x, y, z, speed, directionX, directionZ } = keys.move;
  const values = { [x]: mark, [y]: 0, [z]: 0, [speed]: 300, [directionX]: 0, [directionZ]: 1000 };
  const shorts = Object.entries(values).map(([key, value]) => [key, typed.short(value)]);
  player.send(ops.action, {
    [keys.action.code]: typed.byte(actions.move),
    [keys.action.payload]: byteMap(Object.fromEntries(shorts)),
  });
}

export default async function bench(): Promise<void> {
  const child = fork(fileURLToPath(import.meta.url), ["serve"], { execArgv: ["--import", "tsx"] });
  const socketUrl = await new Promise<string>((done) => child.once("message", done));
  const crowd: TrialPlayer[] = [];
  for (let i = 0; i < players; i++) {
    const name = `Runner${String.fromCharCode(97 + (i % 26), 97 + Math.floor(i / 26))}`;
    crowd.push(await TrialPlayer.join({ socketUrl } as LocalServer, name));
    await crowd[i].enter(30, 1);
  }
  // Only one of them reads what he hears, or the bench would measure itself.
  const [watcher, ...others] = crowd;
  for (const { session } of others)
    if (session.net.ws instanceof WebSocket) session.net.ws.removeAllListeners("message");
  const sentAt: number[] = [];
  const delays: number[] = [];
  watcher.session.on(events.move, (params) => {
    const mark = Number((params.get(keys.frame.payload) as Map<number, unknown>).get(keys.move.x));
    delays.push(performance.now() - sentAt[mark]);
  });
  const began = performance.now();
  const gap = 1000 / (others.length * movesASecond);
  while (sentAt.length * gap < seconds * 1000) {
    while (sentAt.length * gap < performance.now() - began)
      sendMove(others[sentAt.length % others.length], sentAt.push(performance.now()) - 1);
    await new Promise((done) => setTimeout(done, 1));
  }
  child.kill();
  delays.sort((a, b) => a - b);
  const [median, slow] = [0.5, 0.99].map((part) => delays[Math.floor(part * delays.length)]);
  const verdict = slow < aim ? "holds" : "MISSED";
  console.log(
    `${players} running players: a move arrives after ${median.toFixed(1)} ms, 99 of 100 within ${slow.toFixed(1)} ms (aim ${aim}: ${verdict})`,
  );
}
