// One tower, gate or core, and what all of them can do. A behaviour fills in the steps that it needs: the master
// decides and deals the damage, and the others replay each action for its looks.
import { Group, type Quaternion, Vector3 } from "three";
import type { Stats } from "../../../game/rules/characters/characters";
import { endEffect } from "../../../world/fx/end-effect";
import type { LiveEffect } from "../../../world/fx/types";
import { type Flat, type Point, yawOf } from "../../../world/space";
import { type HitKind, hitKinds } from "../../bodies";
import { monsterAttackEvent, monsterDamageEvent, type StatusTuple } from "../../relay/hits";
import { type StructureAction, structureActionEvent } from "../../relay/monsters";
import { baseDamage, hitDamage } from "../../rules/formulas";
import { forward, localOffset, raised, yawTurn } from "../../space/directions";
import { flatDist } from "../../space/shapes";
import { runningStatus } from "../brains/look-ups";
import { replay } from "../clips";
import type { MonsterRecord, StructureState } from "../record";
import { refuses } from "../stats";
import type { MonsterWorld } from "../types";
import type { Character, Characters } from "./characters";
import type { Countdown } from "./looks";
import type { StructureShots } from "./shots";

/** What all structures of a stage share. */
export interface StructureGround {
  readonly monsters: MonsterWorld;
  readonly characters: Characters;
  readonly shots: StructureShots;
  follow(effect: LiveEffect, character: Character): void;
  label(countdown: Countdown): void;
}

/** What `dead` answers for a wreck that stays. */
export const ruin = null;
export const structuresRace = 6;

interface BlowOptions {
  readonly kind?: HitKind;
  readonly statuses?: readonly StatusTuple[];
  readonly force?: Readonly<Point>;
  readonly move?: string;
}

interface FxOptions {
  readonly aim?: Readonly<Vector3>;
  /** It ends with the structure's action, hangs on the structure, or goes with somebody. */
  readonly owner?: boolean;
  readonly parent?: boolean;
  readonly follow?: Character;
}

interface Patient {
  readonly hp: number;
  readonly mhp: number;
  readonly mp: number;
  readonly mmp: number;
  readonly lv: number;
}

export type MendAmounts = (patient: Patient) => readonly [hp: number, mp: number];

const mending = { every: 3, range: 24 };
const shakeReach = Math.sqrt(200);

/** The turn about the vertical toward a direction; none without a horizontal part. */
export const look = ({ x, z }: Readonly<Flat>): Quaternion | null =>
  x === 0 && z === 0 ? null : yawTurn(yawOf(x, z));

export class Structure implements StructureState {
  state: StructureState["state"] = "standby";
  cmd = "none";
  layer?: number;
  /** It rests while the stage's script holds the fight. */
  readonly gated: boolean = false;
  /** One of its steps has failed, which is told once. */
  failed = false;
  protected readonly world: MonsterWorld;
  protected lookAt = 0;
  private readonly readyAt = new Map<string, number>();
  private actions = 0;
  private mendAt = 0;

  constructor(
    protected readonly host: StructureGround,
    readonly m: MonsterRecord,
    readonly cls: string,
  ) {
    this.world = host.monsters;
  }

  // The steps of a behaviour --------------------------------------------------------------------------------

  awake?(): void;
  /** Every frame, on every page. */
  tick?(dt: number): void;
  /** Every frame, on the master. */
  ai?(): void;
  /** On the others, for each action that the master has sent. */
  act?(action: StructureAction): void;
  /** On the master. */
  hurt?(): void;
  /** Answers the seconds until it goes, or `ruin`. */
  dead?(): number | typeof ruin;
  refuses?(): boolean;
  /** What a page that comes later must know to go on with it; and that page's way to take it over. */
  counts?(): Readonly<Record<string, number>>;
  recount?(counts: Readonly<Record<string, number>>): void;
  message?(message: string, argument: unknown): void;
  /** What the stage's script finds as the component of its class. */
  view?(): object;

  // Time and actions ----------------------------------------------------------------------------------------

  protected get now(): number {
    return this.world.now;
  }

