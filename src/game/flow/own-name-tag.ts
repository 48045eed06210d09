// The name tag over the own hero.
import type { TagFields } from "../../world/labels/tag-picture";
import type { Client } from "./client";

/** Of the badge that a member of the staff wears; 0 for none. */
const staffRank = ({ game: { gmSelf } }: Client): number => (gmSelf?.badge ? Math.max(1, gmSelf.rank) : 0);

export function ownTagFields(client: Client): TagFields {
  const { ch, guild } = client.game;
  return {
    name: ch?.name,
    level: ch?.level,
    guild: guild || null,
    uid: client.session.uid,
    gm: staffRank(client),
  };
}

/** After a change of name, level, guild or badge. */
export function refreshNameTag(client: Client): void {
  const { game, state } = client;
  if (game.ch) (state.mission ?? state.town)?.player.tag?.userData.set(ownTagFields(client));
}
