// Lets a shown town hear the steps and voices of everybody in it.
import type { Scope } from "../../core/scope";
import type { HeroModel } from "../../world/heroes";
import type { PlayerController } from "../../world/player/controller";
import type { RemotePlayer, RemotePlayers } from "../../world/remotes";
import { soundDirector } from "../../world/sound-director";
import { raceCode, raceRow } from "../rules/races";

const clipOf = (model: HeroModel | null): string | null => model?.action?.getClip().name ?? null;
const timeOf = (model: HeroModel | null): number | null => model?.action?.time ?? null;
const soundName = (race: string): string => raceRow(raceCode(race)).name;

/** Lets the town hear the player and everybody who comes, as long as they are there. */
export function watchSounds(
  player: PlayerController,
  race: string,
  remotes: RemotePlayers,
  scope: Scope,
): void {
  soundDirector.watch(player, {
    who: { obj: player.avatar.root, local: true },
    name: soundName(race),
    clip: () => clipOf(player.avatar),
    time: () => timeOf(player.avatar),
  });
  scope.add(() => soundDirector.unwatch(player));

  const watched = new Set<RemotePlayer>();
  scope.add(
    remotes.onChange((players) => {
      for (const other of players) {
        if (!other.avatar || watched.has(other)) continue;
        watched.add(other);
        soundDirector.watch(other, {
          who: { obj: other.avatar.root, gone: () => remotes.byActor.get(other.actor) !== other },
          name: soundName(other.race),
          clip: () => clipOf(other.avatar),
          time: () => timeOf(other.avatar),
        });
      }
      for (const other of watched) if (!players.includes(other)) watched.delete(other);
    }),
  );
  scope.add(() => {
    for (const other of watched) soundDirector.unwatch(other);
  });
}
