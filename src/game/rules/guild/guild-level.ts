// How far a guild has come and what it offers to a member, as the server tells it, and the sums that follow from it.
import { listOr, mapOf, numberOr, type Outside, recordOr, textOr } from "../../../core/read";

/** The fields of a model, each of the model's kind; the model's own value where the record has none. */
function fieldsOf<Model extends Record<string, number | string | boolean>>(
  value: Outside,
  model: Model,
): Model {
  const record = recordOr(value);
  const read = ([key, fallback]: [string, number | string | boolean]) => {
    if (typeof fallback === "boolean") return [key, Boolean(record[key])];
    return [
      key,
      typeof fallback === "number" ? numberOr(record[key], fallback) : textOr(record[key], fallback),
    ];
  };
  return Object.fromEntries(Object.entries(model).map(read));
}

const no = false as boolean;

/** All in percent; `rec` is the recovery. */
const buff = { exp: 0, gil: 0, drop: 0, rec: 0, hpmp: 0 };
const achievement = { name: "", kind: "", need: 0, gxp: 0, done: no };
/** `i` is an entry's id and `c` its item's code, here and below. */
const guildItem = { i: 0, c: "", name: "", des: "", money: 0, unlock: 0, owned: no };
/** A set of `n` pieces costs `gp`. `limit` sets may be bought `per` period, `max` of them at once. */
const gpOffer = { i: 0, c: "", n: 1, gp: 0, unlock: 0, limit: 0, bought: 0, per: "", bound: no, max: 99 };
/** A set of `per` pieces gives `gxp`. */
const wantedItem = { c: "", per: 1, gxp: 0 };
// biome-ignore format: the call, its hard form, the week, the reward
const boss = {
  m: 0, tier: 0, unlock: 0, money: 0,
  hardLv: 0, hardMoney: 0,
  used: 0, attempts: 0, claimed: no, done: no,
  c: "", n: 0, gp: 0, gxp: 0,
};
const bossRoom = { room: 0, m: 0, tier: 0, hard: no, host: "", n: 0 };

export type GuildLevelBuff = typeof buff;
export type GuildItem = typeof guildItem;
export type GpOffer = typeof gpOffer;
export type WantedItem = typeof wantedItem;
export type GuildBoss = typeof boss;
export type BossRoom = typeof bossRoom;
export type GuildLevelState = NonNullable<ReturnType<typeof readGuildLevel>>;

export function readGuildLevel(json: Outside) {
  if (typeof json !== "object" || json === null) return null;
  const state = recordOr(json);
  const list = <Model extends Record<string, number | string | boolean>>(
    key: string,
    model: Model,
  ): Model[] => listOr(state[key]).map((entry) => fieldsOf(entry, model));
  return {
    // `from` and `to` are the GXP at which this level and the next begin; the waits are in seconds.
    ...fieldsOf(state, { lv: 0, gxp: 0, from: 0, to: 0, cap: 50, nextCap: 0, buffIn: 0, buffHours: 24 }),
    ...fieldsOf(state, { gp: 0, shopIn: 0, gilPerGxp: 0 }),
    ...fieldsOf(state, { bossHour: no, bossHourOnly: no, sItems: no, bossMin: 0 }),
    ...fieldsOf(state, { hardPay: 100, gpPct: 100, hardHp: 100, hardAtk: 100 }),
    total: typeof state["total"] === "number" ? state["total"] : null,
    buff: fieldsOf(state["buff"], buff),
    nextBuff: state["nextBuff"] ? fieldsOf(state["nextBuff"], buff) : null,
    today: fieldsOf(state["today"], { item: 0, itemCap: 0, gil: 0, gilCap: 0 }),
    /** GXP given this week, by account number. */
    week: state["week"] ? mapOf(state["week"], (gxp) => numberOr(gxp)) : null,
    ach: list("ach", achievement),
    items: list("items", guildItem),
    shop: list("shop", gpOffer),
    donate: list("donate", wantedItem).filter(({ per }) => per > 0),
    boss: list("boss", boss),
    bossRooms: list("bossRooms", bossRoom),
  };
}

export const setsLeft = ({ limit, bought }: GpOffer): number =>
  limit > 0 ? Math.max(0, limit - bought) : Number.POSITIVE_INFINITY;

/** How many whole sets of a stack may still be given today. */
export function setsToGive({ today }: GuildLevelState, { per, gxp }: WantedItem, qty: number) {
  const room = Math.max(0, today.itemCap - today.item);
  return { sets: Math.floor(Math.min(qty / per, gxp > 0 ? room / gxp : qty)), dayIsFull: room < gxp };
}

/** What a call needs, and what the first win of the week pays to each member and to the guild. */
export function bossTerms(state: GuildLevelState, called: GuildBoss, hard: boolean) {
  const share = (amount: number, percent = hard ? state.hardPay : 100): number =>
    Math.floor((amount * percent) / 100);
  return {
    exists: !hard || called.hardLv > 0,
    level: hard ? called.hardLv : called.unlock,
    fee: hard ? called.hardMoney : called.money,
    gp: share(share(called.gp), state.gpPct),
    gxp: share(called.gxp),
    items: Math.max(1, share(called.n)),
  };
}
