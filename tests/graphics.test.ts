// The effects that players lay over the picture, drawn for real: their shaders only fail where they are compiled.
import { expect, it } from "vitest";
import { openBrowser, openPage, serveTrialPages } from "./kit";
import type { GraphicsPage } from "./pages/graphics";
import { shared } from "./shared";

declare const draw: GraphicsPage["draw"];
declare const drawPictures: GraphicsPage["drawPictures"];
declare const screenshot: GraphicsPage["screenshot"];

const pages = await shared(serveTrialPages());
const browser = await shared(openBrowser());
const viewport = { width: 480, height: 270 };
const { page } = await openPage(browser, pages.address("graphics"), { viewport });
await page.waitForFunction(() => document.title === "ready");
const complaints: string[] = [];
page.on("console", (line) => {
  if (line.type() === "error") complaints.push(line.text());
});

const noEffects = { ao: false, bloom: false, vignette: false, grain: false, smaa: false };

it("lays every effect over the picture without spoiling it", async () => {
  const look = (settings: Parameters<typeof draw>[0]) => page.evaluate((all) => draw(all), settings);
  const plain = await look({ ...noEffects, quality: 5 });
  expect(plain).toMatchObject({ width: 480, height: 270, shadow: "All", level: 5, scale: 1 });
  expect(plain.middle).toBeGreaterThan(0.3);
  for (const effect of ["ao", "bloom", "grain", "smaa"]) {
    const { middle, corner } = await look({ ...noEffects, [effect]: true });
    expect(Math.abs(middle - plain.middle), effect).toBeLessThan(0.1);
    expect(Math.abs(corner - plain.corner), effect).toBeLessThan(0.1);
  }
  const all = await look({ ao: true, bloom: true, vignette: true, grain: true, smaa: true });
  expect(Math.abs(all.middle - plain.middle)).toBeLessThan(0.15);
  expect(all.corner).toBeLessThan(plain.corner - 0.15);
  const saving = await look({ lowPower: true });
  expect(saving).toMatchObject({ width: 360, shadow: "off" });
  expect(Math.abs(saving.corner - plain.corner)).toBeLessThan(0.1);

  // The help for the colour-blind is drawn, and takes the other colour settings with it.
  const helped = await look({ lowPower: false, colorBlind: "deuteranopia", brightness: 100 });
  const bright = await look({ brightness: 150 });
  expect(Math.abs(helped.corner - saving.corner)).toBeGreaterThan(0.01);
  expect(bright.middle / helped.middle).toBeGreaterThan(1.2);
  expect(complaints).toEqual([]);
});

it("draws more pictures over the world than its sheet first holds, and follows those that change", async () => {
  const { first, second, empty, small } = await page.evaluate(() => drawPictures());
  const before = first.map((_, i) => `${i * 8} 0 200`);
  expect(first).toEqual(before);
  // The left halves of two are green now. The fourth box has the first one mirrored, the sixth half of it.
  expect(second).toEqual([
    "0 250 0",
    "0 250 0",
    "16 0 200",
    "0 0 200",
    "32 0 200",
    "20 125 100",
    ...before.slice(6),
  ]);
  expect(new Set(empty)).toEqual(new Set(["0 0 0"]));
  // No line is lost where a drawing is shown much smaller than it is.
  expect(new Set(small)).toEqual(new Set(["191 191 191"]));
});

it("saves the picture under the time", async () => {
  const [file] = await Promise.all([page.waitForEvent("download"), page.evaluate(() => screenshot())]);
  expect(file.suggestedFilename()).toMatch(/^brindlemoor_\d{8}_\d{6}\.png$/);
});
