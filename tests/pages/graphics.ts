// The town page, drawn as the player's graphics settings say.
import { Settings, type SettingsRecord, saveSettings } from "../../src/core/settings";
import { GraphicsSetup } from "../../src/world/graphics/setup";
import type { TownPage } from "./town";
import "./town";

const { engine, player, remotes, pet } = (window as unknown as { town: TownPage }).town;
const graphics = new GraphicsSetup(engine, () => ({ player, remotes, pet }));

/** How bright the picture is in a square of pixels, from 0 to 1. */
function brightness(x: number, y: number): number {
  const side = 24;
  const pixels = new Uint8Array(side * side * 4);
  const context = engine.renderer.getContext();
  context.readPixels(x, y, side, side, context.RGBA, context.UNSIGNED_BYTE, pixels);
  return (
    pixels.reduce((total, value, i) => (i % 4 === 3 ? total : total + value), 0) / (side * side * 3 * 255)
  );
}

/** Draws a frame by some settings, and tells what it looks like. */
async function draw(settings: Partial<SettingsRecord>) {
  Object.assign(Settings, settings);
  saveSettings();
  // The effects load when they are first wanted.
  await import("../../src/world/graphics/effect-chain");
  await new Promise((done) => setTimeout(done, 100));
  engine.render();
  const info = graphics.info();
  return { ...info, middle: brightness(info.width / 2, info.height / 4), corner: brightness(0, 0) };
}

const page = { draw, screenshot: () => graphics.screenshot() };
export type GraphicsPage = typeof page;
Object.assign(window, page);
document.title = "ready";
