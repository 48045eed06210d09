// The meadow as a mission of three stages without any script, for tests of what a change of stage does.
import type { RigPage } from "./kit";
import { assetsWith, sampleFile } from "./own-assets";

export const meadow = 101;

/** Its goal of six moves the party on after every two kills. */
export function stagedAssets(): string {
  const table = JSON.parse(sampleFile("data/missions.json").toString());
  const stages = [1, 2, 3];
  table[meadow].scenes = stages.map((n) => ({ scene: `M101_Staged${n}` }));
  const map = sampleFile("maps/m101.glb");
  return assetsWith({
    "data/missions.json": JSON.stringify(table),
    ...Object.fromEntries(stages.map((n) => [`maps/m101_${n}.glb`, map])),
  });
}

export const living = (page: RigPage) =>
  [...(page.mission.monsters?.byActor.values() ?? [])].filter(({ dead }) => !dead);

export const isPlaying = (page: RigPage): boolean =>
  page.shows("hud") && page.hook.state.mission?.held === false;

export function kill(page: RigPage, count: number): void {
  for (const monster of living(page).slice(0, count))
    page.run.hits.hurtMonster(monster, 99_999, { rolled: "not" });
}
