// A gliding flight that a mount's ability starts: a run-up, a short climb, a long glide.
import { type Flat, yawDirection } from "../space";
import type { OwnState } from "./controller";
import { dropWhereGroundEnds, land } from "./ground";
import { speedScale } from "./speed-limits";

export type FlightPhase = "wind" | "rise" | "glide" | "end";

export interface Flight {
  /** Seconds since the start. */
  t: number;
  on: ((phase: FlightPhase) => void) | null;
  phase: FlightPhase;
  dir: Flat;
}

const riseAt = 0.4;
const glideAt = 0.8;
const flightEnd = 6;
/** The run-up is this much slower than the run, m/s. */
const windSlower = 2;
/** Metres up for each metre ahead, in successive tenths of a second. */
const riseSlopes = [0.9, 0.7, 0.5, 0.3] as const;
const glideSlope = -0.1;

export function startFlight(player: OwnState, on: ((phase: FlightPhase) => void) | null): boolean {
  if (player.flight || player.jumping || player.air) return false;
  player.flight = { t: 0, on, phase: "wind", dir: yawDirection(player.yaw) };
  player.halt();
  return true;
}

export function endFlight(player: OwnState): void {
  if (!player.flight) return;
  player.flight = null;
  const { pos } = player;
  const ground = player.nav.groundAt(pos.x, pos.y, pos.z);
  land(player);
  if (ground === null || pos.y > ground + 0.05) {
    player.air = true;
    player.vSpeed = 0;
  }
  player.rideClip = "run";
  player.rideFade = 0.2;
}

/** Enters the phases that are due. Answers false when the flight is over. */
function enterPhases(player: OwnState, flight: Flight): boolean {
  if (flight.phase === "wind" && flight.t >= riseAt) {
    flight.phase = "rise";
    flight.on?.("rise");
  }
  if (flight.phase === "rise" && flight.t >= glideAt) {
    flight.phase = "glide";
    player.rideClip = "run";
    player.rideFade = 0.2;
    flight.on?.("glide");
  }
  if (flight.t < flightEnd) return player.flight === flight;
  endFlight(player);
  flight.on?.("end");
  return false;
}

const delta = { x: 0, z: 0 };

function runUp(player: OwnState, dt: number): void {
  if (!player.walk(delta, dt) && !player.air) dropWhereGroundEnds(player, dt);
  player.fall(dt);
}

/** Moves through the air where there is still something below, and never into the ground. */
function soar(player: OwnState, climb: number): void {
  const { nav, pos } = player;
  if (nav.hitBelow(pos.x + delta.x, pos.z + delta.z, pos.y + 2, 400)) nav.move(pos, delta, 0, true);
  pos.y += climb;
  const ground = nav.groundAt(pos.x, pos.y, pos.z);
  if (ground !== null && pos.y < ground) pos.y = ground;
  player.air = ground === null || pos.y > ground + 0.001;
  player.vSpeed = 0;
}

export function flightStep(player: OwnState, dt: number): void {
  const { flight } = player;
  if (!flight) return;
  flight.t += dt;
  if (!enterPhases(player, flight)) return;
  const wind = flight.phase === "wind";
  const speed = player.runNow() - (wind ? windSlower : 0);
  const distance = player.speedMul === 0 ? 0 : speed * speedScale(player.speedMul) * dt;
  const tenth = Math.min(3, Math.floor((flight.t - riseAt) / 0.1));
  const slope = wind ? 0 : flight.phase === "rise" ? (riseSlopes[tenth] ?? 0) : glideSlope;
  const flat = distance / Math.hypot(1, slope);
  delta.x = flight.dir.x * flat;
  delta.z = flight.dir.z * flat;
  if (wind) runUp(player, dt);
  else soar(player, flat * slope);

  player.moving = true;
  player.running = false;
  player.placeAvatar();
  player.advanceAvatar(dt);
  player.sync(true, flight.dir.x, flight.dir.z, speed);
  player.camera.update(dt);
}
