// The account as a whole: binding a guest, display name, password, delete code and deletion.
import { translate } from "../../../core/text";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import { raceLabels } from "../../../game/rules/characters/races";
import { subs } from "../../../net/codes";
import type { AccountReply } from "../../../net/session/session-base";
import { touchFirst } from "../../account/fields";
import { makeOutsideLink, sitePage } from "../../account/site-pages";
import { classNames } from "../../kit/class-names";
import { closeButton } from "../../kit/close-button";
import { makeElement } from "../../kit/elements";
import { showAccountToast } from "../../kit/toast";
import { FormWindow, makeGroup, makeList } from "../shared/form-window";
import { type AccountForm, type AccountOptions, section } from "./account-form";
import { bindForm, nickForm } from "./name-forms";
import { codeForm, deleteForm, passwordForm } from "./security-forms";
import "./account-window.css";

function heroes(slots: readonly CharacterSlot[]): HTMLElement {
  const lines = slots
    .filter(({ empty }) => !empty)
    .map(({ name, race, level }) => `${name} · ${raceLabels[race] ?? race} · Lv ${level}`);
  const title = translate("ฮีโร่ในบัญชีนี้");
  return lines.length > 0 ? section(title, "", makeList(lines)) : section(title, translate("ยังไม่มีฮีโร่ในบัญชีนี้"));
}

const links = (): HTMLElement =>
  makeGroup(
    "acc-links",
    makeOutsideLink(sitePage("privacy", true), "acc-link", translate("นโยบายความเป็นส่วนตัว")),
    makeOutsideLink(sitePage("terms", true), "acc-link", translate("ข้อตกลงการใช้งาน")),
  );

export class AccountWindow extends FormWindow implements AccountForm {
  constructor(readonly options: AccountOptions) {
    super(translate(options.forced ? "ผูกบัญชีเพื่อเล่นต่อ" : "บัญชีและความปลอดภัย"), "accwin", "gmmsg");
    if (options.forced) this.force(options.forced.onLogout);
    void this.load();
  }

  /** Nothing else on the page can be used, and the only way out is to log out. */
  private force(onLogout: () => void): void {
    const covered = [...document.body.children].filter(
      (element): element is HTMLElement =>
        element instanceof HTMLElement && element !== this.root && !element.inert,
    );
    const veil = makeGroup("acc-veil");
    for (const element of covered) element.inert = true;
    this.root.before(veil);
    this.root.classList.add("forced");
    this.scope.add(() => {
      veil.remove();
      for (const element of covered) element.inert = false;
    });
    const leave = closeButton(onLogout);
    leave.title = translate("ออกจากระบบ");
    this.root.querySelector(`.${classNames.windowClose}`)?.replaceWith(leave);
    this.onKey = ({ key }) => key === "Escape";
  }

  /** A lost line closes the window, and what has become of the last press is known only after the way back. */
  override note(text: string, bad = false): void {
    if (this.closed) showAccountToast(text);
    else super.note(text, bad);
  }

  async load(): Promise<void> {
    const { session, forced } = this.options;
    const state = await session.account(subs.account.state).catch(() => null);
    if (this.closed) return;
    if (state?.ret !== 1) {
      this.page.replaceChildren();
      this.note(translate("อ่านข้อมูลบัญชีไม่ได้"), true);
    } else if (!forced) this.page.replaceChildren(...this.sections(state));
    else if (!state.guest) this.close();
    else {
      this.page.replaceChildren(bindForm(this), heroes(forced.slots));
      if (!touchFirst()) this.page.querySelector("input")?.focus();
    }
  }

  private sections(state: AccountReply): HTMLElement[] {
    const first = state.guest
      ? [bindForm(this), nickForm(this, state)]
      : [
          makeElement("p", "acc-bound", translate("บัญชีนี้ผูกกับไอดีและรหัสผ่านแล้ว")),
          nickForm(this, state),
          passwordForm(this),
          codeForm(this, state),
        ];
    return [...first, deleteForm(this, state), links()];
  }
}
