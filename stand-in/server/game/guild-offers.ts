// What a guild can reach, buy, be given and fight on the local server.
import type { Period } from "./periods";

export const gilPerGxp = 10;
/** What one member may give in a day: Gil, and the GXP of items. */
export const dailyGil = 2000;
export const dailyItemGxp = 100;

/** In percent. */
export const buffOfLevel = (lv: number) => ({ exp: 2 * lv, gil: 2 * lv, drop: lv, rec: 5 * lv, hpmp: lv });

// biome-ignore format: one a line
export const achievements = [
  { name: "Good Company",   nameTh: "เพื่อนร่วมทาง",      kind: "members", need: 3,      gxp: 10 },
  { name: "A Full Table",   nameTh: "นั่งกันเต็มโต๊ะ",     kind: "members", need: 20,     gxp: 100 },
  { name: "Rainy Day Fund", nameTh: "เงินเก็บยามฝนตก",   kind: "money",   need: 10_000, gxp: 50 },
  { name: "Old Hands",      nameTh: "มือเก๋า",           kind: "level",   need: 500,    gxp: 80 },
  { name: "A Name in Town", nameTh: "ชื่อดังไปทั้งเมือง",  kind: "guildlv", need: 3,      gxp: 0 },
  { name: "Home Comforts",  nameTh: "บ้านแสนสบาย",      kind: "item",    need: 2,      gxp: 40 },
] as const;

// biome-ignore format: one a line
export const guildItems = [
  { i: 1, c: "f_wfg1", name: "Guild Banner",  des: "Hangs over the guild's door.", desTh: "แขวนไว้เหนือประตูกิลด์", money: 1000,   unlock: 1 },
  { i: 2, c: "d_tea1", name: "Common Kettle", des: "",                             desTh: "",                   money: 5000,   unlock: 2 },
  { i: 3, c: "k_map2", name: "Map Table",     des: "Every road, in one place.",    desTh: "ถนนทุกสายรวมไว้ที่เดียว", money: 20_000, unlock: 5 },
] as const;

export interface ShopOffer {
  readonly i: number;
  readonly c: string;
  /** Pieces of a set, and its price. */
  readonly n: number;
  readonly gp: number;
  readonly unlock: number;
  /** Sets in a period; 0 for any number. */
  readonly limit: number;
  readonly per: Period;
  readonly bound: boolean;
  readonly max: number;
}

// biome-ignore format: one a line
export const shopOffers: readonly ShopOffer[] = [
  { i: 1, c: "f_hpp1",  n: 5, gp: 4,   unlock: 1, limit: 0, per: "day",   bound: false, max: 99 },
  { i: 2, c: "d_pie1",  n: 2, gp: 6,   unlock: 1, limit: 3, per: "day",   bound: false, max: 3 },
  { i: 3, c: "f_box1",  n: 1, gp: 25,  unlock: 1, limit: 2, per: "week",  bound: false, max: 2 },
  { i: 4, c: "f_rss1",  n: 1, gp: 80,  unlock: 2, limit: 1, per: "ever",  bound: true,  max: 1 },
  { i: 5, c: "f_fwk1",  n: 3, gp: 10,  unlock: 1, limit: 0, per: "day",   bound: true,  max: 10 },
  { i: 6, c: "f_bagx1", n: 1, gp: 300, unlock: 5, limit: 1, per: "month", bound: true,  max: 1 },
];

// biome-ignore format: one a line
export const wantedItems = [
  { c: "m_wood1", per: 5, gxp: 2 },
  { c: "m_ore1",  per: 3, gxp: 3 },
  { c: "m_bar1",  per: 1, gxp: 10 },
] as const;

// biome-ignore format: one a line
export const bosses = [
  { tier: 1, m: 941, c: "m_bar1", n: 2, gp: 20, gxp: 30,  unlock: 1, money: 1000, hardLv: 2, hardMoney: 2500, attempts: 3 },
  { tier: 2, m: 942, c: "f_box1", n: 1, gp: 40, gxp: 60,  unlock: 2, money: 3000, hardLv: 0, hardMoney: 0,    attempts: 2 },
  { tier: 3, m: 946, c: "f_key1", n: 1, gp: 80, gxp: 120, unlock: 4, money: 8000, hardLv: 0, hardMoney: 0,    attempts: 1 },
] as const;

export type Boss = (typeof bosses)[number];

/** Percent of the usual: what a hard boss pays, and how tough its monsters are. */
export const hardBoss = { pay: 150, hp: 200, atk: 150 } as const;
export const bossHourGp = 200;
