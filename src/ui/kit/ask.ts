// Asks the player something without stopping the page.
import { translate } from "../../core/text";
import { openDialog } from "./dialog";
import { makeButton, makeElement } from "./elements";
import "./ask.css";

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
    const box = makeElement("div", "ask panel frame");
    const no = makeButton("ghost", question.no ?? translate("ยกเลิก"));
    const yes = makeButton(question.danger ? "danger" : "ok", question.yes);
    const buttons = makeElement("div", "askbtns");
    buttons.append(no, yes);
    const title = question.title ? makeElement("b", "asktitle", question.title) : null;
    const text = makeElement("p", "asktext", question.text);
    box.append(title ?? "", text, buttons);
    const answer = (agreed: boolean): void => {
      dialog.scope.dispose();
      resolve(agreed);
    };
    const dialog = openDialog({
      className: "askdim",
      box,
      heading: title ?? text,
      answers: [no, yes],
      focus: question.danger ? no : yes,
      onLeave: () => answer(false),
    });
    no.addEventListener("click", () => answer(false));
    yes.addEventListener("click", () => answer(true));
  });
}
