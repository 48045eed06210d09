// What browser tests read of the running game, through the page's own hook.
import type { CharacterSlot } from "../src/game/rules/characters/characters";
import type { GameSession } from "../src/net/session/session";
import type { GuildRecord } from "../src/net/session/session-social";

interface Place {
  readonly x: number;
  readonly y: number;
  readonly z: number;
}

/** The page's `__brm`, as far as tests use it. */
export interface Hook {
  readonly client: { readonly flow: { openWindow(name: string, options: object): Promise<unknown> } };
  readonly state: {
    readonly town: {
      readonly id: number;
      readonly player: { readonly pos: Place & { copy(place: Place): void } };
      readonly interact: { readonly exits: readonly { readonly town: number; readonly at: Place }[] };
      readonly remotes: {
        readonly byActor: ReadonlyMap<
          number,
          {
            readonly name: string;
            readonly guildTag: string;
            readonly moving: boolean;
            readonly look: string;
            readonly avatar: unknown;
          }
        >;
      };
    } | null;
  };
  readonly game: { readonly ch: CharacterSlot; readonly guild: GuildRecord | false | null };
  readonly session: Omit<GameSession, "net"> & {
    readonly net: { readonly ws: unknown; readonly listeners: ReadonlyMap<unknown, readonly unknown[]> };
  };
  readonly engine: {
    readonly updates: ReadonlySet<unknown>;
    onUpdate(fn: () => void): () => void;
    onRender(fn: () => void): () => void;
    readonly scene: {
      readonly children: readonly unknown[];
      traverse(fn: (node: { frustumCulled: boolean }) => void): void;
    };
    readonly renderer: { readonly info: { readonly memory: { geometries: number; textures: number } } };
  };
  enterTown(
    ch: CharacterSlot,
    town: number,
    from?: number | null,
    arrival?: { channel?: number },
  ): Promise<boolean>;
}
