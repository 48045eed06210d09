// A paddled boat: each press of the forward key is one stroke, and the boat glides in between.
import { MathUtils } from "three";
import { actionHeld } from "../../core/bindings";
import type { OwnState, StepResult } from "./controller";
import { walk } from "./ground";
import { axis } from "./input";
import { speedScale, stopSpeedFraction } from "./speed-limits";
import { aheadCosine, type DriveSpec, steer, steeringFor, stickAxis, turnToTarget } from "./steering";

const targetReach = 0.6;
/** On the way to a clicked target the next stroke comes below this share of the run speed. */
const strokeFraction = 0.5;

interface Paddling {
  stroke: boolean;
  h: number;
}

/** Paddles toward the clicked target. */
function paddleTo(player: OwnState, spec: DriveSpec, run: number, out: Paddling): void {
  const turn = turnToTarget(player, targetReach);
  if (turn === null) return;
  out.stroke = Math.cos(turn) > aheadCosine && player.moveSpeed < strokeFraction * run;
  out.h = steeringFor(turn, spec);
}

const paddling: Paddling = { stroke: false, h: 0 };

function readPaddling(player: OwnState, spec: DriveSpec, free: boolean, run: number): void {
  const { keys, analog } = player;
  const held = actionHeld(keys, "forward");
  paddling.stroke = false;
  paddling.h = 0;
  if (free) {
    paddling.stroke = (held && !player.fwdWas) || player.fwdDown;
    paddling.h = analog ? stickAxis(analog.x) : axis(keys, "right", "left");
    if (!held && !paddling.stroke && paddling.h === 0 && player.target) paddleTo(player, spec, run, paddling);
  }
  player.fwdWas = held;
  player.fwdDown = false;
}

/** A bank steeper than the boat's slope stops it. */
function bankAhead(player: OwnState, spec: DriveSpec, step: number): boolean {
  const { pos } = player;
  const ground = player.nav.groundAt(pos.x + delta.x, pos.y, pos.z + delta.z);
  const rise = Math.tan(MathUtils.degToRad(spec.slope ?? 0)) * step;
  return ground !== null && ground - pos.y > rise + 0.001;
}

const delta = { x: 0, z: 0 };

export function boatStep(
  player: OwnState,
  dt: number,
  spec: DriveSpec,
  free: boolean,
  run: number,
  result: StepResult,
): void {
  readPaddling(player, spec, free, run);
  let heading = player.yaw;
  if (!player.air) {
    if (paddling.stroke) {
      player.moveSpeed = run;
      player.onStroke?.();
    } else player.moveSpeed -= player.moveSpeed * Math.min(1, (spec.glide ?? 0) * dt);
    heading -= MathUtils.degToRad(spec.curve ?? 0) * paddling.h;
    steer(player, spec.turn ?? 0, paddling.h, dt);
    if (player.moveSpeed < stopSpeedFraction * run) player.moveSpeed = 0;
  }
  player.rideClip = null;
  if (player.speedMul === 0) player.moveSpeed = 0;
  player.boatWave = player.moveSpeed > 0;

  result.sx = Math.sin(heading);
  result.sz = Math.cos(heading);
  result.speed = 0;
  result.moved = false;
  player.sideHit = false;
  if (!player.air && player.moveSpeed > 0 && player.speedMul > 0) {
    result.speed = player.moveSpeed * speedScale(player.speedMul);
    const step = result.speed * dt;
    delta.x = result.sx * step;
    delta.z = result.sz * step;
    result.moved = !bankAhead(player, spec, step) && walk(player, delta, dt);
    player.sideHit = !result.moved || player.nav.slid;
    if (!result.moved) player.halt();
  }
  result.tell = result.speed !== 0;
}
