// How large a monster is. Skills, walkers and scripts each have a measure of their own.
import { Box3, type Object3D, Vector3 } from "three";
import { loadOptionalTable } from "../../core/assets/load-table";
import { clamp } from "../../core/numbers";
import { mapOf, numberOr, type Outside } from "../../core/read";
import { isSkinned } from "../../world/scene/node-kinds";
import type { BodySize } from "../arena/body-size";
import type { MonsterRecord } from "./record";

type Sizes = Required<Pick<MonsterRecord, "bodyR" | "bodyH" | "radius" | "height" | "top">>;

let bodyRadii: ReadonlyMap<string, number> = new Map();
const readRadii = (file: Outside) => mapOf(file, (radius) => numberOr(radius));

export async function loadBodyRadii(assets: string): Promise<void> {
  bodyRadii = await loadOptionalTable("data/monsterBodies.json", readRadii, assets);
}

/** What skills add to their reach: only large monsters have any. */
export const bodyRadius = (monster: MonsterRecord): number => bodyRadii.get(monster.name) ?? 0;

const box = new Box3();
const extent = new Vector3();

/** Goes through every vertex, so it is done once a model. */
export function measure(node: Object3D, baseHeight = 0): Sizes {
  node.updateWorldMatrix(true, true);
  // Only this brings a skin in line with its bones; else its scale counts twice.
  node.traverse((part) => isSkinned(part) && part.updateMatrixWorld());
  box.setFromObject(node, true).getSize(extent);
  if (box.isEmpty() || !Number.isFinite(extent.y))
    return { bodyR: 0.4, bodyH: 2, radius: 0.5, height: 1.8, top: 0 };
  const top = box.max.y - baseHeight;
  return {
    bodyR: clamp(0.35 * Math.max(extent.x, extent.z), 0.4, 3),
    bodyH: extent.y > 0 ? extent.y : 2,
    radius: clamp(Math.min(extent.x, extent.z) / 2, 0.3, 6),
    height: Math.max(0.5, top),
    top,
  };
}

/** A summon is measured when somebody first asks. What its owner has set stays. */
function measured(monster: MonsterRecord, key: keyof Sizes): number {
  const sizes = measure(monster.root, monster.root.position.y);
  for (const name of Object.keys(sizes) as (keyof Sizes)[]) monster[name] ??= sizes[name];
  return sizes[key];
}

/** For blocking and knock-back. */
export const footR = (monster: MonsterRecord): number => monster.bodyR ?? measured(monster, "bodyR");
export const bodyHeight = (monster: MonsterRecord): number => monster.bodyH ?? measured(monster, "bodyH");
export const topOf = (monster: MonsterRecord): number => monster.top ?? measured(monster, "top");

/** As scripts and the strikes of other monsters see it. */
export const scriptRadius = (monster: MonsterRecord): number => monster.radius ?? measured(monster, "radius");
export const scriptHeight = (monster: MonsterRecord): number => monster.height ?? measured(monster, "height");

/** It is measured only for who asks. */
class MonsterSize implements BodySize {
  constructor(private readonly monster: MonsterRecord) {}

  get margin(): number {
    return bodyRadius(this.monster);
  }

  get girth(): number {
    return bodyRadii.get(this.monster.name) ?? footR(this.monster);
  }

  get height(): number {
    return bodyHeight(this.monster);
  }
}

/** Each shot asks for all monsters in every frame, so each has one for good. */
const sizes = new WeakMap<MonsterRecord, MonsterSize>();

/** As skills see it. */
export function sizeOf(monster: MonsterRecord): BodySize {
  let size = sizes.get(monster);
  if (!size) {
    size = new MonsterSize(monster);
    sizes.set(monster, size);
  }
  return size;
}
