// The meadow as a mission of three stages without any script, for tests of what a change of stage does.
import {
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { onTestFinished } from "vitest";
import type { RigPage } from "./kit";

export const meadow = 101;

const source = resolve("out/assets");

/** An asset folder that is the sample's in all else. Its goal of six moves the party on after every two kills. */
export function stagedAssets(): string {
  const folder = mkdtempSync(join(tmpdir(), "stages-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // On Windows only folders can be linked by everybody.
  const link = (path: string, to = path): void => {
    const [from, at] = [join(source, to), join(folder, path)];
    if (statSync(from).isDirectory()) symlinkSync(from, at, "junction");
    else copyFileSync(from, at);
  };
  for (const name of readdirSync(source)) {
    if (name !== "maps" && name !== "data") link(name);
    else {
      mkdirSync(join(folder, name));
      for (const file of readdirSync(join(source, name)))
        if (file !== "missions.json") link(`${name}/${file}`);
    }
  }
  const table = JSON.parse(readFileSync(join(source, "data/missions.json"), "utf8"));
  table[meadow].scenes = [1, 2, 3].map((n) => ({ scene: `M101_Staged${n}` }));
  writeFileSync(join(folder, "data/missions.json"), JSON.stringify(table));
  for (const n of [1, 2, 3]) link(`maps/m101_${n}.glb`, "maps/m101.glb");
  return folder;
}

export const living = (page: RigPage) =>
  [...(page.mission.monsters?.byActor.values() ?? [])].filter(({ dead }) => !dead);

export const isPlaying = (page: RigPage): boolean =>
  page.shows("hud") && page.hook.state.mission?.held === false;

export function kill(page: RigPage, count: number): void {
  for (const monster of living(page).slice(0, count))
    page.run.hits.hurtMonster(monster, 99_999, { rolled: "not" });
}
