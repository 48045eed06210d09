import { afterEach, beforeEach, expect, it, vi } from "vitest";

const remembered = "brm.gfxAuto";
const day = 86_400_000;
const gpu = "NVIDIA GeForce RTX 3060";

let stored: Map<string, string>;
let drawFrame: () => void;
let contextEvents: Map<string, () => void>;

/** A page that is being played on, with a fresh tuner on it. */
async function openPage(name = gpu) {
  vi.resetModules();
  contextEvents = new Map();
  const engine = {
    vsync: 0,
    canvas: { addEventListener: (type: string, fn: () => void) => contextEvents.set(type, fn) },
    renderer: { getContext: () => ({ getExtension: () => null, getParameter: () => name }) },
    onRender: (fn: () => void) => {
      drawFrame = fn;
    },
  };
  const { installQualityTuner } = await import("./quality-tuner");
  const quality = await import("./quality");
  const { Settings } = await import("../../core/settings");
  installQualityTuner(engine as never, () => true);
  const changes: number[] = [];
  quality.onQualityLevel((level) => changes.push(level));
  return { ...quality, Settings, changes };
}

/** Draws for some seconds, a frame every so many milliseconds. */
function draw(seconds: number, every: number): void {
  for (let time = 0; time < 1000 * seconds; time += every) {
    vi.advanceTimersByTime(every);
    drawFrame();
  }
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["performance", "Date"], now: 100 * day });
  vi.spyOn(console, "info").mockImplementation(() => {});
  stored = new Map();
  const store = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  };
  vi.stubGlobal("localStorage", store);
  vi.stubGlobal("document", { hidden: false, addEventListener: () => {} });
  vi.stubGlobal("matchMedia", () => ({ matches: false }));
  vi.stubGlobal("navigator", { deviceMemory: 8, userAgent: "desktop" });
  vi.stubGlobal("devicePixelRatio", 1);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("steps down while frames are slow, remembers it, and doesn't come back to that level too soon", async () => {
  const page = await openPage();
  expect(page.autoQualityLevel()).toBe(5);
  draw(7, 50);
  expect(page.changes).toEqual([4]);
  expect(JSON.parse(stored.get(remembered) ?? "")).toMatchObject({ level: 4, gpu });
  draw(9 * 60, 16);
  expect(page.changes).toEqual([4]);
  draw(90, 16);
  expect(page.changes).toEqual([4, 5]);
  draw(60, 16);
  expect(page.changes).toEqual([4, 5]);
});

it("never leaves the lowest level downwards", async () => {
  const page = await openPage("Google SwiftShader");
  draw(60, 100);
  expect([page.autoQualityLevel(), page.changes, stored.size]).toEqual([0, [], 0]);
});

it("judges no frames while the player has chosen a level, or the graphics are lost", async () => {
  const page = await openPage();
  page.Settings.quality = 4;
  draw(20, 50);
  page.Settings.quality = "auto";
  contextEvents.get("webglcontextlost")?.();
  draw(20, 50);
  expect(page.changes).toEqual([]);
  contextEvents.get("webglcontextrestored")?.();
  draw(10, 50);
  expect(page.changes).toEqual([4]);
});

it.each([
  ["this chip's level", { level: 2, at: 90 * day, gpu }, 2],
  ["an old one", { level: 2, at: 85 * day, gpu }, 5],
  ["another chip's", { level: 2, at: 90 * day, gpu: "Intel" }, 5],
  ["one that doesn't exist", { level: 6, at: 90 * day, gpu }, 5],
  ["nonsense", "{", 5],
])("starts, remembering %s, at the right level", async (_, record, level) => {
  stored.set(remembered, typeof record === "string" ? record : JSON.stringify(record));
  expect((await openPage()).autoQualityLevel()).toBe(level);
});

it.each([
  [{ quality: 5, renderScale: 1 }, 0, 1, 1],
  [{ quality: 5, renderScale: 2 }, 0, 3, 4],
  [{ quality: "auto", renderScale: 2 }, 0, 1, 0.5],
  [{ quality: "auto", renderScale: 2 }, 4, 1, 1.5],
  [{ quality: "auto", renderScale: 1 }, 4, 2, 2],
  [{ quality: "auto", renderScale: 0.67 }, 1, 1, 0.6],
  [{ quality: 3, renderScale: 1, lowPower: true }, 0, 2, 1.5],
] as const)(
  "draws with %o, at level %i, on a display of ratio %d, at %d",
  async (wanted, level, display, drawn) => {
    const { Settings, startAutoLevel, pixelRatio } = await openPage();
    Object.assign(Settings, wanted);
    startAutoLevel(level);
    vi.stubGlobal("devicePixelRatio", display);
    expect(pixelRatio()).toBe(drawn);
  },
);
