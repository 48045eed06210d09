import { afterEach, expect, test, vi } from "vitest";
import { Settings } from "../../core/settings";
import { fakeEngine } from "../player/test-kit";
import { addOverlayLayer, drawOverlay, installOverlay, projectToScreen } from "./overlay";
import { emblemLayers, guildBadge, tagLines } from "./tag-picture";

afterEach(() => {
  vi.unstubAllGlobals();
  Object.assign(Settings, { showOwner: true, showCharName: true });
});

const texts = (fields: Parameters<typeof tagLines>[0]): string[] =>
  tagLines(fields, guildBadge(fields.guild, fields.uid)).map(({ text }) => text);

test("a tag's lines, top to bottom, as the settings have them", () => {
  const player = { name: "Wren", level: 12, owner: "Kim", guild: "Red Fox%305%1", gm: 1 };
  expect(texts(player)).toEqual(["[GM]", "[RedFox]", "Kim", "Wren lv.12"]);
  expect(texts({ name: "Wren", owner: "Wren", gm: 2 })).toEqual(["[ADMIN]", "Wren"]);
  Settings.showOwner = false;
  Settings.showCharName = false;
  expect(texts(player)).toEqual(["[GM]", "[RedFox]"]);
  expect(texts({ name: "Pebblit", monster: true })).toEqual(["Pebblit"]);
  expect(texts({ name: "Hermit", npc: true })).toEqual(["Hermit"]);
});

test.each([
  [{ name: "Fox", enemy: true }, "#cc4d4d"],
  [{ name: "Fox", monster: true }, "#e6e6e6"],
  [{ name: "Fox", monster: true, enemy: true }, "#cc4d4d"],
  [{ name: "Fox", npc: true }, "#ffcf7a"],
  [{ name: "Fox", gm: 1 }, "#ff5a40"],
])("the colour of %o is %s", (fields, color) => {
  expect(tagLines(fields, null).at(-1)?.color).toBe(color);
});

test("guild emblems and ranks", () => {
  expect(emblemLayers(305)).toEqual(["b5", "a3"]);
  expect(emblemLayers(100)).toEqual(["gm"]);
  expect(emblemLayers(42)).toEqual([]);
  expect(guildBadge("none")).toBeNull();
  expect(guildBadge("Fox%x%")).toEqual({ name: "Fox", icon: 0, rank: 0 });
  const members = [{ id: 5, rank: 2 }];
  expect(guildBadge({ name: "Fox", icon: 305, members }, 5)).toEqual({ name: "Fox", icon: 305, rank: 2 });
});

test("overlay layers draw in order after all other updates; a failing one is logged once", () => {
  const canvas = {
    style: {},
    clientWidth: 200,
    clientHeight: 100,
    getContext: () => null,
    addEventListener() {},
  };
  vi.stubGlobal("document", { createElement: () => canvas });
  vi.stubGlobal("devicePixelRatio", 3);
  vi.stubGlobal(
    "ResizeObserver",
    class {
      observe() {}
    },
  );
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const engine = fakeEngine();
  installOverlay(engine);
  installOverlay(engine);
  const order: string[] = [];
  addOverlayLayer(2, () => order.push("numbers"));
  const remove = addOverlayLayer(1, () => order.push("ring"));
  addOverlayLayer(1, () => {
    throw new Error("broken");
  });
  addOverlayLayer(1, () => order.push("bubbles"));
  engine.onUpdate(() => order.push("player"));
  engine.advance(0.02);
  expect(order).toEqual(["player", "ring", "bubbles", "numbers"]);
  expect(canvas).toMatchObject({ width: 400, height: 200 });
  remove();
  remove();
  order.length = 0;
  drawOverlay();
  expect(order).toEqual(["bubbles", "numbers"]);
  expect(log).toHaveBeenCalledTimes(1);

  engine.camera.position.set(0, 0, 10);
  engine.camera.updateMatrixWorld();
  expect(projectToScreen(engine.scene.position, 200, 100)).toEqual({ x: 100, y: 50, depth: 10 });
  engine.camera.rotation.y = Math.PI;
  engine.camera.updateMatrixWorld();
  expect(projectToScreen(engine.scene.position, 200, 100)).toBeNull();
});
