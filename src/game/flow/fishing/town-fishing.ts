// Brings fishing into a town that is being built.
import { keepLoading } from "../../../core/assets/load-retry";
import type { Scope } from "../../../core/scope";
import type { GameSession } from "../../../net/session/session";
import type { CatalogReply } from "../../../net/session/session-fishing";
import { loadNpcLists } from "../../rules/economy/npc-lists";
import { addFishingGoods, addFishRecords } from "../../rules/games/fishing";
import type { StaticData } from "../../rules/static-data";
import { emotePlayer } from "../character/emotes";
import type { Client, TownRecord } from "../client";
import { FishingController } from "./fishing-controller";

/** Also makes the fish known to bag, shops and cook, for the life of the page. Null when none has come. */
export async function loadFishingCatalog(
  session: GameSession,
  data: StaticData,
  timeout?: number,
): Promise<CatalogReply | null> {
  const reply = await session.fishingCatalog(timeout).catch(() => null);
  if (!reply) return null;
  addFishRecords(reply.cat, data);
  // The town need not wait for these: a keeper's window waits for the same lists, and gets them after this.
  void keepLoading(loadNpcLists).then((lists) => addFishingGoods(reply.cat, lists));
  return reply;
}

export function startFishing(
  client: Client,
  { id, player, nav, map, interact, remotes }: TownRecord,
  catalog: CatalogReply | null,
  scope: Scope,
): FishingController {
  const { engine, session, hud, game, flow } = client;
  const options = {
    engine,
    session,
    hud,
    game,
    player,
    nav,
    map,
    interact,
    remotes,
    townId: id,
    items: game.data?.items ?? {},
    emotes: emotePlayer(client),
    chat: () => client.chat,
    holds: () => flow.isTalkBusy(),
    mounted: () => Boolean(game.ch?.mount || player.drive),
  };
  return new FishingController(options, catalog, scope);
}
