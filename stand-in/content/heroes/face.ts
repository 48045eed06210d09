// The twenty-three faces of a hero, drawn as vectors on clear ground: eyes, brows, cheeks, nose and mouth.
import { hex } from "../kit/palette";

/**
 * Measures of one face. Heights grow upward here, whereas SVG grows downward; drawFace does the
 * turning, so the values stay in body units.
 */
export interface FaceStyle {
  /** Middle of the face on the body of height 1, and width of the square that the drawing covers. */
  at: readonly [x: number, y: number];
  width: number;
  /** Half the distance of the eyes, their height and half their width; all on the body of height 1. */
  eyes: { x: number; y: number; size: number; tall?: number };
  /** Dark faces get light eyeballs, so that the eyes are read from afar. */
  eyeball?: boolean;
  /**
   * Left out, it counts as hex.Ink, and drawEye then draws no coloured glow in the pupil.
   */
  iris?: string;
  /** Colour of closed eyes, where the fur round them is dark. */
  lid?: string;
  /** Height and half width of the mouth; the nose itself is clay. */
  mouth: {
    y: number;
    wide: number;
    ink?: string /** One bow instead of the two below a muzzle. */;
    /**
     * Only the "small" mouth looks at this; the other kinds are drawn alike with or without it.
     */
    plain?: boolean;
  };
  /**
   * Left out, drawUnder derives the place from the eyes. The paint colours the blush alone, not
   * the other marks on the cheeks.
   */
  cheeks?: { x: number; y: number; paint?: string };
  brow?: string;
}

/**
 * "wink" is resolved by drawFace into one open and one closed eye before drawEye is called. "open"
 * has no branch of its own there: it is what remains when no other kind adds anything.
 */
type Eyes =
  "open" | "happy" | "sleepy" | "half" | "wide" | "star" | "wink" | "tear" | "heart" | "round" | "closed";
type Brows = "none" | "calm" | "cross" | "sad" | "proud" | "one";
type Mouth = "none" | "smile" | "grin" | "flat" | "small" | "pout" | "cat" | "oh" | "fang";
/**
 * Each extra is drawn by either drawUnder or drawOver, and the other one returns an empty string
 * for it. A new extra needs a branch in one of the two, or it leaves no trace in the picture.
 */
type Extra =
  | "blush"
  | "freckles"
  | "scar"
  | "glasses"
  | "stars"
  | "paint"
  | "patch"
  | "stripes"
  | "monocle"
  | "tattoo"
  | "plaster"
  | "shades";

/** Calm, merry, sleepy, cross, shy, proud, freckled, scarred, spectacled, starry; then the rarer ones that items give. */
const faces: readonly (readonly [Eyes, Brows, Mouth, ...Extra[]])[] = [
  ["open", "none", "small", "blush"],
  ["happy", "calm", "grin", "blush"],
  ["sleepy", "sad", "small"],
  ["half", "cross", "pout"],
  ["open", "sad", "small", "blush", "blush"],
  ["half", "proud", "smile"],
  ["wide", "none", "smile", "freckles"],
  ["open", "cross", "flat", "scar"],
  ["open", "calm", "small", "glasses"],
  ["star", "none", "grin", "blush"],
  ["round", "calm", "oh", "blush"],
  ["wink", "proud", "smile", "blush"],
  ["tear", "sad", "pout"],
  ["half", "one", "fang"],
  ["open", "calm", "smile", "paint"],
  ["half", "cross", "flat", "patch"],
  ["wide", "none", "cat", "stripes"],
  ["open", "proud", "small", "monocle"],
  ["closed", "calm", "smile", "tattoo"],
  ["wide", "sad", "flat", "plaster"],
  ["heart", "calm", "grin", "blush", "blush"],
  ["open", "cross", "fang", "stars"],
  ["open", "none", "smile", "shades"],
];

/**
 * A face is known by its index, which also ends up in the names of the texture files. Put new
 * faces at the end, since a row added in between renumbers all that follow.
 */
