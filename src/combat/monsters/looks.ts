// What is changed about a monster's picture: its name tag, the flash of a hit, fading and hiding.
import { Color, type Material, type Mesh, type Object3D } from "three";
import { Settings } from "../../core/settings";
import { looksLike } from "../../world/body/crowd";
import { ViewedModel } from "../../world/body/viewed-model";
import type { Lifetime } from "../../world/engine/lifetime";
import { cloneMaterial } from "../../world/fx/materials";
import { monsterDisplayName } from "../../world/labels/monster-names";
import { makeNametag } from "../../world/labels/nametags";
import { isMesh } from "../../world/scene/node-kinds";
import { disposeObjectTree, materialsOf } from "../../world/scene/scene";
import { fuseSeconds } from "./movers/pipe";
import type { MonsterRecord } from "./record";
import { topOf } from "./sizes";

const flashColour = new Color(0.6, 0.1, 0.1);
const flashSeconds = 0.12;
const fadedOpacity = 0.25;

/** A material as it was before anything here changed it. */
interface Original {
  /** What it is a copy of, as long as nothing but flashes has changed it. */
  shared: Material | null;
  readonly emissive: Color;
  opacity: number | null;
  transparent: boolean;
}

interface Looks {
  /** The model's own, without the effects that come to hang on it. */
  readonly meshes: readonly Mesh[];
  readonly copies: Map<Material, Original>;
  /** Ends the flash that shows. */
  endFlash: (() => void) | null;
  /** What hiding has switched off. */
  hidden: Object3D[] | null;
}

const looks = new WeakMap<Object3D, Looks>();

export function looksOf({ root }: Pick<MonsterRecord, "root">): Looks {
  let known = looks.get(root);
  if (!known) {
    const meshes: Mesh[] = [];
    root.traverse((node) => isMesh(node) && meshes.push(node));
    known = { meshes, copies: new Map(), endFlash: null, hidden: null };
    looks.set(root, known);
  }
  return known;
}

function copyMaterial({ copies }: Looks, mesh: Mesh): void {
  const own = (shared: Material): Material => {
    // The look of a status lies over the monster's own material, and goes again.
    if (copies.has(shared) || shared.userData["statusLook"]) return shared;
    const copy = cloneMaterial(shared);
    copies.set(copy, { shared, emissive: new Color(), opacity: null, transparent: copy.transparent });
    return copy;
  };
  mesh.material = Array.isArray(mesh.material) ? mesh.material.map(own) : own(mesh.material);
}

/** Gives a mesh a material that no other monster shares, to be changed at will; it is freed with the monster. */
export function ownMaterial(monster: Pick<MonsterRecord, "root">, mesh: Mesh): void {
  const known = looksOf(monster);
  copyMaterial(known, mesh);
  for (const material of materialsOf(mesh)) {
    const original = known.copies.get(material);
    if (original) original.shared = null;
    looksLike(material, null);
  }
}

function ownMaterials(monster: MonsterRecord): Looks {
  const known = looksOf(monster);
  for (const mesh of known.meshes) ownMaterial(monster, mesh);
  return known;
}

const glowOf = (material: Material): Color | undefined => (material as { emissive?: Color }).emissive;

const redLooks = new WeakMap<Material, Material>();

/** A shared material as it looks in a flash, so that all who are hit together are drawn together. */
function redLook(shared: Material): Material {
  let red = redLooks.get(shared);
  if (!red) {
    red = cloneMaterial(shared);
    red.userData["keepsGlow"] = true;
    glowOf(red)?.copy(flashColour);
    redLooks.set(shared, red);
  }
  return red;
}

export function flash(life: Lifetime, monster: MonsterRecord): void {
  const known = looksOf(monster);
  for (const mesh of known.meshes) copyMaterial(known, mesh);
  known.endFlash?.();
  known.copies.forEach(({ emissive, shared }, material) => {
    const glow = glowOf(material);
    if (!glow) return;
    emissive.copy(glow);
    glow.copy(flashColour);
    looksLike(material, shared && redLook(shared));
  });
  // A summon outlives the stage, and must not stay red.
  const end = life.own(() => {
    callOff();
    known.copies.forEach(({ emissive, shared }, material) => {
      const glow = glowOf(material);
      if (glow?.equals(flashColour)) glow.copy(emissive);
      looksLike(material, shared);
    });
  });
  const callOff = life.later(flashSeconds, end);
  known.endFlash = end;
}

export function setFaded(monster: MonsterRecord, faded: boolean): void {
  (faded ? ownMaterials(monster) : looksOf(monster)).copies.forEach((original, material) => {
    if (faded === (original.opacity !== null)) return;
    if (faded) original.transparent = material.transparent;
    const opacity = original.opacity ?? material.opacity;
    original.opacity = faded ? opacity : null;
    material.opacity = faded ? fadedOpacity * opacity : opacity;
    material.transparent = faded || original.transparent;
    material.needsUpdate = true;
  });
}

/** Shows or hides the model and what hangs on it. A part that was off stays off, and a hidden monster hidden. */
export function seen(monster: MonsterRecord, visible: boolean): void {
  const known = looksOf(monster);
  if (visible && !monster.hidden) {
    for (const node of known.hidden ?? []) node.visible = true;
    known.hidden = null;
  } else if (!visible && !known.hidden) {
    const { root, bar } = monster;
    // A viewed model switches its own group on and off.
    const viewed = root instanceof ViewedModel ? root.model : null;
    known.hidden = [...root.children, ...(viewed?.children ?? [])].filter(
      (node) => node.visible && node !== bar && node !== viewed,
    );
    for (const node of known.hidden) node.visible = false;
  }
}

export function setHidden(monster: MonsterRecord, hidden: boolean): void {
  monster.hidden = hidden;
  seen(monster, !hidden);
  if (monster.bar) monster.bar.visible = !hidden && Settings.nameTags;
}

/** Makes the name tag, or draws it again when its text has changed. */
export function label(monster: MonsterRecord): void {
  if (monster.dead || monster.extern) return;
  const hasFuse = monster.fuseAt !== undefined;
  const name = hasFuse
    ? `${monster.name}  ${Math.max(0, monster.fuseShown ?? fuseSeconds)}`
    : monsterDisplayName(monster.name);
  const level = hasFuse ? null : monster.stats.lv;
  if (monster.bar) {
    const { tag, set } = monster.bar.userData;
    if (tag.o.name !== name || tag.o.level !== level) set({ name, level });
    return;
  }
  monster.bar = makeNametag({ name, level, monster: true, enemy: !monster.ally });
  monster.bar.position.y = Math.max(1.2, topOf(monster)) + 0.2;
  monster.root.add(monster.bar);
}

export function markEnemy({ bar }: MonsterRecord, enemy: boolean): void {
  if (bar && bar.userData.tag.o.enemy !== enemy) bar.userData.set({ enemy });
}

/** Takes the model out of the scene, and frees what it doesn't share with others of its kind. */
export function release({ root, steam }: Pick<MonsterRecord, "root" | "steam">): void {
  root.removeFromParent();
  disposeObjectTree(root);
  steam?.material.dispose();
  for (const material of looks.get(root)?.copies.keys() ?? []) material.dispose();
  looks.delete(root);
}
