// The effects of the sample content as the page draws them.
import { expect, it } from "vitest";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import { shared } from "./shared";

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const viewport = { width: 240, height: 240 };
const { page, errors } = await openPage(browser, pages.address("effects"), { viewport });
await page.waitForFunction("globalThis.ready");

it("shows every effect", async () => {
  const index = (await page.evaluate(
    "fetch('/assets/effects/index.json').then((file) => file.json())",
  )) as Record<string, { file: string }>;
  // Several keys may share a file.
  const keys = new Map(Object.entries(index).map(([key, { file }]) => [file, key]));
  const missed: Record<string, unknown> = {};
  for (const key of keys.values()) missed[key] = await page.evaluate(`unseen("${key}")`);
  expect(missed).toEqual(Object.fromEntries([...keys.values()].map((key) => [key, []])));
  expect(keys.size).toBeGreaterThan(15);
  expect(errors).toEqual([]);
});

it("holds an arrow the right way round, whichever way the hero looks", async () => {
  const marks = async (step: object): Promise<unknown[]> => {
    const seen: unknown[] = [];
    for (const yaw of [0, 90, 180, 270])
      seen.push(await page.evaluate(`marksInHand(${yaw}, ${JSON.stringify(step)})`));
    return seen;
  };
  const mark = (ahead: number, right: number) => [expect.closeTo(ahead, 1), expect.closeTo(right, 1)];
  // The feather is 36 cm behind the middle of the arrow and 7 cm to its left.
  expect(await marks({ at: "bone", bone: "mount_Hand_R" })).toEqual(Array(4).fill(mark(-0.36, -0.07)));
  // An arrow that hangs on the hand takes the hand's own turn, which is the other side up.
  expect(await marks({ bone: "mount_Hand_R" })).toEqual(Array(4).fill(mark(-0.36, 0.07)));
});

it("leaves nothing behind of effects whose owners end at any time", async () => {
  const play = () => page.evaluate(`playAtRandom("special", 500, 7)`);
  const rounds = [await play()];
  expect(rounds[0]).toMatchObject({ live: 0, pictures: 0 });
  // What has stayed out of view so far may be drawn for the first time. What leaks grows in each round.
  for (let i = 0; i < 4; i++) rounds.push(await play());
  const sizes = rounds.map((round) => JSON.stringify(round));
  expect(
    sizes.filter((size, i) => size === sizes[i - 1]),
    sizes.join("\n"),
  ).not.toEqual([]);
});
