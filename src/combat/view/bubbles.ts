// Pops bubbles over the heads of those who sleep, panic, blush or are charmed, when it begins and then in a rhythm.
import type { Object3D, Vector3 } from "three";
import { MathUtils } from "three";
import type { EffectsManager } from "../../world/fx/manager";

export interface BubbleAnchor {
  readonly root: Object3D;
  readonly height: number;
}

export interface TimedStatus {
  readonly name: string;
  readonly until: number;
}

export interface BubbleBody {
  readonly key: string;
  readonly avatar: BubbleAnchor;
  /** The local player. */
  readonly own: boolean;
  readonly alive: boolean;
  readonly statuses: readonly TimedStatus[];
  center(): Vector3;
}

export interface BubbleOptions {
  readonly effects: Pick<EffectsManager, "spawn">;
  bubble(avatar: BubbleAnchor, name: string): void;
}

interface Memory {
  checkedAt: number;
  /** When it was listed last, and the end of each status then. */
  seenAt: number;
  readonly ends: Map<string, number>;
}

// biome-ignore format: a list of pairs
const startBubbles = new Map([["sleep", "zzz"], ["nightmare", "panic"], ["shame", "blush"], ["disarm", "disarm"]]);
// biome-ignore format: a list of pairs
const repeatBubbles = new Map([["sleep", "zzz"], ["tent", "zzz"], ["disarm", "disarm"]]);

/** Bodies without one of these need not be listed. */
export const bubblingStatuses: ReadonlySet<string> = new Set([
  ...startBubbles.keys(),
  ...repeatBubbles.keys(),
  "charm",
  "illuminate",
]);

const beat = 0.5;
const isAt = (count: number, place: number, of: number): boolean =>
  MathUtils.euclideanModulo(Math.floor(count), of) === place;

export class StatusBubbles {
  private readonly memories = new Map<string, Memory>();

  constructor(private readonly options: BubbleOptions) {}

  tick(bodies: readonly BubbleBody[], now: number): void {
    for (const body of bodies) {
      const memory = this.memories.get(body.key) ?? {
        checkedAt: Number.NEGATIVE_INFINITY,
        seenAt: now,
        ends: new Map(),
      };
      this.memories.set(body.key, memory);
      memory.seenAt = now;
      for (const status of body.statuses) if (status.until > now) this.start(body, status, memory);
      if (now - beat < memory.checkedAt) continue;
      memory.checkedAt = now;
      for (const status of body.statuses) if (status.until > now) this.repeat(body, status, now);
    }
    if (this.memories.size > bodies.length)
      for (const [key, { seenAt }] of this.memories) if (seenAt !== now) this.memories.delete(key);
  }

  /** A status that is only refreshed, or whose end was heard a little differently, does not begin again. */
  private start({ avatar, alive }: BubbleBody, { name, until }: TimedStatus, { ends }: Memory): void {
    const bubble = startBubbles.get(name);
    const known = ends.get(name) ?? Number.NEGATIVE_INFINITY;
    if (bubble && alive && until > known + beat) this.options.bubble(avatar, bubble);
    if (until > known) ends.set(name, until);
  }

  private repeat(body: BubbleBody, { name, until }: TimedStatus, now: number): void {
    const { bubble, effects } = this.options;
    const left = until - now;
    const repeated = repeatBubbles.get(name);
    if (repeated && isAt(2 * now, 3, 6)) bubble(body.avatar, repeated);
    if (name === "charm" && isAt(left, 3, 6)) bubble(body.avatar, "heart");
    if (name === "nightmare" && isAt(2 * left, 3, 4)) bubble(body.avatar, "panic");
    // The local player's own regeneration shows it.
    if (name === "illuminate" && body.alive && !body.own && isAt(2 * left, 0, 6))
      void effects.spawn("shp", "illuminate_hit", body.center());
  }
}
