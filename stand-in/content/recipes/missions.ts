// The tables of the missions: what the board shows, who is placed in them, and the local server's rules.
import { type MissionRow, missionRecord, missions } from "../missions/table";
import type { Recipe } from "../recipe";

/** By code; a mission for which there is nothing is left out of the JSON. */
const byCode = (value: (row: MissionRow, code: number) => unknown) =>
  Object.fromEntries(Object.entries(missions).map(([code, row]) => [code, value(row, Number(code))]));

export const recipe: Recipe = {
  name: "missions",
  make(out) {
    out.json(
      "assets/data/missions.json",
      byCode((row, code) => missionRecord(code, row)),
    );
    out.json("assets/data/missionMonsters.json", {
      rosters: byCode(({ roster }) => roster),
      bosses: byCode(({ boss }) => boss),
      allies: byCode(({ allies }) => allies),
    });
    out.json(
      "assets/data/missionBalance.json",
      byCode(({ balance }) => balance && { monsters: balance }),
    );
    out.json(
      "seed/missions.json",
      byCode(({ rules, boss }) => rules && { ...rules, boss }),
    );
  },
};
