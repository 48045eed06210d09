// What several bodies say or do alike.
import type { MoveRow, SkillTimeline } from "../../../world/timelines/timelines";

export const oneClip = (clip: string, dur: number, fade: number, move?: MoveRow[]): SkillTimeline => ({
  dur,
  clips: [[0, clip, fade, 1, 1]],
  move,
});

/** What is left of a blast so far from its centre: a fifth at its rim. */
export const falloff = (distance: number, radius: number): number => 1 - (0.8 * distance) / radius;
