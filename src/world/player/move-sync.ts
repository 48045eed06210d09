// Tells the server where the character is: at most ten moves a second, one stop, and turns on the spot.
import { pageClock } from "../../core/clock";
import { turnBetween, yawOf } from "../space";
import type { PlayerController } from "./controller";

const playerMoveInterval = 100;
/** A stop follows the last move by at least this many milliseconds. */
const stopInterval = 45;
/** A standing character's turn is told from this angle on. */
const toldTurn = 0.1;

export function sync(
  player: PlayerController,
  moving: boolean,
  dirX: number,
  dirZ: number,
  speed: number,
): void {
  const now = pageClock.now();
  const since = now - player.lastSend;
  if (moving) {
    if (since < playerMoveInterval) return;
    player.session.move(player.contentPos(), speed, dirX, -dirZ);
    player.sentStop = false;
    player.sentYaw = yawOf(dirX, dirZ);
  } else {
    const turned =
      since >= playerMoveInterval && Math.abs(turnBetween(player.sentYaw, player.yaw)) > toldTurn;
    if (since < stopInterval || (player.sentStop && !turned)) return;
    tellPlace(player);
  }
  player.lastSend = now;
}

/** Tells the server where the character stands now, after it was put there. */
export function tellPlace(player: PlayerController): void {
  player.session.move(player.contentPos(), 0, Math.sin(player.yaw), -Math.cos(player.yaw));
  player.sentStop = true;
  player.sentYaw = player.yaw;
}

/** The same with the next frame, when whatever has put it there has also turned it. */
export function tellPlaceSoon(player: Pick<PlayerController, "sentStop">): void {
  player.sentStop = false;
}
