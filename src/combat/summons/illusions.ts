// The bat's copies of himself: they run by his keys, repeat his poses, and fall when he does.
import { actionHeld } from "../../core/bindings";
import { pageSeconds } from "../../core/clock";
import { axis, cameraDirection } from "../../world/player/input";
import { type Flat, yawOf } from "../../world/space";
import { raceBodySizes } from "../rules/body-sizes";
import { raised } from "../space/directions";
import type { Behaviour, SummonCore } from "./core";
import type { Summon } from "./summon";
import type { CopyPoseOptions } from "./types";

const leash = 20;
const flank = 1.5;
const statusBeat = 0.5;
const dyingSeconds = 3;
const downSeconds = 4;
const step: Flat = { x: 0, z: 0 };

export const liveIllusions = ({ all }: SummonCore): Summon[] =>
  all.filter(({ spec, dying }) => spec.illusion && dying === null);

export function vanish(core: SummonCore, illusion: Summon, height = 1): void {
  core.fxAt("illusion_dust", raised(illusion.pos, height));
  core.remove(illusion);
}

export function copyPose(illusion: Summon, clip: string, options: CopyPoseOptions): void {
  const { hold = 0, yaw = illusion.yaw, loop = false, drift, keep = false } = options;
  const now = pageSeconds();
  illusion.record.yaw = yaw;
  illusion.hold = now + hold;
  illusion.drift = drift ? { from: now + drift[0], to: now + drift[1], speed: drift[2] } : null;
  if (keep) illusion.play(clip, !loop);
  else illusion.replay(clip, !loop);
}

export function illusionsDown(core: SummonCore): void {
  const illusions = liveIllusions(core);
  const now = pageSeconds();
  if (!illusions.some(({ spec }) => spec.first)) return;
  for (const illusion of illusions) {
    if (illusion.downUntil > now) continue;
    illusion.downUntil = now + downSeconds;
    copyPose(illusion, "ko", { hold: downSeconds });
  }
}

function tickStatuses(core: SummonCore, illusion: Summon, now: number): void {
  illusion.statuses = illusion.statuses.filter(({ until }) => until > now);
  for (const { name, lv, until } of illusion.statuses) {
    if (name !== "illuminate" || Math.floor(2 * (until - now)) % 6 !== 0) continue;
    const healed = Math.min(illusion.maxHp, illusion.hp + 4 * lv) - illusion.hp;
    illusion.hp += healed;
    if (healed > 0) core.showDamage(illusion.pos, healed, "heal");
    void core.effects?.spawn("shp", "illuminate_hit", raised(illusion.pos, raceBodySizes.bat.centre));
  }
}

function advance(core: SummonCore, { pos, yaw }: Summon, metres: number): void {
  step.x = Math.sin(yaw) * metres;
  step.z = Math.cos(yaw) * metres;
  core.getNav().move(pos, step);
}

/** On either side of him: they repeat his steps, so those that stood in him would never come out. */
export function flankPlayer(core: SummonCore): void {
  for (const [index, illusion] of liveIllusions(core).entries()) {
    illusion.pos.copy(core.player.pos);
    step.x = (index === 0 ? -1 : 1) * flank * Math.cos(core.player.yaw);
    step.z = (index === 0 ? 1 : -1) * flank * Math.sin(core.player.yaw);
    core.getNav().move(illusion.pos, step);
  }
}

export function illusionBehaviour(core: SummonCore, illusion: Summon): Behaviour {
  const { player } = core;
  let speed = 0;
  let statusAt = 0;
  core.fxAt("illusion_ring", illusion.pos);
  if (player.tag) illusion.figure.wearTag(player.tag);

  function followKeys(dt: number): void {
    const { keys } = player;
    const steered = player.enabled && !actionHeld(keys, "still");
    const across = steered ? axis(keys, "right", "left") : 0;
    const back = steered ? axis(keys, "back", "forward") : 0;
    if (across === 0 && back === 0) {
      speed = 0;
      illusion.play("root");
      return;
    }
    cameraDirection(player, across, back, step);
    speed += (Math.min(12, player.runNow()) - speed) * Math.min(1, 4 * dt);
    illusion.record.yaw = yawOf(step.x, step.z);
    advance(core, illusion, speed * dt);
    illusion.play("run");
  }

  function live(dt: number, now: number): void {
    if (illusion.statuses.length > 0 && now >= statusAt) {
      statusAt = now + statusBeat;
      tickStatuses(core, illusion, now);
    }
    if (illusion.downUntil > 0 && now >= illusion.downUntil) {
      illusion.downUntil = 0;
      illusion.hold = 0;
    } else if (illusion.downUntil > 0 && now >= illusion.downUntil - 1) illusion.play("getUp", true);
    const { drift } = illusion;
    if (now >= illusion.hold) followKeys(dt);
    else if (drift && now >= drift.from && now < drift.to) advance(core, illusion, drift.speed * dt);
  }

  return (dt, now) => {
    if (illusion.dying !== null) {
      if (now >= illusion.dying) vanish(core, illusion, 0.2);
    } else if (illusion.hp <= 0 || core.fallen()) {
      illusion.dying = now + dyingSeconds;
      core.getMonsters()?.dropExtern(illusion.nr);
      illusion.play("ko", true);
    } else if (illusion.pos.distanceTo(player.pos) > leash) {
      core.gameMessage("Illusion is too far to control");
      vanish(core, illusion);
    } else if (now > illusion.until) vanish(core, illusion);
    else live(dt, now);
  };
}
