/*
 * Drives a real PlayerController through a Trial: keys go in as window events, frames run on a
 * faked clock, and the tests read the player's state and the moves it sent. Each ride takes a
 * mount's record from the table but sets its own run speed, so the distances and speeds expected
 * here rest on the number given to ride.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { mountDriveSpecs } from "../mounts/mount-table";
import { PlayerController } from "./controller";
import { box, fakePage, floor, ramp, Trial, type TrialOptions } from "./test-kit";

// Vitest calls the function that fakePage returns once the test is over, which brings back the
// real timers and globals.
beforeEach(fakePage);
afterEach(() => {
  // The stick is static, so a value left here would steer the players of later tests.
  PlayerController.stick = null;
});

function ride(model: string, run: number, things = [floor()], options: TrialOptions = {}): Trial {
  const trial = new Trial(things, options);
  trial.player.setDrive({ ...mountDriveSpecs[model], run });
  return trial;
}

const degrees = (radians: number): number => (radians * 180) / Math.PI;

describe("steered mounts", () => {
  test("back up, and stop at once when the key is let go", () => {
    const trial = ride("moletank", 5);
    const { player, sent } = trial;
    trial.press("KeyS");
    trial.run(3);
    expect(player.moveSpeed).toBeLessThan(-3);
    expect(player.rideClip).toBe("reverse");
    expect(player.pos.z).toBeLessThan(-3);
    // Told as a negative speed along the facing.
    expect(sent.at(-1)?.speed).toBeLessThan(-3);
    expect(sent.at(-1)?.dirZ).toBeCloseTo(-1);
    trial.release("KeyS");
    // Long enough for just one frame of 1/60 s, so the speed has no time to ease out.
    trial.run(0.02);
    expect(player.moveSpeed).toBe(0);
  });

  test("turn 144 degrees a second on the spot and 72 under way", () => {
    const trial = ride("mupomount1", 9);
    const { player } = trial;
    let { yaw } = player;
    trial.press("KeyA");
    trial.run(0.5);
    // Half a second at 144 degrees. Drive records count by the tick of 1/60 s, where that rate is
    // 2.4. A turn to the left raises the yaw.
    expect(degrees(player.yaw - yaw)).toBeCloseTo(72);
    expect(player.pos.z).toBe(0);
    trial.press("KeyW");
    yaw = player.yaw;
    trial.run(0.5);
    expect(degrees(player.yaw - yaw)).toBeCloseTo(36);
  });

  test("coast with the clip that their kind shows", () => {
    for (const [model, fast, slow] of [
      ["mupomount1", "run", "run"],
      ["pvpmount1", "run", "walk"],
      ["wormbugmount", "run", "run"],
    ] as const) {
      const trial = ride(model, 6);
      trial.press("KeyW");
      trial.run(3);
      expect(trial.player.rideClip).toBe(fast);
      trial.release("KeyW");
      trial.run(0.7);
      expect(trial.player.rideClip).toBe(slow);
      trial.run(2);
      expect(trial.player.rideClip).toBe("root");
      // The trials of this loop share one window, so each player is disposed of before the next
      // hears its keys.
      trial.player.dispose();
    }
  });

  test("spin toward a clicked point behind them before they drive there", () => {
    const trial = ride("mupomount1", 6);
    const { player } = trial;
    player.send().toward(player.pos.clone().set(0, 0, -12));
    // At 144 degrees a second the mount has turned about 101 of the 180 degrees by now. The target
    // is still outside the 60 degrees ahead that aheadCosine allows, so the mount has not set off.
    trial.run(0.7);
    expect(player.pos.length()).toBeLessThan(0.1);
    trial.run(5);
    expect(player.target).toBeNull();
    // The player halts once the target is within reach, so he stops somewhat short of -12.
    expect(player.pos.z).toBeLessThan(-9);
  });

  test("push against a wall and say so", () => {
    const trial = ride("pvpmount1", 6, [floor(), box(0, 0, 4, 20, 3, 1)]);
    trial.press("KeyW");
    trial.run(3);
    expect(trial.player.sideHit).toBe(true);
    expect(trial.sent.at(-1)?.speed).toBeGreaterThan(4);
  });

  test("a buff that takes speed away also ends the reverse", () => {
    const trial = ride("moletank", 5);
    trial.player.setPace(1, 0, { less: 1 }, false);
    trial.press("KeyS");
    trial.run(1);
    expect(trial.player.moveSpeed).toBe(0);
  });
});

test("a cannon stands and aims, by keys or stick", () => {
  const trial = ride("diduvizezu", 5);
  const { player } = trial;
  trial.press("KeyW", "KeyD");
  trial.run(0.1);
  expect(player.turretAxes).toEqual({ h: 1, v: 1 });
  // Both keys are still down, so this also shows that the stick goes before them. Its y of 0.04 is
  // under the idle limit of 0.05 and counts as 0.
  PlayerController.stick = { x: -0.5, y: 0.04 };
  trial.run(0.1);
  expect(player.turretAxes).toEqual({ h: -0.5, v: 0 });
  expect(player.pos.length()).toBe(0);
});

describe("boats", () => {
  test("one stroke for each press, also for one shorter than a frame", () => {
    const trial = ride("krathongmount", 6);
    const { player } = trial;
    const onStroke = vi.fn();
    player.onStroke = onStroke;
    trial.press("KeyW");
    trial.run(1);
    expect(onStroke).toHaveBeenCalledTimes(1);
    expect(player.moveSpeed).toBeLessThan(4);
    trial.release("KeyW");
    trial.run(0.1);
    trial.press("KeyW");
    // No frame runs between press and release, so a stroke found by looking at held keys once a
    // frame would be missed.
    trial.release("KeyW");
    trial.run(0.1);
    expect(onStroke).toHaveBeenCalledTimes(2);
    expect(player.boatWave).toBe(true);
  });

  test("stop at a bank", () => {
    const trial = ride("krathongmount", 6, [floor(), ramp(0, 2, 20)]);
    trial.press("KeyW");
    trial.run(1.5);
    expect(trial.player.sideHit).toBe(true);
    expect(trial.player.pos.y).toBeLessThan(0.1);
  });
});

test("a flight climbs, glides for 6 s in all, and falls from rest", () => {
  // The second box carries the ground on from z = 30 to z = 100, since the flight goes beyond 40.
  const trial = ride("deathmount", 8, [floor(), box(0, -1, 60, 60, 1, 80)]);
  const { player } = trial;
  const phases: string[] = [];
  expect(player.startFlight((phase) => phases.push(phase))).toBe(true);
  // A second start is refused while the first flight goes on, and the first keeps its listener.
  expect(player.startFlight()).toBe(false);
  let top = 0;
  trial.run(6, () => {
    top = Math.max(top, player.pos.y);
  });
  // One more frame, as 360 steps of 1/60 s may add up to a hair less than 6 s.
  trial.run(0.02);
  expect(phases).toEqual(["rise", "glide", "end"]);
  expect(top).toBeGreaterThan(1.2);
  expect(player.pos.z).toBeGreaterThan(40);
  expect(player.flight).toBeNull();
  expect(player.pos.y).toBeLessThan(top);
});
