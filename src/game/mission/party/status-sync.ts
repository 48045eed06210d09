// Tells the party the player's statuses, those he has on monsters, his seals and his fields; and hears theirs.
import type { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { BuffRuntime } from "../../../combat/buffs/types";
import {
  type DotDetails,
  type ShownStatus,
  type StatusListing,
  statusSyncEvent,
} from "../../../combat/relay/status-sync";
import type { PartyLine } from "../../../combat/relay/types";
import type { Ground } from "../../../combat/view/ground-effects";
import { pageSeconds } from "../../../core/clock";
import type { Scope } from "../../../core/scope";
import type { MonsterStatusEntry, MonsterStatuses } from "../fight/monster-statuses";
import type { CatchUp } from "./catch-up";
import { MateGround } from "./mate-ground";

export interface StatusSyncOptions extends Ground {
  readonly life: Scope;
  readonly line: PartyLine;
  readonly catchUp: Pick<CatchUp, "word">;
  readonly mates: ReadonlyMap<number, Mate>;
  readonly buffs: Pick<BuffRuntime, "live" | "changes" | "groundChanges" | "sealState">;
  readonly statuses: MonsterStatuses;
  isDead(): boolean;
  hasLook(status: string): boolean;
  onMateStatuses(mate: Mate, statuses: readonly ShownStatus[]): void;
}

/** What is listed is told again so often, for whoever has missed it. */
const repeatAfter = 5;

function detailsOf({ dmg, ko, every, k, raw, next }: MonsterStatusEntry): DotDetails | undefined {
  const dealsDamage = (every > 0 || Number.isFinite(next)) && (dmg > 0 || ko > 0);
  return dealsDamage ? { d: dmg, ko, e: every, k, r: raw ? 1 : 0 } : undefined;
}

export class StatusSync {
  private readonly ground: MateGround;
  /** What was sent last, without its times; and the count of changes at which that was last compared. */
  private signature = "";
  private lookedAt = -1;
  private wasDead = false;
  /** To the others a player with a new actor is somebody new. */
  private toldAs = 0;
  private repeatAt = Number.POSITIVE_INFINITY;

  constructor(private readonly options: StatusSyncOptions) {
    const { life, line, mates, statuses, catchUp, onMateStatuses } = options;
    this.ground = new MateGround(options);
    life.add(() => this.ground.clear());
    catchUp.word(() => this.forget(), life);
    line.on(
      statusSyncEvent,
      ({ actor, own, monsters, ground }) => {
        const mate = mates.get(actor);
        if (actor === line.myActor || !mate?.avatar) return;
        onMateStatuses(mate, own);
        statuses.heard.hear(actor, monsters, pageSeconds());
        this.ground.sync(actor, ground);
      },
      life,
    );
  }

  /** Where the other players have fields with that effect. */
  fieldsOf(group: string, effect: string): Vector3[] {
    return this.ground.placesOf(`${group}:${effect}`);
  }

  private forget(): void {
    this.signature = "";
    this.lookedAt = -1;
  }

  update(): void {
    const { buffs, statuses, mates, line, isDead } = this.options;
    this.ground.keepOnly(mates);
    const now = pageSeconds();
    const changes = buffs.changes + buffs.groundChanges + statuses.changes;
    const isDue = now > this.repeatAt;
    if (line.myActor !== this.toldAs) this.forget();
    this.toldAs = line.myActor;
    if (changes === this.lookedAt && isDead() === this.wasDead && !isDue) return;
    this.lookedAt = changes;
    this.wasDead = isDead();

    const listing = this.list(now);
    const { own, monsters, ground } = listing;
    const signature = JSON.stringify([own, monsters.map(({ nr, name, lv }) => [nr, name, lv]), ground]);
    if (signature === this.signature && !isDue) return;
    line.send(statusSyncEvent, listing);
    this.signature = signature;
    const listsAny = own.length + monsters.length + ground.s.length + ground.f.length > 0;
    this.repeatAt = listsAny ? now + repeatAfter : Number.POSITIVE_INFINITY;
  }

  private list(now: number): StatusListing {
    const { buffs, statuses, isDead, hasLook } = this.options;
    return {
      own: (isDead() ? [] : buffs.live())
        .filter(({ name }) => hasLook(name))
        .map(({ name, lv = 1 }) => ({ name, lv })),
      monsters: statuses
        .all()
        .filter(({ m, from }) => from === null && !m.dead)
        .map((entry) => ({
          nr: entry.m.nr,
          name: entry.name,
          lv: entry.lv,
          left: entry.until - now,
          details: detailsOf(entry),
        }))
        .filter(({ name, details }) => details || hasLook(name)),
      ground: buffs.sealState(),
    };
  }
}
