// Throws a line from points all over each fishing area of the sample content, by the page's own rules.
import { readFileSync } from "node:fs";
import { Vector3 } from "three";
import { recordOr, textOr } from "../src/core/read";
import { type FishingArea, readFishingCatalog } from "../src/game/rules/games/fishing";
import { CollisionWorld } from "../src/world/collision/collision";
import { FishingWater } from "../src/world/fishing/water";
import { readMapFile } from "./map-file";

const points = 20;
const directions = Array.from({ length: 8 }, (_, i) => (i * Math.PI) / 4);
/** An area also holds the dry land behind its shore, but whoever comes there shouldn't have to search. */
const leastGoodPoints = 5;
const goldenRatio = (Math.sqrt(5) - 1) / 2;

/** In the scene, spread evenly. */
function pointOf({ shape, box: [x1 = 0, y1 = 0, x2 = 0, y2 = 0], water }: FishingArea, i: number): Vector3 {
  const [along, across] = [(i + 0.5) / points, (i * goldenRatio) % 1];
  if (shape !== "circle") return new Vector3(x1 + along * (x2 - x1), water, -y1 - across * (y2 - y1));
  const [radius, angle] = [x2 * Math.sqrt(along), 2 * Math.PI * across];
  return new Vector3(x1 + radius * Math.cos(angle), water, -y1 - radius * Math.sin(angle));
}

const readJson = (path: string): unknown => JSON.parse(readFileSync(path, "utf8"));

/** One line for each area with too little deep, open water in reach. */
export async function checkFishing(): Promise<string[]> {
  const catalog = readFishingCatalog(readJson("out/seed/fishing.json"));
  if (!catalog?.areas.length) return ["The fishing catalogue has no area"];
  const towns = recordOr(readJson("out/assets/data/towns.json"));
  const faults: string[] = [];
  for (const area of catalog.areas) {
    const map = await readMapFile(textOr(recordOr(towns[area.town])["map"]));
    const nav = new CollisionWorld(map);
    const water = new FishingWater(nav, map);
    const good = Array.from({ length: points }, (_, i) => pointOf(area, i)).filter((point) => {
      point.y = nav.standAt(point.x, point.y + 4, point.z);
      return directions.some((yaw) => water.waterAhead(area, point, yaw, catalog.cast));
    });
    if (good.length < leastGoodPoints)
      faults.push(`In town ${area.town} a line reaches deep water from ${good.length} of ${points} points`);
  }
  return faults;
}
