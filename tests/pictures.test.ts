// Every picture that the client can ask for has been drawn.
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { statusNames } from "../src/combat/rules/status-sets";
import { raceNames } from "../src/game/rules/characters/races";
import { skinImageTable } from "../src/ui/kit/skin-table";
import { statusWithoutPicture } from "../stand-in/content/pictures/statuses";

const client = "src";
const pictures = "out/assets/ui";

/** Paths that stand whole in the client's source. */
function namedInSource(): string[] {
  return readdirSync(client, { recursive: true, encoding: "utf8" })
    .filter((file) => file.endsWith(".ts") && !file.endsWith(".test.ts"))
    .flatMap((file) => [...readFileSync(join(client, file), "utf8").matchAll(/\bskinImage\("([^"]+)"\)/g)])
    .map(([, path = ""]) => path);
}

/** Paths that the client puts together. */
const composed = [
  ...Object.values(raceNames).flatMap((race) => [
    `avatar/avatar_${race}`,
    `map/${race}`,
    `map/${race}_e`,
    ...[1, 2, 3, 4, 5].map((tone) => `heroicons/${race}${tone}`),
  ]),
  ...[...statusNames]
    .filter((name) => name !== statusWithoutPicture)
    .map((name) => `status/${name.toLowerCase()}`),
  ...[..."0123456789"].flatMap((digit) => [`res/gamegui/number/g${digit}`, `gamewindow/combobar/${digit}`]),
];

it("draws every picture that the client asks for", () => {
  const targets = JSON.parse(readFileSync(join(pictures, "target/index.json"), "utf8")) as object;
  const wanted = new Set([
    ...skinImageTable.map(([, path]) => path),
    ...namedInSource(),
    ...composed,
    ...Object.values(targets).map((name) => `target/${name}`),
  ]);
  expect([...wanted].filter((path) => !existsSync(join(pictures, `${path}.webp`)))).toEqual([]);
});
