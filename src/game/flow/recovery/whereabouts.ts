// Where a character is: read from the town that is shown, or from a record that the browser kept.
import { config } from "../../../core/config";
import { numberOr, ownValue, recordOr } from "../../../core/read";
import type { CharacterSlot } from "../../rules/characters/characters";
import type { Client, Whereabouts } from "../client";

/** Where a character starts: members of a guild meet in the guild town. */
export const defaultTownOf = (slot: CharacterSlot | undefined): number =>
  slot && slot.guild > 0 ? config.guildTownId : config.defaultTownId;

/** The town that a mission was left for, when the page knows it. */
export const townAfter = (town: number, ch: CharacterSlot): number =>
  ownValue(config.townTable, town) ? town : defaultTownOf(ch);

/** Null outside towns and missions. */
export function currentWhere({ state, game, session }: Client): Whereabouts | null {
  const { town, mission } = state;
  if (game.ch && mission)
    return {
      cid: game.ch.cid,
      town: game.townId ?? config.defaultTownId,
      channel: null,
      spot: null,
      mission: true,
      match: mission.pvp && !mission.ended,
    };
  if (!game.ch || !town) return null;
  const { x, y, z } = town.player.pos;
  return {
    cid: game.ch.cid,
    town: town.id,
    channel: session.channel,
    spot: { x, y, z },
    stall: game.myStall.open,
  };
}

export function readWhere(value: unknown): Whereabouts | null {
  const { cid, town, channel, spot, mission, match, stall } = recordOr(value);
  if (!numberOr(cid)) return null;
  const { x, y, z } = recordOr(spot);
  const known = [x, y, z].every((part) => typeof part === "number" && Number.isFinite(part));
  return {
    cid: numberOr(cid),
    town: numberOr(town),
    mission: mission === true,
    match: match === true,
    stall: stall === true,
    channel: typeof channel === "number" ? channel : null,
    spot: known ? { x: numberOr(x), y: numberOr(y), z: numberOr(z) } : null,
  };
}
