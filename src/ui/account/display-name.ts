// The dialog in which an account chooses the one name that is shown over all of its characters.
import { refusalTexts, translate } from "../../core/text";
import { checkCharacterName, maxNameInputLength, nameRuleHint } from "../../game/rules/characters/names";
import { refusals, subs } from "../../net/codes";
import type { GameSession } from "../../net/session/session";
import { openDialog } from "../kit/dialog";
import { makeButton, makeElement } from "../kit/elements";
import { showText } from "../kit/show";
import { keepKeys, touchFirst } from "./fields";
import "./account.css";

const { taken, name: badName, settled } = refusals.displayName;

const errorText = refusalTexts(refusals.displayName, {
  taken: "ชื่อนี้มีผู้ใช้แล้ว ลองชื่ออื่น",
  name: "ใช้ชื่อนี้ไม่ได้ (ไทย อังกฤษ ตัวเลข หรือ _ 2-15 ตัว ไม่มีคำไม่สุภาพหรือชื่อคล้ายทีมงาน)",
  settled: "บัญชีนี้ตั้งชื่อกลางไว้แล้ว เปลี่ยนได้โดยทีมงานเท่านั้น",
  guest: "บัญชีทดลองตั้งชื่อกลางได้หลังผูกบัญชี",
});

/** Why the server refused a display name; without a code, why nothing came of it. */
export const displayNameError = (code?: number): string => errorText(code, "บันทึกชื่อกลางไม่สำเร็จ");

export interface AskDisplayNameOptions {
  readonly session: Pick<GameSession, "account">;
  /** The character over which the name is shown for a try. */
  readonly preview: { readonly name: string; readonly level?: number };
  /** A member of the staff may look like one. */
  readonly gm?: boolean;
  /** The character screen. */
  readonly lobby: HTMLElement;
  onLogout(): void;
}

let endDialog: (() => void) | null = null;

export const isAskingDisplayName = (): boolean => endDialog !== null;

/** For a player who is no longer logged in: the next one may have another account. */
export const stopAskingDisplayName = (): void => endDialog?.();

/** Resolves with the name that was set, or null. The player ends the dialog only by a name or by logging out. */
export function askDisplayName(options: AskDisplayNameOptions): Promise<string | null> {
  const { session, preview, gm = false, lobby, onLogout } = options;
  return new Promise((resolve) => {
    const box = makeElement("div", "dnwin panel");
    const heading = makeElement("h2");
    const text = makeElement("p");
    const field = makeElement("input", "dnin");
    const hint = makeElement("p", "dnhint", nameRuleHint);
    const plate = makeElement("div", "dnplate");
    const shownName = makeElement("b");
    plate.append(shownName, makeElement("span", null, `${preview.name} lv.${preview.level ?? 1}`));
    const message = makeElement("p", "dnerr");
    message.setAttribute("role", "alert");
    const row = makeElement("div", "surow");
    box.append(heading, text, field, hint, plate, message, row);
    field.placeholder = translate("ชื่อกลาง");
    field.setAttribute("aria-label", translate("ชื่อกลาง"));
    field.maxLength = maxNameInputLength;
    field.autocomplete = "off";
    field.spellcheck = false;
    keepKeys(field);

    const { scope } = openDialog({ className: "dnroot", box, heading, under: [lobby] });
    const end = (name: string | null): void => {
      endDialog = null;
      scope.dispose();
      resolve(name);
    };
    endDialog = () => end(null);
    const focus = (element: HTMLElement): void => {
      if (!touchFirst()) element.focus();
    };
    let name = "";
    const showPreview = (): void => showText(shownName, name || translate("ชื่อกลาง"));

    function enter(error = ""): void {
      const ok = makeButton("ok", translate("ตกลง"));
      const out = makeButton("ghost", translate("ออกจากระบบ"));
      heading.textContent = translate("ตั้งชื่อกลาง");
      text.textContent = translate(
        "ชื่อกลางแสดงเหนือหัวทุกตัวละครในบัญชีนี้ ให้เพื่อนจำคุณได้แม้เปลี่ยนตัวละคร ตั้งได้ครั้งเดียว เปลี่ยนภายหลังต้องติดต่อทีมงาน",
      );
      field.hidden = hint.hidden = false;
      field.value = name;
      message.textContent = error;
      row.replaceChildren(ok, out);
      showPreview();
      ok.addEventListener("click", check);
      out.addEventListener("click", () => {
        end(null);
        onLogout();
      });
      focus(field);
    }

    function check(): void {
      const refusal = checkCharacterName(name, { staffOk: gm });
      if (refusal === null) {
        confirm();
        return;
      }
      message.textContent = refusal;
      field.focus();
    }

    function confirm(): void {
      const yes = makeButton("ok", translate("ยืนยัน"));
      const edit = makeButton("ghost", translate("แก้ไข"));
      heading.textContent = translate("ยืนยันชื่อกลาง");
      text.textContent = translate('ใช้ชื่อกลาง "{name}" ใช่ไหม? ตั้งแล้วเปลี่ยนเองไม่ได้ ต้องติดต่อทีมงาน', { name });
      field.hidden = hint.hidden = true;
      message.textContent = "";
      row.replaceChildren(yes, edit);
      edit.addEventListener("click", () => enter());
      yes.addEventListener("click", async () => {
        yes.disabled = edit.disabled = true;
        message.textContent = "";
        const reply = await session.account(subs.account.displayName, name).catch(() => null);
        yes.disabled = edit.disabled = false;
        if (reply?.ret === 1) end(name);
        else if (reply?.ret === settled) end(null);
        else if (reply?.ret === taken || reply?.ret === badName) enter(displayNameError(reply.ret));
        else message.textContent = displayNameError(reply?.ret);
      });
      focus(yes);
    }

    field.addEventListener("input", () => {
      name = field.value.trim();
      message.textContent = "";
      showPreview();
    });
    field.addEventListener("keydown", (event) => {
      if (event.key !== "Enter" || event.isComposing) return;
      // Otherwise the same press would go on to the button that gets the focus now, and confirm at once.
      event.preventDefault();
      check();
    });
    enter();
  });
}
