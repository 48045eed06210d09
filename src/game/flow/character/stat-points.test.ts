import { beforeEach, expect, it, vi } from "vitest";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client } from "../client";
import { spendStatPlan, spendStatPoint } from "./stat-points";

vi.mock("./character-views", () => ({ refreshCharacterViews: () => {} }));

const sent: number[] = [];
const lines: string[] = [];
function clientAt(level: number, bonus = [0, 0, 0, 0, 0, 0, 0, 0]): Client {
  const ch = { level, bonus } as unknown as CharacterSlot;
  return {
    game: { ch },
    state: { mission: null },
    session: { stats: { atk: 20 }, statUp: (stat: number) => sent.push(stat) },
    chat: { system: (line: string) => lines.push(line) },
  } as unknown as Client;
}
beforeEach(() => {
  sent.length = lines.length = 0;
});

it("spends a point of a level on its stat, and tells the server", () => {
  const client = clientAt(3);
  expect(spendStatPoint(client, 0)).toBe(true);
  expect(client.game.ch?.bonus[0]).toBe(1);
  expect(client.session.stats?.atk).toBe(21);
  expect(sent).toEqual([0]);
});

it.each([
  ["on the first level", 1, [0, 0, 0, 0, 0, 0, 0, 0]],
  ["when all are spent", 3, [2, 2, 0, 0, 0, 0, 0, 0]],
  ["on a stat at its cap", 3, [3, 0, 0, 0, 0, 0, 0, 0]],
])("has no point %s", (_, level, bonus) => {
  expect(spendStatPoint(clientAt(level, bonus), 0)).toBe(false);
  expect(sent).toEqual([]);
});

it("carries out a plan as far as the points go", () => {
  spendStatPlan(clientAt(3), [3, 0, 2, 0, 0, 0, 0, 0]);
  expect(sent).toEqual([0, 0, 0, 2]);
  expect(lines).toHaveLength(1);
  expect(lines[0]).toMatch(/\+3.*\+1$/);
});

it("says nothing when nothing could be spent", () => {
  spendStatPlan(clientAt(1), [1, 1, 1, 1, 1, 1, 1, 1]);
  expect(lines).toEqual([]);
});
