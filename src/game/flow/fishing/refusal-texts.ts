// Why the player gets no fish.
import type { TextKey } from "../../../core/text";
import { FishingRefusal } from "../../rules/games/fishing";

export const fishingErrors: Readonly<Record<number, TextKey>> = {
  [FishingRefusal.noRod]: "ต้องมีคันเบ็ดตกปลาในกระเป๋า (ซื้อได้ที่ร้านของ Koala และ Owl)",
  [FishingRefusal.notHere]: "ตรงนี้ตกปลาไม่ได้ ไปที่ริมน้ำ",
  [FishingRefusal.doneForToday]: "วันนี้ตกปลาครบแล้ว กลับมาใหม่พรุ่งนี้",
  [FishingRefusal.bagFull]: "กระเป๋าเต็ม เหลือช่องว่างไว้ใส่ปลาก่อน",
  [FishingRefusal.notInTown]: "ตกปลาได้เฉพาะในเมือง",
  [FishingRefusal.mounted]: "ลงจากพาหนะก่อนจึงจะตกปลาได้",
  [FishingRefusal.closed]: "ระบบตกปลาปิดอยู่",
  [FishingRefusal.snapped]: "สายเบ็ดขาด! ปลาหนีไปแล้ว",
  [FishingRefusal.offTheHook]: "ปลาหลุดเบ็ดไปแล้ว…",
  [FishingRefusal.notLanded]: "ดึงปลาไม่สำเร็จ",
  [FishingRefusal.gone]: "ปลาหนีไปแล้ว",
  [FishingRefusal.tooEarly]: "ดึงเร็วไป ปลาตกใจหนีไปแล้ว",
  [FishingRefusal.tooLate]: "ดึงช้าไป ปลาหลุดไปแล้ว",
} satisfies Record<(typeof FishingRefusal)[keyof typeof FishingRefusal], TextKey>;
