// The windows of a town's keepers.

import { realClock } from "../../../core/clock";
import { translate } from "../../../core/text";
import { guiSound } from "../../../ui/kit/gui-sound";
import { AirshipWindow } from "../../../ui/windows/npc/airship/airship-window";
import { BankWindow } from "../../../ui/windows/npc/bank/bank-window";
import { CollectorWindow } from "../../../ui/windows/npc/collector/collector-window";
import { PetShopWindow } from "../../../ui/windows/npc/collector/pet-shop-window";
import { CraftingWindow } from "../../../ui/windows/npc/crafting/crafting-window";
import { ExchangeWindow } from "../../../ui/windows/npc/exchange/exchange-window";
import { IceMixerWindow } from "../../../ui/windows/npc/ice-mixer/ice-mixer-window";
import { MailboxWindow } from "../../../ui/windows/npc/mailbox/mailbox-window";
import { ShopWindow } from "../../../ui/windows/npc/shop/shop-window";
import { StorageWindow } from "../../../ui/windows/npc/storage/storage-window";
import { audioPlayer } from "../../../world/sound/audio";
import { playVoice } from "../../../world/sound/npc-voice";
import { guiLine } from "../../rules/npcs/npc-lines";
import { npcTitle } from "../../rules/npcs/npc-names";
import type { Client } from "../client";
import { questSteps } from "../quests/quest-steps";
import { payFare } from "../town/fare";
import type { NpcVisit } from "../town/npc-services";
import { townName } from "../walk/walks";
import { npcWindowContext } from "./npc-context";

/** Milliseconds from the pilot's last words to the take-off. */
const boardingTime = 2500;

const keeper = (client: Client, npc: string) => ({ npc, ctx: npcWindowContext(client) });

export function openShop(client: Client, npc: string, shop: string): ShopWindow {
  const { steps = [], items = [] } = questSteps(client).guide ?? {};
  const errand = steps.find(({ kind }) => kind === "shop");
  const [wanted] = items.filter(({ code }) => code === errand?.item);
  const missing = wanted && { code: wanted.code, missing: wanted.need - wanted.have };
  return new ShopWindow({ ...keeper(client, npc), shop, wanted: missing });
}
export const openBank = (client: Client, npc: string) => new BankWindow(keeper(client, npc));
export const openCollector = (client: Client, npc: string) => new CollectorWindow(keeper(client, npc));
export const openPetShop = (client: Client, npc: string) => new PetShopWindow(keeper(client, npc));
export const openIceMixer = (client: Client, npc: string) => new IceMixerWindow(keeper(client, npc));
export const openMailbox = (client: Client) => new MailboxWindow({ ctx: npcWindowContext(client) });

export const openCrafting = (client: Client, { npc, lines }: NpcVisit) =>
  new CraftingWindow({
    ...keeper(client, npcTitle(npc)),
    type: npc.type,
    onResult: (ok) => playVoice(ok ? lines?.ok : lines?.fail),
  });

export const openExchange = (client: Client, { npc, lines, talk }: NpcVisit, key: string) =>
  new ExchangeWindow({
    ...keeper(client, npc.name),
    key,
    onUsual: () => void talk.openNpcGui({ ...npc, plain: true }, true, lines),
  });

export function openStorage(client: Client, npc: string): StorageWindow {
  const map = client.state.town?.map;
  const window = new StorageWindow({
    ...keeper(client, npc),
    onClosed: () => map?.useProp("StorageBox", "close"),
  });
  map?.useProp("StorageBox", "open");
  return window;
}

export function openAirship(client: Client, { npc, lines, talk }: NpcVisit): AirshipWindow {
  const to = questSteps(client).walks.takeTransportTo();
  const { state, game, flow } = client;
  const { town } = state;

  async function fly(goal: number, fare: number): Promise<void> {
    if (!(await payFare(client, goal, fare, translate("เดินทางไม่สำเร็จ (Gil ไม่พอ?)")))) return;
    const words = lines?.go && guiLine(npc.gui ?? "", lines.go[0]);
    if (words && state.town === town) {
      talk.box.show(npc, words, { name: lines.name, hold: 500 });
      playVoice(lines.go?.[1]);
      await realClock.wait(boardingTime);
    }
    // The fare is paid: after a line that was lost and won again meanwhile, the flight still goes.
    if (!game.ch || state.town?.id !== town?.id) return;
    if (lines) guiSound("takeoff");
    else audioPlayer.play("warp_ring");
    void flow.enterTown(game.ch, goal);
  }

  const onGo = (goal: number, fare: number): void => void talk.holdFor(fly(goal, fare));
  return new AirshipWindow({ ...keeper(client, npcTitle(npc)), here: town?.id ?? 0, to, townName, onGo });
}
