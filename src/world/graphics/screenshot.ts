// Saves the 3D view as a picture, without the HUD over it.
import { wallTime } from "../../core/clock";
import type { RenderEngine } from "../engine/engine";

/** A file name with the local date and time. */
export function screenshotName(at: Date): string {
  const digits = (...parts: number[]): string => parts.map((part) => String(part).padStart(2, "0")).join("");
  const day = digits(at.getFullYear(), at.getMonth() + 1, at.getDate());
  return `brindlemoor_${day}_${digits(at.getHours(), at.getMinutes(), at.getSeconds())}.png`;
}

export function takeScreenshot(engine: Pick<RenderEngine, "canvas" | "render">): void {
  // The picture of the last frame is gone as soon as it is on the screen.
  engine.render();
  const link = document.createElement("a");
  link.href = engine.canvas.toDataURL("image/png");
  link.download = screenshotName(new Date(wallTime()));
  link.click();
}
