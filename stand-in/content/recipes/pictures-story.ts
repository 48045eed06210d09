// What stories are told with: the talk box's paper, the button that skips a cut scene, and the scripts' own controls.
import { blendTone, box, circle, flat, form, poly, put, starPath, stroke, type Tone } from "../pictures/draw";
import { button, sheet } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import type { Recipe } from "../recipe";

/**
 * Four pairs of leaves along a bent stem. The squares in x and y make the pairs follow its curve:
 * the first sits at 14, -30 and the last at 104, -99. The leaves of a pair are 90 degrees apart,
 * and each pair is turned 10 degrees further than the one before.
 */
const sprig = (tone: Tone): string =>
  stroke("M0 0C20 -50 60 -90 130 -112", tone, 5) +
  [0, 1, 2, 3]
    .flatMap((i) =>
      [-75, 15].map((turn) =>
        put(flat("M0 0C12 -16 34 -16 48 0C34 16 12 16 0 0Z", tone), {
          x: 14 + 24 * i + 2 * i * i,
          y: -30 - 29 * i + 2 * i * i,
          turn: turn - 25 + 10 * i,
        }),
      ),
    )
    .join("");

/**
 * Spikes of 50, 72, 94 and 116, rising to the right. Each is 36 wide on a step of 34, so the feet
 * overlap and leave no gap.
 */
const thorns = (tone: Tone): string =>
  [0, 1, 2, 3].map((i) => flat(poly(34 * i, 0, 34 * i + 26, -50 - 22 * i, 34 * i + 36, 0), tone)).join("");

const stars = (tone: Tone): string =>
  flat(starPath(100, -90, 34, 4, 0.36), tone) +
  flat(starPath(46, -50, 18, 4, 0.36), tone) +
  flat(circle(140, -36, 6), tone);

/** The page draws the frame. The ornament is faint, since the text runs over it. */
function talkBar(name: string, tone: Tone, ornament: (tone: Tone) => string): Picture {
  const faint = blendTone("Cream", tone, 0.17);
  // The sheet is 20 larger than the picture on every side, so its own edge falls outside.
  const paper = sheet(-20, -20, 1064, 296, 0, blendTone("Cream", tone, 0.04));
  // The ornaments grow up and to the right from 0,0. The negative scale mirrors them, so from x =
  // 190 they spread towards the left edge.
  return [
    `talkbar/talkbar_${name}`,
    1024,
    256,
    paper + put(ornament(faint), { x: 190, y: 250, scale: [-1, 1] }),
  ];
}

/**
 * The resting picture and its hover twin have the same size, so one can replace the other without
 * a shift.
 */
const buttons = (path: string, w: number, h: number): Picture[] => [
  [path, w, h, button(0, 0, w, h)],
  [`${path}_h`, w, h, button(0, 0, w, h, "", { over: true })],
];

const script = "res/gamegui/script";

export const recipe: Recipe = {
  name: "pictures-story",
  make: (out) =>
    hang(out, [
      talkBar("system", "Bark", stars),
      talkBar("friend", "Moss", sprig),
      talkBar("enemy", "Brick", thorns),
      ...buttons("complete/button_blank", 160, 48),
      ...buttons(`${script}/button`, 140, 34),
      [`${script}/plate`, 330, 58, form(box(2, 2, 326, 53, 14), "Cream", { line: 3, depth: 0.4 })],
      [
        `${script}/arrow`,
        64,
        64,
        form(poly(22, 5, 42, 5, 42, 28, 57, 28, 32, 59, 7, 28, 22, 28), "Honey", { line: 4 }),
      ],
    ]),
};
