import { Color, CubeTexture, type Fog, type FogExp2, Scene, Texture } from "three";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { DefaultSettings, Settings } from "../../core/settings";

const grey = [0.5, 0.5, 0.5];
const table = {
  skies: { noon: {}, stars: {}, hills: {}, storm: {}, cave: { color: [1, 0, 0] }, broken: {} },
  maps: {
    green: { sky: "noon", fog: [1, grey, 0, 10, 110] },
    green_n: { sky: "stars", fog: [1, [0, 0, 0], 0, 10, 110] },
    cellar: { sky: "cave" },
    hill: { sky: "hills", fog: [2, grey, 0.004, 0, 0] },
    mill: { sky: "storm", fog: [3, grey, 0.006, 0, 0] },
    ruin: { sky: "broken" },
  },
  materials: { StormSky: "storm" },
};

vi.mock("../../core/assets/pictures", () => ({
  loadPicture: async (address: string) => {
    if (address.includes("broken")) throw new Error("no such picture");
    if (!pictures) throw new Error(`image ${address}`);
    return { address };
  },
}));

const freed: string[] = [];
let online: boolean;
let pictures: boolean;

/** A fresh module each time: what was loaded is kept for the page's life. */
async function openPage() {
  vi.resetModules();
  const sky = await import("./sky");
  const { DayNight } = await import("./day-night");
  const { Settings: settings } = await import("../../core/settings");
  const engine = {
    scene: new Scene(),
    renderer: { initTexture: vi.fn() },
    hemi: { intensity: 2, color: new Color() },
    sun: { intensity: 1, color: new Color() },
  };
  const enter = async (map: string) => {
    const found = await sky.loadMapSky("/assets", map);
    sky.applyMapSky(engine as never, found);
    return found;
  };
  return { ...sky, DayNight, settings, engine, enter, shown: () => nameOf(engine.scene.background) };
}

const nameOf = (background: unknown) =>
  background instanceof CubeTexture
    ? /skies\/(\w+)\//.exec((background.images as { address: string }[])[0].address)?.[1]
    : `#${(background as Color).getHexString()}`;

beforeEach(() => {
  online = pictures = true;
  freed.length = 0;
  vi.stubGlobal("fetch", async () => ({ ok: online, status: 503, json: async () => table }));
  vi.spyOn(Texture.prototype, "dispose").mockImplementation(function (this: Texture) {
    freed.push(nameOf(this) ?? "");
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  Object.assign(Settings, DefaultSettings);
});

it.each([
  ["green", "noon"],
  ["cellar", "#ff0000"],
  ["ruin", "#9fc4e8"],
  ["nowhere", "#9fc4e8"],
  ["constructor", "#9fc4e8"],
])("shows over %s the sky %s", async (map, sky) => {
  const page = await openPage();
  await page.enter(map);
  expect(page.shown()).toBe(sky);
});

it("lays each kind of fog, the default one, or none", async () => {
  const { enter, engine } = await openPage();
  const fogOf = async (map: string) => {
    await enter(map);
    return engine.scene.fog;
  };
  const straight = (await fogOf("green")) as Fog;
  // The straight ramp of the fog shader: half way at 60 of 10 to 110.
  const { near, far } = straight;
  expect([near < 0, (60 + near + 1) / (far + near + 1)]).toEqual([true, 0.5]);
  expect(((await fogOf("hill")) as FogExp2).density).toBe(-0.004);
  expect(((await fogOf("mill")) as FogExp2).density).toBe(0.006);
  expect(await fogOf("cellar")).toBeNull();
  expect(await fogOf("nowhere")).toMatchObject({ near: 120, far: 420 });
});

it.each([
  ["the table", () => (online = false)],
  ["the pictures", () => (pictures = false)],
])("shows a sky as soon as the network gives %s, unless its place has been left", async (_, fail) => {
  vi.useFakeTimers();
  const enterWithout = async (leaves: boolean) => {
    const { enter, shown, leaveSky, DayNight, engine, settings } = await openPage();
    settings.townTime = 0;
    fail();
    const entry = enter("green");
    await vi.advanceTimersByTimeAsync(30_000);
    await entry;
    new DayNight(engine as never).step({});
    const before = shown();
    online = pictures = true;
    if (leaves) leaveSky();
    await vi.advanceTimersByTimeAsync(60_000);
    return [before, shown(), engine.scene.fog?.color.getHex()];
  };
  const plain = expect.stringMatching(/^#/);
  expect(await enterWithout(true)).toEqual([plain, plain, expect.any(Number)]);
  expect(await enterWithout(false)).toEqual([plain, "stars", 0]);
  vi.useRealTimers();
});

it("keeps three cube maps, and never frees the one on screen", async () => {
  const { enter, loadSkyCube } = await openPage();
  await enter("green");
  for (const name of ["stars", "hills", "noon", "storm", "stars"]) await loadSkyCube("/assets", name);
  await Promise.resolve();
  expect(freed).toEqual(["stars", "hills"]);
  await loadSkyCube("/assets", "hills");
  await Promise.resolve();
  expect(freed).toEqual(["stars", "hills"]);
});

it("changes the sky by a scene material, unless the place has changed meanwhile", async () => {
  const { enter, engine, applyMaterialSky, shown } = await openPage();
  await enter("green");
  await applyMaterialSky(engine as never, "/assets", { name: "Grass" });
  expect(shown()).toBe("noon");
  const late = applyMaterialSky(engine as never, "/assets", "StormSky");
  await enter("cellar");
  await late;
  expect(shown()).toBe("#ff0000");
  await applyMaterialSky(engine as never, "/assets", { name: "StormSky" });
  expect(shown()).toBe("storm");
});

it("lights a town by its hour, and everything else as at noon", async () => {
  const { enter, engine, shown, DayNight, settings } = await openPage();
  const light = new DayNight(engine as never);
  const town = {};
  await enter("green");
  const at = async (hour: number, place: object | null = town) => {
    settings.townTime = hour;
    const changed = light.step(place);
    await new Promise((done) => setTimeout(done));
    const { hemi, sun, scene } = engine;
    return [changed, hemi.intensity, sun.intensity, shown(), scene.backgroundIntensity];
  };
  const close = (value: number) => expect.closeTo(value, 3);
  expect(await at(12)).toEqual([true, 2, 1, "noon", 1]);
  expect(await at(12)).toEqual([false, 2, 1, "noon", 1]);
  expect(await at(18)).toEqual([true, close(1.28), close(0.56), "noon", close(0.64)]);
  expect(await at(0)).toEqual([true, close(0.56), close(0.12), "stars", close(1)]);
  expect(engine.scene.fog?.color.getHex()).toBe(0);
  expect(await at(12)).toEqual([true, 2, 1, "noon", 1]);
  expect(await at(0, null)).toEqual([true, 2, 1, "noon", 1]);
  expect(engine.sun.color.getHex()).toBe(0xffffff);
});
