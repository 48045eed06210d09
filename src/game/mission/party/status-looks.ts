// Feeds the looks and bubbles of statuses with every body that has some: the hero, the other players, the monsters.
import type { Object3D, Vector3 } from "three";
import type { Mate, MonsterRecord, PlayerVitals } from "../../../combat/bodies";
import type { BuffRuntime } from "../../../combat/buffs/types";
import { looksOf, ownMaterial } from "../../../combat/monsters/looks";
import type { MonsterWorld } from "../../../combat/monsters/types";
import type { ShownStatus } from "../../../combat/relay/status-sync";
import { bodySizeOf } from "../../../combat/rules/body-sizes";
import {
  type BubbleAnchor,
  type BubbleBody,
  bubblingStatuses,
  type StatusBubbles,
  type TimedStatus,
} from "../../../combat/view/bubbles";
import type { StatusVisuals } from "../../../combat/view/status-visuals";
import { pageSeconds } from "../../../core/clock";
import type { PlayerController } from "../../../world/player/controller";
import type { MonsterStatuses } from "../fight/monster-statuses";
import type { PhaseView } from "../views";

export interface StatusLooksOptions {
  readonly visuals: StatusVisuals;
  readonly bubbles: StatusBubbles;
  readonly phase: Pick<PhaseView, "finished">;
  readonly player: Pick<PlayerController, "avatar" | "pos">;
  readonly me: Pick<PlayerVitals, "ko" | "hp">;
  readonly mates: ReadonlyMap<number, Mate>;
  readonly buffs: Pick<BuffRuntime, "live" | "changes" | "summons">;
  readonly statuses: MonsterStatuses;
  getMonsters(): MonsterWorld | null;
}

/** Seconds for which the list of those who bubble is kept. */
const listBeat = 0.2;

const above = (pos: Readonly<Vector3>, height: number) => (): Vector3 => pos.clone().setY(pos.y + height);
const centreOf = (race: string): number => bodySizeOf(race)?.centre ?? 0.9;

export class StatusLooks {
  /** What the hero and the monsters were last shown for. */
  private readonly shown = { changes: -1, dead: false, root: null as Object3D | null, monsterChanges: -1 };
  private readonly mates = new Map<
    Mate,
    { readonly root: Object3D; readonly statuses: readonly ShownStatus[] }
  >();
  private readonly monsters = new Set<MonsterRecord>();
  private readonly anchors = new WeakMap<MonsterRecord, BubbleAnchor>();
  private bubbling: readonly BubbleBody[] = [];
  private listedAt = Number.NEGATIVE_INFINITY;

  constructor(private readonly options: StatusLooksOptions) {}

  showMate(mate: Mate, statuses: readonly ShownStatus[]): void {
    if (!mate.avatar) return;
    const { root, race } = mate.avatar;
    this.options.visuals.sync({ key: `p${mate.actor}`, root, race }, statuses);
    this.mates.set(mate, { root, statuses });
  }

  update(): void {
    this.showHero();
    this.mates.forEach(this.followMate);
    this.monsters.forEach(this.followMonster);
    this.showMonsters();
    if (this.options.phase.finished) return;
    const now = pageSeconds();
    if (now - this.listedAt >= listBeat) {
      this.listedAt = now;
      this.bubbling = this.listBubbling(now);
    }
    this.options.bubbles.tick(this.bubbling, now);
  }

  private showHero(): void {
    const { buffs, me, player, visuals } = this.options;
    const { root, race } = player.avatar;
    const { shown } = this;
    if (shown.changes === buffs.changes && shown.dead === me.ko && shown.root === root) return;
    visuals.sync({ key: "me", root, race }, me.ko ? [] : buffs.live());
    shown.changes = buffs.changes;
    shown.dead = me.ko;
    shown.root = root;
  }

