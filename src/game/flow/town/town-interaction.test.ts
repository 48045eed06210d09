import { Vector3 } from "three";
import { describe, expect, it } from "vitest";
import { exitAt, nearestNpc, type TownExit, type TownNpc } from "./town-interaction";

const npc = (name: string, x: number, y = 0, away = false): TownNpc => ({
  kind: "gui",
  name,
  pos: [x, y, 0],
  at: new Vector3(x, y, 0),
  away,
});
const here = new Vector3();

describe("who is close enough to talk to", () => {
  it.each([
    ["the nearest", [npc("far", 3), npc("near", 2)], "near"],
    ["the first of two at the same distance", [npc("first", 2), npc("second", -2)], "first"],
    ["nobody at the very end of the range", [npc("out of range", 3.2)], undefined],
    ["nobody on a roof", [npc("above", 1, 4), npc("below", 1, -4)], undefined],
    ["nobody who is away", [npc("away", 1, 0, true), npc("there", 3)], "there"],
  ])("is %s", (_what, npcs, name) => {
    expect(nearestNpc(npcs, here)?.name).toBe(name);
  });
});

describe("exits", () => {
  const exit = (town: number, x: number): TownExit => ({
    kind: "exit",
    name: `To${town}`,
    town,
    pos: [x, 0, 0],
    at: new Vector3(x, 0, 0),
  });

  it("take whoever stands in them, whatever his height, and the last one where two overlap", () => {
    const exits = [exit(51, 0), exit(52, 2), exit(53, 9)];
    expect(exitAt(exits, { x: 1, y: 30, z: 0 })?.town).toBe(52);
    expect(exitAt(exits, { x: -2, y: 0, z: 0 })?.town).toBe(51);
    expect(exitAt(exits, { x: -2.6, y: 0, z: 0 })).toBeNull();
  });
});
