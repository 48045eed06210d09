// How the player steers during a charged move: a spinning bison, a creeping chameleon, a mole under the ground.
import { Vector3 } from "three";
import type { PlayerController } from "../../world/player/controller";
import { axis, cameraDirection } from "../../world/player/input";
import { yawOf } from "../../world/space";
import type { ChargeMoveContext } from "./context";

const creepSpeed = 2;
/** Pixels round the middle of the view in which the pointer gives no direction. */
const deadZone = 8;

const way = new Vector3();

/** Whether a direction is given; it is left in `way`. */
function seenFromCamera(player: PlayerController, across: number, back: number): boolean {
  cameraDirection(player, across, back, way);
  return across !== 0 || back !== 0;
}

const keysHeld = (player: PlayerController): boolean =>
  seenFromCamera(player, axis(player.keys, "right", "left"), axis(player.keys, "back", "forward"));

function easeSpeed(c: ChargeMoveContext, wanted: number, dt: number): void {
  const speed = c.run?.motion?.speed ?? 0;
  c.speed(speed + (wanted - speed) * Math.min(1, 4 * dt));
}

/** Half way from where he faces to where the keys point. */
export function steer(c: ChargeMoveContext, speed: number): void {
  const player = c.own?.player;
  if (!player) return;
  if (keysHeld(player)) player.turnTo(yawOf(way.normalize().add(c.fwd()).x, way.z));
  c.speed(speed);
}

/** From now on the keys walk him slowly, without leaving the charge. */
export function silentWalk(c: ChargeMoveContext): void {
  const player = c.own?.player;
  if (!player) return;
  let walking = false;
  c.frame((dt) => {
    const walks = keysHeld(player);
    if (walks) player.turnTo(yawOf(way.x, way.z));
    easeSpeed(c, walks ? creepSpeed : 0, dt);
    if (walks !== walking) player.avatar.play(walks ? "silentWalk" : "cAttack2", { loop: true, fade: 0.2 });
    walking = walks;
  });
}

/** From now on he heads where the pointer is, seen from the middle of the view. */
export function dig(c: ChargeMoveContext, speed: number): void {
  const { own, driver } = c;
  if (!own || !driver) return;
  const { left, top, width, height } = own.engine.canvas.getBoundingClientRect();
  c.frame((dt) => {
    const pointer = own.pointer();
    if (driver.auto) c.turnTo(driver.aimPoint());
    else if (pointer) {
      const across = pointer.x - left - width / 2;
      const back = pointer.y - top - height / 2;
      if (Math.hypot(across, back) > deadZone && seenFromCamera(own.player, across, back))
        own.player.turnTo(yawOf(way.x, way.z));
    }
    easeSpeed(c, speed, dt);
  });
}
