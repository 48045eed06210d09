// What the collector, the pet shop and the crafting stations ask for a product.
import { clamp } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import type { RecipeTable } from "../static-data";

export type Material = readonly [code: string, qty: number];

const materialsOf = (
  table: RecipeTable | undefined,
  key: string,
  least: number,
  most: number,
  times = 1,
): Material[] =>
  (ownValue(table ?? {}, key) ?? []).map(([code, qty]) => [
    code,
    clamp(Math.floor(qty * times), least, most),
  ]);

export const craftMaterials = (table: RecipeTable | undefined, product: string): Material[] =>
  materialsOf(table, product, 0, 12);

export const tradeMaterials = (table: RecipeTable | undefined, product: string): Material[] =>
  materialsOf(table, product, 1, 99);

export const highestPetLevel = 9;

export interface Training {
  readonly level: number;
  /** The same pet, one level higher. */
  readonly next: string;
  readonly materials: readonly Material[];
}

/** Null for what is no pet, can't be trained, or has learnt everything. */
export function trainingOf(table: RecipeTable | undefined, pet: string): Training | null {
  const [, base = "", digit] = /^(p_[a-z]{3})(\d)$/.exec(pet) ?? [];
  const level = Number(digit);
  const materials = materialsOf(table, base, 1, 99, level);
  return materials.length > 0 && level < highestPetLevel
    ? { level, next: `${base}${level + 1}`, materials }
    : null;
}