export const faceCount = faces.length;

/** One face as an SVG of 256 x 256. */
export function drawFace(style: FaceStyle, number: number): string {
  // A number outside the list gives plain open eyes without brows or mouth instead of an error. An
  // extra that is listed twice is drawn twice: two layers of blush at .55 cover about 0.8 of the
  // ground.
  const [eyes, brows, mouth, ...extras] = faces[number] ?? (["open", "none", "none"] as const);
  // Pixels for one unit of body height. A width of 0.32 gives 800, so that an eye size of 0.02
  // becomes r = 16 pixels.
  const scale = 256 / style.width;
  const px = (x: number) => (x - style.at[0]) * scale + 128;
  // Subtracts the other way round than px, because y points down on the page. The point style.at
  // itself lands on 128, 128.
  const py = (y: number) => (style.at[1] - y) * scale + 128;
  // Half the width of an eye in pixels. Brows and extras take their sizes from it too, so they
  // grow and shrink with the eyes.
  const r = style.eyes.size * scale;
  const tall = style.eyes.tall ?? 1.3;
  const y = py(style.eyes.y);
  const parts: string[] = [];
  // SVG paints in the order of the text: marks on the fur come first, then eyes and brows, then
  // the mouth, and worn things last, so that glasses cover the eyes and blush does not.
  for (const extra of extras) parts.push(drawUnder(extra, style, { px, py, r }));
  for (const side of [-1, 1] as const) {
    // The page looks at the hero: its left eye (+x) is on the right.
    const x = px(side * style.eyes.x);
    // The eye on the right of the page closes, while its fellow stays open.
    const kind = eyes === "wink" ? (side > 0 ? "closed" : "open") : eyes;
    // The scale of -1 mirrors the left eye of the page, so drawEye can treat +x as the outer
    // corner for both.
    parts.push(
      `<g transform="translate(${f(x)} ${f(y)}) scale(${side} 1)">${drawEye(kind, r, tall, style, side)}</g>`,
    );
    // The brow sits one and a half eye heights above the middle of the eye: with r = 16 and tall =
    // 1.3 that is 31.2 pixels. It is mirrored like the eye.
    parts.push(
      `<g transform="translate(${f(x)} ${f(y - r * tall * 1.5)}) scale(${side} 1)">${drawBrow(brows, r, style, side)}</g>`,
    );
  }
  // The mouth stands on the middle line of the picture and is not mirrored, so a lopsided mouth
  // such as "fang" keeps its side.
  parts.push(
    `<g transform="translate(128 ${f(py(style.mouth.y))})">${drawMouth(mouth, style.mouth.wide * scale, style.mouth.ink ?? hex.Ink, style.mouth.plain ?? false)}</g>`,
  );
  for (const extra of extras) parts.push(drawOver(extra, style, { px, py, r }));
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 256 256" stroke-linecap="round" stroke-linejoin="round">${parts.join("")}</svg>`;
}

const f = (value: number): string => value.toFixed(1);

/**
 * A positive up arches the line upward, a negative one lets it sag. With up = 10 the ends lie at
 * 3.5 and the control point at -10, which puts the top of the curve at -3.25.
 */
const arc = (r: number, up: number, width: number, ink: string): string =>
  `<path d="M${f(-r)} ${f(up * 0.35)} Q0 ${f(-up)} ${f(r)} ${f(up * 0.35)}" fill="none" stroke="${ink}" stroke-width="${f(width)}"/>`;

