// What the server says just before it ends a connection: the staff removed the player, or the account is logged out.
import { numberOr, textOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { events, keys } from "../../../net/codes";
import { payloadOf } from "../../../net/replies";
import type { WireParams } from "../../../net/wire";
import { formatBangkokDateTime } from "../../rules/format";
import type { Client } from "../client";

interface LineNotice {
  readonly text: string;
  /** The account was logged out everywhere, so the page must not log in by itself. */
  readonly loggedOut: boolean;
}

export interface LineNotices {
  listen(): void;
  /** The notice of the connection that has just ended, once. */
  take(): LineNotice | null;
  clear(): void;
}

function logoutText(why: string, due: number, line: string): string {
  if (why !== "delete" || due === 0) return line;
  return translate("ส่งคำขอลบบัญชีแล้ว จะลบจริงวันที่ {date} ทุกอุปกรณ์ออกจากระบบแล้ว เข้าสู่ระบบก่อนวันนั้นเพื่อยกเลิก", {
    date: formatBangkokDateTime(due),
  });
}

export function makeNotices({ session, hud }: Client): LineNotices {
  let kick: LineNotice | null = null;
  let logout: LineNotice | null = null;

  function clear(): void {
    kick = null;
    logout = null;
  }

  function listen(): void {
    session.on(events.logout, (params) => {
      const payload: WireParams = payloadOf(params) ?? new Map();
      const { why, due, line } = keys.logout;
      logout = {
        text: logoutText(textOr(payload.get(why)), numberOr(payload.get(due)), textOr(payload.get(line))),
        loggedOut: true,
      };
    });
    session.on(events.staff, (params) => {
      const payload = payloadOf(params);
      if (payload?.get(keys.staff.what) !== "kick") return;
      const text = textOr(payload.get(keys.staff.line)) || translate("ทีมงานเชิญคุณออกจากเกม");
      kick = { text, loggedOut: false };
      hud.gameMessage(text);
    });
  }

  function take(): LineNotice | null {
    const notice = kick ?? logout;
    clear();
    return notice;
  }

  return { listen, take, clear };
}
