// The character window as the rest of the flow sees it: its code comes when it is first opened.
import type { MenuKind } from "../../../ui/hud/hud-records";
import type { CharacterWindow } from "../../../ui/windows/character/character-window";
import type { Tab } from "../../../ui/windows/character/geometry";
import type { Client } from "../client";
import { missionBegins } from "../place-entry";

export const sidePanel: { window: CharacterWindow | null } = { window: null };
missionBegins.add(() => sidePanel.window?.close());

export function toggleCharacterWindow({ game, flow }: Client, menu: MenuKind, tab?: Tab): void {
  if (sidePanel.window) sidePanel.window.toggle(menu, tab);
  else if (game.ch) void flow.openWindow("character", menu, tab);
}
