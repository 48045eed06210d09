// The frame that the dialogs about another player share. One of them is open at a time.
import type { Scope } from "../../../core/scope";
import { closeButton } from "../../kit/close-button";
import { openDialog } from "../../kit/dialog";
import { makeElement } from "../../kit/elements";
import "./player-dialog.css";

export class PlayerDialog {
  static current: PlayerDialog | null = null;

  protected readonly body = makeElement("div", "in-body");
  protected readonly scope: Scope;

  constructor(className: "inwin" | "rpwin", title: string) {
    PlayerDialog.current?.close();
    PlayerDialog.current = this;
    const box = makeElement("div", `${className} panel frame`);
    const heading = makeElement("b", "in-plaque", title);
    const close = closeButton(() => this.close());
    box.append(heading, close, this.body);
    this.scope = openDialog({ className: "inspect", box, heading, onLeave: () => this.close() }).scope;
  }

  /** It is about somebody of one place, and ends with that. */
  closeWith(place: Scope): void {
    place.add(() => this.close());
  }

  close(): void {
    this.scope.dispose();
    if (PlayerDialog.current === this) PlayerDialog.current = null;
  }
}
