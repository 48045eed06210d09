import { expect, test } from "vitest";
import { missionSpots, townSpots } from "./world-map";

/** Beside and below a place, as the world map's window draws it. */
const sign = { left: 18, top: 18, right: 170, bottom: 62 };
const letterWidth = 7.4;

test("the sign that says where one is hides no other place and no name", () => {
  const hidden = [...townSpots, ...missionSpots].flatMap(([at, [x, y]]) =>
    [...townSpots.values()].flatMap(([otherX, otherY, , name, side]) => {
      const width = 20 + name.length * letterWidth;
      const isLeft = side === "left";
      const left = otherX - x - (isLeft ? width : 14);
      const right = otherX - x + (isLeft ? 14 : width);
      const isBeside = right < sign.left || left > sign.right;
      const isAway = otherY - y + 14 < sign.top || otherY - y - 14 > sign.bottom;
      return isBeside || isAway ? [] : [`${name} at ${at}`];
    }),
  );
  expect(hidden).toEqual([]);
});