/** An eye round the origin, its outer corner at +x. */
function drawEye(
  kind: Eyes,
  r: number,
  tall: number,
  { eyeball, iris = hex.Ink, lid }: FaceStyle,
  side: number,
): string {
  // Colour of lines only, meaning shut eyes and the edge of a lid. The pupil stays hex.Ink
  // whatever is chosen here.
  const ink = lid ?? (eyeball ? hex.Cream : hex.Ink);
  const h = r * tall;
  if (kind === "happy") return arc(r * 1.15, r * 1.2, r * 0.42, ink);
  if (kind === "closed") return arc(r * 1.1, -r * 0.8, r * 0.4, ink);
  // The group round the eye is mirrored for side -1, and multiplying by side undoes that. Both
  // eyes thus catch the light from the same side of the page.
  const light = (x: number, y: number, size: number, opacity = 1) =>
    `<circle cx="${f(x * side)}" cy="${f(y)}" r="${f(size)}" fill="${hex.Snow}" opacity="${opacity}"/>`;
  if (kind === "heart")
    return `<path d="M0 ${f(h)} C${f(-r * 2)} ${f(-r * 0.2)} ${f(-r)} ${f(-h * 1.2)} 0 ${f(-r * 0.4)} C${f(r)} ${f(-h * 1.2)} ${f(r * 2)} ${f(-r * 0.2)} 0 ${f(h)}Z" fill="${hex.Brick}"/>${light(-r * 0.5, -r * 0.4, r * 0.24)}`;
  // Enlarges eyeball, pupil and iris together. The highlights and the star keep their size.
  const big = kind === "wide" || kind === "star" || kind === "tear" || kind === "round" ? 1.12 : 1;
  const ball = eyeball
    ? `<ellipse rx="${f(r * 1.14 * big)}" ry="${f(h * 1.1 * big)}" fill="${hex.Stone}"/>`
    : "";
  // With an eyeball the pupil shrinks to 0.92 of r against 1.14 for the ball, which leaves a light
  // rim of 0.22 r on either side.
  const pupil = `<ellipse rx="${f(r * (eyeball ? 0.92 : 1) * big)}" ry="${f(h * (eyeball ? 0.93 : 1) * big)}" fill="${hex.Ink}"/>`;
  // The glow is moved down by 0.3 h and still ends inside the pupil, so a dark edge remains round
  // it.
  const glow =
    iris === hex.Ink
      ? ""
      : `<ellipse cy="${f(h * 0.3)}" rx="${f(r * 0.62 * big)}" ry="${f(h * 0.48 * big)}" fill="${iris}"/>`;
  const shine =
    kind === "star"
      ? `<path d="${star(r * 0.72)}" fill="${hex.Honey}"/>`
      : `${light(-r * 0.3, -h * 0.4, r * 0.36)}${light(r * 0.3, h * 0.42, r * 0.17, 0.75)}`;
  // Starts at +x, so the mirroring puts a tear at the outer side of each eye.
  const tear =
    kind === "tear"
      ? `<path d="M${f(r * 0.5)} ${f(h * 1.1)} q${f(r * 0.7)} ${f(r * 1.1)} 0 ${f(r * 1.3)} q${f(-r * 0.7)} ${f(-r * 0.2)} 0 ${f(-r * 1.3)}Z" fill="${hex.Sky}"/>`
      : "";
  const eye = ball + pupil + glow + shine + tear;
  if (kind !== "sleepy" && kind !== "half") return eye;
  // A lid cuts the upper part off: flat when cool, hanging outward when sleepy.
  const cut = h * (kind === "sleepy" ? 0.05 : -0.35);
  const drop = kind === "sleepy" ? r * 0.25 : 0;
  // Both eyes share one SVG, so the side is part of the id. With equal ids both would be cut by
  // the same path, and the slopes would have to match.
  const name = `lid${kind}${side}`;
  // Longer than the widest ellipse below it, 1.45 against 1.14 with an eyeball and 1.15 against 1
  // without, so that the lid reaches past the eye.
  const edge = r * (eyeball ? 1.45 : 1.15) * big;
  // The clip keeps what lies between the cut and 99 pixels below the middle. The lid's edge is
  // drawn outside the clipped group, or half its stroke would be cut away.
  return `<clipPath id="${name}"><path d="M-99 ${f(cut)} L99 ${f(cut + drop)} V99 H-99Z"/></clipPath><g clip-path="url(#${name})">${eye}</g><path d="M${f(-edge)} ${f(cut)} L${f(edge)} ${f(cut + drop)}" stroke="${ink}" stroke-width="${f(r * 0.34)}"/>`;
}

