// How a guild grows, what its level gives to a member, and the whole of it as the guild window reads it.

import { sum } from "../../../src/core/numbers";
import type { Account } from "../accounts/records";
import { multipliersOf } from "../events/schedule";
import type { Realm } from "../realm";
import {
  achievements,
  bosses,
  bossHourGp,
  buffOfLevel,
  dailyGil,
  dailyItemGxp,
  gilPerGxp,
  guildItems,
  hardBoss,
  shopOffers,
  wantedItems,
} from "./guild-offers";
import { type Guild, guildLevel, guildOf, levelStarts, memberOf, membersPerLevel } from "./guilds";
import { counted } from "./periods";
import { membersOf, waitingRooms } from "./rooms";

/** The names of what is counted, for a member and for the guild. */
export const countOf = {
  gil: "guild gil",
  itemGxp: "guild items",
  bought: (offer: number) => `guild shop ${offer}`,
  claimed: (tier: number) => `guild boss ${tier}`,
  given: (uid: number) => `given by ${uid}`,
  calls: (tier: number) => `calls ${tier}`,
  beaten: (tier: number) => `beaten ${tier}`,
} as const;

const newMemberHours = ({ options }: Realm): number => options.guildHours ?? 24;
export const leastBossTeam = ({ options }: Realm): number => options.bossMin ?? 2;
export const gpPercent = (realm: Realm): number =>
  Math.max(realm.options.bossHour ? bossHourGp : 0, multipliersOf(realm).gp);

/** Seconds until a new member gets the buff and may spend GP. */
export function waitOf(realm: Realm, guild: Guild, account: Account): number {
  const joined = memberOf(guild, account)?.joined ?? realm.now();
  return Math.max(0, Math.ceil((joined - realm.now()) / 1000 + newMemberHours(realm) * 3600));
}

/** Null without a guild, and for a new member. */
export function guildBuffOf(realm: Realm, account: Account): ReturnType<typeof buffOfLevel> | null {
  const guild = guildOf(realm, account);
  return guild && waitOf(realm, guild, account) === 0 ? buffOfLevel(guildLevel(guild)) : null;
}

/** Each member counts with his highest character. */
const totalLevel = ({ store }: Realm, { members }: Guild): number =>
  sum(
    members.map(({ uid }) => Math.max(0, ...(store.accounts.get(uid)?.characters ?? []).map((c) => c.level))),
  );

/** Each pays once; what one pays may reach the next. True when there was one. */
export function payAchievements(realm: Realm, guild: Guild): boolean {
  const reached = {
    members: guild.members.length,
    money: guild.money,
    level: totalLevel(realm, guild),
    guildlv: guildLevel(guild),
    item: guild.items.length,
  };
  const next = achievements.find(
    ({ name, kind, need }) => reached[kind] >= need && !guild.achieved.includes(name),
  );
  if (!next) return false;
  guild.achieved.push(next.name);
  guild.gxp += next.gxp;
  realm.store.changed();
  payAchievements(realm, guild);
  return true;
}

export function guildState(realm: Realm, guild: Guild, account: Account) {
  const now = realm.now();
  const inThai = account.language === "th";
  const lv = guildLevel(guild);
  const isTop = lv === levelStarts.length;
  const wait = waitOf(realm, guild, account);
  const own = (what: string, per: "day" | "week"): number => counted(account.counters, what, per, now);
  const thisWeek = (what: string): number => counted(guild.counters, what, "week", now);
  return {
    lv,
    gxp: guild.gxp,
    from: levelStarts[lv - 1],
    to: isTop ? 0 : levelStarts[lv],
    cap: lv * membersPerLevel,
    nextCap: (isTop ? lv : lv + 1) * membersPerLevel,
    buff: buffOfLevel(lv),
    ...(!isTop && { nextBuff: buffOfLevel(lv + 1) }),
    buffIn: wait,
    buffHours: newMemberHours(realm),
    total: totalLevel(realm, guild),
    ach: achievements.map(({ nameTh, ...one }) => ({
      ...one,
      name: inThai ? nameTh : one.name,
      done: guild.achieved.includes(one.name),
    })),
    items: guildItems.map(({ desTh, ...item }) => ({
      ...item,
      des: inThai ? desTh : item.des,
      owned: guild.items.includes(item.i),
    })),
    shop: shopOffers.map((offer) => ({
      ...offer,
      per: offer.per === "ever" ? "once" : offer.per,
      bought: counted(account.counters, countOf.bought(offer.i), offer.per, now),
    })),
    gp: account.gp,
    shopIn: wait,
    donate: wantedItems,
    today: {
      item: own(countOf.itemGxp, "day"),
      itemCap: dailyItemGxp,
      gil: own(countOf.gil, "day"),
      gilCap: dailyGil,
    },
    gilPerGxp,
    week: Object.fromEntries(guild.members.map(({ uid }) => [uid, thisWeek(countOf.given(uid))])),
    boss: bosses.map((boss) => ({
      ...boss,
      used: thisWeek(countOf.calls(boss.tier)),
      claimed: own(countOf.claimed(boss.tier), "week") > 0,
      done: thisWeek(countOf.beaten(boss.tier)) > 0,
    })),
    bossHour: realm.options.bossHour ?? false,
    bossHourOnly: false,
    hardPay: hardBoss.pay,
    gpPct: gpPercent(realm),
    hardHp: hardBoss.hp,
    hardAtk: hardBoss.atk,
    sItems: false,
    bossMin: leastBossTeam(realm),
    bossRooms: waitingRooms(realm).flatMap((room) => {
      if (room.boss?.guild !== guild) return [];
      const members = membersOf(room);
      const { tier, hard } = room.boss;
      return {
        room: room.id,
        m: room.code,
        tier,
        hard: hard !== null,
        host: members[0]?.character.name,
        n: members.length,
      };
    }),
  };
}
