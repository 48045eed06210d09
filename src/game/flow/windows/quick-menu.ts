// The quick menu of a town: what a player can open from anywhere in it.

import { withOwnKey } from "../../../core/input-names";
import { translate } from "../../../core/text";
import type { QuickMenuEntry } from "../../../ui/hud/hud";
import { skinImage } from "../../../ui/kit/skin";
import { raceWord } from "../../rules/characters/races";
import { itemIconUrl } from "../../rules/items/items";
import type { Npc } from "../../rules/npcs/npc-talk";
import { swapToNextSet } from "../character/gear-sets";
import type { Client } from "../client";
import { questSteps } from "../quests/quest-steps";

interface Choice extends QuickMenuEntry {
  run(): unknown;
}

const keeper = (state: Client["state"], npc: Omit<Npc, "kind">) => (): void =>
  state.town?.talk.talk({ kind: "gui", ...npc });
const face = (name: string) => ({ icon: skinImage(`target/plumes/${name}`), face: true });

function quickMenuEntries(client: Client): readonly Choice[] {
  const { flow, state, game } = client;
  return [
    {
      key: "altar",
      title: translate("แท่นวาร์ป / เปลี่ยนตัวละคร"),
      icon: skinImage(`avatar/avatar_${raceWord(game.ch?.race ?? "")}`),
      run: keeper(state, { name: translate("แท่นวาร์ป"), handler: "UseLifeAltar" }),
    },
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
      button: "mailbtn",
      title: translate("จดหมาย"),
      icon: skinImage("mailbox/mailbox_mailicon"),
      run: () => flow.openWindow("mailbox"),
    },
    {
      key: "auction",
      button: "auctionbtn",
      title: translate("ประมูล"),
      ...face("lemur"),
      run: () => flow.openWindow("auction"),
    },
    {
      key: "mall",
      button: "mallbtn",
      title: translate("แผงขายของ"),
      icon: skinImage("mailbox/mailbox_cashicon"),
      run: () => flow.openWindow("stalls"),
    },
    {
      key: "shop",
      title: translate("Item Mall / ตลาดกลาง / แลกของ"),
      icon: itemIconUrl("f_box1"),
      run: () => flow.openWindow("shopMarket"),
    },
    {
      key: "board",
      title: translate("เดินไปกระดานภารกิจ"),
      icon: skinImage("target/plumes/redpanda"),
      face: true,
      run: () => questSteps(client).walkToStep({ kind: "mission", label: translate("ไปกระดานภารกิจ") }),
    },
    {
      key: "guide",
      title: translate("คู่มือการเล่น"),
      icon: itemIconUrl("k_bok1"),
      run: () => flow.openWindow("guide"),
    },
    {
      key: "rank",
      title: translate("อันดับผู้เล่น"),
      icon: itemIconUrl("f_arp5"),
      run: () => flow.openWindow("rankings"),
    },
    {
      key: "book",
      title: translate("สารานุกรมไอเทม"),
      icon: itemIconUrl("r_rnw1"),
      run: () => flow.openWindow("itemBook"),
    },
    {
      key: "gearswap",
      title: withOwnKey(translate("สลับเซ็ตอุปกรณ์ (X)"), "gearSwap"),
      icon: itemIconUrl("w_wlf2"),
      run: () => swapToNextSet(client),
    },
    {
      key: "layout",
      title: translate("จัดหน้าจอ (ย้ายแถบต่างๆ)"),
      icon: skinImage("gamewindow/mapbar/sun"),
      run: () => flow.openWindow("hudLayout"),
    },
  ];
}

export function offerQuickMenu(client: Client): void {
  const offered = quickMenuEntries(client);
  client.hud.setQuick(offered);
  client.hud.onQuick = (key) => void offered.find((choice) => choice.key === key)?.run();
}
