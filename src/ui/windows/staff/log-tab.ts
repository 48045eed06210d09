// What the staff has done of late.
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { makeGroup } from "../shared/form-window";
import { gmButton } from "./menu";
import { formatGmLogTime, type GmLogEntry, gmLogKinds } from "./staff-records";

/**
 * Turns the log of staff actions into rows, under a heading with a refresh button. drawLog passes
 * each entry to logRow, which shows an action that gmLogKinds lacks as the raw word. Empty
 * targets, details and reasons add no text to the row.
 */
function logRow({ at, gm, act, target, detail, reason }: GmLogEntry): HTMLElement {
  const kind = ownValue(gmLogKinds, act);
  return makeGroup(
    "gmrow",
    makeElement("small", null, formatGmLogTime(at)),
    makeElement("b", null, gm),
    makeElement("span", "gmtag", kind ? translate(kind) : act),
    makeElement("span", null, [target, detail].filter(Boolean).join(" · ")),
    reason !== "" && makeElement("span", "gmsub", translate("เหตุผล: {reason}", { reason })),
  );
}

/** Null while no log has come. */
export function drawLog(log: readonly GmLogEntry[] | null, reload: () => void): HTMLElement[] {
  const head = translate("บันทึกการใช้งาน GM 50 รายการล่าสุด (เตะ ส่งของ แจก Jil เปลี่ยนชื่อ แผนที่เทศกาล ประกาศ)");
  // A null log shows the loading text, while an empty array says that there are no records yet.
  return [
    makeGroup(
      "gmrow head",
      makeElement("span", "gmsub", head),
      gmButton("refresh", translate("รีเฟรช"), reload),
    ),
    log?.length
      ? makeGroup("gmlist", ...log.map(logRow))
      : makeElement("p", "gmnone", translate(log ? "ยังไม่มีบันทึก" : "กำลังโหลด...")),
  ];
}