  /** His looks go when he does, and move over when he gets another body. */
  private readonly followMate = (
    { root, statuses }: { root: Object3D; statuses: readonly ShownStatus[] },
    mate: Mate,
  ): void => {
    const { mates, visuals } = this.options;
    if (mates.get(mate.actor) !== mate) {
      visuals.clear(`p${mate.actor}`);
      this.mates.delete(mate);
    } else if (mate.avatar?.root !== root) this.showMate(mate, statuses);
  };

  private readonly followMonster = (monster: MonsterRecord): void => {
    if (!monster.dead && this.options.getMonsters()?.byActor.get(monster.nr) === monster) return;
    this.options.visuals.clear(`m${monster.nr}`);
    this.monsters.delete(monster);
  };

  private showMonsters(): void {
    const { statuses, visuals, getMonsters } = this.options;
    const changes = statuses.changes + statuses.heard.changes;
    if (changes === this.shown.monsterChanges) return;
    this.shown.monsterChanges = changes;
    for (const nr of [...statuses.all().map(({ m }) => m.nr), ...statuses.heard.byMonster.keys()]) {
      const monster = getMonsters()?.byActor.get(nr);
      if (!monster || monster.dead || this.monsters.has(monster)) continue;
      this.monsters.add(monster);
      // A look lies over the materials that a hit will flash, so those must be the monster's own by then.
      for (const mesh of looksOf(monster).meshes) ownMaterial(monster, mesh);
    }
    for (const monster of this.monsters) {
      const levels = Array.from(statuses.levels(monster), ([name, lv]) => ({ name, lv }));
      visuals.sync({ key: `m${monster.nr}`, root: monster.root }, levels);
    }
  }

  private listBubbling(now: number): BubbleBody[] {
    const { player, me, mates, buffs, getMonsters } = this.options;
    const bubbles = ({ name, until }: TimedStatus): boolean => until > now && bubblingStatuses.has(name);
    const bodies = [...buffs.summons.ghostLooks()];
    if (buffs.live().some(bubbles)) {
      const { avatar, pos } = player;
      bodies.push({
        key: "me",
        avatar,
        own: true,
        alive: !me.ko && me.hp > 0,
        statuses: buffs.live(),
        center: above(pos, centreOf(avatar.race)),
      });
    }
    for (const { actor, avatar, pos, ko, vitals, statuses } of mates.values()) {
      if (!avatar || !statuses?.some(bubbles)) continue;
      bodies.push({
        key: `p${actor}`,
        avatar,
        own: false,
        alive: !ko && (vitals?.hp ?? 1) > 0,
        statuses,
        center: above(pos, centreOf(avatar.race)),
      });
    }
    const monsters = getMonsters();
    monsters?.byActor.forEach((monster) => {
      if (
        monster.dead ||
        !(this.monsters.has(monster) || monster.charm || (monster.fx.sleepUntil ?? 0) > now)
      )
        return;
      const statuses = this.statusesOn(monster).filter(bubbles);
      if (statuses.length === 0) return;
      const avatar = this.anchors.get(monster) ?? {
        root: monster.root,
        height: monsters.bodyHeight(monster),
      };
      this.anchors.set(monster, avatar);
      bodies.push({
        key: `m${monster.nr}`,
        avatar,
        own: false,
        alive: monster.hp > 0,
        statuses,
        center: above(monster.pos, avatar.height / 2),
      });
    });
    return bodies;
  }

  /** One for each name, with its latest end. */
  private statusesOn(monster: MonsterRecord): TimedStatus[] {
    const { statuses } = this.options;
    const marked = [
      { name: "sleep", until: monster.fx.sleepUntil ?? 0 },
      { name: "charm", until: monster.charm?.until ?? 0 },
    ];
    const all = [
      ...statuses.entriesOf(monster),
      ...statuses.heard.on(monster.nr),
      ...(monster.extern ? [] : marked),
    ];
    return [
      ...new Map(all.sort((a, b) => a.until - b.until).map((status) => [status.name, status])).values(),
    ];
  }
}
