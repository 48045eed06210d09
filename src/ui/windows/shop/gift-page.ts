// The page on which a gift code is typed in. A code without an answer is never sent again.

import { ownValue } from "../../../core/read";
import { refusalTexts, translate } from "../../../core/text";
import { formatAmount, type RewardRecord, readRewards } from "../../../game/rules/economy/rewards";
import { isConnectionError, jsonOf } from "../../../net/replies";
import { windowRefusals } from "../../../net/window-refusals";
import { touchFirst } from "../../account/fields";
import { makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import type { ShopFrame } from "./context";
import { bold, group, muted, present, span } from "./parts";
import { rewardLine } from "./reward-line";

const giftErrorText = refusalTexts(windowRefusals.giftCode, {
  unknown: "ไม่มีโค้ดนี้ หรือโค้ดถูกปิด",
  used: "ไอดีนี้ใช้โค้ดนี้ไปแล้ว",
  expired: "โค้ดหมดอายุแล้ว",
  usedUp: "โค้ดนี้ถูกใช้ครบแล้ว",
  lockedOut: "พิมพ์โค้ดผิดหลายครั้ง ลองใหม่อีก {min} นาที",
  malformed: "รูปแบบโค้ดไม่ถูกต้อง ใช้ A-Z และตัวเลข 4-24 ตัว",
});

const coins: Readonly<Record<string, readonly [badge: string, name: string]>> = {
  jil: ["J", "Jil"],
  gil: ["G", "Gil"],
  rp: ["RP", translate("RP (ใช้ซื้อของ)")],
};

function giftRow(frame: ShopFrame, { k, c = "", n, b, mail }: RewardRecord): HTMLElement {
  if (k === "item")
    return group(
      "ecrow",
      frame.icon(c),
      bold(frame.item(c).name),
      span("gcn", `x${formatAmount(n)}`),
      b && span("ectag gcbound", translate("ผูกไอดี")),
      mail && span("ectag gcmail", translate("จดหมาย")),
    );
  const coin = ownValue(coins, k);
  const [badge, name] = coin ?? ["EXP", "EXP"];
  return group(
    "ecrow",
    span(`gccoin ${coin ? k : "exp"}`, badge),
    bold(name),
    span("gcn", `+${formatAmount(n)}`),
  );
}

/** What the result area shows; null, and the player is told why, when the code has brought nothing that we know of. */
async function redeem(frame: ShopFrame, code: string): Promise<HTMLElement[] | null> {
  const { ctx } = frame;
  const reply = await ctx.session.giftCode(code).catch((error) => {
    const isUnknown = isConnectionError(error);
    frame.say(translate(isUnknown ? "ยังไม่ได้รับคำตอบ กรุณาตรวจสอบกระเป๋า / จดหมายก่อนลองใหม่" : "ไม่สำเร็จ"), true);
    if (isUnknown) void ctx.rereadBag();
  });
  if (!reply) return null;
  const { ret, wait, name, line } = reply;
  if (ret !== 1) {
    frame.say(giftErrorText(ret, "ใช้โค้ดไม่ได้", { min: Math.ceil(wait / 60) }), true);
    return null;
  }
  const rewards = readRewards(jsonOf(line));
  const items = rewardLine(frame, rewards);
  const message = translate(name ? 'ได้รับของขวัญจาก "{name}": {items}' : "ใช้โค้ดแล้ว ได้รับ {items}", {
    name,
    items,
  });
  frame.say(message);
  ctx.chat?.system(message);
  guiSound("questComplete");
  return present([
    bold(translate(name ? 'ได้รับของขวัญจาก "{name}"' : "ได้รับของขวัญ", { name }), "gchead"),
    group("gclist", ...rewards.map((reward) => giftRow(frame, reward))),
    rewards.some(({ mail }) => mail) && muted(translate("กระเป๋าเต็ม ส่งไอเทมไปที่กล่องจดหมายแล้ว")),
  ]);
}

export function drawGiftPage(frame: ShopFrame): void {
  const input = makeElement("input", "gcinput");
  Object.assign(input, {
    maxLength: 32,
    placeholder: "XXXX-XXXX-XXXX",
    autocomplete: "off",
    spellcheck: false,
  });
  input.setAttribute("aria-label", translate("โค้ดของขวัญ"));
  const submit = makeElement("button", "ecbtn gold", translate("ใช้โค้ด"));
  const result = group("gcresult");
  const form = makeElement("form", "gcbox");
  form.append(input, submit);
  form.addEventListener("submit", async (event) => {
    event.preventDefault();
    Object.assign(submit, { disabled: true, textContent: translate("กำลังตรวจสอบ...") });
    const shown = await redeem(frame, input.value);
    Object.assign(submit, { disabled: false, textContent: translate("ใช้โค้ด") });
    if (!shown) return;
    result.replaceChildren(...shown);
    input.value = "";
  });
  const about = translate(
    "โค้ดจากกิจกรรมหรือประกาศของทีมงาน (ใส่ขีดหรือไม่ก็ได้) แต่ละไอดีใช้โค้ดหนึ่งได้ครั้งเดียว ของเข้ากระเป๋า หรือส่งทางจดหมายเมื่อกระเป๋าเต็ม · พิมพ์ผิดหลายครั้งติดกันจะต้องรอสักพัก",
  );
  frame.page.replaceChildren(group("echead muted", about), form, result);
  if (!touchFirst()) input.focus();
}
