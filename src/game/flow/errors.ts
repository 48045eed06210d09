// What an error has to say to the player.
import { translate } from "../../core/text";
import { isConnectionError } from "../../net/replies";

export function messageOf(error: unknown): string {
  if (isConnectionError(error)) return translate("ติดต่อเซิร์ฟเวอร์ไม่ได้");
  return error instanceof Error ? error.message : String(error);
}
