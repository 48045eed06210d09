// The effects of fields and seals, the player's own and those of the others. Each answers how it is taken away.
import { Group, type Object3D, type Vector3 } from "three";
import type { Undo } from "../../core/scope";
import { endEffect, keepEffect } from "../../world/fx/end-effect";
import type { EffectsManager } from "../../world/fx/manager";
import { contentAnglesToQuat } from "../../world/space";
import type { SealColour } from "../buffs/payloads";
import type { FieldSpec } from "../buffs/types";

export interface Ground {
  readonly scene: Object3D;
  readonly effects: Pick<EffectsManager, "spawn" | "attach"> | null;
}

export function showField(
  { scene, effects }: Ground,
  { rc, name, scale = 1, rot }: NonNullable<FieldSpec["fx"]>,
  at: Readonly<Vector3>,
): Undo {
  const node = new Group();
  node.position.copy(at);
  node.scale.setScalar(scale);
  if (rot) contentAnglesToQuat(...rot, node.quaternion);
  scene.add(node);
  const effect = effects?.attach(rc, name, node);
  return () => {
    endEffect(effect);
    node.removeFromParent();
  };
}

export const sealEffectName = (colour: SealColour): string => (colour === "r" ? "redSeal" : "blueSeal");

/** A seal, or the figure that three of them make. */
export function showSeal({ effects }: Ground, name: string, at: Readonly<Vector3>): Undo {
  const effect = effects?.spawn("shp", name, at);
  keepEffect(effect);
  return () => endEffect(effect);
}
