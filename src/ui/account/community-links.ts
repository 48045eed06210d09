// The game's pages on social networks. Their addresses come from the asset server and may change while the page lives.

import { askOnce } from "../../core/assets/download";
import { retryLoad } from "../../core/assets/load-retry";
import { config } from "../../core/config";
import { Listeners } from "../../core/listeners";
import { type Outside, ownValue, recordOr, textOr } from "../../core/read";
import type { Undo } from "../../core/scope";
import { communityIcon } from "./community-icons";
import { makeOutsideLink } from "./site-pages";
import "./account.css";

const communityNetworks = [
  { key: "facebook", label: "Facebook", colour: "#1877f2" },
  { key: "discord", label: "Discord", colour: "#5865f2" },
  { key: "line", label: "LINE OpenChat", colour: "#06c755" },
  { key: "youtube", label: "YouTube", colour: "#ff0000" },
  { key: "tiktok", label: "TikTok", colour: "#111111" },
] as const;

export type CommunityNetwork = (typeof communityNetworks)[number]["key"];
export type CommunityLinks = Readonly<Partial<Record<CommunityNetwork, string>>>;

const isSecure = (address: string): boolean => /^https:\/\/[^\s/]/i.test(address);

/** Keeps the known networks that have a secure web address. */
function readLinks(links: unknown): CommunityLinks {
  const given = recordOr(links);
  return Object.fromEntries(
    communityNetworks
      .map(({ key }) => [key, textOr(ownValue(given, key))] as const)
      .filter(([, address]) => isSecure(address)),
  );
}

let current: Promise<CommunityLinks> | null = null;
const listeners = new Listeners();

async function fetchLinks(): Promise<CommunityLinks> {
  // Not a table: it tells of updates, so no stored copy will do.
  const file = await retryLoad(async () => {
    const reply = await askOnce(`${config.assetBase}/app.json`, { cache: "no-store" });
    return reply.json() as Promise<Outside>;
  }).catch(() => {
    current = null;
    return null;
  });
  return readLinks(recordOr(file)["links"]);
}

export function loadCommunityLinks(): Promise<CommunityLinks> {
  current ??= fetchLinks();
  return current;
}

export function setCommunityLinks(links: unknown): void {
  current = Promise.resolve(readLinks(links));
  listeners.call();
}

/** Calls the listener at once and whenever the links have changed. */
export function onCommunityLinks(listener: () => void): Undo {
  listener();
  return listeners.add(listener);
}

export function communityLinkButtons(links: CommunityLinks, extraClass = ""): HTMLAnchorElement[] {
  return communityNetworks.flatMap(({ key, label, colour }) => {
    const address = links[key];
    if (!address) return [];
    const link = makeOutsideLink(address, `commlink ${extraClass}`.trim());
    link.title = label;
    link.setAttribute("aria-label", label);
    link.style.setProperty("--c", colour);
    link.append(communityIcon(key));
    return [link];
  });
}
