// The structures of a stage: it gives each its behaviour, steps them, and keeps what outlasts them.
import { Vector3 } from "three";
import { randomFloat } from "../../../core/random";
import { layerOfTeam } from "../../../game/rules/sides";
import type { LiveEffect } from "../../../world/fx/types";
import { addOverlayLayer } from "../../../world/labels/overlay";
import type { Point } from "../../../world/space";
import { type StructureAction, structureActionEvent } from "../../relay/monsters";
import { advanceClips } from "../clips";
import { release } from "../looks";
import type { MonsterRecord } from "../record";
import type { MonsterWorld, Structures } from "../types";
import { StructureBehaviours } from "./behaviours/table";
import { type Character, Characters } from "./characters";
import { type Countdown, countdownLayer, solidify } from "./looks";
import { StructureShots } from "./shots";
import { Structure, type StructureGround } from "./structure";

const usualRemoval = 2.5;
const countdownOrder = 6;
const spawnTries = 10;

const structureOf = ({ struct }: MonsterRecord): Structure | null =>
  struct instanceof Structure ? struct : null;
const living = (m: MonsterRecord): Structure | null => (m.dead ? null : structureOf(m));

export class StructureHost implements Structures, StructureGround {
  readonly characters: Characters;
  readonly shots: StructureShots;
  readonly ruins: MonsterRecord[] = [];
  private readonly followers = new Map<LiveEffect, Character>();
  private readonly views = new WeakMap<Structure, object>();
  private labels: Map<MonsterRecord, Countdown> | null = null;

  constructor(readonly monsters: MonsterWorld) {
    this.characters = new Characters(monsters);
    this.shots = new StructureShots(monsters, this.characters);
    monsters.line.on(structureActionEvent, (action) => this.heard(action), monsters.life);
  }

  attach(m: MonsterRecord): void {
    const { brains, nav } = this.monsters;
    const cls = m.moveCls ?? "";
    const Behaviour = brains.data?.structures.has(cls) ? StructureBehaviours.get(cls) : undefined;
    if (!Behaviour) return;
    const structure = new Behaviour(this, m, cls);
    m.struct = structure;
    m.guard = null;
    solidify(nav, m);
    structure.guarded(() => structure.awake?.());
  }

  step(m: MonsterRecord, dt: number): void {
    const structure = living(m);
    if (!structure || (structure.gated && this.monsters.paused())) return;
    try {
      structure.tick?.(dt);
      if (this.monsters.master && m.hp > 0) structure.ai?.();
    } catch (error) {
      if (!structure.failed) structure.logFailure(error);
      structure.failed = true;
    }
  }

  private heard(action: StructureAction): void {
    const m = this.monsters.master ? undefined : this.monsters.byActor.get(action.nr);
    const structure = m && living(m);
    structure?.guarded(() => structure.act?.(action));
  }

  hurt(m: MonsterRecord): void {
    const structure = this.monsters.master && m.hp > 0 ? living(m) : null;
    structure?.guarded(() => structure.hurt?.());
  }

  died(m: MonsterRecord): number | null {
    const structure = structureOf(m);
    let delay: number | null = usualRemoval;
    this.labels?.delete(m);
    structure?.guarded(() => {
      structure.state = "dead";
      if (structure.dead) delay = structure.dead();
    });
    return delay;
  }

  ruin(m: MonsterRecord): void {
    this.ruins.push(m);
  }

  drop(m: MonsterRecord): void {
    this.monsters.nav.remove(m.root);
    this.labels?.delete(m);
  }

  barrier(m: MonsterRecord): boolean {
    return structureOf(m)?.refuses?.() ?? false;
  }

  counts(m: MonsterRecord): Readonly<Record<string, number>> | undefined {
    return living(m)?.counts?.();
  }

  recount(m: MonsterRecord, counts: Readonly<Record<string, number>>): void {
    const structure = living(m);
    structure?.guarded(() => structure.recount?.(counts));
  }

  message(m: MonsterRecord, message: string, argument: unknown): void {
    const structure = living(m);
    structure?.guarded(() => structure.message?.(message, argument));
  }

  view(m: MonsterRecord, cls: string): object | null {
    const structure = structureOf(m);
    if (!structure?.view || structure.cls !== cls) return null;
    const view = this.views.get(structure) ?? structure.view();
    this.views.set(structure, view);
    return view;
  }

  layerOf(m: MonsterRecord): number {
    return m.struct?.layer ?? layerOfTeam(m.team);
  }

  spawnPos(point: Readonly<Point>): Vector3 | null {
    const { nav } = this.monsters;
    const spot = new Vector3().copy(point);
    let ground = nav.surfaceAt(spot.x, spot.z, spot.y + 2, 4);
    for (let i = 0; ground === null && i < spawnTries; i += 1) {
      spot.set(randomFloat(-1, 1), randomFloat(-1, 1), randomFloat(-1, 1)).setLength(3).add(point);
      ground = nav.surfaceAt(spot.x, spot.z, spot.y + 3, 6);
    }
    return ground === null ? null : spot.setY(ground);
  }

  follow(effect: LiveEffect, character: Character): void {
    this.followers.set(effect, character);
  }

  label(countdown: Countdown): void {
    if (!this.labels) {
      this.labels = new Map();
      this.monsters.life.add(addOverlayLayer(countdownOrder, countdownLayer(this.labels)));
    }
    this.labels.set(countdown.m, countdown);
  }

  tick(dt: number): void {
    this.shots.step(dt);
    for (let i = 0; i < this.ruins.length; i += 1) advanceClips(this.ruins[i], dt);
    this.followers.forEach(this.keepUp);
  }

  private readonly keepUp = ({ pos }: Character, effect: LiveEffect): void => {
    if (effect.disposed || effect.t > effect.c.life + effect.c.afterLife) this.followers.delete(effect);
    else effect.root.position.copy(pos);
  };

  dispose(): void {
    this.shots.dispose();
    this.ruins.splice(0).forEach(release);
    this.followers.clear();
  }
}
