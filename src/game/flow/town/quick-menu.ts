// The quick menu of a town: what a player can open from anywhere in it.
import { translate } from "../../../core/text";
import type { Hud, QuickMenuEntry } from "../../../ui/hud/hud";
import { HudLayoutEditor } from "../../../ui/hud/layout-editor";
import { skinImage } from "../../../ui/kit/skin";
import { GuideWindow } from "../../../ui/windows/guide/guide-window";
import { itemIconUrl } from "../../rules/items/items";

interface Choice extends QuickMenuEntry {
  run(hud: Hud): void;
}

let guide: GuideWindow | null = null;
let editor: HudLayoutEditor | null = null;

const choices = (): readonly Choice[] => [
  {
    key: "guide",
    title: translate("คู่มือการเล่น"),
    icon: itemIconUrl("k_bok1"),
    run() {
      guide ??= new GuideWindow();
      void guide.show();
    },
  },
  {
    key: "layout",
    title: translate("จัดหน้าจอ (ย้ายแถบต่างๆ)"),
    icon: skinImage("gamewindow/mapbar/sun"),
    run(hud) {
      editor ??= new HudLayoutEditor(hud.root);
      editor.show();
    },
  },
];

export function offerQuickMenu(hud: Hud): void {
  const offered = choices();
  hud.setQuick(offered);
  hud.onQuick = (key) => offered.find((choice) => choice.key === key)?.run(hud);
}
