// What an error has to say to the player.
import { isShownText, translate } from "../core/text";
import { isConnectionError } from "./replies";

/** Errors of the line itself: they are no texts to read. */
const lineErrors: readonly string[] = ["websocket error", "connect timeout", "not connected"];

export function messageOf(error: unknown): string {
  const text = error instanceof Error ? error.message : String(error);
  return isConnectionError(error) || lineErrors.includes(text) ? translate("ติดต่อเซิร์ฟเวอร์ไม่ได้") : text;
}

/** Why a town or a mission couldn't be entered. Only texts that the page has written for the player are shown. */
export function entryFailureText(error: unknown): string {
  const text = messageOf(error);
  return isShownText(text) ? text : translate("โหลดข้อมูลเกมไม่ได้ กรุณาลองใหม่");
}
