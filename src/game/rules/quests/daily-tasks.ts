// The day's tasks as the server tells them, and what they are called.
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import { englishOn, refusalTexts, translate } from "../../../core/text";
import { itemName } from "../items/item-traits";
import type { MissionTable } from "../mission-table";
import type { ItemTable } from "../static-data";

export interface DailyTask {
  readonly slot: number;
  /** "kill", "deliver", "clear", "clears", "rank", "craft", "pvp" or "boss". */
  readonly kind: string;
  /** A monster's name, an item's code, or a rank from 0. */
  readonly target: string;
  /** 0 for none. */
  readonly mission: number;
  readonly need: number;
  done: number;
  claimed: boolean;
  readonly gil: number;
  readonly rp: number;
  readonly exp: number;
  readonly items: readonly (readonly [code: string, count: number])[];
}

export interface DailySet {
  /** Seconds from the telling to the next day. */
  readonly reset: number;
  /** Slots from this one on are those of bosses. */
  readonly daily: number;
  readonly day: string;
  /** How many tasks may still be changed today. */
  readonly swaps: number;
  readonly tasks: readonly DailyTask[];
}

export const dailySlots = 5;

const asText = (value: Outside): string => (typeof value === "number" ? String(value) : textOr(value));

function readTask(value: Outside): DailyTask {
  const task = recordOr(value);
  const number = (key: string): number => numberOr(task[key]);
  return {
    slot: number("slot"),
    kind: textOr(task["kind"]),
    target: asText(task["target"]),
    mission: number("mission"),
    need: number("need"),
    done: number("done"),
    claimed: Boolean(task["claimed"]),
    gil: number("gil"),
    rp: number("rp"),
    exp: number("exp"),
    items: listOr(task["items"])
      .map(listOr)
      .map(([code, count]) => [textOr(code), numberOr(count, 1)]),
  };
}

export function readDailySet(value: Outside): DailySet {
  const { reset, daily, day, swaps, tasks } = recordOr(value);
  return {
    reset: numberOr(reset),
    daily: numberOr(daily, dailySlots),
    day: asText(day),
    swaps: numberOr(swaps),
    tasks: listOr(tasks).map(readTask),
  };
}

/** Why a claim or a change is refused. */
export const DailyRefusal = {
  unfinished: -1,
  taken: -2,
  itemsMissing: -3,
  noSwapLeft: -4,
  noSuchTask: -5,
  fixed: -6,
  locked: -7,
  nothingElse: -8,
} as const;

export const dailyRefusalText = refusalTexts(DailyRefusal, {
  unfinished: "ยังทำไม่ครบ",
  taken: "รับรางวัลไปแล้ว",
  itemsMissing: "ของในกระเป๋ายังไม่ครบ",
  noSwapLeft: "วันนี้เปลี่ยนงานไปแล้ว",
  noSuchTask: "ไม่พบงานนี้",
  fixed: "งานที่ทำเสร็จหรือรับรางวัลแล้วเปลี่ยนไม่ได้",
  locked: "ไอเทมที่ต้องส่งถูกล็อกอยู่ ปลดล็อกก่อน",
  nothingElse: "ยังไม่มีงานอื่นให้เปลี่ยนในเลเวลนี้",
});

const rankLetters = ["S", "A", "B", "C", "D"];

export function taskMissionName(missions: MissionTable, code: number): string {
  const { name = "", name_en = "", name_th = "" } = missions.get(code) ?? {};
  return (englishOn && name_en) || name_th || name || translate("ภารกิจ {code}", { code });
}

// biome-ignore format: a kind a line
export function taskText({ kind, target, mission: code }: DailyTask, missions: MissionTable, items: ItemTable): string {
  const mission = taskMissionName(missions, code);
  switch (kind) {
    case "kill":    return translate("กำจัด {target}", { target });
    case "deliver": return translate("นำ {item} มาส่ง", { item: itemName(items, target) });
    case "clear":   return translate("เคลียร์ {mission}", { mission });
    case "clears":  return translate("เคลียร์ภารกิจใดก็ได้");
    case "rank":    return translate("เคลียร์ภารกิจด้วยแรงก์ {grade} ขึ้นไป", { grade: rankLetters[Number(target)] ?? target });
    case "craft":   return translate("หลอมไอเทมที่ร้านหลอม");
    case "pvp":     return translate("ลงแข่งภารกิจ PvP");
    case "boss":    return translate("ปราบบอส {mission}", { mission });
    default:        return kind;
  }
}

// biome-ignore format: a kind a line
export function taskPlace({ kind, mission: code }: DailyTask, missions: MissionTable): string {
  const mission = missions.get(code);
  const at = mission ? `${taskMissionName(missions, code)} (Lv.${mission.lv || "?"})` : "";
  switch (kind) {
    case "kill":    return at && translate("พบได้ที่ภารกิจ {at}", { at });
    case "deliver": return at && translate("ได้จากมอนสเตอร์ในภารกิจ {at}", { at });
    case "clear":
    case "boss":    return at && translate("ภารกิจ {code}", { code: at });
    case "rank":    return translate("แรงก์รวม (Total) ในหน้าผลภารกิจ");
    case "craft":   return translate("ร้านหลอมไอเทมในเมือง");
    case "pvp":     return translate("ภารกิจ PvP แพ้หรือชนะก็นับ");
    default:        return translate("ภารกิจ PvE ใดก็ได้");
  }
}
