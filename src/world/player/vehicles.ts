// Mounts that are driven: steered vehicles, mounts that move like a hero, and turrets. Boats have their own file.
import { clamp } from "../../core/numbers";
import { qualityLevel } from "../graphics/quality";
import { yawOf } from "../space";
import { boatStep } from "./boat";
import type { OwnState, StepResult } from "./controller";
import { walk } from "./ground";
import { axis, type Heading } from "./input";
import { seconds, speedScale, stopSpeedFraction, topSpeed } from "./speed-limits";
import { aheadCosine, type DriveSpec, steer, steeringFor, stickAxis, turnToTarget } from "./steering";
import { applyRunLimits } from "./walking";

/** Throttle (ahead 1, back -1) and steering (right 1, left -1). */
interface Steering {
  v: number;
  h: number;
}

/**
 * The easing rates are shares per second: at rate 2, a frame of 0.05 s closes a tenth of the gap
 * between the speed and its goal.
 */
const driveBrakeRate = 2;
const heroRideAccel = 4;
const walkClipFraction = 0.4;
const blurInterval = 0.3;
const blurLeastQuality = 3;

/**
 * Closes a share of the gap on each call, so the speed nears its goal without quite reaching it;
 * that is why those who ease to 0 also cut to 0 below a threshold. The cap of 1 makes a long frame
 * land on the goal instead of shooting past it.
 */
function ease(player: OwnState, to: number, rate: number, dt: number): void {
  player.moveSpeed += (to - player.moveSpeed) * Math.min(1, rate * dt);
}

/** Steers toward the clicked target. */
function steerTo(player: OwnState, spec: DriveSpec, out: Steering): void {
  // The faster a vehicle goes, the longer it coasts.
  const turn = turnToTarget(player, Math.max(0.5, player.moveSpeed / 2));
  if (turn === null) return;
  out.h = steeringFor(turn, spec);
  // Without spin a vehicle turns only while it rolls, so it gets throttle at any angle. One with
  // spin first turns on the spot until the target lies roughly ahead.
  if (!spec.spin || Math.cos(turn) > aheadCosine) out.v = 1;
}

/**
 * A turret stays where it is: the input goes into turretAxes, a record kept on the player and
 * zeroed first, so a locked turret reads as no input.
 */
function aimTurret(player: OwnState, free: boolean, result: StepResult): void {
  const { keys, analog } = player;
  const axes = player.turretAxes ?? { h: 0, v: 0 };
  player.turretAxes = axes;
  axes.h = 0;
  axes.v = 0;
  if (free && analog) {
    axes.h = stickAxis(analog.x);
    axes.v = stickAxis(analog.y);
  } else if (free) {
    axes.h = axis(keys, "right", "left");
    axes.v = axis(keys, "forward", "back");
  }
  player.moveSpeed = 0;
  player.halt();
  player.rideClip = null;
  result.moved = false;
  result.speed = 0;
  result.sx = Math.sin(player.yaw);
  result.sz = Math.cos(player.yaw);
  result.tell = false;
}

/** A mount that moves like a character on foot. Answers whether it is under way. */
function rideLikeHero(player: OwnState, dt: number, heading: Heading, run: number): boolean {
  const wants = heading.length > 0 && !heading.still;
  if (wants) {
    ease(player, clamp(run, 0, topSpeed), heroRideAccel, dt);
    player.yaw = yawOf(heading.x, heading.z);
  } else {
    ease(player, 0, heroRideAccel, dt);
    // Easing alone would leave a tiny speed behind, so a crawl is cut to a real 0.
    if (player.moveSpeed < stopSpeedFraction * run) player.moveSpeed = 0;
  }
  player.rideClip = wants ? "run" : "root";
  player.rideFade = wants ? 0 : 0.2;
  return wants;
}

/**
 * With a walk clip and a run of 10, speeds up to 4 walk and faster ones run. A speed still
 * negative after backing counts as walking.
 */
const speedClip = (player: OwnState, spec: DriveSpec, run: number): string =>
  spec.walk && player.moveSpeed <= walkClipFraction * run ? "walk" : "run";

function blurAtSpeed(player: OwnState, spec: DriveSpec, run: number): void {
  if (!spec.blur || !player.onBlur || player.moveSpeed <= walkClipFraction * run) return;
  const now = seconds();
  // blurAt holds the time before which no further blur may start, so full speed gives one blur per
  // interval and not one per frame.
  if (now <= player.blurAt || qualityLevel() < blurLeastQuality) return;
  player.blurAt = now + blurInterval;
  player.onBlur(run, 5, 5, { x: 0.5, y: 0.5 }, "burstMask", { x: 0, y: 0.2, z: 0.3, w: 0.2 });
}

