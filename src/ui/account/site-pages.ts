// Links to the game's website and to other pages outside of the game.
import { config } from "../../core/config";
import { makeElement } from "../kit/elements";

/** A page of the website; the app mark tells it that the visitor comes from the phone app. */
export function sitePage(path: string, fromApp = false): string {
  const address = config.siteBase + path;
  if (!fromApp || !config.nativeApp) return address;
  return `${address}${path.includes("?") ? "&" : "?"}from=app`;
}

/** A link that leaves the game running, and gives the other page no way back into it. */
export function makeOutsideLink(
  address: string,
  className?: string | null,
  text?: string,
): HTMLAnchorElement {
  const link = makeElement("a", className, text);
  link.href = address;
  link.target = "_blank";
  link.rel = "noopener";
  return link;
}
