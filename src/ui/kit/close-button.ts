// The cross of every window that isn't painted.
import { withOwnKey } from "../../core/input-names";
import { translate } from "../../core/text";
import { classNames } from "./class-names";
import { actionButton } from "./elements";
import "./close-button.css";

export const closeTitle = (): string => withOwnKey(translate("ปิด (Esc)"), "close");

export function closeButton(onClose: () => void, className = ""): HTMLButtonElement {
  const look = `${classNames.ghost} ${classNames.windowClose} ${className}`.trimEnd();
  return Object.assign(actionButton("×", onClose, look), { title: closeTitle() });
}
