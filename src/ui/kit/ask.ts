// Asks the player something without stopping the page.
import { Scope } from "../../core/scope";
import { translate } from "../../core/text";
import { makeButton, makeElement } from "./elements";
import { keyRanks, onKeyDown } from "./key-stack";
import "../windows/shared/window.css";

export interface Question {
  readonly title?: string;
  readonly text: string;
  /** The label of the button that agrees. */
  readonly yes: string;
  /** The label of the button that declines; "cancel" when absent. */
  readonly no?: string;
  /** The answer "yes" loses something: the button says so by its colour. */
  readonly danger?: boolean;
}

/** Resolves with true when the player agrees; every other way out means no. Until then no key reaches the game. */
export function askConfirm(question: Question): Promise<boolean> {
  return new Promise((resolve) => {
    const scope = new Scope();
    const before = document.activeElement;
    const layer = makeElement("div", "askdim");
    const box = makeElement("div", "ask panel frame");
    box.setAttribute("role", "alertdialog");
    box.setAttribute("aria-modal", "true");
    box.setAttribute("aria-label", question.title ?? question.text);
    const no = makeButton("ghost", question.no ?? translate("ยกเลิก"));
    const yes = makeButton(question.danger ? "danger" : "ok", question.yes);
    const buttons = makeElement("div", "askbtns");
    buttons.append(no, yes);
    if (question.title) box.append(makeElement("b", "asktitle", question.title));
    box.append(makeElement("p", "asktext", question.text), buttons);
    layer.append(box);

    const answer = (agreed: boolean): void => {
      if (scope.disposed) return;
      scope.dispose();
      resolve(agreed);
    };
    no.addEventListener("click", () => answer(false));
    yes.addEventListener("click", () => answer(true));
    layer.addEventListener("pointerdown", (event) => {
      event.stopPropagation();
      if (event.target === layer) answer(false);
    });
    scope.add(
      onKeyDown(keyRanks.question, (event) => {
        if (event.key === "Escape") answer(false);
        else if (event.key === "Tab") (document.activeElement === no ? yes : no).focus();
        else if ((event.key === "Enter" || event.key === " ") && !event.repeat)
          (document.activeElement === yes ? yes : no).click();
        return true;
      }),
    );
    scope.add(() => {
      layer.remove();
      if (before instanceof HTMLElement && before.isConnected) before.focus();
    });
    document.body.append(layer);
    (question.danger ? no : yes).focus();
  });
}
