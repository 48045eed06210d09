// What becomes of the rabbit's gun in two skills, on his own page and on the others': it is doubled, or put away.
import type { Object3D } from "three";
import type { Undo } from "../../../core/scope";
import { weaponNodes } from "../../../world/heroes/hero-wear";
import type { HeroModel } from "../../../world/heroes/heroes";
import type { RemoteSkillVisual } from "../../hero-api";

/** Seconds into the motion. */
export const weaponChangesAt = 0.2;

export function drawSecondGun({ root, leftHand }: HeroModel): Undo {
  const copy = weaponNodes(root)[0]?.clone();
  if (!copy || !leftHand) return () => {};
  // It must not be taken for a part of his real weapon.
  copy.userData = {};
  copy.position.set(0, 0, 0);
  copy.quaternion.identity();
  leftHand.add(copy);
  return () => void copy.removeFromParent();
}

export function putGunAway({ root }: HeroModel): Undo {
  const hidden: Object3D[] = [];
  for (const weapon of weaponNodes(root))
    weapon.traverseVisible((node) => "isMesh" in node && hidden.push(node));
  const show = (visible: boolean): void => {
    for (const mesh of hidden) mesh.visible = visible;
  };
  show(false);
  return () => show(true);
}

const changes = new Map([
  ["tenShot", drawSecondGun],
  ["backpack", putGunAway],
]);

export const rabbitRemoteVisuals: RemoteSkillVisual = (avatar, anim, alive, every) => {
  const change = changes.get(anim);
  if (!change) return;
  let age = 0;
  let undo: Undo | undefined;
  every((dt) => {
    if (!alive()) {
      undo?.();
      return false;
    }
    age += dt;
    if (age >= weaponChangesAt) undo ??= change(avatar);
    return true;
  });
};
