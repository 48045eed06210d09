// The player's guide and the editor of the HUD's layout. Each is made once and shown again.
import { HudLayoutEditor } from "../../../ui/hud/layout-editor";
import { GuideWindow } from "../../../ui/windows/guide/guide-window";
import type { Client } from "../client";
import { missionBegins } from "../place-entry";

let guide: GuideWindow | null = null;
let editor: HudLayoutEditor | null = null;
missionBegins.add(() => {
  guide?.close();
  editor?.close(false);
});

export function openGuide(): Promise<void> {
  guide ??= new GuideWindow();
  return guide.show();
}

export function openHudLayout({ hud }: Client): void {
  editor ??= new HudLayoutEditor(hud.root);
  editor.show();
}
