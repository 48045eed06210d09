// The town page, drawn as the player's graphics settings say.
import { openPicture } from "../../src/core/assets/pictures";
import { Settings, type SettingsRecord, saveSettings } from "../../src/core/settings";
import { GraphicsSetup } from "../../src/world/graphics/setup";
import { PictureSheet, pictureChanged } from "../../src/world/labels/picture-sheet";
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

/** Lets a sheet draw a row of pictures in a few frames, and tells the colours in the middle of each, as "red green blue". */
async function drawPictures() {
  const boxes = 30;
  const canvas = document.createElement("canvas");
  const sheet = new PictureSheet(canvas);
  const pens = Array.from({ length: boxes }, (_, i) => {
    const pen = Object.assign(document.createElement("canvas"), { width: 250, height: 250 }).getContext("2d");
    if (!pen) throw new Error("No pen");
    pen.fillStyle = `rgb(${i * 8} 0 200)`;
    pen.fillRect(0, 0, 250, 250);
    return pen;
  });
  const frame = (drawAll: () => void): string[] => {
    sheet.opacity = 1;
    sheet.begin(boxes, 1, 4);
    drawAll();
    sheet.end();
    const gl = canvas.getContext("webgl2");
    return pens.map((_, i) => {
      const pixel = new Uint8Array(4);
      gl?.readPixels(4 * i + 1, 2, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
      return pixel.subarray(0, 3).join(" ");
    });
  };
  const row = (): void => pens.forEach((pen, i) => void sheet.draw(pen.canvas, i, 0, 1, 1));
  const first = frame(row);
  const [changed, halved] = pens;
  for (const pen of [changed, halved]) {
    if (!pen) continue;
    pen.fillStyle = "rgb(0 250 0)";
    pen.fillRect(0, 0, 125, 250);
    pictureChanged(pen.canvas);
  }
  const second = frame(() => {
    row();
    if (!changed) return;
    sheet.draw(changed.canvas, 4, 0, -1, 1);
    sheet.opacity = 0.5;
    sheet.draw(changed.canvas, 5, 0, 1, 1);
  });
  const empty = frame(() => {});

  // A file with a black line in every fourth column, at a quarter of its size.
  const pen = pens[2];
  const { canvas: drawing } = pen;
  Object.assign(drawing, { width: 4 * boxes * 4, height: 16 });
  pen.fillStyle = "white";
  pen.fillRect(0, 0, drawing.width, 16);
  pen.fillStyle = "black";
  for (let x = 0; x < drawing.width; x += 4) pen.fillRect(x, 0, 1, 16);
  const file = openPicture(drawing.toDataURL());
  await file.decode();
  return { first, second, empty, small: frame(() => sheet.draw(file, 0, 0, boxes, 1)) };
}

const page = { draw, drawPictures, screenshot: () => graphics.screenshot() };
export type GraphicsPage = typeof page;
Object.assign(window, page);
document.title = "ready";
