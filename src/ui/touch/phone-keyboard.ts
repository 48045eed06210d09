// A phone's keyboard leaves half of the page, and goes only a moment after the field has lost the focus.
import { realClock } from "../../core/clock";
import { isTouchUi } from "../../core/device";
import { bodyClasses } from "../kit/class-names";
import { isTyping } from "../kit/key-stack";

/** Some phones don't tell the page that its keyboard has gone. */
const goneAfter = 700;

/** Lives as long as the page. */
export function markPhoneKeyboard(): void {
  const mark = (): void => {
    document.body.classList.toggle(bodyClasses.withKeyboard, isTouchUi() && isTyping(document.activeElement));
  };
  addEventListener("focusin", mark);
  addEventListener("focusout", () => realClock.setTimeout(mark, goneAfter));
  addEventListener("resize", mark);
}
