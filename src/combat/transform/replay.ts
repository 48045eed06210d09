// Shows what another player does in the body that he wears. Nothing is decided here: his hits come by themselves.
import { Vector3 } from "three";
import { ownValue } from "../../core/read";
import type { Lifetime } from "../../world/engine/lifetime";
import type { HeroModel } from "../../world/heroes/heroes";
import { MotionPlayer } from "../../world/player/skill-motion";
import { soundDirector } from "../../world/sound/sound-director";
import type { Mate } from "../bodies";
import { yawTurn } from "../space/directions";
import { chase, type Flying, fly, missileFlight, tridentFlight } from "./flying";
import { type BodyKind, bodyKindOf } from "./table";
import type { TransformBodyHost } from "./types";

export interface WornBodyAction {
  /** The name of a move or an effect; a homing one ends in "@" and its monster's number. */
  readonly action: string;
  readonly phase: number;
  readonly points: readonly Vector3[];
}

export interface BodyReplayServices extends Pick<TransformBodyHost, "effects" | "getMonsters"> {
  /** The stage's. */
  readonly life: Lifetime;
}

const longestTwister = 60;

function showTrident(flying: Flying, from: Vector3, to: Vector3): void {
  const { speed, life } = tridentFlight;
  const dir = to.clone().sub(from).normalize();
  const seconds = Math.min(life, from.distanceTo(to) / speed + 0.05);
  fly(flying, "nAttack_fire", from, ({ pos }, dt, flown) => {
    pos.addScaledVector(dir, speed * dt);
    return flown < seconds;
  }).aim(dir);
}

function showHoming(flying: Flying, name: string, from: Vector3, prey: () => Readonly<Vector3> | null): void {
  const velocity = new Vector3();
  fly(flying, name, from, (node, dt, flown) => {
    const { pos } = node;
    const at = prey();
    if (!at) return false;
    if (name === "windTwister") {
      chase(pos, velocity, at, dt);
      return flown < longestTwister;
    }
    velocity.subVectors(at, pos).setLength(missileFlight.speed);
    node.aim(velocity).pos.addScaledVector(velocity, dt);
    return flown < missileFlight.life && pos.distanceTo(at) >= 0.8;
  });
}

function showMove(
  mate: Mate,
  avatar: HeroModel,
  kind: BodyKind,
  name: string,
  { effects, life }: BodyReplayServices,
) {
  const { root } = avatar;
  const owner = { root, state: () => mate.motion?.run ?? 0 };
  const show = (effect: string, attached: boolean): void =>
    void effects.spawn(kind.group, effect, root.position, yawTurn(mate.yaw), attached ? owner : null);
  const rest = (): unknown => mate.ko || avatar.play(mate.moving ? "run" : "root");
  /** He swims on meanwhile, and nothing else would give him his stroke back. */
  function playInPassing(clip: string, fade: number | undefined): void {
    const action = avatar.play(clip, { loop: false, fade });
    life.later(action?.getClip().duration ?? 0, () => avatar.action === action && rest());
  }
  if (name === "swimBoost") {
    playInPassing(name, 0.1);
    show(name, true);
    return;
  }
  const move = ownValue(kind.entry.moves, name);
  if (!move) return;
  soundDirector.hero(`body:${kind.key}`, name, { obj: root });
  if (move.light) {
    const [, clip = "", fade] = move.tl.clips?.[0] ?? [];
    playInPassing(clip, fade);
  } else {
    if (mate.motion?.avatar !== avatar) mate.motion = new MotionPlayer(avatar);
    mate.motion.start(move.tl, { hold: move.hold, onEnd: rest });
  }
  const run = mate.motion?.run;
  for (const [t, effect, attached] of move.fx ?? [])
    life.later(t, () => (t === 0 || mate.motion?.run === run) && show(effect, attached));
}

/** `code` is that of the body which he is shown in. */
export function replayBodyAction(
  mate: Mate,
  code: string,
  told: WornBodyAction,
  services: BodyReplayServices,
): void {
  const kind = bodyKindOf(code);
  if (!kind || !mate.avatar) return;
  const { effects, getMonsters, life } = services;
  const { points, phase } = told;
  const [name, nr] = told.action.split("@");
  const flying = { life, effects, group: kind.group };
  if (phase === 0) showMove(mate, mate.avatar, kind, name, services);
  else if (name === "nAttack_fire" && points.length >= 2) showTrident(flying, points[0], points[1]);
  else if (nr !== undefined)
    showHoming(flying, name, points[0] ?? mate.pos, () => {
      const monster = getMonsters()?.byActor.get(Number(nr));
      return monster && !monster.dead ? monster.pos : null;
    });
  // A strike that flies off from him must go his way here too.
  else for (const point of points) void effects.spawn(kind.group, name, point, yawTurn(mate.yaw));
}
