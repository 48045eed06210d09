import { expect, test } from "vitest";
import { sum } from "../../../src/core/numbers";
import { chapterLevel, isOnBoard, shelfOf } from "../../../src/game/rules/mission-codes";
import type { Character } from "../../server/accounts/records";
import { addExp } from "../../server/game/exp";
import { missionRecord, missions } from "./table";

const rows = Object.entries(missions).map(([code, row]) => ({ ...row, ...missionRecord(Number(code), row) }));
const namesOf = (some: typeof rows) => some.map(({ name_en }) => name_en);

test("whoever sees a chapter's tab open finds missions of his level there", () => {
  const isAstray = ({ code, lv }: (typeof rows)[number]): boolean => {
    const { chapter, extra } = shelfOf(code);
    return (
      isOnBoard(code) && extra === null && (lv < chapterLevel(chapter) || lv >= chapterLevel(chapter + 1))
    );
  };
  expect(namesOf(rows.filter(isAstray))).toEqual([]);
});

test("a won mission lifts a hero of its level by two levels at most", () => {
  const liftsTooHigh = ({
    lv = 0,
    rules: { goal = 0, exp = {}, reward },
  }: (typeof rows)[number]): boolean => {
    const { "*": each = 0, ...named } = exp;
    const gained = goal * each + sum(Object.values(named)) + (reward?.exp ?? 0);
    return addExp({ level: lv, exp: 0 } as Character, gained).length > 2;
  };
  expect(namesOf(rows.filter(liftsTooHigh))).toEqual([]);
});

test("in a match there is somebody to beat", () => {
  expect(namesOf(rows.filter(({ type, team }) => type === 2 && team < 2))).toEqual([]);
});
