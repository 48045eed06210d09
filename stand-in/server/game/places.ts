// Where players stand: everybody in one place hears of the others there, and of nobody else.
import { config } from "../../../src/core/config";
import type { Account, Character } from "../accounts/records";
import type { Cast } from "./fish";
import type { Stall } from "./stalls";

/** A frame that is ready to be sent, made once for all who hear it. */
export type Frame = Uint8Array<ArrayBuffer>;

/** Point, speed and direction in wire numbers, as the client sent them. */
export interface Motion {
  x: number;
  y: number;
  z: number;
  speed: number;
  dirX: number;
  dirZ: number;
}

/** Somebody who stands in a place: a character in play, or one whom the server plays itself. */
export class Player {
  /** The number that the place knows it by; 0 before it has entered one. */
  actor = 0;
  place: Place | null = null;
  mount = "";
  /** A mount whose item has been used up for the one ride that is to come. */
  paidRide = "";
  /** In a mission, as its page told last. */
  hp: number | null = null;
  /** Staff may walk about unseen. */
  hidden = false;
  motion: Motion = { x: 0, y: 0, z: 0, speed: 0, dirX: 0, dirZ: 200 };
  /** When it moved last, by the server's clock. */
  movedAt = 0;
  /** A looping emote or a stall mat, which latecomers must be told of. */
  pose: Frame | null = null;
  stall: Stall | null = null;
  /** The line that it has in the water. */
  cast: Cast | null = null;
  /** For players whom the server plays: somebody has said something that they hear. */
  onWords: ((speaker: Player, text: string, channel: number) => void) | null = null;

  constructor(
    readonly account: Account,
    readonly character: Character,
    readonly hear: (frame: Frame) => void,
  ) {}
}

export const lastActorNumber = 32_767;

export class Place {
  readonly players = new Map<number, Player>();
  /** Made-up players, only counted: they fill a channel for a trial. */
  crowd = 0;
  private actor = 0;

  constructor(
    readonly town: number,
    readonly channel: number,
  ) {}

  get size(): number {
    return this.players.size + this.crowd;
  }

  /** Else it is a running mission. */
  get isTown(): boolean {
    return true;
  }

  nextActor(): number {
    do this.actor = (this.actor % lastActorNumber) + 1;
    while (this.players.has(this.actor));
    return this.actor;
  }

  /** Takes the player in under a new number. */
  enter(player: Player): void {
    player.actor = this.nextActor();
    player.place = this;
    this.players.set(player.actor, player);
  }

  leave(player: Player): void {
    this.players.delete(player.actor);
    player.place = null;
    player.pose = null;
    player.mount = "";
  }

  tell(frame: Frame, except: Player | null = null): void {
    for (const player of this.players.values()) if (player !== except) player.hear(frame);
  }
}

export const channelsPerTown = 10;
/** The guild town has one channel only. */
export const isOneChannelTown = (town: number): boolean => town === config.guildTownId;

/** All town channels that somebody has been in. */
export class Towns {
  private readonly places = new Map<string, Place>();

  constructor(readonly cap: number) {}

  channel(town: number, channel: number): Place {
    const key = `${town}/${channel}`;
    const place = this.places.get(key) ?? new Place(town, channel);
    this.places.set(key, place);
    return place;
  }

  /** The wanted channel, or the next one with room; every one full: the wanted one after all. */
  withRoom(town: number, wanted: number): Place {
    const count = isOneChannelTown(town) ? 1 : channelsPerTown;
    for (let i = 0; i < count; i++) {
      const place = this.channel(town, (wanted + i) % count);
      if (place.size < this.cap) return place;
    }
    return this.channel(town, wanted % count);
  }

  /** How many stand in a town's channel; null counts every town or channel. */
  size(town: number | null, channel: number | null): number {
    let size = 0;
    for (const place of this.places.values())
      if ((town ?? place.town) === place.town && (channel ?? place.channel) === place.channel)
        size += place.size;
    return size;
  }

  *players(): Generator<Player> {
    for (const place of this.places.values()) yield* place.players.values();
  }
}
