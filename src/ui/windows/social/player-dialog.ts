// The frame that the dialogs about another player share. One of them is open at a time.
import type { Scope } from "../../../core/scope";
import { translate } from "../../../core/text";
import { openDialog } from "../../kit/dialog";
import { actionButton, makeElement } from "../../kit/elements";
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
    const close = actionButton("×", () => this.close(), "ghost winx");
    close.title = translate("ปิด (Esc)");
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
