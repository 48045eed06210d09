// The banner that tells of a newer app; a blocking one covers the game until the app is updated.
import { translate } from "../../core/text";
import { makeButton, makeElement } from "../kit/elements";
import "./app-update.css";

export type BannerButton = readonly [label: string, press: () => void];

/** A button that opens a page outside of the app; none without an address. */
export const linkButton = (label: string, link: string): BannerButton[] =>
  link ? [[label, () => void window.open(link, "_blank", "noopener")]] : [];

let banner: HTMLElement | null = null;

export function removeUpdateBanner(): void {
  banner?.remove();
  banner = null;
}

/** Shows a banner in place of the last one, and gives its text element for later changes. */
export function showUpdateBanner(
  blocking: boolean,
  text: string,
  buttons: readonly BannerButton[],
): HTMLElement {
  removeUpdateBanner();
  banner = makeElement("div", blocking ? "appupdate stop" : "appupdate");
  const line = makeElement("div", "au-text", text);
  banner.append(line);
  for (const [label, press] of buttons) {
    const button = makeButton(null, label);
    button.addEventListener("click", press);
    banner.append(button);
  }
  if (!blocking) {
    const close = makeButton("x", "×");
    close.title = translate("ปิด");
    close.addEventListener("click", removeUpdateBanner);
    banner.append(close);
  }
  document.body.append(banner);
  return line;
}
