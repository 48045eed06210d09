import { beforeEach, expect, it, vi } from "vitest";

let stored: Map<string, string>;
let full: boolean;

const read = (key: string) => JSON.parse(stored.get(key) ?? "null");

/** The settings as a page finds them that opens with this storage. */
async function openPage(records: Record<string, unknown> = {}) {
  stored = new Map(
    Object.entries(records).map(([key, value]) => [
      key,
      typeof value === "string" ? value : JSON.stringify(value),
    ]),
  );
  full = false;
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => {
      if (full) throw new Error("full");
      stored.set(key, value);
    },
  });
  vi.resetModules();
  return import("./settings");
}

beforeEach(() => vi.unstubAllGlobals());

it("starts with the defaults, also when the storage is damaged or absent", async () => {
  for (const records of [{}, { "brm.settings": "{" }, { "brm.settings": "null" }]) {
    const { Settings, DefaultSettings } = await openPage(records);
    expect(Settings).toEqual(DefaultSettings);
    expect(Object.keys(Settings)).toHaveLength(105);
  }
  vi.unstubAllGlobals();
  vi.resetModules();
  const { Settings, saveSettings } = await import("./settings");
  expect(() => saveSettings()).not.toThrow();
  expect(Settings.musicVolume).toBe(60);
});

it.each([
  [
    { keysVersion: 1, keys: { forward: ["KeyI", ""] } },
    { keysVersion: 2, forward: "KeyW" },
  ],
  [
    { keysVersion: 2, keys: { forward: ["KeyI", ""] } },
    { forward: "KeyI", back: "KeyS" },
  ],
  [
    { showPets: false, showTrinkets: false },
    { hidePets: "others", hideAcc: "others", showPets: undefined },
  ],
  [{ showPets: false, hidePets: "mine" }, { hidePets: "mine" }],
  [
    { gfxVersion: 0, quality: 5 },
    { quality: "auto", gfxVersion: 1 },
  ],
  [{ gfxVersion: 1, quality: 5 }, { quality: 5 }],
  [
    { mobileTuned: true, quality: 2, renderScale: 0.75 },
    { quality: "auto", renderScale: 1 },
  ],
  [
    { quality: 2, renderScale: 0.75 },
    { quality: 2, renderScale: 0.75 },
  ],
  [
    { statusBar: false, somethingNew: 7 },
    { statusBar: false, somethingNew: 7 },
  ],
  [
    { autoOrder: null, musicVolume: "loud" },
    { autoOrder: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9], musicVolume: 60 },
  ],
])("brings the stored record %j up to date", async (record, expected) => {
  const { Settings } = await openPage({ "brm.settings": record });
  const { forward, back } = Settings.keys;
  const seen = { ...Settings, forward: forward?.[0], back: back?.[0] } as Record<string, unknown>;
  for (const [field, value] of Object.entries(expected)) expect([field, seen[field]]).toEqual([field, value]);
});

it("keeps the mute button apart from the record", async () => {
  const { Settings, saveSettings } = await openPage({ "brm.settings": { muted: false }, "brm.muted": "1" });
  expect(Settings.muted).toBe(true);
  Settings.muted = false;
  saveSettings();
  expect(stored.get("brm.muted")).toBe("0");
});

it("gives each account its own copy and the device its touch settings", async () => {
  const { Settings, saveSettings, useAccountSettings } = await openPage({
    "brm.settings": { musicVolume: 10, touchSize: 80 },
    "brm.settings:ann": { musicVolume: 20, touchSize: 50, muted: false },
  });
  const live = Settings;
  Settings.muted = true;

  useAccountSettings("  Bob ");
  expect(live).toMatchObject({ musicVolume: 10, touchSize: 80, muted: true });
  live.musicVolume = 30;
  live.touchSize = 120;
  saveSettings();
  expect(read("brm.settings:bob")).toMatchObject({ musicVolume: 30, touchSize: 120 });
  expect(read("brm.settings")).toMatchObject({ musicVolume: 10, touchSize: 120 });

  useAccountSettings("ann");
  expect(live).toMatchObject({ musicVolume: 20, touchSize: 120, muted: true });
  useAccountSettings("");
  useAccountSettings("BOB");
  expect(live.musicVolume).toBe(30);
});

it("tells the listeners of every save, even when nothing can be stored", async () => {
  const { Settings, saveSettings, onSettingsChange } = await openPage();
  const listener = vi.fn();
  const stop = onSettingsChange(listener);
  full = true;
  saveSettings();
  expect(listener).toHaveBeenCalledExactlyOnceWith(Settings);
  stop();
  saveSettings();
  expect(listener).toHaveBeenCalledOnce();
});

it("hides pets and accessories of whom the player chose", async () => {
  const { Settings, addOnVisible } = await openPage();
  const shown = (choice: typeof Settings.hidePets) => {
    Settings.hidePets = choice;
    return [addOnVisible("pet", true), addOnVisible("pet", false)];
  };
  expect([shown("none"), shown("mine"), shown("others"), shown("all")]).toEqual([
    [true, true],
    [false, true],
    [true, false],
    [false, false],
  ]);
  expect(addOnVisible("accessory", true)).toBe(true);
});
