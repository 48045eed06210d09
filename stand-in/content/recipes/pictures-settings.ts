// The skin of the system menu, and the world map with its frame, its pointer and its places.
import { settingsPlaces, worldMapPlaces, worldMapSize } from "../../../src/ui/windows/settings/geometry";
import { box, circle, flat, form, inside, stroke } from "../pictures/draw";
import { board, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { worldMap } from "../pictures/world-map";
import type { Recipe } from "../recipe";
import { missionSpots, townSpots } from "../tables/world-map";

const folder = "gamewindow/optionmenu";
const nail = (x: number, y: number): string => form(circle(x, y, 5), "Honey", { line: 2 });

function systemMenu(): Picture {
  const { window, plaque, navBed, paper } = settingsPlaces;
  // Only the size is taken from the window's place, since the picture has its own origin.
  const [, , width, height] = window;
  const [x, y, w, h] = plaque;
  // Painted from back to front. The board starts 32 below the picture's top, which leaves a clear
  // strip above it, and the plaque comes last so that it lies over the board where they meet.
  const body =
    board(0, 32, width, height - 32, { r: 26, line: 4 }) +
    flat(box(...navBed, 14), "Night", 0.45) +
    stroke(box(...navBed, 14), "Ink", 3) +
    sheet(...paper, 14) +
    stroke(box(...paper, 14), "Ink", 3) +
    [20, width - 20].map((side) => nail(side, 54) + nail(side, height - 20)).join("") +
    board(x, y, w, h, { r: 16 }) +
    sheet(x + 10, y + 9, w - 20, h - 18, 9);
  return [`${folder}/sysmenu`, width, height, body];
}

/** The map shows through a hole. */
function mapFrame(): Picture {
  const [, , width, height] = worldMapPlaces.window;
  const [x, y, w, h] = worldMapPlaces.view;
  // The outer edge runs clockwise and the inner one the other way. Under SVG's usual nonzero rule
  // that leaves the view as a hole; with both in one direction it would be filled in.
  const rim = `M0 0h${width}v${height}H0ZM${x} ${y}v${h}h${w}v${-h}Z`;
  // The line round the view follows the clipped board and covers its cut edge.
  const body =
    inside(rim, board(0, 0, width, height, { r: 22, line: 4 })) +
    stroke(box(x, y, w, h, 2), "Ink", 4) +
    [15, width - 15].map((side) => nail(side, 28) + nail(side, height - 28)).join("");
  return [`${folder}/mapwindow`, width, height, body];
}

/** Its upper left corner is laid on the place that it names. */
const pointer: Picture = [
  `${folder}/mappointer`,
  170,
  62,
  form("M2 2L40 19H157a10 10 0 0 1 10 10V49a10 10 0 0 1 -10 10H27a10 10 0 0 1 -10 -10V36Z", "Honey", {
    line: 3,
    depth: 0.6,
  }) + flat(box(22, 23, 140, 32, 7), "Cream"),
];

export const recipe: Recipe = {
  name: "pictures-settings",
  make(out) {
    // The spots are written by the same recipe as the map they belong to. If a mission's key
    // equals a town's, the mission's entry wins, because it comes later in the list.
    out.json("assets/data/worldMap.json", Object.fromEntries([...townSpots, ...missionSpots]));
    const map: Picture = [`${folder}/worldmap`, worldMapSize, worldMapSize, worldMap(worldMapSize)];
    return hang(out, [systemMenu(), mapFrame(), pointer, map]);
  },
};
