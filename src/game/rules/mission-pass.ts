// The instant-clear pass as the server tells of it: what is left of it, what a use would bring, and what one has.
import { listOr, mapOf, numberOr, numbersOr, type Outside, recordOr, textOr } from "../../core/read";
import { refusalTexts } from "../../core/text";

// biome-ignore format: one line
export const passRefusals = {
  off: -1, notInTown: -2, neverWon: -3, noPass: -4, excluded: -5, day: -6, mission: -7, level: -8, week: -9,
  waiting: -10,
} as const;

const errorText = refusalTexts(passRefusals, {
  off: "ใบผ่านด่านปิดอยู่",
  notInTown: "ใช้ได้เฉพาะในเมือง",
  neverWon: "ต้องเคยผ่านภารกิจนี้ก่อน",
  noPass: "ไม่มีใบผ่านด่านในกระเป๋า",
  excluded: "ภารกิจนี้ใช้ใบผ่านด่านไม่ได้",
  day: "วันนี้ใช้ใบผ่านด่านครบแล้ว",
  mission: "วันนี้ใช้กับภารกิจนี้ครบแล้ว",
  level: "เลเวลไม่ถึงภารกิจนี้",
  week: "สัปดาห์นี้ใช้ใบผ่านด่านครบแล้ว",
  waiting: "ผลของใบผ่านด่านครั้งก่อนยังรออยู่ เก็บของรางวัลหรือปิดหน้านั้นก่อน",
});

export const passErrorText = (ret: number): string => errorText(ret, "ใช้ใบผ่านด่านไม่ได้");

function numbersIn<Name extends string>(value: Outside, ...names: Name[]): Record<Name, number> {
  const record = recordOr(value);
  return Object.fromEntries(names.map((name) => [name, numberOr(record[name])])) as Record<Name, number>;
}

export type PassState = NonNullable<ReturnType<typeof readPassState>>;
export type PassPreview = NonNullable<ReturnType<typeof readPassPreview>>;

/** Null where there are no passes. */
export function readPassState(value: Outside) {
  const { item, exclude, usedBy } = recordOr(value);
  if (!textOr(item)) return null;
  return {
    ...numbersIn(value, "have", "used", "daily", "usedWeek", "weekly", "perMission"),
    item: textOr(item),
    exclude: numbersOr(exclude),
    /** Today's uses by mission code. */
    usedBy: mapOf(usedBy, (uses) => numberOr(uses)),
  };
}

export function readPassPreview(value: Outside) {
  if (!value) return null;
  const { ok, left, limits } = recordOr(value);
  return {
    ...numbersIn(value, "ret", "have", "exp", "gil", "rp", "cells", "cellsMax", "picks"),
    ok: Boolean(ok),
    left: numbersIn(left, "day", "week", "mission"),
    limits: numbersIn(limits, "day", "week", "mission"),
  };
}

export function readPassResult(value: Outside) {
  const { row, grades, items, taken, away } = recordOr(value);
  const cells = listOr(items).map(listOr);
  return {
    ...numbersIn(value, "code", "gil", "exp", "rp", "key"),
    row: recordOr(row),
    /** No pass was used: a lost line has kept its end or its loot from him. */
    away: Boolean(away),
    grades: Array.isArray(grades) ? numbersOr(grades) : [0, 0, 0, 0, 0],
    /** As a mission's result lists them. */
    items: cells.map(([code, qty], i) => `${textOr(code)}%n${numberOr(qty, 1)}%s${i}`).join() || "0",
    taken: numbersOr(taken),
  };
}