  protected get advance(): boolean {
    return this.world.options.advance ?? false;
  }

  protected get side(): number {
    return this.world.structures.layerOf(this.m);
  }

  protected onMission(code: number): boolean {
    return this.world.options.code === code;
  }

  logFailure(error: unknown): void {
    console.warn("[structure]", this.cls, error);
  }

  guarded(job: () => void): void {
    try {
      job();
    } catch (error) {
      this.logFailure(error);
    }
  }

  /** With `keep` also when it has died meanwhile. */
  protected after(seconds: number, job: () => void, keep = false): void {
    this.world.life.later(seconds, () => (keep || !this.m.dead) && this.guarded(job));
  }

  protected to(action: string, seconds: number): void {
    this.readyAt.set(action, this.now + seconds);
  }

  protected ready(action: string): boolean {
    return this.now >= (this.readyAt.get(action) ?? 0);
  }

  protected begin(cmd: string, state: StructureState["state"] = "attack"): void {
    if (this.state === "dead") return;
    this.actions += 1;
    this.state = state;
    this.cmd = cmd;
  }

  /** Runs later, unless another action has begun by then. */
  protected during(seconds: number, job: () => void): void {
    const { actions } = this;
    this.after(seconds, () => actions === this.actions && job());
  }

  protected standByAfter(seconds: number, then?: () => void): void {
    this.during(seconds, () => {
      this.begin("none", "standby");
      then?.();
    });
  }

  /** Whether it is time to look for a target; the next look comes so many seconds later. */
  protected looks(every: number, action = "nAttack"): boolean {
    if (this.now <= this.lookAt || this.state !== "standby" || !this.ready(action)) return false;
    this.lookAt = this.now + every;
    return true;
  }

  protected send(
    code: number,
    { pos = this.m.pos, dir = this.fwd, arg = 0 }: Partial<StructureAction> = {},
  ): void {
    this.world.line.send(structureActionEvent, { nr: this.m.nr, code, pos, dir, arg });
  }

  // Places and characters -----------------------------------------------------------------------------------

  protected get fwd(): Vector3 {
    return forward(this.m.yaw);
  }

  protected get rotation(): Quaternion {
    return yawTurn(this.m.yaw);
  }

  protected local(side: number, up: number, ahead: number): Vector3 {
    return localOffset(side, up, ahead, this.m.yaw).add(this.m.pos);
  }

  protected statOf(key: keyof Stats, { stats, name, moveCls } = this.m): number {
    const own = stats[key] ?? (key === "tal" ? stats.mag : undefined);
    return own ?? this.world.brains.prefabOf(name, moveCls)?.cc?.[key] ?? 0;
  }

  protected lvOf({ m, actor }: Character): number {
    return m ? m.stats.lv : (this.world.options.structureHooks?.level(actor) ?? 1);
  }

  /** Unknown for the players of other pages. */
  protected chaOf({ m, actor }: Character): number | null {
    return m ? this.statOf("cha", m) : (this.world.options.structureHooks?.cha(actor) ?? null);
  }

  protected has({ m, actor }: Character, status: string): boolean {
    return Boolean(
      m ? runningStatus(m, status, this.now) : this.world.options.structureHooks?.has(actor, status),
    );
  }

  // Hurting and healing -------------------------------------------------------------------------------------

  protected blow(victim: Character, amount: number, ko: number, options: BlowOptions): void {
    const { kind = hitKinds.blow, statuses = [], force: push = null, move = "" } = options;
    // Another may have become the master since the structure began to strike.
    if (!this.world.master || (!(amount > 0) && statuses.length === 0)) return;
    const { world, m } = this;
    const whole = Math.max(0, Math.floor(amount));
    const isBlow = kind === hitKinds.blow;
    const target = victim.m;
    if (!target) {
      const damage = isBlow ? baseDamage(Math.max(1, whole), m.stats.lck) : whole;
      world.line.send(monsterAttackEvent, {
        nr: m.nr,
        target: victim.actor,
        damage,
        ko,
        statuses,
        move,
        push,
        kind,
      });
      return;
    }
    if (!target.parts && refuses(world, target, kind === hitKinds.effect ? "effect" : "damage")) return;
    if (isBlow && world.structures.barrier(target)) return;
    const damage = isBlow ? hitDamage(amount, m.stats, world.brains.statsAt(target, m.pos)) : whole;
    world.line.send(monsterDamageEvent, { nr: target.nr, damage, attacker: m.nr, ko, push });
  }

