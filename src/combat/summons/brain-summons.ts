// The summons that a monster's script drives for their owner: taking a brain, the entrance, and each frame's step.
import { pageSeconds } from "../../core/clock";
import { numberOr } from "../../core/read";
import { withEffect } from "../../world/fx/end-effect";
import { setHp } from "../monsters/hit-points";
import type { MonsterRecord } from "../monsters/record";
import type { MonsterWorld } from "../monsters/types";
import { charmScaledTime, luckAdjustedChance, rollPercent, talentScaled } from "../rules/formulas";
import { flatDist } from "../space/shapes";
import { heat, heatOfGaos } from "./auras";
import type { SummonCore } from "./core";
import { brainSummons, phoenixRebirthChance, type SummonSetup, setupSummon } from "./setup";
import type { Summon, SummonMind } from "./summon";

const rebirthRest = 120;
/** Metres within which the camera feels an entrance. */
const shakeReach = 30;

function foesAround(core: SummonCore, { record }: Summon, radius: number, height: number): MonsterRecord[] {
  const near = core.getMonsters()?.near(record.pos, radius) ?? [];
  // One that was set free is a foe itself.
  return near.filter((foe) => foe !== record && Math.abs(foe.pos.y - record.pos.y) <= height);
}

function armPhoenix(core: SummonCore, { record }: Summon, { fields, stats }: SummonSetup): void {
  const { random } = core;
  const fire = numberOr(fields["mIntenseFireLv"]);
  function dmg(): number {
    const { tal, lck } = core.buffs.stats();
    const lent = fire > 0 && !record.released ? (0.1 * fire + 0.1) * talentScaled(40, tal, lck, random) : 0;
    return Math.floor(talentScaled(40, stats.tal ?? 0, stats.lck, random)) + Math.floor(lent);
  }
  record.shotAs = { fireball_fire: { scale: numberOr(fields["shotScale"], 1), dmg, ko: 1 } };
  record.onHit = (foe, move) => {
    if (move === "fireball" && fire > 0 && !foe.dead)
      core.putStatus(foe, "burn", fire, charmScaledTime(4, stats.cha ?? 0, foe.stats.cha ?? 0));
  };
}

/** Its blast is as strong as the hit points that it has left. */
function armJa(core: SummonCore, summon: Summon, { lv }: SummonSetup): void {
  const radius = 4 + 2 * lv;
  function suicideBomb(): void {
    const { hp, pos } = summon;
    for (const foe of foesAround(core, summon, radius, 4.5)) {
      const damage = Math.floor((1 - (0.5 * flatDist(foe.pos, pos)) / radius) * hp);
      core.hurtMonster(foe, Math.max(1, damage), { ko: Math.floor(0.1 * hp) });
    }
  }
  summon.record.strikeAs = { suicideBomb };
}

function takeMind(core: SummonCore, summon: Summon, cls: string, setup: SummonSetup): SummonMind {
  const { stats, hp, maxHp, fields, skills } = setup;
  const { record } = summon;
  record.mixer?.stopAllAction();
  // biome-ignore format: a line for each group
  Object.assign(record, {
    cls, moveCls: cls, summon: fields, hitAs: record.owner, hasSkill: (id) => skills.has(id),
    stats, hp, maxHp, baseHp: maxHp, current: null, currentAction: null,
  } satisfies Partial<MonsterRecord>);
  if (cls === "Phoenix") armPhoenix(core, summon, setup);
  if (cls === "Ja") armJa(core, summon, setup);
  const entranceUntil = pageSeconds() + (setup.entrance?.secs ?? 0);
  summon.mind = { cls, setup, entranceUntil, risingAt: null, rebirthAt: 0, heatAt: null };
  return summon.mind;
}

