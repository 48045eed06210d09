// Where a character is: read from the town that is shown, or from a record that the browser kept.
import { config } from "../../../core/config";
import { numberOr, recordOr } from "../../../core/read";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client, Whereabouts } from "../client";

/** Where a character starts: members of a guild meet in the guild town. */
export const defaultTownOf = (slot: CharacterSlot | undefined): number =>
  slot && slot.guild > 0 ? config.guildTownId : config.defaultTownId;

/** Null outside towns. */
export function currentWhere({ state, game, session }: Client): Whereabouts | null {
  const { town } = state;
  if (!game.ch || !town) return null;
  const { x, y, z } = town.player.pos;
  return { cid: game.ch.cid, town: town.id, channel: session.channel, spot: { x, y, z } };
}

export function readWhere(value: unknown): Whereabouts | null {
  const { cid, town, channel, spot } = recordOr(value);
  if (!numberOr(cid)) return null;
  const { x, y, z } = recordOr(spot);
  const known = [x, y, z].every((part) => typeof part === "number" && Number.isFinite(part));
  return {
    cid: numberOr(cid),
    town: numberOr(town),
    channel: typeof channel === "number" ? channel : null,
    spot: known ? { x: numberOr(x), y: numberOr(y), z: numberOr(z) } : null,
  };
}
