// White glyphs of the social networks, drawn in a box of 40 by 40 over the network's colour.
import { makeSvgElement } from "../kit/elements";
import type { CommunityNetwork } from "./community-links";

// Filled shapes; where one lies inside another, it is cut out.
const shapes: Readonly<Record<CommunityNetwork, string>> = {
  facebook:
    "M22.4 33V21.6h3.9l.7-4.6h-4.6v-2.9c0-1.4.6-2.3 2.5-2.3H27V7.6C26.5 7.5 25.2 7.4 23.9 7.4c-3.7 0-6 2.2-6 6.1V17h-4v4.6h4V33z",
  discord:
    "M30.6 11.1A22 22 0 0 0 25 9.4l-.7 1.4a20 20 0 0 0-8.6 0L15 9.4a22 22 0 0 0-5.6 1.7C6 16.2 5 21.2 5.5 26.1a22 22 0 0 0 6.8 3.4l1.5-2.4-2.3-1.1.6-.4a15.7 15.7 0 0 0 15.8 0l.6.4-2.3 1.1 1.5 2.4a22 22 0 0 0 6.8-3.4c.6-5.7-.9-10.6-3.9-15zM15.4 23.2c-1.5 0-2.7-1.3-2.7-3s1.2-3 2.7-3 2.7 1.4 2.7 3-1.2 3-2.7 3zm9.2 0c-1.5 0-2.7-1.3-2.7-3s1.2-3 2.7-3 2.7 1.4 2.7 3-1.2 3-2.7 3z",
  line: "M20 7C11.7 7 5 12.3 5 18.9c0 5.9 5.3 10.8 12.5 11.7.5.1 1.1.3 1.3.7.1.4.1 1 0 1.4l-.2 1.3c-.1.4-.3 1.5 1.3.8 1.7-.7 9-5.3 12.3-9 2.2-2.5 2.8-4.6 2.8-6.9C35 12.3 28.3 7 20 7z",
  youtube:
    "M33.9 13.3a3.7 3.7 0 0 0-2.6-2.6C29 10 20 10 20 10s-9 0-11.3.7a3.7 3.7 0 0 0-2.6 2.6C5.5 15.6 5.5 20 5.5 20s0 4.4.6 6.7a3.7 3.7 0 0 0 2.6 2.6C11 30 20 30 20 30s9 0 11.3-.7a3.7 3.7 0 0 0 2.6-2.6c.6-2.3.6-6.7.6-6.7s0-4.4-.6-6.7zM17.1 24.3v-8.6l7.5 4.3z",
  tiktok:
    "M25.3 7h-4.7v18.1a3.4 3.4 0 1 1-3.4-3.4c.3 0 .7 0 1 .1v-4.8l-1-.1a8.2 8.2 0 1 0 8.2 8.2v-9.3a10.7 10.7 0 0 0 6.2 2v-4.7a6.2 6.2 0 0 1-6.3-6.1z",
};

/**
 * Builds a new svg on each call, since one element can stand in only one place in the page. It is
 * hidden from screen readers because communityLinkButtons already puts the network's label on the
 * link around it.
 */
export function communityIcon(network: CommunityNetwork): SVGSVGElement {
  const icon = makeSvgElement("svg", { viewBox: "0 0 40 40", "aria-hidden": "true" });
  // With the even-odd rule a point enclosed by two outlines stays unpainted. In the youtube shape
  // the triangle lies within the rounded box, so it becomes a hole that shows the background,
  // whichever way the outlines run.
  icon.append(makeSvgElement("path", { d: shapes[network], fill: "#fff", "fill-rule": "evenodd" }));
  // The path for this network is a bare bubble, so the word is added here. It has to follow the
  // path, because SVG paints later elements on top. Its fill reads --c, which communityLinkButtons
  // sets on the link.
  if (network === "line") {
    const word = makeSvgElement("text", {
      x: "20",
      y: "22",
      fill: "var(--c)",
      "font-size": "8.5",
      "font-weight": "700",
      "font-family": "Arial, sans-serif",
      "text-anchor": "middle",
    });
    word.textContent = "LINE";
    icon.append(word);
  }
  return icon;
}
