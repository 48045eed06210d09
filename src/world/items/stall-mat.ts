// The rug under a player who keeps a stall, and the pose in which he sits on it.
import { Object3D, type Scene, type Vector3 } from "three";
import { clamp } from "../../core/numbers";
import type { Undo } from "../../core/scope";
import { endEffect, keepEffect } from "../fx/end-effect";
import type { EffectsManager } from "../fx/manager";
import type { SkillTimeline } from "../timelines/timelines";

export const stallTimeline: SkillTimeline = { dur: 0, open: true, clips: [[0, "mall1", 0.2, 2, 1]] };
/** Seconds for which the pose is held. */
export const stallHold = 600;
/** Sent like an emote when a stall is packed up. One that opens is told by its skill's number. */
export const stallClosed = 349;

/** The hundreds of the keeper's skin choose the rug. The result takes it away. */
export function placeStallMat(
  effects: Pick<EffectsManager, "attach">,
  scene: Scene,
  position: Readonly<Vector3>,
  yaw: number,
  skin = 100,
): Undo {
  const holder = new Object3D();
  holder.position.copy(position);
  // Effects face the other way than heroes.
  holder.rotation.y = yaw + Math.PI;
  scene.add(holder);
  const mat = effects.attach("rab", `mall${clamp(Math.floor(skin / 100), 1, 5)}`, holder);
  keepEffect(mat);
  return () => {
    endEffect(mat);
    holder.removeFromParent();
  };
}
