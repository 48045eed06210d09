// The camera behind the player: orbit, walls in the way, locks, scripted shots, zoom and shake.
import { DoubleSide, MathUtils, type Object3D, type Quaternion, Vector3 } from "three";
import { clamp } from "../../core/numbers";
import type { Scope } from "../../core/scope";
import { Settings } from "../../core/settings";
import { turnBetween, yawOf } from "../space";
import type { OwnState } from "./controller";
import { seconds } from "./speed-limits";

export const cameraMinDistance = 2;
export const cameraMaxDistance = 12;
/** The camera jumps instead of sweeping over the map from this distance on. */
const cameraSnapDistance = 30;
const orbitRate = 4;
const lockRate = 3;
const pitchSmoothTime = 0.3;
const losRate = 4;
/** The camera never comes closer to the look point than this. */
const nearestPlace = 1;
const offWall = 0.2;
const mostSurfaces = 8;
const shotLookAhead = 8;
/** What a pixel of a drag does: radians, and a share of the distance. */
const turnPerPixel = 0.006;
const zoomPerPixel = 0.004;
const wheelZoom = 0.1;

/** Body heights by race: the middle, and the whole. They place the look point. */
const cameraTargetHeights: Readonly<Record<string, readonly [middle: number, full: number]>> = {
  wlf: [0.95, 1.7],
  bsn: [1, 1.9],
  pnd: [0.49, 0.8],
  whl: [1.3, 2.4],
  cat: [0.89, 1.6],
  chm: [0.98, 1.8],
  rab: [0.7, 1.2],
  mol: [0.54, 0.9],
  mnk: [0.7, 1.3],
  pgn: [0.6, 1],
  shp: [0.8, 1.5],
  bat: [0.9, 1.7],
};

export interface CameraPose {
  pos: Vector3;
  quat: Quaternion;
}

/** What a caller asks for: a fixed place with a point to look at, or a pose to follow. */
export interface CameraShotRequest {
  pos?: Vector3;
  look?: Vector3;
  follow?: () => CameraPose;
  /** Seconds from the present view into the shot. */
  glide?: number;
  /** The player's movement keys don't end it. */
  special?: boolean;
}

export interface CameraShot extends CameraShotRequest {
  from: Vector3;
  fromLook: Vector3;
  fromQuat: Quaternion;
  t0: number;
}

/** The pitch that goes with a distance, in radians: far away one looks down more steeply. */
export const cameraPitchFor = (distance: number): number =>
  MathUtils.degToRad(4 * distance - (Settings.lowAngle ? 16 : 4));

const clampDistance = (distance: number): number => clamp(distance, cameraMinDistance, cameraMaxDistance);

/** A critically damped spring toward the pitch of the distance. */
function easePitch(player: OwnState, dt: number): void {
  const want = cameraPitchFor(player.camDist);
  if (!(dt > 0)) {
    player.camPitch = want;
    player.pitchVel = 0;
    return;
  }
  const omega = 2 / pitchSmoothTime;
  const x = omega * dt;
  const fade = 1 / (1 + x + 0.48 * x * x + 0.235 * x * x * x);
  const gap = player.camPitch - want;
  const rest = (player.pitchVel + omega * gap) * dt;
  player.pitchVel = (player.pitchVel - omega * rest) * fade;
  player.camPitch = want + (gap + rest) * fade;
}

export function autoZoom(player: OwnState, distance: number, duration: number): void {
  const now = seconds();
  if (player.zooming && now < player.zooming.until) return;
  const rate = (clampDistance(distance) - player.camDist) / duration;
  player.zooming = { rate, until: now + duration };
}

export function shake(player: OwnState, amount: number): void {
  player.shakeMag = Math.min(10, player.shakeMag + amount);
}

function applyFov(player: OwnState, degrees: number): void {
  const { camera } = player.engine;
  camera.fov = degrees;
  camera.updateProjectionMatrix();
}

export function setFov(player: OwnState, degrees: number | null): void {
  player.scriptFov = degrees;
  if (degrees !== null) applyFov(player, degrees);
}

const view = new Vector3();

/** Starts a shot, or ends the running one so that the orbit goes on from its angle. */
export function setShot(player: OwnState, shot: CameraShotRequest | null): void {
  const { camera } = player.engine;
  camera.getWorldDirection(view);
  if (shot) {
    player.shot = {
      ...shot,
      from: camera.position.clone(),
      fromLook: camera.position.clone().addScaledVector(view, shotLookAhead),
      fromQuat: camera.quaternion.clone(),
      t0: seconds(),
    };
    return;
  }
  setFov(player, null);
  player.camPos = (player.camPos ?? new Vector3()).copy(camera.position);
  if (player.shot && Math.hypot(view.x, view.z) > 0.001) {
    player.camYaw = yawOf(-view.x, -view.z);
    player.camPitch = Math.asin(clamp(-view.y, -1, 1));
    player.pitchVel = 0;
  }
  player.shot = null;
}

