// The quick menu of a town: what a player can open from anywhere in it.
import { translate } from "../../../core/text";
import type { QuickMenuEntry } from "../../../ui/hud/hud";
import { skinImage } from "../../../ui/kit/skin";
import { itemIconUrl } from "../../rules/items/items";
import type { Client } from "../client";

interface Choice extends QuickMenuEntry {
  run(): unknown;
}

const choices = ({ flow }: Client): readonly Choice[] => [
  {
    key: "board",
    title: translate("กระดานภารกิจ"),
    icon: skinImage("target/plumes/redpanda"),
    face: true,
    run: () => flow.openWindow("missionBoard", { npc: "RedPanda" }),
  },
  {
    key: "guide",
    title: translate("คู่มือการเล่น"),
    icon: itemIconUrl("k_bok1"),
    run: () => flow.openWindow("guide"),
  },
  {
    key: "layout",
    title: translate("จัดหน้าจอ (ย้ายแถบต่างๆ)"),
    icon: skinImage("gamewindow/mapbar/sun"),
    run: () => flow.openWindow("hudLayout"),
  },
];

export function offerQuickMenu(client: Client): void {
  const offered = choices(client);
  client.hud.setQuick(offered);
  client.hud.onQuick = (key) => void offered.find((choice) => choice.key === key)?.run();
}
