// What the mole does with his machines: the cannon form of his bots, and the synchro that makes them stronger.
import { Box3, Object3D } from "three";
import { endEffect } from "../../world/fx/end-effect";
import type { MonsterRecord } from "../monsters/record";
import { agilityScaledTime } from "../rules/formulas";
import type { SummonCore } from "./core";
import type { Summon } from "./summon";

const cannonShots = 10;

function brainCannon(core: SummonCore, summon: Summon, target: MonsterRecord | null): void {
  const { record, life } = summon;
  const cc = record.brain?.cc;
  if (!cc || cc.getTimeOut("cannonForm") > 0) return;
  const { agi, lck } = core.buffs.stats();
  cc.addTimeOut("cannonForm", agilityScaledTime(90, agi, lck, core.random));
  core.getMonsters()?.brains.cancel(record);
  cc.setAction("attack", "cannonForm");
  cc.moveSpeed = 0;
  summon.play("cannonForm1", true);

  const shoot = (fired: number): void => {
    const world = core.getMonsters();
    const foe = target && !target.dead ? target : world?.byActor.get(cc.myAttackTarget?.actor ?? 0);
    if (!world || !foe || foe.dead || record.dead || record.brain?.cc !== cc || fired >= cannonShots) {
      if (cc.myCommand === "cannonForm") cc.setAction("standby", "none");
      return;
    }
    summon.face(foe.pos);
    world.brains.perform(record, "cannon", { tid: foe.nr });
    life.later(0.6, () => shoot(fired + 1));
  };
  life.later(0.5, () => shoot(0));
}

/** A bot without a brain stays a cannon until it is told again. */
function toggleCannon(core: SummonCore, summon: Summon): void {
  const { spec, moves, walk, record } = summon;
  if (walk) Object.assign(summon, walk);
  else {
    const cannon = core.getMonsters()?.attacks.classes.get("BarrelBot")?.get("cannon");
    summon.spec = { ...spec, fixed: true, range: 14 };
    if (cannon && record.clips.has("cannon")) summon.moves = [cannon];
  }
  summon.walk = walk ? null : { spec, moves };
  summon.playFor(walk ? "cannonForm2" : "cannonForm1", 0.8);
}

export function cannonForm(core: SummonCore, target: MonsterRecord | null): true {
  for (const summon of core.all) {
    if (summon.spec.ai !== "BarrelBot") continue;
    if (summon.mind) brainCannon(core, summon, target);
    else toggleCannon(core, summon);
  }
  return true;
}

export function startSynchro(core: SummonCore, summon: Summon, add: number, until: number): void {
  summon.synchro?.undo();
  const { figure } = summon;
  const { root } = figure;
  const node = new Object3D();
  node.position.y = (new Box3().setFromObject(root, true).max.y - root.position.y) / root.scale.y + 0.1;
  root.add(node);
  const effect = core.effects?.attach("mol", "synchroMole", node);
  // Those without a brain add the bonus to each blow.
  const stats = summon.mind ? summon.stats : null;
  const raise = (by: number): void => {
    if (!stats) return;
    stats.atk += by;
    stats.def += by;
  };
  raise(add);
  figure.showSynchro(true);
  const undo = summon.life.own(() => {
    summon.synchro = null;
    raise(-add);
    figure.showSynchro(false);
    endEffect(effect);
    node.removeFromParent();
  });
  summon.synchro = { add, until, undo };
}