const goal = new Vector3();
const far = new Vector3();
const wall = new Vector3();
const wallNormal = new Vector3();
const raised = new Vector3();
const side = new Vector3();

/**
 * Pulls the camera's place in front of a wall that hides the player, and eases its offset from the wall. What counts is
 * the whole way to where the camera would be without walls: one that is still on its way there would change its mind.
 */
function lineOfSight(player: OwnState, look: Vector3, place: Vector3, reach: number, dt: number): void {
  goal.set(0, 0, 0);
  player.losShift.set(0, 0, 0);
  const now = place.distanceTo(look);
  far.copy(place).sub(look).setLength(Math.max(reach, now)).add(look);
  const hit = player.nav?.wallInView(look, far);
  if (hit) {
    const { object, distance } = hit;
    wall.copy(hit.point);
    wallNormal.copy(hit.normal);
    if (distance < Math.max(now, nearestPlace) && !standsFree(player, look, far, object)) {
      if (distance < nearestPlace) standInWall(player, look, place, distance);
      else {
        place.copy(wall);
        goal.copy(wallNormal).multiplyScalar(offWall);
      }
    }
  }
  player.losOff.lerp(goal, Math.min(1, losRate * dt));
  keepOutOfWalls(player, place);
}

/** In a corner the offset from one wall could lead into the other. */
function keepOutOfWalls(player: OwnState, place: Vector3): void {
  const { losOff } = player;
  if (losOff.lengthSq() < 1e-6) return;
  const hit = player.nav?.wallInView(place, raised.copy(place).add(losOff));
  if (hit) losOff.setLength(hit.distance / 2);
}

/** A thing seen from both sides, such as a pillar, doesn't pull the camera in; one that the camera would stand in does. */
const standsFree = (player: OwnState, look: Vector3, place: Vector3, object: Object3D): boolean =>
  player.nav.wallInView(place, look)?.object === object && !isInside(player, look, place);

/** Whether a place lies in something solid: on the way out more surfaces are left than entered. */
function isInside(player: OwnState, outside: Vector3, place: Vector3): boolean {
  let depth = 0;
  view.subVectors(outside, place).normalize();
  side.copy(place);
  for (let i = 0; i < mostSurfaces; i++) {
    const hit = player.nav.surfaceBetween(side, outside, DoubleSide);
    if (!hit) break;
    depth += Math.sign(hit.normal.dot(view));
    side.copy(hit.point).addScaledVector(view, 0.01);
  }
  return depth > 0;
}

/**
 * With his back to a wall the player is seen from within it, since its inside isn't drawn. Where something in there
 * hides him, the camera climbs the wall until it is far enough away.
 */
function standInWall(player: OwnState, look: Vector3, place: Vector3, distance: number): void {
  const { losShift, nav } = player;
  place.sub(look).setLength(nearestPlace).add(look);
  losShift.y = nearestPlace - distance;
  if (!nav.surfaceBetween(raised.copy(place).add(losShift), look, null)) return;
  raised.copy(wall).addScaledVector(wallNormal, offWall * distance);
  raised.y += Math.sqrt(nearestPlace ** 2 - distance ** 2);
  const roof = nav.wallInView(look, raised);
  if (roof) raised.copy(roof.point);
  losShift.subVectors(raised, place);
}

const look = new Vector3();
const want = new Vector3();

function easeToLock(player: OwnState, dt: number): void {
  if (!player.camLock || player.shot) return;
  const point = player.camLock();
  if (!point) player.camLock = null;
  else if (player.camPos) {
    const bearing = yawOf(player.camPos.x - point.x, player.camPos.z - point.z);
    player.camYaw += turnBetween(player.camYaw, bearing) * Math.min(1, lockRate * dt);
  }
}

function showShot(player: OwnState, shot: CameraShot, now: number): void {
  const { camera } = player.engine;
  const t = shot.glide ? Math.min(1, (now - shot.t0) / shot.glide) : 1;
  if (shot.follow) {
    const pose = shot.follow();
    camera.position.lerpVectors(shot.from, pose.pos, t * t * (3 - 2 * t));
    camera.quaternion.slerpQuaternions(shot.fromQuat, pose.quat, t);
  } else if (shot.pos && shot.look) {
    camera.position.lerpVectors(shot.from, shot.pos, t);
    camera.lookAt(look.lerpVectors(shot.fromLook, shot.look, t));
  }
}

