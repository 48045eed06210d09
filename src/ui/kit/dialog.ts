// A modal dialog over a whole screen of the page, which can't be used until the dialog is gone.
import { Scope } from "../../core/scope";
import { makeElement } from "./elements";
import { keyRanks, onKeyDown } from "./key-stack";
import "../account/account.css";

export interface ModalDialog {
  readonly root: HTMLElement;
  readonly scope: Scope;
}

export interface DialogOptions {
  /** The class of the backdrop, by which others see that the dialog is open. */
  readonly className: string;
  readonly box: HTMLElement;
  readonly heading: HTMLElement;
  /** The screen that lies under the dialog. */
  readonly under: HTMLElement;
  /** Escape, and a press beside the box. Without it nothing but the dialog's own buttons ends it. */
  readonly onLeave?: () => void;
  /** Fields that keep Escape for themselves. */
  readonly keepsKeys?: (target: EventTarget | null) => boolean;
}

let dialogs = 0;

/** Shows the box until the scope is disposed. */
export function openDialog(options: DialogOptions): ModalDialog {
  const { className, box, heading, under, onLeave, keepsKeys = () => false } = options;
  const scope = new Scope();
  const root = makeElement("div", `accdim ${className}`);
  heading.id = `dialog${++dialogs}`;
  box.setAttribute("role", "dialog");
  box.setAttribute("aria-modal", "true");
  box.setAttribute("aria-labelledby", heading.id);
  root.append(box);
  root.addEventListener("pointerdown", (event) => {
    if (event.target === root) onLeave?.();
  });
  scope.add(
    onKeyDown(keyRanks.cover, (event) => {
      if (event.key !== "Escape" || keepsKeys(event.target)) return false;
      onLeave?.();
      return true;
    }),
  );
  under.inert = true;
  document.body.append(root);
  scope.add(() => {
    root.remove();
    under.inert = false;
  });
  return { root, scope };
}
