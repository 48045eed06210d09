// The way from the item mall to more Jil: the website's page, or for a guest the binding of his account.

import { config } from "../../../core/config";
import { translate } from "../../../core/text";
import type { MallState } from "../../../game/rules/economy/mall";
import { sitePage } from "../../account/site-pages";
import type { ShopContext } from "./context";
import { button } from "./parts";

export interface TopUp {
  /** What the player has to do, in a few words. */
  readonly how: string;
  readonly terms: string;
  go(): void;
}

/** Null where Jil can't be topped up, as in the phone app. */
export function topupGo(ctx: ShopContext, { topup }: MallState): TopUp | null {
  if (config.nativeApp || !topup) return null;
  if (topup === "guest")
    return {
      how: translate("ผูกบัญชีก่อนเติม Jil"),
      terms: translate("บัญชีทดลองยังไม่มีรหัสผ่านสำหรับเข้าเว็บไซต์ ผูกบัญชีกับไอดีและรหัสผ่านของคุณก่อน แล้วจึงเติม Jil เข้าบัญชีนี้"),
      go: () => ctx.openAccount(),
    };
  return {
    how: translate("เติม Jil"),
    terms: translate(
      "Jil ที่เติมแลกคืนเป็นเงินไม่ได้และไม่คืนเงิน · ยกเลิกหรือโต้แย้งการชำระ = หัก Jil คืน · อายุต่ำกว่า 18 ปีต้องได้รับอนุญาตจากผู้ปกครอง",
    ),
    go: () => void window.open(sitePage("topup"), "_blank", "noopener"),
  };
}

export function topupButton({ how, terms, go }: TopUp, { topup }: MallState): HTMLElement {
  const label = topup === "preview" ? translate("{label} (ทดสอบ)", { label: how }) : how;
  const control = button("ecbtn gold ectopup", label, "topup", go);
  control.title =
    topup === "guest" ? terms : translate("เปิดหน้าเติม Jil ของเว็บไซต์ (แท็บใหม่) Jil เข้าเกมภายในไม่กี่วินาที");
  return control;
}
