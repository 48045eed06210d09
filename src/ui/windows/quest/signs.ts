// What the signs of the quest board's skin say.
import type { TextKey } from "../../../core/text";
import { bagSign } from "../npc/kit/signs";
import type { NamedArea, Signs } from "../shared/signs";
import { questPlaces as at, type questBanners, rewardPlaces as to } from "./geometry";

const pay = ({
  gil,
  exp,
}: {
  gil: readonly [number, number];
  exp: readonly [number, number];
}): NamedArea[] => [
  ["Gil ที่จะได้", gil[0] - 122, gil[1] - 32, 148, 60],
  ["EXP ที่จะได้", exp[0] - 122, exp[1] - 32, 148, 60],
];

export const bannerNames = {
  accept: "รับเควสแล้ว",
  fail: "ยกเลิกเควสแล้ว",
  complete: "เควสสำเร็จ!",
} as const satisfies Record<keyof typeof questBanners, TextKey>;

// biome-ignore format: a sign a line
export const questSigns: Signs = {
  "questwindow/questwindow": [
    [104, 0, 920, 1024],
    ["กระดานเควส", 292, 2, 250, 58],
    ["หมายเลขเควสที่เลือก", 262, at.number[1] - 4, 258, 34],
    ["เควสที่ทำเสร็จแล้ว", 262, at.total[1], 258, 34],
    ["เควสสูงสุดที่ทำเสร็จ", 262, at.highest[1], 258, 34],
    ["สิ่งที่ต้องทำ", at.objective[0], at.objective[1] - 46, 100, 30],
    ...pay(at),
    ["สิ่งที่ต้องนำมา", at.request[0], at.request[1] - 32, 80, 32],
    ["ของรางวัล", at.reward[0], at.reward[1] - 32, 80, 32],
  ],
  "questwindow/rewardpanel": [
    to.panel,
    ["ของรางวัล", 638, 20, 300, 58],
    ...pay(to),
    ["ของที่ยังไม่ได้รับ", to.owed[0], to.owed[1] - 32, 80, 32],
    bagSign(to.bag),
  ],
  "questwindow/stamp": "รับเควสนี้อยู่",
  "questwindow/rank": "เควสของคุณ",
  "questwindow/questaccept": bannerNames.accept,
  "questwindow/questfail": bannerNames.fail,
  "questwindow/questcomplete": bannerNames.complete,
};
