// The guild of the played character. It is asked for once, as the page hears of every change.
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client } from "../client";

export const guildKnownFor = ({ game }: Client, { cid }: CharacterSlot): boolean =>
  game.guild !== null && game.guildOwnerCid === cid;

export async function loadGuildFor({ session, game }: Client, { cid }: CharacterSlot): Promise<void> {
  const guild = await session.myGuild().catch(() => undefined);
  // Another character may be played by now.
  if (game.ch?.cid !== cid) return;
  game.guild = guild ?? false;
  // Without an answer the next town asks again.
  game.guildOwnerCid = guild === undefined ? 0 : cid;
}
