import { Vector3 } from "three";
import { expect, it } from "vitest";
import type { MonsterRecord } from "../bodies";
import { Hunt } from "./hunt";
import { isTooClose, keepsBackingOff } from "./kite";
import type { AutoHuntContext } from "./types";

const player = { pos: new Vector3(), speedMul: 1 };
const ctx = { player, busy: () => null, getMonsters: () => null, getNav: () => null, getRace: () => "bat" };
const foeOf = (name: string, dead = false) => ({ name, dead, pos: new Vector3(1, 0, 0) }) as MonsterRecord;

it("he backs off no more from a kind of foe that has kept up with him", () => {
  const hunt = new Hunt(
    ctx as unknown as AutoHuntContext,
    () => {},
    () => {},
  );
  for (const foe of [foeOf("Pebblit"), foeOf("Thornling", true)]) {
    hunt.foe = foe;
    hunt.kite = { foe, spot: player.pos, lo: 6, until: 9, best: 0, at: 0 };
    expect(keepsBackingOff(hunt, 1)).toBe(false);
  }
  // The other one had died on the way.
  expect(["Pebblit", "Thornling"].map((name) => isTooClose(hunt, foeOf(name), 60))).toEqual([false, true]);
});
