// The rules of the creation screen that need no page: the order of the races, what is left to spread, the radar.
import { translate } from "../../../core/text";
import { type StatKey, StatKeys } from "../../rules/characters/characters";
import type { RaceCode } from "../../rules/characters/races";
import type { CreationRule } from "../../rules/characters/start-stats";

/** The order in which the races are browsed; after the last comes the first. */
export const createRaceOrder: readonly RaceCode[] = [
  "wlf",
  "bsn",
  "pnd",
  "whl",
  "cat",
  "chm",
  "rab",
  "mol",
  "mnk",
  "shp",
  "pgn",
  "bat",
];

export function raceBeside(race: RaceCode, step: 1 | -1): RaceCode {
  const count = createRaceOrder.length;
  return createRaceOrder[(createRaceOrder.indexOf(race) + step + count) % count] ?? race;
}

/** How far the spread is, in words. */
export function createPointsText({ mode, points, min, max }: CreationRule, up: number, down: number): string {
  if (mode === "add") {
    const n = points - up;
    return n > 0
      ? translate("เหลือ {n} แต้ม จัดสรรให้ครบก่อนสร้าง (ช่วง {min}-{max})", { n, min, max })
      : translate("จัดสรรครบ {n} แต้มแล้ว", { n: points });
  }
  if (up > down) return translate("ต้องลดค่าอื่นอีก {n} แต้ม", { n: up - down });
  if (down > up) return translate("เหลือ {n} แต้ม ใส่ให้ค่าที่ต้องการ", { n: down - up });
  return translate("ย้ายได้ {n} แต้ม: ลดค่าหนึ่ง เพิ่มอีกค่า (ย้ายแล้ว {up}/{n})", { n: points, up });
}

/** Why a spread that isn't valid can't be used. */
export function spreadRefusal({ mode, points }: CreationRule, up: number, down: number): string {
  if (mode === "add") return translate("ยังเหลือ {n} แต้ม จัดสรรให้ครบก่อนสร้าง", { n: points - up });
  if (up > down) return translate("ต้องลดค่าอื่นอีก {n} แต้มก่อนสร้าง", { n: up - down });
  return translate("ยังเหลือ {n} แต้ม ใส่ให้ค่าที่ต้องการก่อนสร้าง", { n: down - up });
}

// The radar ---------------------------------------------------------------------------------------------------

/** Clockwise, from straight up. */
export const radarAxes: readonly StatKey[] = ["atk", "lck", "tal", "cha", "mag", "vit", "agi", "def"];
const radarCentre = 110;
export const radarRadius = 83;
const fullStat = 12;
const leastShare = 0.08;

/** A point on an axis, in units of the radar's picture. */
export function radarPoint(axis: number, radius: number): { x: number; y: number } {
  const angle = (axis / radarAxes.length) * 2 * Math.PI - Math.PI / 2;
  return { x: radarCentre + radius * Math.cos(angle), y: radarCentre + radius * Math.sin(angle) };
}

/** The corners of the polygon for eight stats in the order of the stat keys. */
export const radarPolygon = (stats: readonly number[]): string =>
  radarAxes
    .map((key, axis) => {
      const value = stats[StatKeys.indexOf(key)] ?? 0;
      const { x, y } = radarPoint(axis, radarRadius * Math.min(1, Math.max(leastShare, value / fullStat)));
      return `${x.toFixed(1)},${y.toFixed(1)}`;
    })
    .join(" ");