  /** Without formulas or refusals. */
  protected hitRaw({ nr }: MonsterRecord, amount: number, ko: number): void {
    this.world.line.send(monsterDamageEvent, {
      nr,
      damage: Math.max(0, Math.round(amount)),
      attacker: this.m.nr,
      ko,
    });
  }

  /** Heals its side nearby: each page its own player, and the master the monsters. */
  protected mend(amounts: MendAmounts): void {
    const { world, m, now, side } = this;
    if (this.state !== "standby" || now < this.mendAt) return;
    this.mendAt = now + mending.every;
    const isNear = (pos: Readonly<Flat>): boolean => flatDist(pos, m.pos) <= mending.range;
    const hooks = world.options.structureHooks;
    const me = hooks?.me();
    if (me && me.layer === side && me.hp > 0 && isNear(me.pos)) {
      const [hp, mp] = amounts({ hp: me.hp, mhp: me.maxHp, mp: me.mp, mmp: me.maxMp, lv: me.lv });
      if (hp !== 0 || mp !== 0) hooks?.heal(hp, mp);
    }
    if (!world.master) return;
    for (const { m: other, layer, race } of this.host.characters.all()) {
      if (!other || other === m || other.extern || layer !== side || race === structuresRace) continue;
      const [heal] = amounts({ hp: other.hp, mhp: other.maxHp, mp: 0, mmp: 0, lv: other.stats.lv });
      if (heal !== 0 && isNear(other.pos))
        world.line.send(monsterAttackEvent, { nr: m.nr, target: other.nr, heal });
    }
  }

  /** Asks for a monster on the ground near a point; none comes where there is no ground. */
  protected create(name: string, team: number, near: Readonly<Point>, facing: Readonly<Flat>): void {
    const spot = this.world.structures.spawnPos(near);
    if (spot) void this.world.spawnOne(name, team, raised(spot, 0.1), yawOf(facing.x, facing.z));
  }

  // Looks ---------------------------------------------------------------------------------------------------

  protected clip(name: string, once = false): void {
    if (this.m.clips.has(name)) replay(this.m, name, once);
  }

  protected fx(
    key: string,
    at: Readonly<Point>,
    rotation: Quaternion | null = null,
    options: FxOptions = {},
  ): void {
    void this.layFx(key, new Vector3().copy(at), rotation, options);
  }

  private async layFx(
    key: string,
    at: Vector3,
    rotation: Quaternion | null,
    options: FxOptions,
  ): Promise<void> {
    const { world, m } = this;
    const found = await world.brains.fxOf(m, key);
    if (!found || world.disposed) return;
    const owner = options.owner ? { root: m.root, state: () => (m.dead ? "dead" : this.state) } : null;
    const effect = await world.options.effects?.spawn(...found, at, rotation, owner, options.aim);
    if (!effect) return;
    if (options.follow) this.host.follow(effect, options.follow);
    if (!options.parent || m.dead || world.disposed) return;
    m.root.attach(effect.root);
    effect.attached = true;
  }

  /** An effect that stays on it and keeps the world's orientation. Gives what ends it. */
  protected attachFx(key: string, up: number): () => void {
    const { world, m } = this;
    const holder = new Group();
    holder.position.y = up;
    holder.quaternion.copy(m.root.quaternion).invert();
    m.root.add(holder);
    const effect = world.brains
      .fxOf(m, key)
      .then((found) => (found && world.options.effects?.attach(...found, holder)) ?? null);
    return world.life.own(() => endEffect(effect));
  }

  protected shake(strength: number): void {
    this.world.options.structureHooks?.shake(strength, this.m.pos, shakeReach);
  }
}
