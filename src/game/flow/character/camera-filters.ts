// The cameras of the bag: a flash, and then a look over the whole view for some seconds.
import { type Envelope, ScreenOverlay } from "../../../world/graphics/screen-overlay";
import { audioPlayer } from "../../../world/sound/audio";
import type { Client } from "../client";

const cameraFilterEnvelope: Envelope = { x: 0, y: 0, z: 12, w: 0.5 };
const flash: Envelope = { x: 0, y: 0, z: 0, w: 0.5 };

/** Without a ramp it is the trail of a zoom. */
// biome-ignore format: a camera a line
const cameraFilterItems: ReadonlyMap<string, { ramp?: string; mask: string; message: string }> = new Map([
  ["f_cam1", { ramp: "sepiaRamp",    mask: "sepiaMask", message: "Sepia Filter has been added!" }],
  ["f_cam2", { ramp: "contrastRamp", mask: "none",      message: "B&W Filter has been added!" }],
  ["f_cam3", { ramp: "candyRamp",    mask: "halfMask",  message: "Candy Filter has been added!" }],
  ["f_cam4", {                       mask: "outerMask", message: "Heaven Filter has been added!" }],
]);

let overlay: ScreenOverlay | null = null;

export function useCameraFilter({ engine, hud }: Client, code: string): void {
  const filter = cameraFilterItems.get(code);
  if (!filter) return;
  audioPlayer.play(["Sound/FX/camera1", "click"]);
  overlay ??= new ScreenOverlay(engine);
  overlay.clear();
  overlay.add("whiteRamp", "none", flash);
  if (filter.ramp) overlay.add(filter.ramp, filter.mask, cameraFilterEnvelope);
  else overlay.blur(3, 2, 0, { x: 0.5, y: 0.5 }, filter.mask, cameraFilterEnvelope);
  hud.gameMessage(filter.message);
}
