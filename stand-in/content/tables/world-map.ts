// Where the towns, camps and missions lie on the picture of the world.
import { airshipCamps } from "../../../src/game/rules/economy/airship";
import { townName } from "./towns";

/** Only what has a side has its name written on the map. */
type Spot = readonly [x: number, y: number, thai: string, english: string, nameSide?: "left" | "right"];

/** No name stands below: there hangs the sign that says where one is. */
const leftNames = [32, 52, 54];

const town = (id: number, x: number, y: number) =>
  [id, [x, y, ...townName(id), leftNames.includes(id) ? "left" : "right"]] as const;

export const townSpots: ReadonlyMap<number, Spot> = new Map([
  town(30, 430, 660),
  town(31, 470, 575),
  town(51, 535, 742),
  town(52, 325, 662),
  town(53, 290, 580),
  town(54, 270, 760),
  ...airshipCamps.map(({ town: id, x, y }) => town(id, x, y)),
]);

/** Most missions have no place, and one has no English name: the window must do without both. */
export const missionSpots: ReadonlyMap<number, Spot> = new Map([
  [100, [440, 785, "เดินเล่นต้อนรับ", "Welcome Walk"]],
  [101, [560, 655, "ทุ่งก้อนกรวด", "Pebble Meadow"]],
  [105, [395, 790, "ลานฝึกสกิล", "Skill Yard"]],
  [108, [550, 625, "ศึกกลางทุ่ง", ""]],
  [971, [770, 330, "ดันเจี้ยนรากไม้", "Root Dungeon"]],
]);
