// Special items that fly: what is thrown, and the paper plane. Fixed steps make them land alike on every page.
import { MathUtils, Object3D, Vector3 } from "three";
import { clamp } from "../../core/numbers";
import { endEffect } from "../../world/fx/end-effect";
import type { ItemBody, ItemContext } from "./item-world";

type At = Readonly<Vector3>;

const gravity = 9.81;
const step = 0.02;
const stepsIn = (seconds: number): number => Math.round(seconds / step);
const touchReach = 0.05;
const down: At = new Vector3(0, -1, 0);
/** The mission whose script counts who got wet. */
const waterFight = 967;

const raised = (direction: At): Vector3 =>
  new Vector3(direction.x, direction.y + 0.2, direction.z).normalize();

/** Carries an effect along a point that `advance` moves, until that gives false. */
function fly<Body extends ItemBody>(
  ctx: ItemContext<Body>,
  name: string,
  point: At,
  heading: At,
  advance: () => boolean,
): void {
  const holder = new Object3D();
  const behind = new Vector3();
  const place = (): void => {
    holder.position.copy(point);
    holder.lookAt(behind.subVectors(point, heading));
  };
  place();
  ctx.scene.add(holder);
  const effect = ctx.body("special", name, holder);
  let owed = 0;
  const stop = ctx.onFrame((dt) => {
    let flying = !ctx.gone();
    for (owed += dt; flying && owed >= step; owed -= step) flying = advance();
    place();
    if (flying) return;
    stop();
    holder.removeFromParent();
    endEffect(effect);
  });
}

type Thrown = "boostEraser" | "waterBall";

function splash<Body extends ItemBody>(ctx: ItemContext<Body>, name: Thrown, point: At): void {
  if (name === "boostEraser") {
    for (const body of ctx.players(point, 6, 3 * ctx.rangeMod)) ctx.give(body, { eraseBoost: 5 });
    return;
  }
  for (const body of ctx.players(point, 4, 3)) {
    ctx.give(body, { afflict: [["wet", 1, 6]] });
    if (ctx.code === waterFight) ctx.message("onWaterBallHit", body.layer ?? 0);
  }
}

export function throwItemProjectile<Body extends ItemBody>(
  ctx: ItemContext<Body>,
  name: Thrown,
  position: At,
  direction: At,
  mine: boolean,
  speed: number,
): void {
  const point = new Vector3(position.x, position.y + 1, position.z);
  const velocity = raised(direction).multiplyScalar(speed);
  const way = new Vector3();
  let steps = 0;
  fly(ctx, name, point, velocity, () => {
    if (++steps >= stepsIn(3)) return false;
    velocity.y -= gravity * step;
    const wall = ctx.ray(point, way.copy(velocity).normalize(), velocity.length() * step);
    if (wall) point.copy(wall);
    else point.addScaledVector(velocity, step);
    if (!wall && !(name === "waterBall" && ctx.touch(point, touchReach, ctx.user))) return true;
    ctx.fx("special", `${name}_hit`, point);
    if (mine && ctx.mission) splash(ctx, name, point);
    return false;
  });
}

/** Strength makes it fast, and talent keeps its nose up. */
export function flyPaperPlane<Body extends ItemBody>(
  ctx: ItemContext<Body>,
  position: At,
  direction: At,
  atk: number,
  tal: number,
): void {
  const point = new Vector3(position.x, position.y + 1.2, position.z).addScaledVector(direction, 0.4);
  const heading = raised(direction);
  const wing = new Vector3().crossVectors(Object3D.DEFAULT_UP, heading).normalize();
  const stride = 0.01 * clamp(256 + atk, 1, 512) * step;
  const dive = MathUtils.degToRad(0.01 * clamp(256 - tal, 1, 512));
  let steps = 0;
  let gliding = true;
  let fallSpeed = 0;

  function glide(): boolean {
    if (++steps % stepsIn(0.2) === 0) heading.applyAxisAngle(wing, dive);
    const wall = ctx.ray(point, heading, stride);
    if (wall) point.copy(wall);
    if (wall || ctx.touch(point, touchReach, ctx.user)) {
      gliding = false;
      steps = 0;
    } else point.addScaledVector(heading, stride);
    return steps < stepsIn(12);
  }

  function fall(): boolean {
    fallSpeed += gravity * step;
    // From a hair above, or a plane that lies on the ground would sink through it.
    point.y += touchReach;
    const drop = touchReach + fallSpeed * step;
    const ground = ctx.ray(point, down, drop);
    point.y = ground ? ground.y : point.y - drop;
    if (ground) fallSpeed = 0;
    return ++steps < stepsIn(3);
  }

  fly(ctx, "paperPlane", point, heading, () => (gliding ? glide() : fall()));
}
