// For tests: a level field with a hero, dummies and walls on it. Places are given as the hero sees them at the start,
// so that one case holds for any way that he faces.
import { BoxGeometry, Mesh, MeshBasicMaterial, Object3D, Scene, Vector3 } from "three";
import { keys } from "../../../net/codes";
import { CollisionWorld } from "../../../world/collision/collision";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { HeroModel } from "../../../world/heroes/heroes";
import { readPlayer } from "../../../world/remotes/remote-player";
import { type Arena, isTargetable } from "../../arena/arena";
import { type BodySize, broadly, playerSize } from "../../arena/body-size";
import { isMonster, type Mate, type MonsterRecord, type MonsterStats } from "../../bodies";
import type { Foe } from "../../hero-api";
import { newMonsterRecord } from "../../monsters/record";
import { localOffset } from "../../space/directions";
import { flatDist, inTrapezoid, type Trapezoid } from "../../space/shapes";

/** Metres to the hero's right, ahead of him, and up. */
export type Spot = readonly [right: number, ahead: number, up?: number];

export interface Dummy {
  readonly at: Spot;
  /** A player in place of a monster. */
  readonly player?: "ally" | "foe";
  /** Degrees from the hero's facing. */
  readonly facing?: number;
  readonly stats?: Partial<MonsterStats> & { weight?: number };
  /** Anything else of a monster's or a player's record. */
  readonly record?: Partial<MonsterRecord> | Partial<Mate>;
  readonly size?: Partial<BodySize>;
  readonly race?: number;
  readonly weight?: number;
  readonly hate?: number;
  readonly busy?: boolean;
  readonly noForce?: boolean;
  /** Takes no damage and no status. */
  readonly immune?: boolean;
  /** The hero's statuses on it, by level. They have 10 s to go. */
  readonly statuses?: Readonly<Record<string, number>>;
}

export interface FieldPlan {
  /** By name. A spot alone is a plain monster. */
  readonly foes?: Readonly<Record<string, Spot | Dummy>>;
  /** Of each monster, for shapes. Most of a real mission's have none. */
  readonly margin?: number;
  /** A wall across the field, so many metres ahead. */
  readonly wallAt?: number;
  /** The way that the hero faces at the start, in degrees. */
  readonly yaw?: number;
}

const origin: Readonly<Vector3> = new Vector3(7, 2, -3);
const radians = (degrees = 0): number => (degrees * Math.PI) / 180;

/** A model without a look. */
export function bareAvatar(): HeroModel {
  const model: Partial<HeroModel> = { root: new Object3D(), clips: new Map(), height: 1.7, play: () => null };
  return model as HeroModel;
}

export class DummyField implements Arena {
  readonly hero: Arena["hero"];
  readonly nav: CollisionWorld;
  readonly effects = { scene: new Scene(), attach: async () => null };
  readonly monsters = new Map<number, MonsterRecord>();
  readonly mates = new Map<number, Mate>();
  readonly dummies = new Map<Foe, Dummy & { readonly name: string }>();
  finished = false;
  private readonly startYaw: number;
  private readonly usualSize: BodySize;

  constructor(
    plan: FieldPlan,
    readonly stage: Lifetime,
  ) {
    this.startYaw = radians(plan.yaw);
    this.usualSize = { margin: plan.margin ?? 0, girth: 0.5, height: 2 };
    this.hero = { pos: origin.clone(), yaw: this.startYaw };
    const map = new Object3D().add(this.block([0, 0, -0.5], 400, 1, 400));
    if (plan.wallAt !== undefined) map.add(this.block([0, plan.wallAt + 0.5, 10], 200, 20, 1));
    this.nav = new CollisionWorld(map);
    for (const [name, given] of Object.entries(plan.foes ?? {}))
      this.add(name, "at" in given && !Array.isArray(given) ? (given as Dummy) : { at: given as Spot });
  }

  /** The scene's point of a spot. */
  point([right, ahead, up = 0]: Spot): Vector3 {
    return localOffset(right, up, ahead, this.startYaw).add(origin);
  }

  /** The spot of a scene's point; with `way`, of a direction. */
  spot(vector: Readonly<Vector3>, way = false): Spot {
    const offset = way ? vector : vector.clone().sub(origin);
    const along = (right: number, ahead: number): number =>
      offset.dot(localOffset(right, 0, ahead, this.startYaw));
    return [along(1, 0), along(0, 1), offset.y];
  }

  foe(name: string): Foe {
    for (const [body, dummy] of this.dummies) if (dummy.name === name) return body;
    throw new Error(`no dummy ${name}`);
  }

  private block(at: Spot, width: number, height: number, depth: number): Mesh {
    const mesh = new Mesh(new BoxGeometry(width, height, depth), new MeshBasicMaterial());
    mesh.position.copy(this.point(at));
    mesh.rotation.y = this.startYaw;
    return mesh;
  }

  private add(name: string, dummy: Dummy): void {
    const id = 101 + this.dummies.size;
    const stats = { lv: 1, mhp: 1000, atk: 0, def: 0, lck: 0, ...dummy.stats };
    const body: Foe = dummy.player
      ? { ...readPlayer(new Map([[keys.player.name, name]]), id), avatar: bareAvatar() }
      : newMonsterRecord({ nr: id, name, root: new Object3D(), pos: new Vector3(), stats });
    body.pos.copy(this.point(dummy.at));
    Object.assign(body, { yaw: this.startYaw + radians(dummy.facing) }, dummy.record);
    this.dummies.set(body, { ...dummy, name });
    if (isMonster(body)) this.monsters.set(id, body);
    else this.mates.set(id, body);
  }

  isAlly(mate: Mate): boolean {
    return this.dummies.get(mate)?.player === "ally";
  }

  isFoe(mate: Mate): boolean {
    return !mate.ko && !this.isAlly(mate);
  }

  sizeOf(body: Foe): BodySize {
    return isMonster(body) ? { ...this.usualSize, ...this.dummies.get(body)?.size } : playerSize;
  }

  monstersIn(shape: Trapezoid): MonsterRecord[] {
    return [...this.monsters.values()].filter(
      (one) => isTargetable(one) && inTrapezoid(one.pos, shape, broadly(this.sizeOf(one))),
    );
  }

  monstersAround(point: Readonly<Vector3>, range: number): MonsterRecord[] {
    const gap = (one: MonsterRecord): number => flatDist(one.pos, point) - this.sizeOf(one).margin;
    return [...this.monsters.values()]
      .filter((one) => isTargetable(one) && gap(one) < range)
      .sort((a, b) => gap(a) - gap(b));
  }
}
