// Lets a town or a mission hear the steps and voices of the players in it.
import type { Scope } from "../../core/scope";
import { raceCode, raceRow } from "../../game/rules/characters/races";
import type { PlayerController } from "../player/controller";
import type { RemotePlayer } from "../remotes/remote-player";
import type { RemotePlayers } from "../remotes/remotes";
import { soundDirector } from "./sound-director";

/** Follows somebody's body, which is another one after each change of clothes. */
function watch(
  player: PlayerController | RemotePlayer,
  race: string,
  who: { local?: boolean; gone?(): boolean },
): void {
  const action = () => player.avatar?.action;
  soundDirector.watch(player, {
    who: {
      ...who,
      get obj() {
        return player.avatar?.root ?? null;
      },
    },
    name: raceRow(raceCode(race)).name,
    clip: () => action()?.getClip().name,
    time: () => action()?.time,
  });
}

/** Again whenever he takes the shape of another race. */
export const watchOwnSounds = (player: PlayerController, race: string): void =>
  watch(player, race, { local: true });

/** Hears the player and everybody who comes, as long as they are there. */
export function watchSounds(
  player: PlayerController,
  race: string,
  remotes: RemotePlayers,
  scope: Scope,
): void {
  watchOwnSounds(player, race);
  scope.add(() => soundDirector.unwatch(player));

  const watched = new Set<RemotePlayer>();
  scope.add(
    remotes.onChange((players) => {
      for (const other of players) {
        if (!other.avatar || watched.has(other)) continue;
        watched.add(other);
        watch(other, other.race, { gone: () => remotes.byActor.get(other.actor) !== other });
      }
      for (const other of watched) if (!players.includes(other)) watched.delete(other);
    }),
  );
  scope.add(() => {
    for (const other of watched) soundDirector.unwatch(other);
  });
}
