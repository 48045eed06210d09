// The player's ground fields: timed discs that hurt and mark the monsters in them, and heal the party.
import { CircleGeometry, Mesh, MeshBasicMaterial, type Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import { Scope } from "../../core/scope";
import type { Stats } from "../../game/rules/characters/characters";
import type { MotionPlayer } from "../../world/player/skill-motion";
import type { MonsterRecord } from "../bodies";
import { rounded } from "../relay/values";
import { forward } from "../space/directions";
import { showField } from "../view/ground-effects";
import { addStats } from "./outgoing";
import type { Place, ShownField, SupportPayload } from "./payloads";
import { alliesOf, giveTo, giveWhere, monstersNear, type Sender, sendMarks } from "./sending";
import type { BuffRuntimeOptions, FieldSpec, GroundField, Outgoing, Rolled } from "./types";

export type FieldOptions = Sender &
  Pick<BuffRuntimeOptions, "scene" | "effects" | "hurtMonster"> & { readonly out: Pick<Outgoing, "mult"> };

interface Field extends GroundField {
  readonly looks: Scope;
  readonly disc: Mesh | null;
  next: number;
  /** When a newer field of its name takes over. */
  replacedAt: number | null;
  gone: boolean;
}

const discLift = 0.06;

export const placeOf = ({ x, y, z }: Readonly<Vector3>): Place => [
  rounded(x, 2),
  rounded(y, 2),
  rounded(z, 2),
];

function makeDisc({ radius, color = 0xffffff }: FieldSpec, looks: Scope): Mesh {
  const geometry = new CircleGeometry(radius, 32).rotateX(-Math.PI / 2).translate(0, discLift, 0);
  const material = new MeshBasicMaterial({ color, transparent: true, opacity: 0.28, depthWrite: false });
  const disc = new Mesh(geometry, material);
  disc.renderOrder = 4;
  looks.add(() => {
    disc.removeFromParent();
    geometry.dispose();
    material.dispose();
  });
  return disc;
}

const isEmoting = (motion: MotionPlayer | null | undefined): boolean => !!motion?.run?.tl["emotion"];

export class Fields {
  /** Grows when one comes or goes. */
  changes = 0;
  private fields: readonly Field[] = [];

  constructor(private readonly options: FieldOptions) {}

  /** Oldest first. */
  get all(): readonly GroundField[] {
    return this.fields;
  }

  place(spec: FieldSpec): GroundField {
    const { player, scene } = this.options;
    const now = pageSeconds();
    this.makeRoom(spec, now);
    const pos =
      spec.at?.clone() ??
      forward(player.yaw)
        .multiplyScalar(spec.ahead ?? 0)
        .add(player.pos);
    const looks = new Scope();
    const disc = spec.noDisc ? null : makeDisc(spec, looks);
    if (disc) {
      disc.position.copy(pos);
      scene.add(disc);
    }
    if (spec.fx) looks.add(showField(this.options, spec.fx, pos));
    const until = now + (spec.first ?? 0) + spec.time;
    const field = {
      spec,
      pos,
      looks,
      disc,
      until,
      next: now + (spec.first ?? 0.2),
      replacedAt: null,
      gone: false,
    };
    this.fields = [...this.fields, field];
    this.changes += 1;
    return field;
  }

  private makeRoom({ name, single, slots, first = 0 }: FieldSpec, now: number): void {
    const namesakes = (): Field[] => this.fields.filter(({ spec }) => spec.name === name);
    for (const old of single ? namesakes() : []) {
      if (first > 0) old.replacedAt ??= now + first;
      else this.remove(old);
    }
    if (slots)
      for (const old of namesakes()
        .reverse()
        .slice(slots - 1))
        this.remove(old);
  }

  remove(given: GroundField): void {
    const field = this.fields.find((other) => other === given);
    if (!field) return;
    field.gone = true;
    field.looks.dispose();
    this.fields = this.fields.filter((other) => other !== field);
    this.changes += 1;
  }

  clear(): void {
    for (const field of this.fields) this.remove(field);
  }

  private holdsPlayer({ pos, spec }: Field): boolean {
    return pos.distanceTo(this.options.player.pos) < spec.radius;
  }

  /** Adds what the fields that the player stands in give him. */
  addStatsTo(stats: Stats): void {
    for (let i = 0; i < this.fields.length; i += 1) {
      const field = this.fields[i];
      if (field.spec.buff && this.holdsPlayer(field)) addStats(stats, field.spec.buff.stats);
    }
  }

  /** Per cent that they take off a hit. */
  reduction(): number {
    return this.fields.reduce(
      (sum, field) => sum + (this.holdsPlayer(field) ? (field.spec.buff?.reduce ?? 0) : 0),
      0,
    );
  }

  shown(): ShownField[] {
    return this.fields.flatMap(({ spec: { fx }, pos }): ShownField[] => {
      if (!fx) return [];
      const row = [fx.rc, fx.name, ...placeOf(pos), fx.scale ?? 1] as const;
      return [fx.rot ? [...row, fx.rot] : row];
    });
  }

  update(now: number): void {
    const { fields } = this;
    for (let i = fields.length - 1; i >= 0; i -= 1) if (!fields[i].gone) this.step(fields[i], now);
  }

  private step(field: Field, now: number): void {
    const { player, me } = this.options;
    const { spec } = field;
    if (field.replacedAt !== null && now >= field.replacedAt) {
      this.remove(field);
      return;
    }
    if (spec.follow) {
      field.pos.copy(player.pos);
      field.disc?.position.copy(player.pos);
    }
    if (now <= field.until && !(spec.fall && me.ko)) {
      if (now >= field.next) this.tick(field, now);
    } else if (!(spec.fall && spec.tickEnd && now < field.next)) {
      if (spec.fall) this.tick(field, now);
      this.remove(field);
    }
  }

  private tick(field: Field, now: number): void {
    const { me, out, hurtMonster } = this.options;
    const { dmg, flat, effect = false, mark, spPerSec, dmgPct, dmgMax = 99, every = 1, radius } = field.spec;
    field.next = now + every;
    const monsters = monstersNear(this.options, field.pos, radius);
    const hurtAll = (amount: (monster: MonsterRecord) => number, rolled: Rolled): void => {
      for (const monster of monsters) hurtMonster(monster, amount(monster), { rolled });
    };
    if (dmg && flat) hurtAll(() => dmg, "not");
    else if (dmg) hurtAll(() => Math.max(1, Math.round(dmg * out.mult())), effect ? "luck" : "hit");
    if (mark) sendMarks(this.options, monsters, mark);
    field.spec.tick?.(field, monsters);
    if (spPerSec) me.setSp(me.sp - spPerSec * every);
    this.support(field);
    if (dmgPct)
      hurtAll(
        ({ maxHp }) => Math.min(dmgMax, Math.max(1, Math.ceil((maxHp * dmgPct * every) / 100))),
        "luck",
      );
  }

  private support({ pos, spec: { radius, heal, healPct, sp, cleanse, posing } }: Field): void {
    const { options } = this;
    const isInside = (point: Vector3): boolean => point.distanceTo(pos) < radius;
    if (heal || healPct || sp || cleanse)
      giveWhere(options, alliesOf(options), isInside, { ...(heal ? { heal } : { healPct }), sp, cleanse });
    if (!posing) return;
    const rest: SupportPayload = { healPct: posing, mpPct: posing, koPct: posing, up: 1 };
    if (isEmoting(options.player.motion) && isInside(options.player.pos))
      giveTo(options, options.line.myActor, rest);
    for (const mate of alliesOf(options))
      if (!mate.ko && isEmoting(mate.motion) && isInside(mate.pos)) giveTo(options, mate.actor, rest);
  }
}
