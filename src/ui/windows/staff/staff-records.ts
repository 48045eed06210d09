// What the server tells the staff menu, read into records, and the words for it.
import { listOr, numberOr, recordOr, textOr } from "../../../core/read";
import { refusalTexts, type TextKey } from "../../../core/text";
import { jsonOf } from "../../../net/replies";
import { windowRefusals } from "../../../net/window-refusals";

/**
 * Reads the server's JSON for the staff menu into typed records and holds the words shown with
 * them. The readers take the answer apart through listOr and recordOr and convert the fields one
 * by one, so the tabs can rely on the declared types. readSelf and readSpot give null where there
 * is no usable state or place, and the caller must check for it. The tables below turn ranks,
 * refusals and kinds of log entry into words.
 */
export interface GmPlayerRow {
  readonly name: string;
  readonly level: number;
  readonly race: string;
  /** Below 0 in a mission. */
  readonly town: number;
  readonly channel: number;
  readonly mission: number;
  readonly rank: number;
  readonly onWeb: boolean;
  readonly hidden: boolean;
  readonly me: boolean;
}

export interface GmSelfState {
  readonly hidden: boolean;
  readonly badge: boolean;
  readonly god: boolean;
  readonly rank: number;
}

/** A place in a town's channel, in content space. */
export type WarpSpot = Readonly<Record<"town" | "ch" | "x" | "y" | "z", number>>;

export interface GmLogEntry {
  /** Unix time in seconds. */
  readonly at: number;
  readonly gm: string;
  readonly act: string;
  readonly target: string;
  readonly detail: string;
  readonly reason: string;
}

const recordsOf = (json: string | null) => listOr(jsonOf(json)).map((row) => recordOr(row));

/**
 * The short keys of the answer get their names here. The flags go through Boolean, so 0, null, an
 * empty string or a missing key counts as false, and 1 as true.
 */
export const readPlayers = (json: string | null): GmPlayerRow[] =>
  recordsOf(json).map(({ n, lv, r, t, c, m, s, w, h, me }) => ({
    name: textOr(n),
    level: numberOr(lv),
    race: textOr(r),
    town: numberOr(t),
    channel: numberOr(c),
    mission: numberOr(m),
    rank: numberOr(s),
    onWeb: Boolean(w),
    hidden: Boolean(h),
    me: Boolean(me),
  }));

export const readLog = (json: string | null): GmLogEntry[] =>
  recordsOf(json).map(({ at, gm, act, target, detail, reason }) => ({
    at: numberOr(at),
    gm: textOr(gm),
    act: textOr(act),
    target: textOr(target),
    detail: textOr(detail),
    reason: textOr(reason),
  }));

export function readSelf(state: unknown, knownRank: number): GmSelfState | null {
  if (typeof state !== "object" || state === null) return null;
  const { hidden, badge, god, rank } = recordOr(state);
  // Missing flags turn false, but a missing rank keeps the one already known, so an answer about
  // the modes alone doesn't take the rank away.
  return {
    hidden: Boolean(hidden),
    badge: Boolean(badge),
    god: Boolean(god),
    rank: numberOr(rank, knownRank),
  };
}

export function readSpot(json: string | null): WarpSpot | null {
  const { town, ch, x, y, z } = recordOr(jsonOf(json));
  // Without a numeric town the whole spot is refused, while a missing channel or coordinate takes
  // numberOr's fallback.
  if (typeof town !== "number") return null;
  return { town, ch: numberOr(ch), x: numberOr(x), y: numberOr(y), z: numberOr(z) };
}

/**
 * Other ranks have no name here: the player row then shows no badge, and the self tab falls back
 * to "GM".
 */
export const gmRankNames: Readonly<Partial<Record<number, string>>> = { 1: "GM", 2: "ADMIN" };

export const minReasonLength = 3;

export const gmErrorText = refusalTexts(windowRefusals.gmTool, {
  nobody: "ไม่พบผู้เล่นนี้",
  staffOnly: "เฉพาะทีมงานของเซิร์ฟเวอร์ (BRM_GM_NAMES / BRM_ADMIN_NAMES)",
  inMission: "ผู้เล่นอยู่ในภารกิจ",
  cannotFollow: "ผู้เล่นใช้ตัวเกม Desktop (เรียกมาได้เฉพาะผู้เล่นบนเว็บ)",
  item: "ไม่มีไอเทมนี้หรือจำนวนไม่ถูกต้อง",
  noRights: "บัญชีนี้ใช้คำสั่ง GM ไม่ได้",
  oneself: "เป็นตัวเราเอง",
  noReceivers: "ไม่มีผู้เล่นให้แจก",
  otherReceivers: "ผู้รับเปลี่ยนไปจากตอนตรวจยอด",
  tooSoon: "ประกาศถี่เกินไป",
  tooLong: "ข้อความยาวเกินไป",
  match: "ใช้ในการแข่ง PvP ไม่ได้",
  reason: "ใส่เหตุผลอย่างน้อย {n} ตัวอักษร",
  taken: "ชื่อนี้มีผู้ใช้แล้ว",
  name: "ชื่อต้องยาว 2-16 ตัว และห้ามมี , % @ # หรือคำไม่สุภาพ",
  given: "ยอดที่ตรวจไว้แจกไปแล้ว: ตรวจยอดใหม่ก่อนแจกอีกครั้ง",
});

export const gmLogKinds: Readonly<Record<string, TextKey>> = {
  kick: "เตะ",
  give: "ส่งของ",
  self: "เข้ากระเป๋าตัวเอง",
  jil: "แจก Jil",
  festival: "แผนที่เทศกาล",
  rename: "เปลี่ยนชื่อ",
  announce: "ประกาศ",
};

/** Day/month and time of day in Bangkok. */
export function formatGmLogTime(seconds: number): string {
  // Bangkok is seven hours ahead of UTC all year, so the shifted time, read through the UTC
  // getters, gives its clock whatever zone the browser is in. For 61200, which is 17:00 UTC on 1
  // January 1970, the sum is 86400 and the result "02/01 00:00".
  const at = new Date((seconds + 7 * 3600) * 1000);
  const parts = [at.getUTCDate(), at.getUTCMonth() + 1, at.getUTCHours(), at.getUTCMinutes()];
  const [day, month, hours, minutes] = parts.map((part) => String(part).padStart(2, "0"));
  return `${day}/${month} ${hours}:${minutes}`;
}