function drawBrow(kind: Brows, r: number, { eyeball, brow }: FaceStyle, side: number): string {
  const ink = brow ?? (eyeball ? hex.Cream : hex.Ink);
  // Inner and outer are the heights of the two ends in units of r, positive being lower; bow lifts
  // the middle. "cross" has 0.75 and -0.35, so the brow falls towards the nose.
  const line = (inner: number, outer: number, bow: number) =>
    `<path d="M${f(-r)} ${f(inner * r)} Q0 ${f((inner + outer) * 0.5 * r - bow * r)} ${f(r * 1.1)} ${f(outer * r)}" fill="none" stroke="${ink}" stroke-width="${f(r * 0.42)}"/>`;
  if (kind === "calm") return line(0, 0, 0.5);
  if (kind === "cross") return line(0.75, -0.35, 0);
  if (kind === "sad") return line(-0.45, 0.3, 0.2);
  if (kind === "proud") return line(0.2, -0.2, 0.6);
  // The only brows that differ by side: one is raised and arched, the other pressed down at its
  // inner end.
  if (kind === "one") return side > 0 ? line(-0.5, -0.6, 0.7) : line(0.7, 0, 0);
  return "";
}

/** A mouth round the origin, its middle just below the nose. */
function drawMouth(kind: Mouth, w: number, ink: string, plain: boolean): string {
  // Never thinner than 2.6 pixels, so that small mouths stay visible. A w of 12 would give 1.9 and
  // is lifted to 2.6; from about 16 on the width decides.
  const thick = Math.max(2.6, w * 0.16);
  const line = (d: string) => `<path d="${d}" fill="none" stroke="${ink}" stroke-width="${f(thick)}"/>`;
  const open = (d: string) =>
    `<path d="${d}" fill="${hex.Plum}" stroke="${ink}" stroke-width="${f(thick * 0.7)}"/>`;
  // Has to stand before the next test, which takes every other "small" mouth and draws the double
  // bow.
  if (kind === "small" && plain) return line(`M${f(-w * 0.5)} 0 Q0 ${f(w * 0.4)} ${f(w * 0.5)} 0`);
  if (kind === "small")
    return line(
      `M${f(-w * 0.5)} 0 Q${f(-w * 0.25)} ${f(w * 0.36)} 0 0 Q${f(w * 0.25)} ${f(w * 0.36)} ${f(w * 0.5)} 0`,
    );
  if (kind === "cat")
    return line(
      `M${f(-w)} ${f(-w * 0.1)} Q${f(-w * 0.5)} ${f(w * 0.6)} 0 0 Q${f(w * 0.5)} ${f(w * 0.6)} ${f(w)} ${f(-w * 0.1)}`,
    );
  if (kind === "smile") return line(`M${f(-w * 0.9)} 0 Q0 ${f(w * 0.8)} ${f(w * 0.9)} 0`);
  if (kind === "flat") return line(`M${f(-w * 0.6)} ${f(w * 0.2)} H${f(w * 0.6)}`);
  if (kind === "pout")
    return line(`M${f(-w * 0.55)} ${f(w * 0.4)} Q0 ${f(-w * 0.15)} ${f(w * 0.55)} ${f(w * 0.4)}`);
  // The arc ends 0.1 beside its start, because SVG leaves out an arc whose two ends are the same
  // point. The oval hangs below the origin.
  if (kind === "oh") return open(`M0 0 a${f(w * 0.3)} ${f(w * 0.38)} 0 1 0 0.1 0Z`);
  if (kind === "grin")
    return `${open(`M${f(-w * 0.8)} 0 Q0 ${f(w * 0.25)} ${f(w * 0.8)} 0 Q${f(w * 0.55)} ${f(w * 0.95)} 0 ${f(w * 0.95)} Q${f(-w * 0.55)} ${f(w * 0.95)} ${f(-w * 0.8)} 0Z`)}<ellipse cy="${f(w * 0.72)}" rx="${f(w * 0.34)}" ry="${f(w * 0.17)}" fill="${hex.Rose}"/>`;
  // The tooth starts at 0.32 w, where the bow at x = 0.3 w is about 0.31 w deep, so it seems to
  // grow out of the line. Change both together.
  if (kind === "fang")
    return `${line(`M${f(-w * 0.9)} 0 Q0 ${f(w * 0.7)} ${f(w * 0.9)} 0`)}<path d="M${f(w * 0.3)} ${f(w * 0.32)} l${f(w * 0.13)} ${f(w * 0.34)} l${f(w * 0.17)} ${f(-w * 0.42)}Z" fill="${hex.Snow}"/>`;
  return "";
}

