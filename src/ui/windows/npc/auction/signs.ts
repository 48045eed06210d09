// What the signs of the auction window's skin say.

import type { TextKey } from "../../../../core/text";
import type { AuctionState, AuctionTopic } from "../../../../game/rules/economy/auctions";
import type { NamedArea, Signs } from "../../shared/signs";
import { bagSign, purseSigns } from "../kit/signs";
import {
  auctionPlaces as at,
  auctionColumns,
  type auctionMenus,
  auctionMoney,
  menuLineStep,
} from "./geometry";

export const topicNames: Readonly<Record<AuctionTopic, TextKey>> = {
  wep: "อาวุธ",
  arm: "ชุด",
  acc: "หมวก",
  bot: "รองเท้า",
  trn: "เครื่องประดับ",
  pet: "สัตว์เลี้ยง",
  fld: "พาหนะ",
  fod: "อาหาร",
  mat: "วัตถุดิบ",
  rcp: "สูตร",
  pin: "อื่นๆ",
};

/** What the mark beside a bid means. */
export const stateNames: Readonly<Record<AuctionState, TextKey>> = {
  sold: "ขายแล้ว",
  won: "คุณชนะประมูล",
  lose: "จบแล้ว",
  nobid: "ไม่มีคนประมูล",
  highbid: "คุณให้ราคาสูงสุด",
  outbid: "มีคนให้ราคาสูงกว่าคุณ",
  bid: "มีคนประมูลแล้ว",
};

/** What stands before the lines of each menu. */
// biome-ignore format: a menu a line
export const menuNames = {
  buy: ["ราคาประมูล", "ราคาที่คุณให้"],
  sell: ["ราคาเริ่มต้น", "ราคาซื้อทันที", "จำนวนวัน"],
  edit: ["ราคาประมูล"],
  getitem: ["คุณชนะที่ราคา"],
  getmoney: ["ขายได้ในราคา"],
  lose: ["จบที่ราคา"],
  nobid: [],
} as const satisfies Record<keyof typeof auctionMenus, readonly TextKey[]>;

const menuSigns = Object.entries(menuNames).map(([menu, names]) => [
  `auction/menu_${menu}`,
  [
    at.menu,
    ...names.map(
      (name, i): NamedArea => [name, at.menu[0] + 6, at.line[1] + i * menuLineStep, 108, at.line[3]],
    ),
  ],
]);

// biome-ignore format: a sign a line
export const auctionSigns: Signs = {
  "auction/auction_window": [
    [74, 0, 950, 1024],
    ["ประมูล", 180, 2, 400, 58],
    ...purseSigns(auctionMoney),
    bagSign(at.bag),
    [null, ...at.refresh],
    ...auctionColumns.map(([, place]): NamedArea => [null, ...place]),
  ],
  ...Object.fromEntries(menuSigns),
  ...Object.fromEntries(Object.entries(topicNames).map(([topic, name]) => [`auction/type_${topic}`, name])),
  ...Object.fromEntries(
    Object.entries(stateNames).flatMap(([state, name]) => [
      [`auction/star_${state}`, name],
      [`auction/result_${state}`, name],
    ]),
  ),
};

/** The heads of the list. */
export const columnNames = {
  item: "ไอเทม",
  lv: "เลเวล",
  bid: "ราคาประมูล",
  buyout: "ราคาซื้อทันที",
  time: "เวลาที่เหลือ",
} as const;
