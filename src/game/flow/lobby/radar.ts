// Draws the eight stats of a hero as a radar.
import { StatKeys } from "../../rules/characters/characters";
import { StatMarks } from "../../rules/characters/stat-help";
import { radarAxes, radarPoint, radarPolygon, radarRadius } from "./create-rules";

const svgSpace = "http://www.w3.org/2000/svg";
const rings = [1 / 3, 2 / 3, 1] as const;
const labelRadius = radarRadius + 9;
/** Leaves room for the labels beside the picture of 220 by 220. */
const viewBox = "-22 2 264 216";

function add(to: SVGElement, tag: string, attributes: Readonly<Record<string, string>>): SVGElement {
  const element = document.createElementNS(svgSpace, tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
  to.append(element);
  return element;
}

const ringPolygon = (share: number): string =>
  radarAxes
    .map((_, axis) => radarPoint(axis, share * radarRadius))
    .map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`)
    .join(" ");

export interface Radar {
  /** The start values are drawn as an outline where the stats differ from them. */
  draw(stats: readonly number[], start?: readonly number[]): void;
}

export function makeRadar(svg: SVGElement): Radar {
  svg.setAttribute("viewBox", viewBox);
  svg.classList.add("radar");
  for (const share of rings) add(svg, "polygon", { class: "ring", points: ringPolygon(share) });
  for (const [axis, key] of radarAxes.entries()) {
    const end = radarPoint(axis, radarRadius);
    add(svg, "path", { class: "axis", d: `M110 110L${end.x.toFixed(1)} ${end.y.toFixed(1)}` });
    const { x, y } = radarPoint(axis, labelRadius);
    const side = Math.round(Math.sign(Math.round(x - 110)));
    const label = add(svg, "text", {
      x: x.toFixed(1),
      y: (y + 4 + 3 * Math.sign(Math.round(y - 110))).toFixed(1),
      "text-anchor": side > 0 ? "start" : side < 0 ? "end" : "middle",
    });
    label.textContent = StatMarks[key];
  }
  const now = add(svg, "polygon", { class: "now" });
  const before = add(svg, "polygon", { class: "start" });
  return {
    draw(stats, start = stats) {
      now.setAttribute("points", radarPolygon(stats));
      const moved = StatKeys.some((_, i) => stats[i] !== start[i]);
      before.setAttribute("points", moved ? radarPolygon(start) : "");
    },
  };
}
