// What the signs of the mission board's skin say.
import type { Signs } from "../shared/signs";
import { boardPlaces as at, boardCanvas } from "./geometry";

const [left, , width] = at.list;

/** What stands beside each member of a room. */
export const badgeNames = { leader: "หัวหน้าห้อง", ready: "พร้อม", wait: "ยังไม่พร้อม" } as const;

// biome-ignore format: a sign a line
export const boardSigns: Signs = {
  "missionwindow/missionwindow": [
    [0, 0, boardCanvas, boardCanvas],
    ["สถิติของคุณ", left, 662, width, 38],
    ["ชนะ / แพ้ / ออกกลางคัน", left, 744, width, 72],
    ["อัตราชนะ", left, 820, width, 38],
    ["เกรดดีที่สุด", left, 862, width, 44],
  ],
  "missionwindow/title_summary": "เรื่องย่อ",
  "missionwindow/title_objective": "สิ่งที่ต้องทำ",
  "missionwindow/title_team0": "ปาร์ตี้",
  "missionwindow/allow_item":    "ใช้ไอเทมได้",
  "missionwindow/allow_mount":   "ขี่พาหนะได้",
  "missionwindow/allow_change":  "เปลี่ยนตัวละครได้",
  "missionwindow/allow_revive":  "เกิดใหม่ได้",
  "missionwindow/allow_coin":    "ได้เหรียญ",
  "missionwindow/other_leader":  badgeNames.leader,
  "missionwindow/other_ready":   badgeNames.ready,
  "missionwindow/other_wait":    badgeNames.wait,
};
