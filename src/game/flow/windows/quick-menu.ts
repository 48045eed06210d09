// The quick menu of a town: what a player can open from anywhere in it.

import { translate } from "../../../core/text";
import type { QuickMenuEntry } from "../../../ui/hud/hud";
import { skinImage } from "../../../ui/kit/skin";
import { itemIconUrl } from "../../rules/items/items";
import type { Npc } from "../../rules/npcs/npc-talk";
import type { Client } from "../client";

interface Choice extends QuickMenuEntry {
  run(): unknown;
}

const keeper = (state: Client["state"], npc: Omit<Npc, "kind">) => (): void =>
  state.town?.talk.talk({ kind: "gui", ...npc });
const face = (name: string) => ({ icon: skinImage(`target/plumes/${name}`), face: true });

const choices = ({ flow, state }: Client): readonly Choice[] => [
  {
    key: "storage",
    title: translate("คลังเก็บของ"),
    icon: itemIconUrl("f_rpb1"),
    run: keeper(state, { name: translate("คลังเก็บของ"), gui: "StorageGui" }),
  },
  {
    key: "linlin",
    title: translate("ร้านหลินหลิน"),
    ...face("owl2"),
    run: keeper(state, { name: translate("หลินหลิน"), gui: "ShopGui", shop: "Owl2", type: 1 }),
  },
  {
    key: "xinfu",
    title: translate("ร้านซินฟู"),
    ...face("owl1"),
    run: keeper(state, { name: translate("ซินฟู"), gui: "ShopGui", shop: "Owl1", type: 0 }),
  },
  {
    key: "mail",
    title: translate("จดหมาย"),
    icon: skinImage("mailbox/mailbox_mailicon"),
    run: () => flow.openWindow("mailbox"),
  },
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
