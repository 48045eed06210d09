import { expect, test } from "vitest";
import { ScriptedClock } from "../../../src/core/scripted-clock";
import { ops } from "../../../src/net/codes";
import { startTrial, TrialPlayer } from "../test-kit";

test("a single visitor finds a living town", async () => {
  const clock = new ScriptedClock();
  const server = await startTrial({ clock, walkers: true });
  const visitor = await TrialPlayer.join(server, "Visitor");
  await visitor.enter();
  const names = visitor.heard(66).map(({ payload }) => payload.get(72));
  expect(names).toEqual(["Wren", "Rill", "Cleo", "Bram", "Pell", "Fern", "Mint", "Roe", "Dot"]);

  visitor.forget();
  clock.advance(1000);
  await visitor.settled();
  const wren = visitor.heard(71).filter(({ actor }) => actor === 1);
  expect(wren).toHaveLength(10);
  expect(wren.every(({ payload }) => payload.get(125) === 4000)).toBe(true);
  expect(visitor.heard(73)).toHaveLength(4);

  visitor.forget();
  for (let minute = 0; minute < 4; minute++) {
    clock.advance(60_000);
    visitor.beat();
    await visitor.settled();
  }
  const codes = new Set(visitor.events.map(({ code }) => code));
  expect([...codes].sort((a, b) => a - b)).toEqual([62, 66, 71, 73, 74, 167, 194, 202]);

  visitor.forget();
  visitor.send(ops.whisper, { 22: "bucket", 25: "Dot" });
  await visitor.hears(205);
  clock.advance(2000);
  expect((await visitor.hears(88)).payload.get(9)).toBe(visitor.actor);
  visitor.forget();
  visitor.send(ops.chatNearby, { 22: "hello" });
  await visitor.settled();
  clock.advance(2000);
  expect((await visitor.hears(202)).payload.get(21)).toBe("Dot");
  await server.close();
});
