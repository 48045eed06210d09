// What each status looks like on a body: effects/statusfx.json, completed by the looks that the page knows by itself.
import { loadTableIfThere } from "../../core/assets/load-table";
import { type Outside, recordOr } from "../../core/read";
import type { Triple } from "../../world/fx/types";
import { aFlag, aListOf, aNumber, aRecordOf, aText, aTriple, either } from "../relay/records";
import { statusSet } from "../rules/status-sets";

/** A number, or a sum over radius, height and lv. */
type SizeValue = number | string;

interface EffectName {
  /** The effect set. */
  race: string;
  fx: string;
}

export interface StatusEffect extends EffectName {
  /** The status's level is appended to the name. */
  lv?: boolean;
  /** At the feet when absent. With mid, hup raises it by a share of the body's height. */
  at?: string;
  hup?: number;
  bone?: string;
  /** In the axes and degrees of the content. */
  off?: Triple;
  rot?: Triple;
  scale?: SizeValue;
  /** Shown once where the body stands; with world, without the body's turn. */
  once?: boolean;
  world?: boolean;
}

export interface StatusRing {
  n: number;
  /** Degrees from one to the next. */
  step: number;
  r?: SizeValue;
  fx: EffectName;
  /** Stands in for it in these missions. */
  giant?: EffectName & { codes: readonly number[] };
}

export interface StatusFxSpec {
  fx?: readonly StatusEffect[];
  ring?: StatusRing;
  stone?: boolean;
  alpha?: number;
  hide?: boolean;
  /** Added to the body's scale. */
  grow?: SizeValue;
  /** Red, green and blue; 0.86 keeps a channel as it is. */
  tint?: readonly SizeValue[];
  /** The scale of the weapons. */
  wep?: SizeValue;
}

export type StatusFxTable = ReadonlyMap<string, StatusFxSpec>;

const aSize = either(aNumber, aText);
const named = { race: aText, fx: aText };

// biome-ignore format: a line for each group
const aSpec = aRecordOf<StatusFxSpec>({
  stone: aFlag, alpha: aNumber, hide: aFlag, grow: aSize, tint: aListOf(aSize), wep: aSize,
  fx: aListOf(aRecordOf<StatusEffect>({
    ...named, lv: aFlag, at: aText, hup: aNumber, bone: aText, off: aTriple, rot: aTriple, scale: aSize,
    once: aFlag, world: aFlag,
  }, "race", "fx")),
  ring: aRecordOf<StatusRing>({
    n: aNumber, step: aNumber, r: aSize, fx: aRecordOf(named, "race", "fx"),
    giant: aRecordOf({ ...named, codes: aListOf(aNumber) }, "race", "fx", "codes"),
  }, "n", "step", "fx"),
});

export const readStatusFx = (file: Outside): StatusFxTable =>
  new Map(Object.entries(recordOr(file)).map(([name, spec]) => [name, aSpec(spec) ?? {}]));

export const loadStatusFx = (assets: string): Promise<StatusFxTable> =>
  loadTableIfThere("effects/statusfx.json", readStatusFx, assets);

/** Their effects stand in a body's place, or cover it, though the body itself may still be there. */
export const coveringStatuses = statusSet("earthForm", "tent", "snowMan", "snowBall", "nemesisLarva");

const statusAlpha = { invisible: 0.35, blend: 0.55 };

/** For the statuses that the file says nothing about. */
// biome-ignore format: one status a line
const defaultLooks: Readonly<Record<string, StatusFxSpec>> = {
  fireAvatar:   { fx: [{ race: "mnk", fx: "phoenixArmor" }], hide: true },
  earthForm:    { fx: [{ race: "mnk", fx: "gadinaArmor" }] },
  petrify:      { stone: true },
  nemesisLarva: { fx: [{ race: "status", fx: "nemesisLarva", scale: "clamp(height, 0.5, 3.0)" }], stone: true },
  coma:         { fx: [{ race: "status", fx: "coma", at: "mid" }] },
  inferno:      { fx: [{ race: "status", fx: "inferno_hit" }] },
  spiritOfWind: { fx: [{ race: "status", fx: "spiritOfWind" }] },
  flameOfReggu: { fx: [{ race: "status", fx: "flameOfReggu", once: true, world: true }] },
  plague:       { fx: [{ race: "status", fx: "plague", at: "mid", hup: 0.5 }] },
  groundLock: {
    ring: {
      n: 6, step: 60, r: "clamp(2 * radius, 0.5, 2.0) + 0.1", fx: { race: "mnk", fx: "groundLock" },
      giant: { codes: [306, 401, 933], race: "status", fx: "giantLock" },
    },
  },
};

const shrinking = "-(0.10000000149011612 * (lv))";

export function withBuiltInLooks(file: StatusFxTable): StatusFxTable {
  const table = new Map([...Object.entries(defaultLooks), ...file]);
  for (const [name, alpha] of Object.entries(statusAlpha)) table.set(name, { ...table.get(name), alpha });
  const reduce = table.get("reduce");
  if (reduce) table.set("reduce", { grow: shrinking, ...reduce });
  return table;
}
