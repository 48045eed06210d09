// The list of the player's summons: who comes and goes, whose turn it is in a frame, and what others may ask.
import { Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import { random as pageRandom } from "../../core/random";
import { translate } from "../../core/text";
import { buitenBeat, guardBy } from "./auras";
import { knightAttack } from "./behaviours/knights";
import { attachBrain, forgetStage, summonStep } from "./brain-summons";
import { commanded, summonCmd, summonMove } from "./commands";
import type { SummonCore, SummonsOptions } from "./core";
import { illusionTint } from "./figure";
import { Ghosts } from "./ghosts";
import { copyPose, flankPlayer, illusionsDown, liveIllusions, vanish } from "./illusions";
import { cannonForm, startSynchro } from "./machines";
import { figureFor, makeSummon, statsFor } from "./making";
import type { Summon } from "./summon";
import { type Phantom, summonSync } from "./sync";
import type { OwnSummon, SummonSpec, Summons } from "./types";

/** Seconds for which a guardian whose time is up is seen to fall. */
const guardianFall = 2;

function stepSummon(core: SummonCore, summon: Summon, dt: number, now: number): void {
  const { spec, mind, behaviour, until } = summon;
  if (summon.synchro && now > summon.synchro.until) summon.synchro.undo();
  // These have their own ways of leaving.
  if (spec.illusion || spec.knight) behaviour?.(dt, now);
  else if (now > until + (spec.guardian ? guardianFall : 0)) core.remove(summon);
  else if (now > until) {
    summon.play("ko", true);
    summon.figure.fade(1);
  } else if (mind) summonStep(core, summon, mind, dt, now);
  else if (summon.hp <= 0 || (spec.owned && core.fallen())) core.remove(summon);
  else behaviour?.(dt, now);
}

/** One line about a summon, for the console. */
function describe({ player, getMonsters }: SummonCore, { spec, record, mind, pos }: Summon) {
  const { brain, hp, maxHp, brainState, act, current } = record;
  return {
    name: spec.model ?? spec.name ?? "",
    hp: Math.round(hp),
    maxHp,
    mind: mind && (brainState ?? "new"),
    ai: brain?.aiState ?? null,
    alert: brain?.cc.isAlert ?? 0,
    act: act?.name ?? null,
    clip: current,
    target: getMonsters()?.byActor.get(brain?.cc.myAttackTarget?.actor ?? 0)?.name ?? null,
    far: Math.round(10 * pos.distanceTo(player.pos)) / 10,
    follow: mind?.setup.fields["followDistance"] ?? null,
  };
}

export function createSummons(options: SummonsOptions): Summons {
  const { life, line, me, player, random = pageRandom } = options;
  /** Replaced on every change, so that a loop over it may remove. */
  let all: readonly Summon[] = [];
  let phantom: Phantom | null = null;
  let lastId = 0;
  let guardAt = 0;

  const core: SummonCore = {
    ...options,
    random,
    get all() {
      return all;
    },
    remove(summon) {
      all = all.filter((other) => other !== summon);
      summon.life.dispose();
    },
    fallen: () => me.hp <= 0 || me.ko,
  };
  const ghosts = new Ghosts(core);
  const sync = summonSync(core);
  const knightsStrike = knightAttack(core);

  const own = (summon: OwnSummon | null | undefined) => all.find((one) => one === summon);
  const ownIllusion = (summon: OwnSummon) => liveIllusions(core).find((one) => one === summon);

  function makeRoom({ owned, keep, knight, name }: SummonSpec): void {
    if (owned) phantom = null;
    for (const summon of all)
      if ((owned && summon.spec.owned && !summon.released) || (knight && summon.spec.knight))
        core.remove(summon);
    const namesakes = all.filter(({ spec }) => spec.name === name);
    if (keep) for (const summon of namesakes.reverse().slice(keep - 1)) core.remove(summon);
  }

  function list(summon: Summon): void {
    const { spec, record } = summon;
    all = [...all, summon];
    if (summon.exposed) core.getMonsters()?.addExtern(record);
    summon.life.add(() => {
      const world = core.getMonsters();
      if (record.act) world?.brains.endAct(record, true);
      world?.dropExtern(record.nr);
      record.dead = true;
    });
    if ((spec.mind || spec.mimic) && record.mixer) void attachBrain(core, summon);
  }

  async function summon(spec: SummonSpec): Promise<void> {
    const { name = "", count = 1 } = spec;
    if (spec.phantom) {
      const pos = new Vector3().copy(spec.at ?? player.pos);
      phantom = { id: ++lastId, name: spec.phantom, pos, yaw: spec.yaw ?? 0, born: pageSeconds() };
      return;
    }
    makeRoom(spec);
    const copied = spec.copy ? { ...core.buffs.stats(), lv: core.getLevel() } : null;
    for (let index = 0; index < count; index += 1) {
      const figure = await figureFor(core, spec);
      if (life.disposed) return figure.dispose();
      // Another may have come while this body loaded.
      if (index === 0) makeRoom(spec);
      const stats = copied ? { ...copied, mhp: me.maxHp } : statsFor(spec, figure);
      list(makeSummon(core, { spec, figure, stats, index, id: ++lastId }));
    }
    if (spec.illusion || spec.mimic) return;
    core.systemLine(
      count > 1 ? translate("อัญเชิญ {name} x{count}", { name, count }) : translate("อัญเชิญ {name}", { name }),
    );
  }

  function guardPlayer(): void {
    for (const { spec, released, record } of all)
      if (spec.buiten && !released) guardBy(core, record, spec.buiten);
    ghosts.guard();
  }

  return {
    get all() {
      return all;
    },
    summon,
    summonsNear: (point, distance) => all.filter(({ pos }) => pos.distanceTo(point) < distance),
    summonList: () => all.map((one) => describe(core, one)),
    hurtSummon(hurt, amount) {
      const one = own(hurt);
      if (!one) return;
      one.hp -= amount;
      core.showDamage(one.pos, amount, "hurt");
      if (one.hp <= 0) core.remove(one);
    },
    ownSummon() {
      const one = commanded(core);
      if (!one) return null;
      const { name = "", model = null } = one.spec;
      return { name, model, m: one.mind && one.record, hp: one.hp, pos: one.pos };
    },
    summonMove: (move) => summonMove(core, move),
    dropSummon(dropped) {
      if (!dropped) phantom = null;
      const one = dropped ? own(dropped) : commanded(core);
      if (one) core.remove(one);
    },
    summonCmd: (command, argument = null) => summonCmd(core, command, argument),
    cannonForm: (target) => cannonForm(core, target),
    synchro(bonus, until) {
      for (const one of all)
        if (/^(AutoGyroGun|BarrelBot)\d$/.test(one.spec.model ?? "")) startSynchro(core, one, bonus, until);
    },

    illusion: (request) =>
      summon({ name: "illusion", hero: "bat", copy: true, illusion: true, tint: illusionTint, ...request }),
    illusions: () => liveIllusions(core),
    vanishIllusions() {
      for (const illusion of liveIllusions(core)) vanish(core, illusion);
    },
    illusionsDown: () => illusionsDown(core),
    copyPose(copy, clip, how = {}) {
      const illusion = ownIllusion(copy);
      if (illusion) copyPose(illusion, clip, how);
    },
    copyStatus(copy, name, lv, seconds) {
      const illusion = ownIllusion(copy);
      if (!illusion) return;
      const others = illusion.statuses.filter((status) => status.name !== name);
      illusion.statuses = [...others, { name, lv, until: pageSeconds() + seconds }];
    },

    ghostOf: (actor, id) => ghosts.ghostOf(actor, id),
    ghostLooks: () => ghosts.ghostLooks(),
    ghostList: () => ghosts.ghostList(),

    stepGhosts(dt) {
      ghosts.step(dt);
      if (core.fallen()) phantom = null;
      sync(phantom, pageSeconds());
    },
    stepOwn(dt) {
      const now = pageSeconds();
      const world = core.getMonsters();
      const stepped = all;
      knightsStrike(now);
      for (let i = 0; i < stepped.length; i += 1) {
        const one = stepped[i];
        const { record } = one;
        if (one.life.disposed) continue;
        // The director is another one on each stage, and the player's number after a lost line.
        if (one.exposed && !record.dead && !world?.byActor.has(record.nr)) world?.addExtern(record);
        record.owner = line.myActor;
        if (record.hitAs !== undefined) record.hitAs = line.myActor;
        stepSummon(core, one, dt, now);
        if (one.life.disposed) continue;
        one.show(dt);
        if (options.eye && !one.spec.mimic?.worn) one.figure.clearView(options.eye, player.pos, dt);
      }
      if (now < guardAt || me.ko) return;
      guardAt = now + buitenBeat;
      guardPlayer();
    },
    newStage() {
      phantom = null;
      for (const one of all) {
        if (one.spec.fixed || one.released) core.remove(one);
        else {
          one.pos.copy(player.pos);
          forgetStage(one);
        }
      }
      flankPlayer(core);
    },
    clear() {
      phantom = null;
      for (const one of all) core.remove(one);
    },
  };
}
