/*
 * Checks MotionPlayer against a stub body, without a player controller or real clips. Time passes
 * only through step, and start already makes one step of zero length, so rows due at 0 take effect
 * before a test steps by itself.
 */
import { expect, it, vi } from "vitest";
import type { MoveRow } from "../timelines/timelines";
import { MotionPlayer } from "./skill-motion";

const body = () => {
  const action = { timeScale: 1 };
  return { action, play: vi.fn(() => action) };
};

it("plays clips when they are due, those at 0 at once", () => {
  const avatar = body();
  const player = new MotionPlayer(avatar);
  player.start({
    dur: 1,
    clips: [
      [0, "first", 0, 1, 0],
      [0.3, "second", 0.2, 2, 1.5],
    ],
  });
  // A loop value of 1 plays once, as only 2 repeats, and the fade of 0 is raised to the shortest,
  // 0.05.
  expect(avatar.play.mock.calls).toEqual([["first", { loop: false, fade: 0.05 }]]);
  for (let i = 0; i < 3; i += 1) player.step(0.1);
  expect(avatar.play).toHaveBeenLastCalledWith("second", { loop: true, fade: 0.2 });
  expect(avatar.action.timeScale).toBe(1.5);
});

it("goes on when the body lacks a clip", () => {
  const player = new MotionPlayer({ play: () => null });
  player.start({ dur: 1, clips: [[0, "missing"]] });
  expect(player.active).toBe(true);
});

// One step of a tenth of a second, looking along +x.
it.each<[string, MoveRow, number, number, number]>([
  ["ahead", [0, 10, "f"], 1, 1, 0],
  ["back", [0, 10, "b"], 1, -1, 0],
  ["right", [0, 10, "r"], 1, 0, 1],
  ["left", [0, 10, "l"], 1, 0, -1],
  ["nowhere", [0, 10, "u"], 1, 0, 0],
  ["at run speed and one more", [0, "run+1", "f"], 1, 0.75, 0],
  ["at run speed less two", [0, "run-2", "f"], 1, 0.45, 0],
  ["faster under a speed buff", [0, 14, "f"], 1.5, 2.1, 0],
  ["in whole parts with perMod", [0, 14, "f", 0, "perMod"], 1.5, 1.35, 0],
  ["not at all when held", [0, 14, "f"], 0, 0, 0],
])("moves %s", (_, row, speedMul, x, z) => {
  const player = new MotionPlayer(body());
  player.start({ dur: 1, move: [row] });
  // At this yaw sine is 1 and cosine 0, so ahead is +x and right is +z. A perMod row rounds down
  // before it scales: 14 / 1.5 gives 9, and 9 * 1.5 * 0.1 is 1.35.
  const moved = player.step(0.1, Math.PI / 2, speedMul, 6.5);
  expect(moved).toEqual({ x: expect.closeTo(x), z: expect.closeTo(z) });
});

it("comes up to speed by its ease", () => {
  const player = new MotionPlayer(body());
  player.start({ dur: 1, move: [[0, 10, "f", 5]] });
  // Each step closes 5 * 0.1, or half, of the gap to 10: the speed goes 0, 5, 7.5.
  expect(player.step(0.1)?.z).toBeCloseTo(0.5);
  expect(player.step(0.1)?.z).toBeCloseTo(0.75);
});

it("tells the owner of a run that reached its end, and of no other", () => {
  const ended = vi.fn();
  const player = new MotionPlayer(body());
  // With no length the run ends inside start itself.
  player.start({ dur: 0 }, { onEnd: ended });
  expect(ended).toHaveBeenCalledTimes(1);

  player.start({ dur: 1 }, { onEnd: ended });
  // This replaces the run before it, whose owner hears nothing. The hold moves the end to 0.4 s,
  // so 0.3 s is too early and 0.5 s is past it.
  player.start({ dur: 0.2 }, { onEnd: ended, hold: 0.2 });
  const { run } = player;
  player.step(0.3);
  expect(ended).toHaveBeenCalledTimes(1);
  expect(player.step(0.2)).toBeNull();
  expect(ended).toHaveBeenCalledTimes(2);
  expect(player.finished).toBe(run);

  player.start({ dur: 1 }, { onEnd: ended });
  player.stop();
  expect([player.active, player.finished, ended.mock.calls.length]).toEqual([false, null, 2]);
});
