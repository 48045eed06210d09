// The rabbit's scope, plain and for a dead shot, with the three pieces of its bar.
import sharp from "sharp";
import type { Recipe } from "../recipe";

const ink = "#2b2433";
const brass = "#e8c77a";

/**
 * Width and height are in drawing units; the image has twice as many pixels each way. The scope's
 * 420 by 488 becomes 840 by 976, while the shapes keep their plain numbers through the viewBox.
 */
const picture = (width: number, height: number, shapes: string): Promise<Buffer> =>
  sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${2 * width}" height="${2 * height}" viewBox="0 0 ${width} ${height}">${shapes}</svg>`,
    ),
  )
    .webp({ quality: 85, alphaQuality: 80, effort: 6 })
    .toBuffer();

/** The middle stays clear. Each line has a pale edge, so that it is seen on any ground. */
function scope(colour: string, more = ""): string {
  // Short cross strokes, 14 wide, at three distances from the middle. They join the arm's path, so
  // one rotation turns line and ticks together.
  const ticks = [48, 84, 120].map((at) => `M-7 ${at}H7`).join("");
  const arm = `M0 14V172${ticks}`;
  // Called twice, first pale and 4 wide, then ink and 1.6 wide, which leaves 1.2 of pale edge on
  // either side. In the other order the pale lines would cover the ink.
  const arms = (stroke: string, width: number): string =>
    [0, 90, 180, 270]
      .map(
        (turn) => `<path d="${arm}" transform="rotate(${turn})" stroke="${stroke}" stroke-width="${width}"/>`,
      )
      .join("");
  // Wedges with their base at 200, on the ring, and their point at 168, towards the middle.
  const studs = [0, 90, 180, 270].map(
    (turn) =>
      `<path d="M-13 -200 0 -168 13 -200Z" transform="rotate(${turn})" fill="${colour}" stroke="${ink}" stroke-width="3"/>`,
  );
  // The shift puts 0,0 in the centre of the 420 by 488 picture. Whatever comes in through more is
  // drawn in these coordinates too, so the dead shot's circle needs no centre.
  return `<g transform="translate(210 244)" fill="none" stroke-linecap="round" stroke-linejoin="round">
    <circle r="178" stroke="${ink}" stroke-opacity=".2" stroke-width="18"/>
    <circle r="194" stroke="${ink}" stroke-width="20"/><circle r="194" stroke="${colour}" stroke-width="7"/>
    ${arms("#fff8", 4)}${arms(ink, 1.6)}${studs.join("")}${more}
    <circle r="2.5" fill="#cc331a" stroke="#fff" stroke-width="1"/></g>`;
}

export const recipe: Recipe = {
  name: "pictures-scope",
  async make(out) {
    const red = "#e0483a";
    const pictures = {
      "scope/sniper": picture(420, 488, scope(brass)),
      "scope/deadshot": picture(420, 488, scope(red, `<circle r="28" stroke="${red}" stroke-width="3"/>`)),
      "gamewindow/castbar/castbarbg": picture(
        129,
        23,
        `<rect width="129" height="19" rx="6" fill="${ink}" fill-opacity=".8"/>`,
      ),
      "gamewindow/castbar/castbar": picture(
        120,
        11,
        `<rect width="120" height="11" fill="${red}"/><rect width="120" height="4" fill="#fff6"/>`,
      ),
      "gamewindow/castbar/castbartop": picture(
        149,
        34,
        `<rect x="11" y="13" width="128" height="17" rx="6" fill="none" stroke="${brass}" stroke-width="3"/>`,
      ),
    };
    // The entries are promises, all started when the object was built; here they are awaited and
    // written one by one.
    for (const [path, made] of Object.entries(pictures)) out.write(`assets/ui/${path}.webp`, await made);
  },
};
