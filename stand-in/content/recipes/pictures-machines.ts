// The skins of the airship and of the ice mixer.
import { airshipCamps } from "../../../src/game/rules/economy/airship";
import { iceMixerFee, iceMixerPrizes } from "../../../src/game/rules/games/ice-mixer";
import { airshipPlaces } from "../../../src/ui/windows/npc/airship/geometry";
import { leverPivot, mixerPlaces } from "../../../src/ui/windows/npc/ice-mixer/geometry";
import {
  box,
  circle,
  flat,
  form,
  inside,
  light,
  oval,
  poly,
  put,
  rod,
  stroke,
  type Tone,
} from "../pictures/draw";
import { board, button, frame, ribbon, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import {
  background,
  buttonBed,
  buttonHover,
  caption,
  captionButton,
  closeBed,
  closeHover,
} from "../pictures/keeper-skin";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";
import { townName } from "../tables/towns";

// biome-ignore format: a camp a line
const campLooks: Readonly<Record<number, readonly [tone: Tone, mark: Sign]>> = {
  56: ["Sand",    "flag"],
  32: ["Sky",     "snow"],
  33: ["Water",   "sun"],
  34: ["Apricot", "rock"],
  35: ["Rose",    "moon"],
  36: ["Leaf",    "leaf"],
};

/**
 * Drawn round 0,0 so that it can be scaled and placed as one. The lines come first: the cream oval
 * then hides their upper ends at y 18, and the box that starts at y 46 hides their lower ends at y
 * 52. The stripes are clipped to an oval one unit smaller than the cream one, which keeps them off
 * its outline.
 */
const balloon =
  stroke("M-34 18L-18 52M34 18L18 52", "Ink", 2.5) +
  form(poly(-62, 0, -84, -24, -84, 24), "Brick") +
  form(oval(0, 0, 70, 34), "Cream") +
  inside(oval(0, 0, 69, 33), [-36, 0, 36].map((x) => flat(oval(x, 0, 9, 36), "Brick")).join("")) +
  form(box(-26, 46, 52, 20, 8), "Bark");

/**
 * The inner ticket function draws in the window's own coordinates, starting from at.ticket,
 * because the same drawing serves twice: inside the window's background and as a picture of its
 * own for a camp with a ticket code. Each camp's town needs an entry in campLooks, or the
 * destructuring throws. A fare of 0 prints the word for free in place of a sum.
 */
function airship(language: "english" | "thai"): Picture[] {
  const at = airshipPlaces;
  const [x, y, w, h] = at.ticket;
  const isThai = language === "thai";
  const ticket = ({ town, fare }: (typeof airshipCamps)[number]): string => {
    const [tone, mark] = campLooks[town];
    const [thai, name] = townName(town);
    return (
      form(box(x + 36, y + 8, w - 72, h - 22, 18), light(tone, 0.45), { depth: 0.4 }) +
      stroke(`M${x + 212} ${y + 24}v${h - 54}`, "Ink", 2, 0.4) +
      put(balloon, { x: x + 132, y: y + 104, scale: 0.95 }) +
      sign(mark, x + w - 122, y + 24, 64) +
      caption(isThai ? "ตั๋วเรือเหาะไป" : "Airship ticket to", x + 236, y + 56, { size: 20, tone: "Ink" }) +
      caption(isThai ? thai : name, x + 236, y + 126, { size: 34, tone: "Ink" }) +
      caption(fare > 0 ? `${fare} Gil` : isThai ? "ฟรี" : "Free", x + 236, y + 202, {
        size: 30,
        tone: "Plum",
      }) +
      buttonBed(at.takeOff, "Take Off", "Leaf")
    );
  };
  // The map shows through a hole.
  const outside = `M0 100h800v810H0ZM${at.mapView[0]} ${at.mapView[1]}v${at.mapView[3]}h${at.mapView[2]}v${-at.mapView[3]}Z`;
  // Later drawings cover earlier ones, so the ink line round the map comes after the clipped board
  // and hides the cut edge. In the flatMap, a camp without a ticket code gives an empty list and
  // so no picture.
  return [
    background(
      `transport/${language}/transportwindow`,
      at.background,
      inside(outside, board(...at.background, { r: 22 })),
      stroke(box(...at.mapView, 2), "Ink", 4),
      sheet(22, 596, 756, 296, 12),
      // The first camp has no ticket to lay over this one.
      ticket(airshipCamps[0]),
      put(arrow(false, false), { x: at.previous[0], y: at.previous[1] }),
      put(arrow(true, false), { x: at.next[0], y: at.next[1] }),
      closeBed(at.close),
    ),
    ...airshipCamps.flatMap((camp) =>
      camp.ticket ? [background(`transport/${language}/ticket_${camp.ticket}`, at.ticket, ticket(camp))] : [],
    ),
  ];
}

/**
 * One drawing for both states: the resting arrows are put into the window's background, the hover
 * ones become pictures of their own. The offsets from the corner are the same in both, so a hover
 * picture laid at the button's place fits over the resting one.
 */
function arrow(next: boolean, over: boolean): string {
  return button(6, 4, 74, 70, "", { over, r: 20 }) + sign(next ? "arrowRight" : "arrowLeft", 21, 15, 44);
}

function mixer(): Picture[] {
  const at = mixerPlaces;
  // The lever's corner plus the pivot within the lever gives the point it turns on. Disc and marks
  // are centred there, so a lever moved in the geometry takes them along.
  const [middleX, middleY] = [at.lever[0] + leverPivot[0], at.lever[1] + leverPivot[1]];
  // The marks start half a step off the top: the first stands at 15 degrees with radius 5, the
  // last at 345 with radius 12.7. The last three, from i = 9, are Honey.
  const marks = Array.from({ length: 12 }, (_, i) =>
    put(form(circle(0, -152, 5 + i * 0.7), i < 9 ? "Snow" : "Honey", { line: 2 }), {
      x: middleX,
      y: middleY,
      turn: 15 + i * 30,
    }),
  );
  // Matched to iceMixerPrizes by position, not by code. A prize added or moved there needs the
  // same change here, since a place past the thirteenth sign would read undefined.
  const prizeMarks: readonly Sign[] = [
    "drop",
    "snow",
    "wind",
    "flame",
    "rock",
    "web",
    "snow",
    "mug",
    "snow",
    "potion",
    "mask",
    "crown",
    "paw",
  ];
  // The fee is painted into the background, so a change of iceMixerFee shows once the pictures are
  // made again.
  return [
    background(
      "icemixer/icemixerwindow",
      at.background,
      board(56, 150, 400, 640, { r: 60, tone: "Water" }),
      ribbon(140, 168, 290, 56, "Ice Mixer", { tone: "Plum" }),
      form(circle(middleX, middleY, 190), "Sky", { line: 3 }),
      ...marks,
      frame(150, 640, 222, 136, 6, { tone: "Sky" }),
      flat(box(186, 697, 122, 32, 16), "#5A4450"),
      caption("Jil", 316, 720),
      sign("gem", 226, 738, 26) + caption(`× ${iceMixerFee}`, 258, 757),
      closeBed(at.close),
    ),
    closeHover("icemixer"),
    ...captionButton("icemixer/button_spin", at.spin, "Spin", "Leaf"),
    [
      "icemixer/icemixerring",
      196,
      196,
      form(circle(98, 98, 92), "Snow", { line: 3 }) +
        rod("M98 98V20", "Stone", 10) +
        form(circle(98, 18, 15), "Brick"),
    ],
    ["icemixer/icemixerlever", 74, 214, form(poly(38, 26, 50, 190, 26, 190), "Brick")],
    ["icemixer/icemixerhand", 45, 45, sign("hand", 2, 2, 41)],
    ["icemixer/itembox", 86, 86, frame(0, 4, 86, 82, 6, { tone: "Sky" })],
    [
      "icemixer/helpbar",
      256,
      88,
      frame(0, 0, 256, 88, 6) + sign("hand", 62, 16, 52) + sign("turnRight", 138, 16, 52),
    ],
    ["icemixer/messagebar", 380, 100, frame(0, 0, 380, 92, 7)],
    ["icemixer/icemixercomplete", 370, 61, ribbon(0, 0, 370, 61, "Complete!", { tone: "Moss" })],
    ...iceMixerPrizes.map(
      (code, i): Picture => [`icemixer/prize/${code}`, 64, 64, sign(prizeMarks[i], 6, 0, 52)],
    ),
  ];
}

const [, , arrowWidth, arrowHeight] = airshipPlaces.next;

export const recipe: Recipe = {
  name: "pictures-machines",
  // The hover pictures stand outside airship because their paths hold no language; inside it they
  // would be listed twice.
  make: (out) =>
    hang(out, [
      ...airship("english"),
      ...airship("thai"),
      closeHover("transport"),
      ["transport/button_left_h", arrowWidth, arrowHeight, arrow(false, true)],
      ["transport/button_right_h", arrowWidth, arrowHeight, arrow(true, true)],
      buttonHover("transport/button_takeoff_h", airshipPlaces.takeOff, "Take Off", "Leaf"),
      ...mixer(),
    ]),
};
