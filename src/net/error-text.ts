// What an error has to say to the player.
import { translate } from "../core/text";
import { isConnectionError } from "./replies";

/** Errors of the line itself: they are no texts to read. */
const lineErrors: readonly string[] = ["websocket error", "connect timeout"];

export function messageOf(error: unknown): string {
  const text = error instanceof Error ? error.message : String(error);
  return isConnectionError(error) || lineErrors.includes(text) ? translate("ติดต่อเซิร์ฟเวอร์ไม่ได้") : text;
}
