// The small bar in the corner of the log-in and character screens: sound on and off, and the community's pages.
import { makeElement } from "../kit/elements";
import { muteButton } from "../kit/mute-button";
import { showIf } from "../kit/show";
import { communityLinkButtons, loadCommunityLinks, onCommunityLinks } from "./community-links";
import "./account.css";

export interface AccountTopBar {
  shown(visible: boolean, withLinks?: boolean): void;
}

export function makeAccountTopBar(): AccountTopBar {
  const bar = makeElement("div", "acctop");
  const mute = muteButton("accmute");
  bar.hidden = true;
  bar.append(mute);
  document.body.append(bar);
  onCommunityLinks(async () => {
    const asked = loadCommunityLinks();
    const links = await asked;
    // Links that were set meanwhile are newer than those that had to be fetched.
    if (asked === loadCommunityLinks()) bar.replaceChildren(...communityLinkButtons(links), mute);
  });
  return {
    shown(visible, withLinks = true) {
      showIf(visible, bar);
      bar.classList.toggle("nolinks", !withLinks);
    },
  };
}
