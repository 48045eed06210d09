// Where the towns, camps and missions lie on the picture of the world.
import { config } from "../../../src/core/config";
import { airshipCamps } from "../../../src/game/rules/economy/airship";

type Spot = readonly [x: number, y: number, thai: string, english: string];

const thaiName = (town: number): string => config.townTable[town]?.name ?? "";
const town = (id: number, x: number, y: number, english: string) =>
  [id, [x, y, thaiName(id), english]] as const;

export const townSpots: ReadonlyMap<number, Spot> = new Map([
  town(30, 430, 660, "Brindle Green"),
  town(31, 480, 600, "Guild Plain"),
  town(51, 400, 700, "Main Street"),
  town(52, 330, 690, "Central Square"),
  town(53, 300, 650, "City Library"),
  town(54, 280, 720, "Light Park"),
  ...airshipCamps.map(({ town: id, x, y, name }) => town(id, x, y, name)),
]);

/** Most missions have no place, and one has no English name: the window must do without both. */
export const missionSpots: ReadonlyMap<number, Spot> = new Map([
  [100, [452, 688, "เดินเล่นต้อนรับ", "Welcome Walk"]],
  [101, [500, 668, "ทุ่งก้อนกรวด", "Pebble Meadow"]],
  [105, [410, 620, "ลานฝึกสกิล", "Skill Yard"]],
  [108, [520, 640, "ศึกกลางทุ่ง", ""]],
  [971, [770, 330, "ดันเจี้ยนรากไม้", "Root Dungeon"]],
]);
