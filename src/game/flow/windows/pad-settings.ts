// The gamepad's settings window, made once.
import { PadSettingsWindow } from "../../../ui/pad/pad-settings-window";
import type { Client } from "../client";
import { loadGamepad } from "../page/gamepad";
import { missionBegins } from "../place-entry";

let padSettings: PadSettingsWindow | null = null;
missionBegins.add(() => padSettings?.close());

export async function openPadSettings(client: Client): Promise<PadSettingsWindow> {
  const gamepad = await loadGamepad(client);
  padSettings ??= new PadSettingsWindow(gamepad);
  padSettings.show();
  return padSettings;
}
