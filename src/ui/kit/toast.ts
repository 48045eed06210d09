// A short notice about the account, over whatever screen is shown.
import { realClock } from "../../core/clock";
import { makeElement } from "./elements";
import "./account-toast.css";

const fadeTime = 600;

export function showAccountToast(text: string, ms = 7000): void {
  const toast = makeElement("div", "acc-toast", text);
  toast.role = "status";
  document.body.append(toast);
  realClock.setTimeout(() => {
    toast.classList.add("out");
    realClock.setTimeout(() => toast.remove(), fadeTime);
  }, ms);
}
