// The towers that strike whoever comes near.

import { Vector3 } from "three";
import { layerOfTeam } from "../../../../game/rules/sides";
import { toEngineVector } from "../../../../script/core/maths";
import { flag, hasPlace, num, type ScriptValue } from "../../../../script/core/values";
import { soundDirector } from "../../../../world/sound/sound-director";
import type { Point } from "../../../../world/space";
import { hitKinds } from "../../../bodies";
import type { StructureAction } from "../../../relay/monsters";
import { rounded } from "../../../relay/values";
import { charmScaledTime, hitDamage, talentScaled } from "../../../rules/formulas";
import { raised } from "../../../space/directions";
import { setHp } from "../../hit-points";
import type { MonsterRecord } from "../../record";
import { type Character, closest, middle } from "../characters";
import type { Landing } from "../shots";
import { look, ruin, Structure, structuresRace } from "../structure";

/** Whoever has this status is passed over by the towers. */
const immunity = "insight";
const plantsRace = 2;

/** Of those on its own floor who are neither plant nor structure. `rounded` is how the best distance so far is kept. */
export function nearestOnLevel(
  { pos }: MonsterRecord,
  among: readonly Character[],
  limitSq: number,
  rounded = (distanceSq: number) => distanceSq,
): Character | null {
  let nearest: Character | null = null;
  let least = limitSq;
  for (const one of among) {
    const distanceSq = pos.distanceToSquared(one.pos);
    if (distanceSq >= least || Math.abs(one.pos.y - pos.y) >= 12) continue;
    if (one.race === plantsRace || one.race === structuresRace) continue;
    nearest = one;
    least = rounded(distanceSq);
  }
  return nearest;
}

const guardCodes = { Strike: 1, Power: 10, Break: 20, Barrier: 30, Freeze: 40 } as const;
const guardMethods = new Map(Object.entries(guardCodes).map(([name, code]) => [`RPC_tower${name}`, code]));
const spellSeconds = 15;

export class GuardTower extends Structure {
  private powerUntil = 0;
  private barrierUntil = 0;
  private barrierFxUntil = 0;
  private freezeUntil = 0;
  private endLight: (() => void) | null = null;

  override awake(): void {
    const { m } = this;
    const team = this.side === layerOfTeam(2) ? 2 : 1;
    m.icon = `GuardTower${team}`;
    this.endLight = this.attachFx(`@towerLight${team}`, 1.5);
    if (!this.onMission(983) || !this.advance) return;
    setHp(m, 6000, 6000);
    m.stats = { ...m.stats, vit: 600, def: 60 };
  }

  override ai(): void {
    if (this.now < this.freezeUntil || !this.looks(1.5)) return;
    const target = closest(this.m.pos, this.host.characters.enemies(this.m, 40));
    if (!target) return;
    this.strike(target.actor, true);
    this.send(guardCodes.Strike, { arg: target.actor });
  }

  override act({ code, arg }: StructureAction): void {
    if (code === guardCodes.Strike) this.strike(arg, false);
    else this.cast(code);
  }

  private strike(actor: number, damage: boolean): void {
    this.begin("towerStrike");
    this.to("nAttack", 2);
    const target = this.host.characters.byActor(actor);
    if (target && !this.has(target, immunity)) {
      const powered = this.now < this.powerUntil;
      const perLevel = 2 + Number(powered) + Number(this.advance);
      if (damage)
        this.blow(target, perLevel * this.lvOf(target), 0, { kind: hitKinds.effect, move: "towerStrike" });
      this.fx(powered ? "@towerPowerStrike" : "@towerStrike", raised(this.m.pos, 12), null, {
        aim: middle(target),
      });
    }
    this.standByAfter(1);
  }

  /** What the stage's script can put on it. */
  private cast(code: number): void {
    const { m, now } = this;
    if (m.dead) return;
    if (code === guardCodes.Power) {
      this.fx("@towerPower_ring", m.pos);
      this.powerUntil = now + spellSeconds;
    } else if (code === guardCodes.Break) {
      this.fx("@towerBreak_ring", m.pos);
      if (this.world.master && !this.refuses()) this.hitRaw(m, hitDamage(300, m.stats, m.stats), 0);
    } else if (code === guardCodes.Barrier) {
      this.fx("@towerBarrier_ring", raised(m.pos, 1.5), null, { parent: true });
      this.barrierUntil = now + spellSeconds;
      this.barrierFxUntil = this.barrierUntil + 1;
    } else if (code === guardCodes.Freeze) {
      this.fx("@towerFreeze_ring", m.pos);
      this.freezeUntil = now + spellSeconds;
    }
  }

  override refuses(): boolean {
    return this.m.name === "GuardTower" && this.now < this.barrierFxUntil;
  }

  override counts() {
    const left = (until: number): number => Math.max(0, rounded(until - this.now, 1));
    return {
      power: left(this.powerUntil),
      barrier: left(this.barrierFxUntil),
      freeze: left(this.freezeUntil),
    };
  }

  override recount({ power = 0, barrier = 0, freeze = 0 }: Readonly<Record<string, number>>): void {
    this.powerUntil = this.now + power;
    this.barrierFxUntil = this.now + barrier;
    this.barrierUntil = this.barrierFxUntil - 1;
    this.freezeUntil = this.now + freeze;
  }

