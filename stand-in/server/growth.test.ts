import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { LocalServer } from "./index";
import { startTrial, TrialPlayer } from "./test-kit";

const wlf = {
  101: { lv: 1 },
  102: { lv: 3, req: 101 },
  103: { lv: 3, need: 2 },
  104: { lv: 30 },
  201: { lv: 1, req: 101102 },
  401: { lv: 50 },
};

let server: LocalServer;
let player: TrialPlayer;
const folder = mkdtempSync(join(tmpdir(), "brindlemoor-"));

beforeAll(async () => {
  mkdirSync(join(folder, "data"));
  writeFileSync(join(folder, "data", "skills.json"), JSON.stringify({ wlf }));
  server = await startTrial({ assets: folder });
  player = await TrialPlayer.join(server, "Learner");
  await player.enter();
  server.command("set Learner lv 4");
});
afterAll(async () => {
  await server.close();
  rmSync(folder, { recursive: true });
});

async function learn(skills: number[], hotbar: number[] = []) {
  player.forget();
  player.session.saveSkills(skills, hotbar);
  await player.settled();
  const [hero] = await player.session.characters();
  return { learnt: hero?.skills, hotbar: hero?.hotbar.slice(0, 4), told: player.heard(12).length };
}

test("skills need their level, their forerunners and a free place", async () => {
  expect((await learn([101, 102])).learnt).toEqual([101, 102]);
  for (const wrong of [
    [101, 102, 104],
    [102],
    [103],
    [101, 102, 401],
    [101, 101],
    [101, 102, 999],
    [101, 102, 103, 201],
  ])
    expect([wrong, await learn(wrong)]).toEqual([
      wrong,
      expect.objectContaining({ learnt: [101, 102], told: 1 }),
    ]);
  expect((await learn([101, 102, 201])).learnt).toEqual([101, 102, 201]);
});

test("the command bar takes what the character has, and keeps its place for what is only lent", async () => {
  expect((await learn([101, 102, 201], [101, 25, 503, 192])).hotbar).toEqual([101, 25, 503, 192]);
  expect((await learn([101, 102, 201], [310, 0, 201, 60])).hotbar).toEqual([101, 0, 201, 192]);
});

test("two points a level, and the truth about each", async () => {
  const before = player.session.stats?.atk ?? 0;
  for (let i = 0; i < 5; i++) player.session.statUp(0);
  player.session.statUp(1);
  player.session.statUp(1);
  player.session.statUp(1);
  player.session.statUp(9);
  await player.settled();
  const heard = player.heard(12).slice(-9);
  expect(heard).toHaveLength(9);
  expect(heard.at(-1)?.payload.get(115)).toMatch(/^\d+%4,\d+%2,\d+%0/);
  expect(Number(heard.at(-1)?.payload.get(105))).toBeGreaterThan(before);
});
