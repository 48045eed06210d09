// A purchase, a trade or a letter that was on its way when the line went: its window has closed, so the chat tells of it.
import { translate } from "../../../core/text";
import type { Client } from "../client";

/** Nobody knows what has become of it, and it is never sent again by itself. */
export function tellOfLostDeal({ session, chat }: Client): void {
  if (session.takeLostDeal()) chat?.system(translate("ยังไม่ได้รับคำตอบ กรุณาตรวจสอบกระเป๋า / จดหมายก่อนลองใหม่"));
}
