// Guilds: who belongs to which, and what their members are told of them. An account's characters share its guild.
import { GuildRank } from "../../../src/game/rules/guild/guild-ranks";
import { events, keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";
import type { Realm } from "../realm";
import type { Session } from "../session";
import type { Counters } from "./periods";

export interface GuildMember {
  readonly uid: number;
  rank: number;
  /** Unix ms. */
  readonly joined: number;
}

export interface Guild {
  readonly gid: number;
  name: string;
  /** Emblem x 100 + background. */
  icon: number;
  notice: string;
  money: number;
  /** Guild experience: what the level grows by. */
  gxp: number;
  members: GuildMember[];
  /** The names of its achievements, and the numbers of what it has bought. */
  achieved: string[];
  items: number[];
  counters: Counters;
  /** When a ticket was last spent on its name, in Unix ms; 0 never. */
  renamedAt: number;
}

export interface GuildInvitation {
  /** The name of whoever has invited. */
  readonly from: string;
  /** Until when it holds. For somebody in a mission, whose page asks nothing there, that begins in his next town. */
  until: number;
  /** Where he was asked last. A line that is lost, or a page that is loaded again, takes the question with it. */
  line: Session | undefined;
}

export const newGuild = (fields: Pick<Guild, "gid" | "name" | "icon"> & Partial<Guild>): Guild => ({
  notice: "",
  money: 0,
  gxp: 0,
  members: [],
  achieved: [],
  items: [],
  counters: {},
  renamedAt: 0,
  ...fields,
});

/** The guild experience with which each level begins. */
export const levelStarts = [0, 50, 200, 600, 1500] as const;
export const membersPerLevel = 10;

export const guildLevel = ({ gxp }: Guild): number => levelStarts.filter((start) => start <= gxp).length;

export const isFull = (guild: Guild): boolean => guild.members.length >= guildLevel(guild) * membersPerLevel;

export const memberOf = (guild: Guild, { uid }: Account): GuildMember | undefined =>
  guild.members.find((member) => member.uid === uid);

export function guildOf({ store }: Realm, account: Account): Guild | undefined {
  for (const guild of store.guilds.values()) if (memberOf(guild, account)) return guild;
  return undefined;
}

export function areGuildMates(realm: Realm, one: Account, other: Account): boolean {
  const guild = guildOf(realm, one);
  return guild !== undefined && memberOf(guild, other) !== undefined;
}

/** What name tags show: "name%icon%rank". */
export function guildTag(realm: Realm, account: Account): string {
  const guild = guildOf(realm, account);
  return guild ? `${guild.name}%${guild.icon}%${memberOf(guild, account)?.rank}` : "none";
}

/** The leader comes first, then by rank those who have been there longest. */
const inOrder = ({ members }: Guild): GuildMember[] =>
  [...members].sort((a, b) => a.rank - b.rank || a.joined - b.joined);

/** The guild with all its members; without one, only that there is none. */
export function guildFields(realm: Realm, guild: Guild | undefined): WireFields {
  const key = keys.guild;
  if (!guild) return { [key.gid]: 0 };
  const rows = inOrder(guild).flatMap(({ uid, rank }) => {
    const account = realm.store.accounts.get(uid);
    if (!account) return [];
    const played = realm.playerWith(uid)?.character;
    const name = (played ?? account.characters[0])?.name ?? account.display;
    const ago = account.seen > 0 ? Math.floor((realm.now() - account.seen) / 1000) : -1;
    return [{ text: `${uid}%${name}%${rank}%${Number(played !== undefined)}`, ago: played ? 0 : ago }];
  });
  return {
    [key.gid]: guild.gid,
    [key.name]: guild.name,
    [key.level]: guildLevel(guild),
    [key.money]: guild.money,
    [key.icon]: guild.icon,
    [key.members]: rows.map(({ text }) => text).join(),
    [key.total]: rows.length,
    [key.notice]: guild.notice,
    [key.seen]: Int32Array.from(rows, ({ ago }) => ago),
  };
}

/** Something about the guild has changed, which all members see in their windows and name tags. */
export function tellGuild(realm: Realm, guild: Guild): void {
  const fields = guildFields(realm, guild);
  for (const session of realm.sessions)
    if (session.account && memberOf(guild, session.account)) session.push(events.guild, fields);
}

/**
 * Takes the account out of its guild, which ends with its last member. A leader's place goes to the next in order, whom
 * it gives.
 */
export function removeMember(realm: Realm, account: Account): Account | undefined {
  const guild = guildOf(realm, account);
  if (!guild) return undefined;
  guild.members = guild.members.filter(({ uid }) => uid !== account.uid);
  const [first] = inOrder(guild);
  const heir = first && first.rank !== GuildRank.leader ? realm.store.accounts.get(first.uid) : undefined;
  if (first) first.rank = GuildRank.leader;
  else realm.store.guilds.delete(guild.gid);
  realm.store.changed();
  tellGuild(realm, guild);
  return heir;
}