/**
 * Hands the measures of drawFace to the extras, which work in page pixels and without the mirrored
 * groups of the eyes.
 */
interface Places {
  px(x: number): number;
  py(y: number): number;
  r: number;
}

/**
 * Corners alternate between the full radius and 0.45 of it, beginning straight up. Five points
 * make ten corners, 36 degrees apart.
 */
const star = (r: number, points = 5): string =>
  `M${Array.from({ length: points * 2 }, (_, i) => {
    const reach = i % 2 === 0 ? r : r * 0.45;
    const angle = (i / points) * Math.PI;
    return `${f(Math.sin(angle) * reach)} ${f(-Math.cos(angle) * reach)}`;
  }).join("L")}Z`;

/** What lies on the fur below the eyes. */
function drawUnder(extra: Extra, style: FaceStyle, { px, py, r }: Places): string {
  // For eyes at x = 0.1, y = 0.7 and size 0.02, the cheeks fall to 0.135 and 0.656, a little
  // outward and below.
  const cheeks = style.cheeks ?? { x: style.eyes.x * 1.35, y: style.eyes.y - style.eyes.size * 2.2 };
  // Nothing is mirrored here, so a slanted mark must use side itself, as the stripes do.
  const both = (draw: (x: number, side: number) => string) => draw(px(-cheeks.x), -1) + draw(px(cheeks.x), 1);
  const y = py(cheeks.y);
  if (extra === "blush")
    return both(
      (x) =>
        `<ellipse cx="${f(x)}" cy="${f(y)}" rx="${f(r * 1.05)}" ry="${f(r * 0.68)}" fill="${cheeks.paint ?? hex.Rose}" opacity=".55"/>`,
    );
  if (extra === "freckles")
    return both((x) =>
      [
        [-0.7, 0],
        [0, 0.5],
        [0.7, 0],
      ]
        .map(
          ([dx = 0, dy = 0]) =>
            `<circle cx="${f(x + dx * r)}" cy="${f(y + dy * r)}" r="${f(r * 0.2)}" fill="${hex.Bark}"/>`,
        )
        .join(""),
    );
  if (extra === "stripes")
    return both((x, side) =>
      [0, 0.8]
        .map(
          (dy) =>
            `<path d="M${f(x - side * r)} ${f(y + dy * r)} l${f(side * r * 1.9)} ${f(-r * 0.3)}" stroke="${hex.Brick}" stroke-width="${f(r * 0.42)}"/>`,
        )
        .join(""),
    );
  if (extra === "paint")
    return both(
      (x) =>
        `<path d="M${f(x - r)} ${f(y)} H${f(x + r)}" stroke="${hex.Water}" stroke-width="${f(r * 0.7)}"/>`,
    );
  if (extra === "stars")
    return both(
      (x) => `<path transform="translate(${f(x)} ${f(y)})" d="${star(r * 0.85)}" fill="${hex.Honey}"/>`,
    );
  // Unlike the other marks it sits once, in the middle and above the eyes.
  if (extra === "tattoo")
    return `<path transform="translate(${f(px(0))} ${f(py(style.eyes.y + style.eyes.size * 2.6))})" d="${star(r * 0.8, 4)}" fill="${hex.Plum}"/>`;
  return "";
}