  override dead() {
    this.clip("disable", true);
    this.endLight?.();
    return ruin;
  }

  override view(): object {
    const given = (v: ScriptValue) => (hasPlace(v) ? toEngineVector(v) : undefined);
    const methods = {
      ...Object.fromEntries([...guardMethods].map(([name, code]) => [name, () => this.cast(code)])),
      RPC_towerStrike: (_a: ScriptValue, _b: ScriptValue, target: ScriptValue) =>
        this.strike(num(target), this.world.master),
      isBarrier: () => flag(this.now < this.barrierUntil),
      ActionEvent: (name: string, pos: ScriptValue, dir: ScriptValue, arg: ScriptValue) => {
        const code = guardMethods.get(name);
        if (code) this.send(code, { pos: given(pos), dir: given(dir), arg: num(arg) });
      },
    };
    return { __t: "GuardTower", methods: Object.keys(methods), ...methods };
  }
}

const frostCodes = { strike: 1, fire: 2, hit: -1 } as const;

export class FrostTower extends Structure {
  override readonly gated = true;

  override ai(): void {
    if (!this.looks(1.5)) return;
    const near = this.host.characters.enemies(this.m, 50);
    const target = nearestOnLevel(this.m, near, Number.POSITIVE_INFINITY, Math.floor);
    if (!target) return;
    this.strike();
    const start = raised(this.m.pos, 6);
    const dir = middle(target).sub(start).normalize();
    this.fire(start, dir, target.actor, true);
    this.send(frostCodes.fire, { pos: start, dir, arg: target.actor });
    this.send(frostCodes.strike, { arg: target.actor });
  }

  override act({ code, pos, dir, arg }: StructureAction): void {
    if (code === frostCodes.strike) this.strike();
    else if (code === frostCodes.fire) this.fire(pos, dir, arg, false);
    else if (code === frostCodes.hit) this.fx("@frostStrike_hit", pos, look(dir));
  }

  private strike(): void {
    this.begin("frostStrike");
    this.to("nAttack", 2);
    this.standByAfter(1);
  }

  private fire(start: Readonly<Point>, dir: Readonly<Point>, tid: number, mine: boolean): void {
    soundDirector.play("FrostTower", "RPC_frostStrike_fire", { pos: new Vector3().copy(start) });
    const land = (landing: Landing) => this.guarded(() => this.landed(landing));
    const flight = { speed: 18, life: 5, r: 0.3, turn: 0.3, every: 0.1 };
    this.host.shots.shoot(this.m, "@frostStrike_fire", start, dir, { ...flight, tid, mine, land });
  }

  private landed({ point, dir, t }: Landing): void {
    this.fx("@frostStrike_hit", point, look(dir));
    this.send(frostCodes.hit, { pos: point, dir });
    if (!t || this.has(t, immunity)) return;
    const cha = this.statOf("cha");
    this.blow(t, talentScaled(30, this.statOf("tal"), this.m.stats.lck), 1, {
      move: "frostStrike",
      force: dir.clone().multiplyScalar(0.3),
      statuses: [["ice", 3, charmScaledTime(6, cha, this.chaOf(t) ?? cha), 0]],
    });
  }

  override dead() {
    this.clip("ko", true);
    return ruin;
  }
}

/** In the advanced match a team's core and its towers are twice as tough. */
export class VictoryCore extends Structure {
  override awake(): void {
    if (!this.onMission(987) || !this.advance) return;
    const { m } = this;
    const vit = 2 * (m.stats.vit ?? 0);
    m.stats = { ...m.stats, vit, def: 2 * m.stats.def };
    // Without a vitality it would stand there with no hit points, and could never be destroyed.
    if (vit > 0) setHp(m, 10 * vit, 10 * vit);
  }

  override dead() {
    this.fx("@deadEffect", this.m.pos, this.rotation);
    return ruin;
  }
}

export class VictoryTower extends VictoryCore {
  override ai(): void {
    const { m } = this;
    const target = this.looks(1.5) ? closest(m.pos, this.host.characters.enemies(m, 40)) : null;
    if (!target) return;
    this.strike(target.pos.clone(), true);
    this.send(1, { dir: target.pos.clone().sub(m.pos), arg: target.actor });
  }

  override act({ code, pos, dir }: StructureAction): void {
    if (code === 1) this.strike(new Vector3().addVectors(pos, dir), false);
  }

  private strike(aim: Vector3, damage: boolean): void {
    this.begin("victoryStrike");
    this.to("nAttack", 4);
    this.after(0.3, () => {
      this.fx("@victoryStrike_fire", raised(this.m.pos, 30), this.rotation, { aim, owner: true });
      this.fx("@victoryStrike_hit", aim);
    });
    if (damage) this.after(0.5, () => this.burst(aim));
    this.standByAfter(1);
  }

  private burst(at: Vector3): void {
    const [amount, ko] = this.advance ? [750, 20] : [500, 15];
    for (const victim of this.host.characters.area(this.m, at, 6, 6))
      if (!this.has(victim, immunity)) this.blow(victim, amount, ko, { move: "victoryStrike" });
  }

  override dead() {
    return ruin;
  }
}