function showOrbit(player: OwnState, extra: number, dt: number): void {
  const { camera } = player.engine;
  const reach = player.camDist + extra;
  const flat = Math.cos(player.camPitch) * reach;
  want.set(Math.sin(player.camYaw) * flat, Math.sin(player.camPitch) * reach, Math.cos(player.camYaw) * flat);
  want.add(look);
  if (!player.camPos || player.camPos.distanceTo(want) > cameraSnapDistance) {
    player.camPos = (player.camPos ?? new Vector3()).copy(want);
    player.losOff.set(0, 0, 0);
  } else player.camPos.lerp(want, 1 - Math.exp(-orbitRate * dt));
  lineOfSight(player, look, player.camPos, reach, dt);
  camera.position.copy(player.camPos).add(player.losOff).add(player.losShift);
  camera.lookAt(look);
  const fov = player.scriptFov ?? clamp(45 + look.distanceTo(player.camPos) + 5 * extra, 15, 90);
  if (Math.abs(fov - camera.fov) > 0.05) applyFov(player, fov);
}

/** Places the camera for this frame. */
export function updateCamera(player: OwnState, dt: number): void {
  const now = seconds();
  const { zooming } = player;
  if (zooming && dt > 0) {
    if (now < zooming.until) player.camDist = clampDistance(player.camDist + zooming.rate * dt);
    else player.zooming = null;
  }
  const { avatar, pos } = player;
  const body = cameraTargetHeights[avatar.race];
  const full = body ? body[1] : avatar.height || 1.7;
  const middle = body ? body[0] : full / 2;
  look.set(pos.x, pos.y + player.settle + middle * avatar.root.scale.y + 0.2 * full, pos.z);
  const extra = Math.max(0, full - 1.5);
  easeToLock(player, dt);
  easePitch(player, dt);
  if (player.shot) showShot(player, player.shot, now);
  else showOrbit(player, extra, dt);

  if (player.shakeMag > 0) {
    player.engine.camera.position.y += Math.sin(now * 150) * Math.min(0.5, player.shakeMag / 5);
    player.shakeMag *= Math.exp(-4 * dt);
    if (player.shakeMag < 0.1) player.shakeMag = 0;
  }
}

/** The right button turns and zooms, the wheel zooms. The pitch follows the distance. */
export function bindCamera(player: OwnState, scope: Scope): void {
  const { canvas } = player.engine;
  const drag = { on: false, x: 0, y: 0 };
  scope.listen(canvas, "pointerdown", (event: PointerEvent) => {
    if (event.button !== 2) return;
    drag.on = true;
    drag.x = event.clientX;
    drag.y = event.clientY;
    holdPointer(canvas, event.pointerId);
  });
  scope.listen(canvas, "pointermove", (event: PointerEvent) => {
    // The button may have been let go while another window had the pointer.
    if (event.buttons === 0) drag.on = false;
    if (!drag.on) return;
    const locked = document.pointerLockElement === canvas;
    const dx = locked ? event.movementX : event.clientX - drag.x;
    const dy = locked ? event.movementY : event.clientY - drag.y;
    drag.x = event.clientX;
    drag.y = event.clientY;
    const speed = (Settings.camSpeed || 5) / 5;
    if (!player.camLock) player.camYaw -= dx * turnPerPixel * speed;
    player.camDist = clampDistance(player.camDist * Math.exp((Settings.invertY ? -dy : dy) * zoomPerPixel));
  });
  scope.listen(canvas, "pointerup", (event: PointerEvent) => {
    if (event.button !== 2) return;
    drag.on = false;
    if (document.pointerLockElement === canvas) document.exitPointerLock();
  });
  scope.listen(
    canvas,
    "wheel",
    (event: WheelEvent) => {
      event.preventDefault();
      player.camDist = clampDistance(player.camDist * (event.deltaY > 0 ? 1 + wheelZoom : 1 - wheelZoom));
    },
    { passive: false },
  );
}

/** Keeps the pointer for the drag. Browsers may refuse; the drag works without. */
function holdPointer(canvas: HTMLCanvasElement, pointerId: number): void {
  try {
    canvas.setPointerCapture(pointerId);
    if (Settings.lockMouse) void Promise.resolve(canvas.requestPointerLock()).catch(() => {});
  } catch {
    // Without the capture the drag ends at the view's edge.
  }
}
