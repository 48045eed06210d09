// Keeps the floors of the house: imports go down, never up. Type-only imports may go up one floor.
import { readFileSync } from "node:fs";
import { dirname, join, relative, sep } from "node:path";
import { globSync } from "tinyglobby";

// Rooms on one floor that must not know each other have a line below.
const floors: [folder: string, floor: number][] = [
  ["src/main.ts", 8],
  ["src/game/flow", 7],
  ["src/game/mission", 6],
  ["src/ui", 5],
  ["src/combat", 4],
  ["src/script", 4],
  ["src/world", 3],
  ["src/net", 2],
  ["src/game/rules", 1],
  ["src/core", 0],
  ["lang", 0],
  ["stand-in/files", 0],
  // Everything below the 3D world is theirs to use.
  ["stand-in/server", 2.5],
  ["stand-in/content", 2.5],
];
const separate: [from: string, to: string][] = [
  ["src/script", "src/combat"],
  ["src/", "stand-in/"],
  ["stand-in/server", "stand-in/content"],
];

// Not even by their types: the record of a whole run is for those who put it together, and combat shares only the
// scripts' core.
const barred: [from: RegExp, to: RegExp][] = [
  [/^src\/(?!game\/mission\/(run-mission|handle|frame|wiring\/))/, /^src\/game\/mission\/run$/],
  [/^src\/combat\//, /^src\/script\/(?!core\/)/],
];

/** A window's table of places is numbers only, and the sample skin is painted from it. */
const isGeometry = (file: string): boolean => /^src\/ui\/.*geometry(\.ts)?$/.test(file);

const floorOf = (file: string): number | null =>
  isGeometry(file) ? 1 : (floors.find(([folder]) => file.startsWith(folder))?.[1] ?? null);
const importLine =
  /(?:^|\n)\s*(import|export)\s+(type\s+)?(?:[^"';]*?from\s*)?["'](\.[^"']+)["']|import\(\s*["'](\.[^"']+)["']\s*\)/g;

const faults: string[] = [];
for (const file of globSync(["src/**/*.ts", "stand-in/**/*.ts"])) {
  if (file.endsWith(".test.ts")) continue;
  const own = floorOf(file);
  if (own === null) {
    faults.push(`${file}: stands on no floor`);
    continue;
  }
  for (const match of readFileSync(file, "utf8").matchAll(importLine)) {
    const target = relative(".", join(dirname(file), match[3] ?? match[4] ?? "")).replaceAll(sep, "/");
    const floor = floorOf(target);
    const reach = match[2] ? own + 1 : own;
    if (floor !== null && floor > reach) faults.push(`${file}: imports ${target}, which is above it`);
    if (!match[2] && separate.some(([from, to]) => file.startsWith(from) && target.startsWith(to)))
      faults.push(`${file}: must not know ${target}`);
    if (barred.some(([from, to]) => from.test(file) && to.test(target)))
      faults.push(`${file}: must not know ${target}`);
  }
}
for (const fault of faults) console.error(fault);
if (faults.length > 0) process.exit(1);
console.log("The floors hold.");
