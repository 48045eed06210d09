// The settings window and its world map as the rest of the flow sees them: their code comes when one is first opened.
import type { SettingsWindow } from "../../../ui/windows/settings/settings-window";
import type { Client } from "../client";

export const systemMenu: { window: SettingsWindow | null } = { window: null };

export const isSettingsOpen = (): boolean => systemMenu.window?.open ?? false;

export function toggleSettings({ flow }: Client): void {
  if (isSettingsOpen()) systemMenu.window?.close();
  else void flow.openWindow("settings");
}

/** The map of the place; that of the world where the place has none. */
export function toggleMap({ flow }: Client): void {
  const map = systemMenu.window?.map;
  if (map?.open) map.close();
  else void flow.openWindow("areaMap");
}
