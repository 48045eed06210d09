// How a member of the staff looks and whom he sees, as the server told at the entry.
import { setSeesHidden } from "../../../world/remotes/remotes";
import type { Client } from "../client";
import { refreshNameTag } from "../own-name-tag";

/** After every entry into a town or a mission. */
export function applyStaffLook(client: Client): void {
  const { session, game, state } = client;
  const { ch } = game;
  if (!session.gmLook || !ch) return;
  const { hidden, badge, rank, god } = session.gmLook;
  game.gmSelf = { hidden, badge, rank, god };
  ch.gmHidden = hidden;
  if (Boolean(ch.god) !== god) {
    ch.god = god;
    state.mission?.setGod(god);
  }
  setSeesHidden(rank > 0);
  refreshNameTag(client);
}
