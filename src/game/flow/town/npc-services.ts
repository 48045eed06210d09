// Which window an NPC opens, by the kind of his service.

import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { subs } from "../../../net/codes";
import { exchangeNpcKey, readExchangeState } from "../../rules/economy/exchange";
import type { NpcLineSet } from "../../rules/npcs/npc-lines";
import { npcTitle } from "../../rules/npcs/npc-names";
import type { Npc } from "../../rules/npcs/npc-talk";
import type { Client } from "../client";
import type { TownTalk } from "./town-talk";

/** One visit to a keeper. */
export interface NpcVisit {
  readonly npc: Npc;
  readonly lines: NpcLineSet | null;
  readonly talk: TownTalk;
}

/** Settles when the window is open; null when this NPC has none. */
type Service = (client: Client, visit: NpcVisit) => Promise<unknown> | null;

// biome-ignore format: a service a line
const services: Readonly<Record<string, Service>> = {
  MissionGui: ({ flow }, { npc }) => flow.openWindow("missionBoard", { npc: npc.name, type: npc.type }),
  ShopGui:    ({ flow }, { npc }) => (npc.shop ? flow.openWindow("shop", npc.name, npc.shop) : null),
  BankGui:      ({ flow }, { npc }) => flow.openWindow("bank", npc.name),
  CollectorGui: ({ flow }, { npc }) => flow.openWindow("collector", npc.name),
  PetShopGui:   ({ flow }, { npc }) => flow.openWindow("petShop", npc.name),
  IceMixerGui:  ({ flow }, { npc }) => flow.openWindow("iceMixer", npc.name),
  StorageGui:   ({ flow }, { npc }) => flow.openWindow("storage", npc.name),
  GuildGui:     ({ flow }, { npc }) => flow.openWindow("guild", npc.name),
  BoardGui:     ({ flow }, { npc }) => flow.openWindow("messageBoard", npcTitle(npc)),
  TutorialGui:  ({ flow }, { npc, lines }) => flow.openWindow("tutorial", lines?.name ?? npcTitle(npc)),
  RankGui:      ({ flow }) => flow.openWindow("rankings"),
  MailBoxGui:   ({ flow }) => flow.openWindow("mailbox"),
  QuestGui:     ({ flow }, visit) => flow.openWindow("questBoard", visit),
  CompoundGui:  ({ flow }, visit) => flow.openWindow("crafting", visit),
  TransportGui: ({ flow }, visit) => flow.openWindow("airship", visit),
};

/** What a service is called where the player is told that there is no window for it. */
const npcGuiLabels: Readonly<Record<string, string>> = {
  BankGui: translate("ธนาคาร"),
  QuestGui: translate("เควสต์"),
  MissionGui: translate("ภารกิจ"),
  GuildGui: translate("กิลด์"),
  CompoundGui: translate("การหลอมไอเทม"),
  CollectorGui: translate("การสะสมไอเทม"),
  PetShopGui: translate("ร้านสัตว์เลี้ยง"),
  TransportGui: translate("การเดินทาง"),
  TutorialGui: translate("การแนะนำ"),
};

/** Asks who has exchange lists now. Never fails. */
export async function loadExchangeNpcs({ session, game }: Client): Promise<void> {
  const reply = await session.exchange(subs.exchange.read).catch(() => null);
  if (reply)
    game.exchangeNpcs = new Set(readExchangeState(reply.state)?.npcs.map((key) => key.toLowerCase()));
}

/** Who has exchange lists shows those first. */
export function openService(client: Client, visit: NpcVisit): Promise<unknown> | null {
  const { flow, state, game } = client;
  const { npc } = visit;
  const { gui } = npc;
  const key = npc.plain ? null : exchangeNpcKey(npc, state.town?.scene ?? "", game.exchangeNpcs);
  if (key) return flow.openWindow("exchange", visit, key);
  if (npc.handler === "UseLifeAltar") return flow.openWindow("lifeAltar");
  if (!gui) return null;
  return (
    ownValue(services, gui)?.(client, visit) ??
    flow.openWindow("notInBrowser", npcTitle(npc), ownValue(npcGuiLabels, gui) ?? gui)
  );
}
