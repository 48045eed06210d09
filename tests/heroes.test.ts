// Heroes as the page builds and draws them from the sample content.
import { expect, it } from "vitest";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import { shared } from "./shared";

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const viewport = { width: 240, height: 160 };
const { page, errors } = await openPage(browser, pages.address("heroes"), { viewport });
await page.waitForFunction("globalThis.ready");

const run = (script: string) => page.evaluate(`(async () => { ${script} })()`);

it("builds every race in its own shape", async () => {
  const heights = (await run(`
    const found = {};
    for (const race of ["rab", "wlf", "cat", "mnk", "pgn", "shp", "mol", "chm", "bat", "pnd", "bsn", "whl"]) {
      const hero = await add(race, "", 100);
      found[race] = [hero.height, hero.play("run") !== null, hero.play("no such clip")];
      remove(hero);
    }
    return found;
  `)) as Record<string, [number, boolean, null]>;
  expect(Object.values(heights).every(([, runs, other]) => runs && other === null)).toBe(true);
  expect(new Set(Object.values(heights).map(([height]) => height.toFixed(1))).size).toBeGreaterThan(6);
  expect(Object.keys(heights).sort((a, b) => heights[a][0] - heights[b][0])[0]).toBe("pnd");
});

it("shares what equal heroes are made of, and one leaving doesn't blank the other", async () => {
  const result = (await run(`
    const look = "w_wlf1,a_wlf1,c_wlf1";
    const left = await add("wlf", look, 203, -1);
    const right = await add("wlf", look, 203, 1);
    const other = await add("wlf", look, 304, 9);
    const shared = [
      bodyOf(left).geometry === bodyOf(right).geometry,
      bodyOf(left).material === bodyOf(right).material,
      bodyOf(left).material === bodyOf(other).material,
    ];
    const both = [drawn("left"), drawn("right")];
    remove(left);
    remove(other);
    const one = [drawn("left"), drawn("right")];
    remove(right);
    return { shared, both, one, none: [drawn("left"), drawn("right")] };
  `)) as { shared: boolean[]; both: number[]; one: number[]; none: number[] };
  expect(result.shared).toEqual([true, true, false]);
  expect(Math.min(...result.both)).toBeGreaterThan(500);
  expect(result.one[0]).toBe(0);
  expect(result.one[1]).toBeGreaterThan(result.both[1] * 0.9);
  expect(result.none).toEqual([0, 0]);
});

it("has its left hand on its left, from wherever it is looked at", async () => {
  const hand = (await run(`
    const hero = await add("cat", "", 100);
    const ahead = handOf(hero);
    hero.root.rotation.y = Math.PI / 2;
    const turned = handOf(hero);
    remove(hero);
    return [ahead[0], turned[2]];
  `)) as number[];
  // Who looks to +z has +x on the left; who looks to +x has -z there.
  expect([hand[0] > 0.1, hand[1] < -0.1]).toEqual([true, true]);
});

it("draws the world in a part of the canvas, beside a window, and in all of it again", async () => {
  const halves = (await run(`
    const hero = await add("whl", "", 100);
    const rights = { x: 0.5, y: 0, width: 0.5, height: 1 };
    const found = [];
    for (const rect of [null, rights, { x: 0, y: 0, width: 1, height: 1 }]) {
      engine.setRect(rect);
      found.push([drawn("left") > 100, drawn("right") > 100, engine.camera.aspect]);
    }
    remove(hero);
    return found;
  `)) as unknown[];
  expect(halves).toEqual([
    [true, true, 1.5],
    [false, true, 0.75],
    [true, true, 1.5],
  ]);
});

it("leaves nothing behind when heroes come and go", async () => {
  const memory = (await run(`
    const rounds = [];
    for (let round = 0; round < 20; round += 1) {
      const hero = await add("shp", "w_shp7,a_shp7,c_all1,t_all2", 100);
      drawn("left");
      remove(hero);
      drawn("left");
      const { geometries, textures } = engine.renderer.info.memory;
      rounds.push([geometries, textures, engine.scene.children.length].join());
    }
    return rounds;
  `)) as string[];
  expect(new Set(memory).size).toBe(1);
  expect(errors).toEqual([]);
});
