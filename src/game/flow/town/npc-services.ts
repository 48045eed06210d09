// Which window an NPC opens, by the kind of his service.
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { NpcLineSet } from "../../rules/npcs/npc-lines";
import { guiName } from "../../rules/npcs/npc-names";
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
  MailBoxGui:   ({ flow }) => flow.openWindow("mailbox"),
  QuestGui:     ({ flow }, visit) => flow.openWindow("questBoard", visit),
  CompoundGui:  ({ flow }, visit) => flow.openWindow("crafting", visit),
  TransportGui: ({ flow }, visit) => flow.openWindow("airship", visit),
};

export function openService(client: Client, visit: NpcVisit): Promise<unknown> | null {
  const { gui } = visit.npc;
  if (!gui) return null;
  const opened = ownValue(services, gui)?.(client, visit);
  if (opened) return opened;
  client.hud.gameMessage(translate("{what} ยังไม่เปิดในเวอร์ชันเบราว์เซอร์", { what: guiName(gui) ?? gui }));
  return Promise.resolve();
}
