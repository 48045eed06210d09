// The scripted stages of the missions with bosses and towers.
import { ring } from "../missions/field";
import { lampCamp, onRoad } from "./siege-places";
import { over, view } from "./stage-items";
import type { ScriptedStage } from "./stages";

const [kingX, kingZ] = lampCamp.king;
const camp: ScriptedStage = {
  script: new URL("./missions/lamp-camp.ts", import.meta.url),
  markers: { KingView: view(over([kingX - 1.5, kingZ - 9], 2.6), over(lampCamp.king, 2)) },
};

const siege: ScriptedStage = { script: new URL("./missions/siege.ts", import.meta.url) };

export const siegeStages: Readonly<Record<string, ScriptedStage>> = {
  M106_BugOrchard1: {
    script: new URL("./missions/bug-orchard.ts", import.meta.url),
    markers: { OrchardView: view(over([0, -30], 9), over([0, -4], 1)) },
  },
  M106_TowerRoad2: {
    script: new URL("./missions/tower-road.ts", import.meta.url),
    markers: { TowerView: view(over(onRoad(0.62, -2), 4), over(onRoad(1, 5), 3.5)) },
  },
  M941_LampCamp1: camp,
  M942_LampCamp1: camp,
  M946_SkyRing1: {
    script: new URL("./missions/sky-ring.ts", import.meta.url),
    markers: Object.fromEntries(
      ring(8, 20).map((spot, i) => [`waypoint_(${i + 1})`, [...over(spot, 8), 0, 0, 0, 1]]),
    ),
  },
  M983_CoreSiege1: siege,
  M987_VictoryCores1: siege,
  M988_WarGates1: siege,
};
