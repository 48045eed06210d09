// Writes a clip from a function that says how the parts of a model stand at each moment.
import type { GlbClip, GlbTrack } from "./glb";
import { turnToQuaternion, type Vec3 } from "./mesh";

export interface PartPose {
  /** Degrees, as in `place`. */
  turn?: Vec3;
  /** Metres from where the part rests. */
  move?: Vec3;
  scale?: Vec3;
}

interface ClipOptions {
  /** "<model>|<clip>". */
  name: string;
  /** Seconds. */
  length: number;
  /** How many moments are kept; a swing to and fro needs about 8. */
  keys?: number;
  /** Where the parts rest below their parents; only those that `move` must be here. */
  rest?: Readonly<Record<string, Vec3>>;
  /** The parts at a part (0 to 1) of the length; always the same parts. */
  pose: (at: number) => Record<string, PartPose>;
  extras?: Record<string, unknown>;
}

export function sampleClip({ name, length, keys = 8, rest = {}, pose, extras }: ClipOptions): GlbClip {
  const times = Array.from({ length: keys + 1 }, (_, i) => Math.round((i / keys) * length * 1e4) / 1e4);
  const poses = times.map((_, i) => pose(i / keys));
  const tracks: GlbTrack[] = [];
  for (const [node, first] of Object.entries(poses[0] ?? {})) {
    const all = poses.map((parts) => parts[node] ?? {});
    if (first.turn)
      tracks.push({
        node,
        path: "rotation",
        times,
        values: all.flatMap(({ turn }) => turnToQuaternion(turn).toArray()),
      });
    if (first.move) {
      const [x, y, z] = rest[node] ?? [0, 0, 0];
      const values = all.flatMap(({ move = [0, 0, 0] }) => [x + move[0], y + move[1], z + move[2]]);
      tracks.push({ node, path: "translation", times, values });
    }
    if (first.scale)
      tracks.push({ node, path: "scale", times, values: all.flatMap(({ scale = [1, 1, 1] }) => [...scale]) });
  }
  return { name, tracks, ...(extras && { extras }) };
}

/** A swing between -1 and 1, `turns` times in the whole clip. */
export const swing = (at: number, turns = 1, from = 0): number => Math.sin((at * turns + from) * Math.PI * 2);