function summonEntrance(core: SummonCore, summon: Summon, world: MonsterWorld, { entrance }: SummonSetup) {
  if (!entrance) return;
  const { record, pos } = summon;
  const { player } = core;
  const { clip = "summon", ring, ringScale = 1, soul, blow, shake } = entrance;
  world.play(record, clip, true);
  if (ring) withEffect(world.brains.layFx(record, ring), ({ root }) => root.scale.multiplyScalar(ringScale));
  if (soul) void core.effects?.spawn("mnk", soul, player.pos);
  if (blow) {
    const push = blow.up ? { x: 0, y: blow.up, z: 0 } : null;
    for (const foe of foesAround(core, summon, blow.r, blow.h + 1.5))
      core.hurtMonster(foe, blow.dmg, { ko: blow.ko, push });
  }
  if (shake) player.camera.shake(shake, pos, shakeReach);
}

/** A model of a class without a brain goes on as a plain fighter. */
export async function attachBrain(core: SummonCore, summon: Summon): Promise<void> {
  await core.getMonsters()?.brains.ready;
  const world = core.getMonsters();
  if (!world || summon.life.disposed) return;
  const { record, spec } = summon;
  const { brains } = world;
  const cls = brains.classOf(record.name);
  if (spec.mimic) {
    const { hp, maxHp } = spec.mimic;
    const bare = { fields: {}, lv: 1, skills: new Set<number>(), bound: false, entrance: null };
    takeMind(core, summon, cls ?? record.name, { ...bare, stats: summon.stats, hp, maxHp });
    record.brainState = "driven";
    spec.mimic.onBody?.(record, summon);
  } else if (cls && brainSummons.has(cls)) {
    const setup = setupSummon(cls, brains.fieldsOf(record.name, cls), summon.stats, {
      base: core.baseStats(),
      has: core.hasSkill,
      level: summon.lv,
      ownerLv: core.getLevel(),
      random: core.random,
    });
    takeMind(core, summon, cls, setup);
    void brains.attach(record);
    summonEntrance(core, summon, world, setup);
  }
}

/** A script lives no longer than its stage: the next step starts it again. */
export function forgetStage({ record }: Summon): void {
  record.hate.clear();
  record.act = null;
  record.subs.length = 0;
  record.brain = null;
  if (record.brainState !== "driven") record.brainState = undefined;
}

function isReborn(core: SummonCore, summon: Summon, mind: SummonMind, now: number): boolean {
  if (mind.cls !== "Phoenix" || summon.spec.mimic || now < mind.rebirthAt) return false;
  const chance = phoenixRebirthChance(mind.setup.lv);
  const lucky = summon.released ? chance : luckAdjustedChance(chance, core.buffs.stats().lck);
  if (!rollPercent(lucky, core.random)) return false;
  mind.rebirthAt = now + rebirthRest;
  mind.risingAt = now + 1;
  summon.record.untargetable = true;
  core.getMonsters()?.brains.interrupted(summon.record);
  summon.play("ko", true);
  return true;
}

function scorch(core: SummonCore, summon: Summon, mind: SummonMind, now: number): void {
  mind.heatAt ??= now + heatOfGaos.every;
  if (now < mind.heatAt) return;
  mind.heatAt = now + heatOfGaos.every;
  for (const foe of foesAround(core, summon, heatOfGaos.reach, heatOfGaos.height))
    core.hurtMonster(foe, heatOfGaos.damage, { rolled: "luck" });
  heat(core, summon.pos);
}

export function summonStep(
  core: SummonCore,
  summon: Summon,
  mind: SummonMind,
  dt: number,
  now: number,
): void {
  const { record } = summon;
  const world = core.getMonsters();
  // A move may take it away without a death.
  if (record.dead || (mind.setup.bound && !summon.released && core.fallen())) {
    core.remove(summon);
    return;
  }
  if (!world) return;
  if (mind.risingAt !== null) {
    if (now < mind.risingAt) return;
    mind.risingAt = null;
    mind.entranceUntil = now + 1;
    setHp(record, record.maxHp);
    record.untargetable = false;
    summonEntrance(core, summon, world, mind.setup);
  }
  if (record.hp <= 0) {
    if (!isReborn(core, summon, mind, now)) core.remove(summon);
    return;
  }
  if (now < mind.entranceUntil) return;
  if (mind.cls === "Ja") summon.grow(mind.setup.lv, dt);
  if (mind.cls === "Gaos") scorch(core, summon, mind, now);
  if (!world.brains.step(record, dt, now, world.players()) && record.current !== "summon")
    summon.play("root");
}