/** Without throttle a vehicle coasts and comes to rest. Answers whether it still coasts. */
function coast(player: OwnState, dt: number, spec: DriveSpec, run: number): boolean {
  ease(player, 0, driveBrakeRate, dt);
  // A negative speed left from backing also lies below this limit, so a vehicle let go in reverse
  // stops at once instead of coasting.
  if (player.moveSpeed < stopSpeedFraction * run) {
    player.moveSpeed = 0;
    player.rideClip = "root";
    return false;
  }
  // With any other coast setting the clip chosen last keeps playing until the vehicle rests.
  if (spec.coast === "pick") player.rideClip = speedClip(player, spec, run);
  else if (spec.coast === "run") player.rideClip = "run";
  return true;
}

/** Throttle and steering at work. Answers whether the vehicle is under way. */
function driveSteered(
  player: OwnState,
  dt: number,
  spec: DriveSpec,
  steering: Steering,
  run: number,
): boolean {
  const { v, h } = steering;
  player.rideFade = 0.3;
  // The order decides: back on a vehicle without reverse falls through to turning on the spot, or
  // else to coasting.
  if (v > 0) {
    ease(player, clamp(run, 0, topSpeed), spec.accel ?? 0, dt);
    steer(player, spec.turn ?? 0, h, dt);
    player.rideClip = speedClip(player, spec, run);
    blurAtSpeed(player, spec, run);
  } else if (v < 0 && spec.reverse) {
    ease(player, clamp(-run, -topSpeed, 0), spec.accel ?? 0, dt);
    steer(player, spec.turn ?? 0, h, dt);
    player.rideClip = "reverse";
  } else if (h !== 0 && spec.spin) {
    // Turning on the spot brakes as well, so a rolling vehicle swings round while it slows.
    ease(player, 0, driveBrakeRate, dt);
    if (player.moveSpeed < stopSpeedFraction * run) player.moveSpeed = 0;
    steer(player, spec.spin, h, dt);
    player.rideClip = speedClip(player, spec, run);
  } else return coast(player, dt, spec, run);
  return true;
}

/**
 * One record serves all frames; readSteering must fill it before driveSteered reads it in the same
 * step.
 */
const steering: Steering = { v: 0, h: 0 };

function readSteering(player: OwnState, spec: DriveSpec, free: boolean): void {
  steering.v = 0;
  steering.h = 0;
  if (!free) return;
  const { keys, analog } = player;
  steering.v = axis(keys, "forward", "back");
  steering.h = analog ? stickAxis(analog.x) : axis(keys, "right", "left");
  // Keys and stick go before the clicked target, which steers only while both axes are 0.
  if (steering.v === 0 && steering.h === 0 && player.target) steerTo(player, spec, steering);
}

const delta = { x: 0, z: 0 };

/** One frame in the seat of a driven mount. */
export function driveStep(
  player: OwnState,
  dt: number,
  heading: Heading,
  run: number,
  result: StepResult,
): void {
  const spec = player.drive;
  if (!spec) return;
  const airborne = player.air;
  const free = player.enabled && !heading.still;
  if (spec.turret) {
    aimTurret(player, free && !airborne, result);
    return;
  }
  if (spec.boat) {
    boatStep(player, dt, spec, free, run, result);
    return;
  }

  // In the air the speed is neither eased nor braked, and the mount counts as under way, so the
  // cap and floor of the run limits still apply.
  let underWay = true;
  if (!spec.hero) readSteering(player, spec, free);
  if (!airborne) {
    underWay = spec.hero
      ? rideLikeHero(player, dt, heading, run)
      : driveSteered(player, dt, spec, steering, run);
  }
  // The limits come after the easing, so that they have the last word on the speed used for this
  // frame's step.
  applyRunLimits(player, run, underWay);

  // A vehicle moves along its nose, so a negative speed carries it backward; a hero mount moves
  // along the heading.
  result.sx = spec.hero ? heading.x : Math.sin(player.yaw);
  result.sz = spec.hero ? heading.z : Math.cos(player.yaw);
  result.speed = 0;
  result.moved = false;
  player.sideHit = false;
  // A hero mount takes no step without a heading, even while its speed is still easing down.
  const drives = spec.hero ? heading.length > 0 : player.moveSpeed !== 0;
  if (drives && !airborne && player.moveSpeed !== 0 && player.speedMul > 0) {
    result.speed = player.moveSpeed * speedScale(player.speedMul);
    const toTarget = spec.hero === true && heading.toTarget;
    // A step toward a target ends on it: at speed 10 and 0.05 s the reach is 0.5, but with 0.3
    // left it goes 0.3.
    const length = toTarget ? Math.min(result.speed * dt, heading.length) : result.speed * dt;
    delta.x = result.sx * length;
    delta.z = result.sz * length;
    result.moved = walk(player, delta, dt);
    player.sideHit = !result.moved || player.nav.slid;
    // A vehicle that is refused at a speed of 1 or less keeps its target and can go on steering
    // toward it.
    if (!result.moved && (toTarget || Math.abs(player.moveSpeed) > 1)) player.halt();
  }
  result.tell = result.speed !== 0;
}
