// The guild of the played character. It is asked for at every town entry, since a change may have gone unheard.
import { askAgain } from "../../../net/ask-again";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client } from "../client";

export async function loadGuildFor({ session, game }: Client, { cid }: CharacterSlot): Promise<void> {
  const guild = await askAgain(session.net, () => session.myGuild()).catch(() => undefined);
  // Another character may be played by now.
  if (game.ch?.cid !== cid) return;
  if (guild === undefined && game.guildOwnerCid === cid) return;
  game.guild = guild ?? false;
  game.guildOwnerCid = guild === undefined ? 0 : cid;
}
