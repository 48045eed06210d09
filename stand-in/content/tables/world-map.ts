// Where the towns, camps and missions lie on the picture of the world.
import { airshipCamps } from "../../../src/game/rules/economy/airship";
import { townName } from "./towns";

type Spot = readonly [x: number, y: number, thai: string, english: string];

const town = (id: number, x: number, y: number) => [id, [x, y, ...townName(id)]] as const;

export const townSpots: ReadonlyMap<number, Spot> = new Map([
  town(30, 430, 660),
  town(31, 480, 600),
  town(51, 400, 700),
  town(52, 330, 690),
  town(53, 300, 650),
  town(54, 280, 720),
  ...airshipCamps.map(({ town: id, x, y }) => town(id, x, y)),
]);

/** Most missions have no place, and one has no English name: the window must do without both. */
export const missionSpots: ReadonlyMap<number, Spot> = new Map([
  [100, [452, 688, "เดินเล่นต้อนรับ", "Welcome Walk"]],
  [101, [500, 668, "ทุ่งก้อนกรวด", "Pebble Meadow"]],
  [105, [410, 620, "ลานฝึกสกิล", "Skill Yard"]],
  [108, [520, 640, "ศึกกลางทุ่ง", ""]],
  [971, [770, 330, "ดันเจี้ยนรากไม้", "Root Dungeon"]],
]);
