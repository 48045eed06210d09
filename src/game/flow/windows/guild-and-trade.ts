// The guild window with the way into its boss rooms, the auction house and the players' stalls.
import { askAgain } from "../../../net/ask-again";
import { inRoomText, setCurrentRoom } from "../../../net/current-room";
import { AuctionWindow } from "../../../ui/windows/npc/auction/auction-window";
import { GuildWindow } from "../../../ui/windows/npc/guild/guild-window";
import { type StallOptions, StallWindow } from "../../../ui/windows/npc/stalls/stall-window";
import { GameWindow } from "../../../ui/windows/shared/game-window";
import { guildErrorText } from "../../../ui/windows/social/guild-errors";
import { loadGuildFor } from "../character/own-guild";
import type { Client } from "../client";
import { showGuild } from "../server-events";
import { npcWindowContext } from "./npc-context";

export function openGuild(client: Client, npc: string): GuildWindow {
  const { game } = client;
  async function openRoom(id: number, code: number, join: boolean): Promise<void> {
    await enterGuildRoom(client, id, code, join);
    // An answer that comes late closes nothing that the player has begun meanwhile.
    if (guild.closed && GameWindow.current) client.chat?.system(inRoomText);
    else await showGuildRoom(client);
  }
  const guild = new GuildWindow({
    npc,
    ctx: { ...npcWindowContext(client), guildError: guildErrorText, openRoom },
    onChange: () => void (game.ch && loadGuildFor(client, game.ch).then(() => showGuild(client))),
  });
  return guild;
}

async function enterGuildRoom({ session }: Client, id: number, code: number, join: boolean): Promise<void> {
  // Whoever has a seat already is let in again.
  const room = await askAgain(session.net, () =>
    join ? session.joinMission(id) : session.missionRefresh(id),
  );
  setCurrentRoom({ ...room, code, boss: true });
}

async function showGuildRoom({ flow }: Client): Promise<void> {
  if (GameWindow.current) GameWindow.current.quiet = true;
  await flow.openWindow("missionBoard", { npc: "Skunk", type: 1 });
}

export const openAuction = (client: Client) => new AuctionWindow({ ctx: npcWindowContext(client) });

export const openStalls = (client: Client, options: Pick<StallOptions, "tab" | "seller"> = {}) =>
  new StallWindow({ ...options, ctx: npcWindowContext(client), myStall: client.game.myStall });
