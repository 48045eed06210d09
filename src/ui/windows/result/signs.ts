// What the signs of a mission's result say.
import type { TextKey } from "../../../core/text";
import type { NamedArea, Signs } from "../shared/signs";
import { resultPlaces as at, lootGrid, resultSteps } from "./geometry";

const [left] = at.cell;
const width = lootGrid.columns * resultSteps.cell;
/** What each grade is for, from the top. */
const grades: readonly TextKey[] = ["เวลาที่ใช้", "การล้มของคุณ", "ศัตรูที่คุณปราบ", "การล้มของปาร์ตี้", "เกรดรวม"];

export const titleNames = {
  missioncomplete: "ภารกิจสำเร็จ",
  youwin: "คุณชนะ!",
  youlose: "คุณแพ้",
  failed: "ภารกิจล้มเหลว",
} as const;

// biome-ignore format: a sign a line
export const resultSigns: Signs = {
  "complete/window": [
    at.window,
    ["ภารกิจสำเร็จ", left, 8, width, 54],
    ["เกรด", left, at.grade[1] - 42, width, 40],
    ...grades.map((name, i): NamedArea => [name, left, at.grade[1] + i * resultSteps.grade, width, resultSteps.grade]),
    ["ของรางวัลที่เลือกได้", left, at.hint[1] - 6, 100, 40],
    ["ของที่คุณเลือก", left, at.takenCell[1] - 32, 80, 30],
  ],
  "complete/chat_bar": [
    at.chatFrame,
    ["แชท", at.chatFrame[0] + 20, at.chatFrame[1] + 10, at.chatFrame[2] - 30, 52],
  ],
  "complete/levelup": "เลเวลอัป!",
};
