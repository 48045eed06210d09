// The page's one player of emotes, for towns and missions alike.
import type { Scope } from "../../../core/scope";
import { showEmoteBubble } from "../../../ui/chat/emote-bubbles";
import { EmotePlayer } from "../../../world/items/emote-player";
import type { Client } from "../client";
import { hearTownItem } from "../town/town-effects";

let player: EmotePlayer | null = null;

/** Made with the first place that is entered, and kept. */
export function emotePlayer(client: Client): EmotePlayer {
  const { engine, session, state, game } = client;
  player ??= new EmotePlayer({
    engine,
    session,
    scene: () => state.mission ?? state.town,
    ch: () => game.ch,
    effects: () => state.mission?.effects ?? state.town?.effects() ?? null,
    bubble: (avatar, name) => showEmoteBubble(engine, avatar, name),
    onItem(actor, action) {
      if (state.mission) state.mission.itemHeard(actor, action);
      else hearTownItem(client, actor, action);
    },
  });
  return player;
}

/** False when the player can't show it now. */
export const playEmote = (client: Client, code: number): boolean => emotePlayer(client).play(code);

/** Before a place is entered on the server, which at once tells who sits there. */
export function hearEmotes(client: Client, scope: Scope): void {
  const emotes = emotePlayer(client);
  scope.add(() => emotes.forgetPlace());
}