/** What is worn over the eyes. */
function drawOver(extra: Extra, style: FaceStyle, { px, py, r }: Places): string {
  // Left and right are meant as seen on the page; right is the hero's own left.
  const [left, right, y] = [px(-style.eyes.x), px(style.eyes.x), py(style.eyes.y)];
  const wide = r * 1.9;
  const rim = (x: number, fill = "none") =>
    `<circle cx="${f(x)}" cy="${f(y)}" r="${f(wide)}" fill="${fill}" stroke="${hex.Bark}" stroke-width="${f(r * 0.36)}"/>`;
  if (extra === "glasses")
    return `${rim(left)}${rim(right)}<path d="M${f(left + wide)} ${f(y - r * 0.3)} Q128 ${f(y - r)} ${f(right - wide)} ${f(y - r * 0.3)}" fill="none" stroke="${hex.Bark}" stroke-width="${f(r * 0.36)}"/>`;
  if (extra === "monocle")
    return `<circle cx="${f(right)}" cy="${f(y)}" r="${f(wide)}" fill="none" stroke="${hex.Honey}" stroke-width="${f(r * 0.4)}"/>`;
  // One closed outline: along the top, round the right lens, up to the bridge at 128, and round
  // the left lens. The last curve goes from 0.7 wide back by 1.7 wide, which is exactly where the
  // path began.
  if (extra === "shades")
    return `<path d="M${f(left - wide)} ${f(y - r * 1.3)} H${f(right + wide)} V${f(y)} q${f(-wide)} ${f(r * 2)} ${f(-wide * 1.7)} 0 L128 ${f(y - r * 0.6)} L${f(left + wide * 0.7)} ${f(y)} q${f(-wide * 0.7)} ${f(r * 2)} ${f(-wide * 1.7)} 0Z" fill="${hex.Night}"/><path d="M${f(right - r * 0.6)} ${f(y - r * 0.7)} l${f(r)} 0" stroke="${hex.Sky}" stroke-width="${f(r * 0.35)}"/>`;
  if (extra === "scar")
    return `<path d="M${f(right - r * 0.6)} ${f(y - r * 2.3)} L${f(right + r * 0.5)} ${f(y + r * 2.1)} M${f(right - r * 0.9)} ${f(y - r * 1.5)} l${f(r)} ${f(-r * 0.4)} M${f(right - r * 0.2)} ${f(y + r * 1.6)} l${f(r)} ${f(-r * 0.4)}" stroke="${hex.Rose}" stroke-width="${f(r * 0.3)}" fill="none"/>`;
  // The strap is drawn before the oval, so that the patch hides the part that runs behind it.
  if (extra === "patch")
    return `<path d="M${f(left - r * 4)} ${f(y - r * 3)} L${f(right + r * 2)} ${f(y + r * 0.4)}" stroke="${hex.Ink}" stroke-width="${f(r * 0.4)}"/><ellipse cx="${f(right)}" cy="${f(y)}" rx="${f(r * 1.6)}" ry="${f(r * 1.8)}" fill="${hex.Ink}" stroke="${hex.Bark}" stroke-width="${f(r * 0.25)}"/>`;
  if (extra === "plaster")
    return `<g transform="translate(${f(left - r * 0.6)} ${f(y + r * 2.4)}) rotate(-18)"><rect x="${f(-r * 1.2)}" y="${f(-r * 0.5)}" width="${f(r * 2.4)}" height="${f(r)}" rx="${f(r * 0.4)}" fill="${hex.Sand}"/><rect x="${f(-r * 0.4)}" y="${f(-r * 0.5)}" width="${f(r * 0.8)}" height="${f(r)}" fill="${hex.Apricot}"/></g>`;
  return "";
}
