// A window of fields and buttons, with a line at its foot that tells what came of the last press.
import { makeElement } from "../../kit/elements";
import { showText } from "../../kit/show";
import { GameWindow } from "./game-window";
import "./form-window.css";

export function makeGroup(className: string, ...children: (Node | string | null | false)[]): HTMLElement {
  const group = makeElement("div", className);
  group.append(...children.flatMap((child) => child || []));
  return group;
}

export function makeList(lines: readonly string[], className?: string): HTMLElement {
  const list = makeElement("ul", className);
  list.append(...lines.map((line) => makeElement("li", null, line)));
  return list;
}

/** The game hears nothing of what is typed. Escape only leaves the field, so that a slip doesn't cost the text. */
export function takeTyping<Field extends HTMLElement>(field: Field, name: string): Field {
  field.setAttribute("aria-label", name);
  field.addEventListener("keydown", (event) => {
    event.stopPropagation();
    if (event.key === "Escape" && !event.isComposing) field.blur();
  });
  return field;
}

export function formInput(placeholder: string, longest?: number, className?: string): HTMLInputElement {
  const field = Object.assign(makeElement("input", className), { placeholder, autocomplete: "off" });
  if (longest !== undefined) field.maxLength = longest;
  return takeTyping(field, placeholder);
}

export function onEnter(field: HTMLElement, fn: () => void): void {
  field.addEventListener("keydown", (event) => {
    // A key that is held down must not answer the question that it has just brought up.
    if (event.key === "Enter" && !event.isComposing && !event.repeat) fn();
  });
}

export class FormWindow extends GameWindow {
  /** Scrolls, while the message stays in sight. */
  protected readonly page = makeElement("div", "formpage");
  protected readonly msg: HTMLElement;

  constructor(title: string, className: string, messageClass: string) {
    super(title);
    this.root.classList.add("formwin", ...className.split(" "));
    this.msg = makeElement("p", `formmsg ${messageClass}`);
    this.msg.role = "status";
    this.body.append(this.page, this.msg);
  }

  note(text: string, bad = false): void {
    showText(this.msg, text);
    this.msg.classList.toggle("bad", bad);
  }
}
