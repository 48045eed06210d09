// Small signs on a grid of 64 with 4 pixels of air, for buttons, bars and marks.
import {
  box,
  circle,
  dark,
  flat,
  form,
  heartPath,
  light,
  n,
  oval,
  poly,
  put,
  rod,
  starPath,
  stroke,
  type Tone,
} from "./draw";

/**
 * Builds small pictures as strings: an entry of the table joins pieces made by the drawing
 * helpers, and where pieces overlap the later one lies on top, so their order matters. Shapes
 * needed in two directions stand before the table. The lookup after it calls an entry by its name
 * and scales the 64-wide grid to the wanted size, so a size of 20 gives a scale of 0.3125. The
 * entries are functions, so no sign is drawn while the module loads. Coordinates grow to the right
 * and downwards.
 */
const arrow = (): string =>
  form("M39 10C44 6 50 11 46 16L32 32L46 48C50 53 44 58 39 54L16 35C14 33 14 31 16 29Z", "Honey", {
    line: 3,
  });
/**
 * The wide dark arc comes first and the narrower coloured one last, which leaves a dark rim of 3
 * on either side (13 less 7, halved). Because the coloured arc also runs over the head, it hides
 * the head's line where the two meet.
 */
const turning = (): string =>
  stroke("M16 27A19 17 0 1 1 20 47", "Ink", 13) +
  form("M6 30L17 12L30 28Z", "Honey", { line: 3 }) +
  stroke("M16 27A19 17 0 1 1 20 47", "Honey", 7);

/**
 * The closing `satisfies` demands that an entry can be called without arguments, while the keys
 * keep their exact names for `Sign`. A new entry can therefore be drawn by name at once, with no
 * second list to extend.
 */
export const signs = {
  // The handle is drawn before the body, which covers its two open ends at y 22.
  bag: () =>
    stroke("M22 22C22 8 42 8 42 22", "Ink", 8) +
    stroke("M22 22C22 8 42 8 42 22", "Apricot", 3.4) +
    form("M14 24C16 18 48 18 50 24C56 36 57 50 50 55C42 59 22 59 14 55C7 50 8 36 14 24Z", "Apricot") +
    form("M13 25C24 21 40 21 51 25C53 34 44 40 32 40C20 40 11 34 13 25Z", dark("Apricot", 0.16)) +
    form(box(27, 35, 10, 11, 3), "Honey", { line: 2.2 }),
  // The right page is the left one mirrored: its x values are 64 less the left ones, so 11 becomes
  // 53. Change both together, or the fold at 32 no longer sits in the middle. The star comes last
  // because it lies across that fold.
  book: () =>
    form("M8 17C16 12 26 13 32 18C38 13 48 12 56 17V51C48 47 38 48 32 53C26 48 16 47 8 51Z", "Plum") +
    form("M11 14C18 10 27 11 32 16V49C26 44 18 44 11 47Z", "Cream", { line: 2.2, depth: 0.5 }) +
    form("M53 14C46 10 37 11 32 16V49C38 44 46 44 53 47Z", "Cream", { line: 2.2, depth: 0.5 }) +
    form(starPath(32, 28, 13, 5, 0.5), "Honey", { line: 2.4 }),
  scroll: () =>
    form("M15 12H45V50C45 55 40 56 38 56H18C24 56 15 50 15 46Z", "Cream", { depth: 0.6 }) +
    form("M38 56C45 56 52 55 52 48H28C28 55 22 56 18 56Z", "Sand") +
    form("M15 12C8 12 8 22 15 22H17V12Z", "Sand") +
    stroke("M23 22H38M23 30H38M23 38H32", "Bark", 3.2) +
    form(circle(44, 37, 6.5), "Brick", { line: 2.2 }),
  people: () =>
    form(circle(42, 22, 10), "Sky") +
    form("M24 56C24 40 32 34 42 34C52 34 60 40 60 56Z", "Sky") +
    form(circle(24, 27, 11.5), "Leaf") +
    form("M4 57C4 46 12 40 24 40C36 40 44 46 44 57Z", "Leaf"),
  sun: () =>
    form(starPath(32, 32, 28, 12, 0.76), "Apricot", { line: 2.6 }) +
    form(circle(32, 32, 17), "Honey", { line: 2.4 }),
  // The tooth is drawn around the origin, 14 to 28 above it, so that turning it moves it round the
  // hub. Eight steps of 45 degrees close the circle. The disc of radius 20 follows and hides the
  // inner 6 of each tooth; the outer ends stop 4 short of the grid's edge.
  gear: () => {
    const tooth = form(box(-5.5, -28, 11, 14, 3.5), "Stone", { depth: 0.5 });
    return (
      Array.from({ length: 8 }, (_, i) => put(tooth, { x: 32, y: 32, turn: i * 45 })).join("") +
      form(circle(32, 32, 20), "Stone") +
      form(circle(32, 32, 8), "Cream", { line: 2.4 })
    );
  },
  // The shackle's legs end at y 30, 2 below the top of the body, so the body drawn after them
  // hides their ends.
  lock: () =>
    stroke("M21 30V22C21 8 43 8 43 22V30", "Ink", 11) +
    stroke("M21 30V22C21 8 43 8 43 22V30", "Stone", 5.4) +
    form(box(12, 28, 40, 30, 8), "Honey") +
    flat(circle(32, 40, 4.5), "Ink") +
    stroke("M32 41V49", "Ink", 4),
  tick: () =>
    stroke("M14 34L27 47L51 18", "Ink", 16) +
    stroke("M14 34L27 47L51 18", "Leaf", 9.5) +
    stroke("M16 33L27 44L49 18", "Snow", 2.4, 0.5),
  cross: () =>
    stroke("M17 17L47 47M47 17L17 47", "Ink", 16) +
    stroke("M17 17L47 47M47 17L17 47", "Brick", 9.5) +
    stroke("M18 16L31 29M46 16L36 26", "Snow", 2.4, 0.45),
  // The arc spans from x 52 to 12, exactly twice its radius of 20, so it is half an oval and
  // reaches down to 41 + 18 = 59.
  drop: () =>
    form("M32 5C36 18 52 28 52 41A20 18 0 0 1 12 41C12 28 28 18 32 5Z", "Water") +
    flat(oval(24, 42, 4, 7), "Snow", 0.6),
  clock: () =>
    form(circle(32, 34, 24), "Honey") +
    form(circle(32, 34, 17.5), "Cream", { line: 2.4, depth: 0.4 }) +
    stroke("M32 23V34L40 39", "Ink", 4),
  star: () => form(starPath(32, 34, 28, 5, 0.54), "Honey", { line: 3 }),
  heart: () => form(heartPath(32, 32, 23), "Brick", { line: 3 }) + flat(oval(22, 24, 5, 4), "Snow", 0.55),
  coin: () =>
    form(circle(32, 32, 25), "Honey", { line: 3 }) +
    stroke(circle(32, 32, 18), dark("Honey", 0.35), 2.4, 0.7) +
    form(starPath(32, 33, 11, 5, 0.5), "Apricot", { line: 0 }),
  chest: () =>
    form("M7 30C7 14 16 10 32 10C48 10 57 14 57 30Z", "Apricot") +
    form(box(7, 29, 50, 26, 5), "Bark") +
    form(box(26, 24, 12, 15, 3), "Honey") +
    flat(circle(32, 31, 2.4), "Ink"),
  door: () =>
    form(box(11, 5, 42, 54, 5), "Bark") +
    flat(box(18, 12, 28, 47), "Night") +
    form("M18 12L39 18V62L18 58Z", "Apricot") +
    flat(circle(33.5, 40, 2.8), "Ink"),
  letter: () =>
    form(box(6, 14, 52, 38, 6), "Cream", { depth: 0.5 }) +
    stroke("M9 18L32 37L55 18", "Ink", 3) +
    form(heartPath(32, 37, 7), "Brick", { line: 2 }),
  // Drawn upright around the origin, from -33 to 33, which is longer than the grid. The turn of 40
  // degrees makes it fit: the tip ends about 25 above the middle, near y 7. A smaller turn brings
  // it closer to the edge.
  sword: () =>
    put(
      form("M-5 14L-6 -24L0 -33L6 -24L5 14Z", "Stone") +
        stroke("M0 -24V10", "Snow", 2.4, 0.8) +
        form(box(-14, 12, 28, 7, 3.5), "Honey") +
        form(box(-4, 18, 8, 15, 4), "Bark"),
      { x: 32, y: 32, turn: 40 },
    ),
  // The pale shape begins and ends on the middle line at x 32 and so covers the right half only.
  // It has no line of its own, which would otherwise draw a seam down the shield.
  shield: () =>
    form("M32 6C41 12 49 13 56 13C57 36 50 50 32 59C14 50 7 36 8 13C15 13 23 12 32 6Z", "Water", {
      line: 3,
    }) + form("M32 16C38 20 43 21 48 21C48 37 43 45 32 51Z", "Cream", { line: 0, depth: 0.4 }),
  leaf: () =>
    form("M10 54C6 26 24 8 56 8C58 38 40 56 16 50Z", "Leaf", { line: 3 }) +
    stroke("M10 54C20 40 30 30 44 20", dark("Leaf", 0.5), 3),
  flame: () =>
    form(
      "M34 4C38 16 54 24 52 42C51 54 42 60 32 60C21 60 12 53 12 41C12 31 19 27 20 17C26 20 28 24 28 28C32 22 35 14 34 4Z",
      "Apricot",
      { line: 3 },
    ) +
    form("M33 32C36 38 42 42 41 49C40 55 36 57 32 57C27 57 23 54 23 48C23 42 30 40 33 32Z", "Honey", {
      line: 0,
    }),
  // One bar carries barbs at both ends, so three turns give six arms. All the dark bars must come
  // before the coloured ones: drawn in pairs, the dark rim of the next bar would cut across the
  // colour of the one before at the centre.
  snow: () =>
    [0, 60, 120]
      .map((turn) =>
        put(stroke("M0 -25V25M-7 -19L0 -12L7 -19M-7 19L0 12L7 19", "Ink", 9.6), { x: 32, y: 32, turn }),
      )
      .join("") +
    [0, 60, 120]
      .map((turn) =>
        put(stroke("M0 -25V25M-7 -19L0 -12L7 -19M-7 19L0 12L7 19", "Sky", 4.6), { x: 32, y: 32, turn }),
      )
      .join(""),
  // The numbers are x and y in turn: twelve of them make six corners.
  bolt: () => form(poly(37, 4, 13, 36, 29, 36, 24, 60, 51, 26, 35, 26), "Honey", { line: 3 }),
  skull: () =>
    form("M32 7C48 7 57 18 57 31C57 40 52 44 47 46V56H17V46C12 44 7 40 7 31C7 18 16 7 32 7Z", "Cream", {
      line: 3,
    }) +
    flat(oval(22, 32, 6, 7), "Ink") +
    flat(oval(42, 32, 6, 7), "Ink") +
    stroke("M27 51V56M37 51V56", "Ink", 2.6),
  boot: () =>
    form("M18 7H38V34C40 38 56 38 57 49V56H16C12 44 17 28 18 7Z", "Bark", { line: 3 }) +
    form(box(15, 6, 26, 9, 4), "Honey") +
    stroke("M16 51H56", dark("Bark", 0.4), 3),
  wing: () =>
    form(
      "M8 50C8 24 24 8 57 8C56 20 52 24 46 27C50 28 50 30 48 33C44 39 38 39 36 39C38 41 37 44 34 46C26 52 16 48 8 50Z",
      "Snow",
      { line: 3 },
    ) + stroke("M20 40C26 30 34 24 46 27M20 44C26 40 30 38 36 39", "Stone", 2.4),
  arrowLeft: arrow,
  // Mirroring sends x to -x, and the shift by 64 brings it back into the grid: the arrow's corner
  // at 39 lands on 25. Without the shift the sign would lie left of its square.
  arrowRight: () => put(arrow(), { x: 64, scale: [-1, 1] }),
  turnLeft: turning,
  // Mirrored like `arrowRight`, so the arc that starts at x 16 starts at 48 here, and a change to
  // the shape shows in both directions.
  turnRight: () => put(turning(), { x: 64, scale: [-1, 1] }),
  smile: () =>
    form(circle(32, 32, 26), "Honey", { line: 3 }) +
    flat(oval(23, 27, 3.6, 5), "Ink") +
    flat(oval(41, 27, 3.6, 5), "Ink") +
    stroke("M20 38C25 48 39 48 44 38", "Ink", 4),
  plus: () => form("M25 9H39V25H55V39H39V55H25V39H9V25H25Z", "Leaf", { line: 3 }),
  // Each row holds a toe's x, y and turn. The rows are mirrored in pairs: 11 and 53, like 24 and
  // 40, add up to 64, and their turns are opposite. A toe is drawn around the origin so that it
  // turns about its own middle. The defaults of 0 only satisfy the type check, as the rows are
  // full.
  paw: () =>
    form("M32 30C42 30 50 42 47 50C44 57 37 53 32 53C27 53 20 57 17 50C14 42 22 30 32 30Z", "Apricot", {
      line: 3,
    }) +
    [
      [11, 30, -24],
      [24, 17, -8],
      [40, 17, 8],
      [53, 30, 24],
    ]
      .map(([x = 0, y = 0, turn = 0]) =>
        put(form(oval(0, 0, 6, 8), "Apricot", { line: 2.8 }), { x, y, turn }),
      )
      .join(""),
  house: () =>
    form("M13 29H51V56H13Z", "Cream", { line: 3 }) +
    form("M6 32L32 8L58 32C54 37 50 35 48 33L32 19L16 33C14 35 10 37 6 32Z", "Brick", { line: 3 }) +
    form("M26 56V44C26 37 38 37 38 44V56Z", "Bark", { line: 2.6 }),
  // The shaft starts at 30, 34, about 13 from the ring's centre and so inside its radius of 15.
  // The ring is drawn later and hides that end.
  key: () =>
    rod("M30 34L54 54M46 47L52 40M53 53L59 47", "Honey", 4.6) +
    form(circle(22, 24, 15), "Honey", { line: 3 }) +
    form(circle(21, 23, 6), "Cream", { line: 2.6 }),
  eye: () =>
    form("M5 32C16 13 48 13 59 32C48 51 16 51 5 32Z", "Snow", { line: 3, depth: 0.4 }) +
    form(circle(32, 32, 12), "Water", { line: 2.6 }) +
    flat(circle(32, 32, 5), "Ink") +
    flat(circle(28, 28, 3), "Snow"),
  moon: () =>
    form(
      "M42 8C26 8 14 20 14 34C14 48 26 58 40 56C50 55 56 48 57 42C44 46 32 38 32 26C32 18 36 12 42 8Z",
      "Honey",
      { line: 3 },
    ),
  // Both strokes share one path, so the rim of 2.8 stays even when the curve is changed.
  spiral: () => {
    const curl = "M32 33C36 29 42 34 38 40C33 47 20 42 21 30C22 17 42 13 50 26C58 41 44 58 27 55";
    return stroke(curl, "Ink", 11) + stroke(curl, "#B98BC4", 5.4);
  },
  sleep: () =>
    stroke("M10 36H28L10 56H29M34 12H53L35 33H55", "Ink", 11) +
    stroke("M10 36H28L10 56H29M34 12H53L35 33H55", "Sky", 5),
  ghost: () =>
    form("M11 58V30C11 2 53 2 53 30V58L46 51L39 58L32 51L25 58L18 51Z", "Snow", { line: 3 }) +
    flat(oval(24, 29, 4.5, 6.5), "Ink") +
    flat(oval(41, 29, 4.5, 6.5), "Ink") +
    flat(oval(32.5, 41, 3.6, 4.6), "Ink"),
  // The one entry that takes a tone. The default must stay, because drawing by name passes no
  // argument; another colour needs a direct call to this entry.
  flag: (tone: Tone = "Brick") =>
    rod("M14 7V58", "Bark", 4) + form("M17 9C28 3 36 17 55 9V35C38 43 28 29 17 36Z", tone, { line: 3 }),
  tent: () =>
    form("M32 8L60 54H4Z", "Apricot", { line: 3 }) +
    form("M32 22L45 54H21Z", "Plum", { line: 2.4 }) +
    stroke("M32 8L38 3", "Ink", 3.4),
  wind: () => {
    const gust =
      "M6 24H38C50 24 50 8 39 9C33 10 32 16 36 18M6 35H51C62 36 59 51 49 48M10 46H32C42 47 40 60 31 57";
    return stroke(gust, "Ink", 10.5) + stroke(gust, "Sky", 4.8);
  },
  feather: () =>
    form("M12 54C8 30 26 8 56 6C60 26 46 48 20 48Z", "Snow", { line: 3 }) +
    stroke("M8 59L44 18M24 42L22 32M33 32L31 22M32 34L44 33", "Stone", 2.6),
  fist: () =>
    form(
      "M13 24C13 14 24 14 24 20C24 11 35 11 35 18C36 10 47 11 46 19C55 16 57 25 55 33C54 46 47 54 36 55H26C15 54 12 42 13 24Z",
      "Apricot",
      { line: 3 },
    ) + stroke("M24 20V31M35 18V31M46 19V31M13 35C24 39 32 37 34 43", "Ink", 2.8),
  // The order builds the bottle up: glass, then the liquid inside it, then the stopper over the
  // open neck, and the glint on top of them.
  potion: () =>
    form("M25 8H39V24C50 29 56 37 55 45C54 54 46 58 32 58C18 58 10 54 9 45C8 37 14 29 25 24Z", "Sky", {
      line: 3,
    }) +
    flat("M13 42C22 37 40 46 51.5 40C53 50 46 55 32 55C18 55 12 51 13 42Z", "Rose") +
    form(box(22, 4, 20, 9, 3), "Bark", { line: 2.6 }) +
    flat(oval(19, 38, 2.8, 6), "Snow", 0.7),
  crown: () =>
    form("M8 52V18L21 32L32 10L43 32L56 18V52Z", "Honey", { line: 3 }) +
    flat(circle(32, 42, 4.5), "Brick") +
    flat(circle(18, 43, 3.4), "Water") +
    flat(circle(46, 43, 3.4), "Water"),
  chain: () =>
    stroke(
      "M14 24A10 10 0 0 1 30 17M36 30A10 10 0 0 1 20 37A10 10 0 0 1 14 24M50 40A10 10 0 0 1 34 47M28 34A10 10 0 0 1 44 27A10 10 0 0 1 50 40",
      "Ink",
      11,
    ) +
    stroke(
      "M30 17A10 10 0 1 0 36 30M34 47A10 10 0 1 0 28 34M34 47A10 10 0 0 0 50 40A10 10 0 0 0 44 27",
      "Stone",
      5,
    ),
  // Three threads through the centre give six spokes, and each ring has its corners on them, 60
  // degrees apart from the top clockwise. For r = 10 the first corner is 32, 22 and the second
  // about 40.66, 27. The repeated 0 at the end of the list leads the line back to its start. The
  // widest ring, 26, stays just inside the spokes' length of 27.
  web: () =>
    [0, 60, 120].map((turn) => put(stroke("M0 -27V27", "Snow", 3.4), { x: 32, y: 32, turn })).join("") +
    [10, 18, 26]
      .map((r) =>
        stroke(
          `M${[0, 1, 2, 3, 4, 5, 0].map((i) => `${n(32 + r * Math.sin((i * Math.PI) / 3))} ${n(32 - r * Math.cos((i * Math.PI) / 3))}`).join("L")}`,
          "Snow",
          3.2,
        ),
      )
      .join(""),
  rock: () =>
    form("M8 50L13 26L29 11L48 17L57 38L53 53H12Z", "Stone", { line: 3 }) +
    stroke("M29 11L33 30L57 38M33 30L21 52", dark("Stone", 0.35), 2.6),
  note: () =>
    form(oval(20, 48, 10, 8), "Plum", { line: 3 }) +
    form(oval(46, 42, 10, 8), "Plum", { line: 3 }) +
    stroke("M28 47V15L54 9V41", "Ink", 5) +
    stroke("M28 20L54 14", "Ink", 7),
  // A die's face and its pips get the same shift and turn, so change them together or the pips
  // slide off the face. The pips are placed around the origin, which is the middle of the face.
  // The second die follows as a whole, since it overlaps the first.
  dice: () =>
    put(form(box(-15, -15, 30, 30, 6), "Snow", { line: 3 }), { x: 22, y: 40, turn: -14 }) +
    put([-7, 7].map((d) => flat(circle(d, d, 3), "Brick")).join(""), { x: 22, y: 40, turn: -14 }) +
    put(form(box(-13, -13, 26, 26, 6), "Snow", { line: 3 }), { x: 44, y: 19, turn: 20 }) +
    put([-6, 0, 6].map((d) => flat(circle(d, -d, 2.8), "Ink")).join(""), { x: 44, y: 19, turn: 20 }),
  // A leaf sits 12 above the origin, so each turn swings it round the middle of the plant. The
  // extra 45 degrees puts the four on the diagonals. The stalk comes first so that the leaves
  // cover its upper end.
  clover: () =>
    stroke("M32 34C34 46 40 54 46 58", "Ink", 7.4) +
    stroke("M32 34C34 46 40 54 46 58", "Moss", 3) +
    [0, 90, 180, 270]
      .map((turn) =>
        put(form(heartPath(0, -12, 10.5), "Leaf", { line: 2.6 }), { x: 31, y: 30, turn: turn + 45 }),
      )
      .join(""),
  // Legs and feelers come first and end inside the ovals of body and head, which then cover those
  // ends.
  bug: () =>
    stroke(
      "M12 22L22 30M52 22L42 30M8 40H20M56 40H44M14 57L23 48M50 57L41 48M24 15L20 6M40 15L44 6",
      "Ink",
      4,
    ) +
    form(oval(32, 39, 15, 18), "Brick", { line: 3 }) +
    form(oval(32, 19, 9.5, 8), "Plum", { line: 3 }) +
    stroke("M32 28V56", "Ink", 2.6) +
    flat(circle(25, 38, 3.2), "Ink") +
    flat(circle(39, 44, 3.2), "Ink"),
  mask: () =>
    form(
      "M6 18C20 12 44 12 58 18C60 36 52 46 41 44C36 43 34 38 32 38C30 38 28 43 23 44C12 46 4 36 6 18Z",
      "Plum",
      { line: 3 },
    ) +
    flat("M14 28C18 23 25 24 27 30C23 35 16 34 14 28Z", "Snow") +
    flat("M50 28C46 23 39 24 37 30C41 35 48 34 50 28Z", "Snow"),
  aim: () =>
    stroke(circle(32, 32, 19), "Ink", 9.5) +
    stroke(circle(32, 32, 19), "Brick", 4.4) +
    stroke("M32 4V20M32 44V60M4 32H20M44 32H60", "Ink", 8) +
    stroke("M32 4V20M32 44V60M4 32H20M44 32H60", "Cream", 3) +
    flat(circle(32, 32, 4), "Ink"),
  // The glass runs from y 10 to 54, and the two bars, at 5 to 13 and 51 to 59, are drawn last to
  // cover its flat ends.
  hourglass: () =>
    form("M14 10H50C50 26 38 28 37 32C38 36 50 38 50 54H14C14 38 26 36 27 32C26 28 14 26 14 10Z", "Sky", {
      line: 3,
    }) +
    flat("M20 50C22 42 28 41 32 41C36 41 42 42 44 50Z", "Honey") +
    flat("M22 20H42C40 25 36 27 32 30C28 27 24 25 22 20Z", "Honey") +
    form(box(9, 5, 46, 8, 3), "Bark", { line: 2.6 }) +
    form(box(9, 51, 46, 8, 3), "Bark", { line: 2.6 }),
  horn: () =>
    form("M6 26C20 26 38 20 52 8C58 20 58 42 52 54C38 42 20 38 6 38Z", "Honey", { line: 3 }) +
    form(oval(52, 31, 6, 23), "Apricot", { line: 2.8 }) +
    stroke("M14 39L20 54", "Ink", 5),
  wall: () =>
    form(box(8, 12, 48, 42, 4), "Brick", { line: 3 }) +
    stroke("M8 26H56M8 40H56M24 12V26M42 12V26M16 26V40M33 26V40M50 26V40M24 40V54M42 40V54", "Ink", 2.8),
  bubble: () =>
    form(circle(32, 32, 26), "Sky", { line: 3, depth: 0.5 }) +
    flat(circle(32, 32, 20), "Snow", 0.25) +
    stroke("M15 27A19 19 0 0 1 29 14", "Snow", 5, 0.9),
  // The handle ends at x 43 while the mug reaches 45, so the mug drawn over it closes the joint.
  // The foam comes last to hide the rim.
  mug: () =>
    stroke("M43 25H52C58 26 58 44 50 45H43", "Ink", 9.5) +
    stroke("M43 25H52C58 26 58 44 50 45H43", "Stone", 4) +
    form("M11 20H45V52C45 57 40 58 38 58H18C14 58 11 56 11 52Z", "Honey", { line: 3 }) +
    form("M8 20C6 10 16 6 22 10C28 3 40 6 40 12C48 10 50 20 45 23H11Z", "Snow", { line: 2.8 }),
  hammer: () =>
    put(
      form(box(-4.5, -8, 9, 40, 4), "Bark", { line: 3 }) +
        form(box(-19, -24, 38, 19, 5), "Stone", { line: 3 }),
      { x: 34, y: 31, turn: 35 },
    ),
  hand: () =>
    form(
      "M20 58C10 46 6 36 10 32C14 29 18 34 19 37V14C19 8 27 8 27 14V9C27 3 35 3 35 9V13C36 8 43 9 43 14V20C45 16 51 18 51 23V42C51 52 46 58 40 58Z",
      "Apricot",
      { line: 3 },
    ) + stroke("M27 14V30M35 13V30M43 20V31", "Ink", 2.6),
  // The call goes to the function declared below the table, not to this entry. That works because
  // the body runs only when the sign is drawn, after the module has loaded.
  gem: () => gem(32, 31, 26, "Water"),
  talk: () =>
    form(
      "M13 9H51C57 9 60 13 60 19V35C60 41 57 45 51 45H33L17 58L19 45H13C7 45 4 41 4 35V19C4 13 7 9 13 9Z",
      "Snow",
      {
        line: 3,
      },
    ) + [18, 32, 46].map((x) => flat(circle(x, 27, 4), "Ink")).join(""),
  bread: () =>
    form("M6 34C2 14 22 10 32 10C42 10 62 14 58 34C57 39 54 40 54 40V54H10V40C10 40 7 39 6 34Z", "Apricot", {
      line: 3,
    }) + stroke("M20 20L26 32M32 18L38 30M44 20L49 30", "Cream", 4),
  cake: () =>
    form("M6 32L44 12C54 16 58 24 58 32V54H6Z", "Cream", { line: 3 }) +
    flat("M8 40H56V46H8Z", "Rose") +
    form("M6 32L44 12C54 16 58 24 58 32C52 38 46 30 40 34C34 38 28 30 22 34C16 37 10 36 6 32Z", "Rose", {
      line: 2.6,
    }) +
    form(circle(42, 12, 6.5), "Brick", { line: 2.4 }),
  // Each bar is 28 wide at its foot, so the lower two, at 4 and 32, meet in the middle and end at
  // 60. The upper one starts at 18, which centres it on 32, and ends 2 above them.
  gold: () =>
    [
      [18, 12],
      [4, 34],
      [32, 34],
    ]
      .map(([x = 0, y = 0]) =>
        form(`M${x + 6} ${y}H${x + 22}L${x + 28} ${y + 20}H${x}Z`, "Honey", { line: 3 }),
      )
      .join(""),
  // The written return type is needed: the body reads `signs` while the type of `signs` is still
  // being worked out, and without it the compiler would find a circle. The coin shrinks to about
  // 46 of the 64, and the gem lies over its lower right.
  money: (): string => put(signs.coin(), { x: 0, y: 0, scale: 0.72 }) + gem(42, 41, 20, "Water"),
} as const satisfies Record<string, () => string>;

/**
 * Taken from the table's keys, so a misspelt or removed sign fails at compile time wherever its
 * name is written out.
 */
export type Sign = keyof typeof signs;

/** A sign in a square of the given size. */
export const sign = (name: Sign, x: number, y: number, size: number): string =>
  put(signs[name](), { x, y, scale: size / 64 });

/** A gem with facets. */
export const gem = (x: number, y: number, r: number, tone: Tone): string =>
  form(
    poly(
      x - r,
      y - r * 0.1,
      x - r * 0.55,
      y - r * 0.85,
      x + r * 0.55,
      y - r * 0.85,
      x + r,
      y - r * 0.1,
      x,
      y + r,
    ),
    tone,
    { line: r * 0.2 },
  ) +
  flat(
    poly(x - r * 0.8, y - r * 0.1, x - r * 0.45, y - r * 0.7, x, y - r * 0.7, x - r * 0.3, y - r * 0.1),
    light(tone, 0.75),
    0.85,
  ) +
  stroke(
    `M${n(x - r * 0.3)} ${n(y - r * 0.1)}L${n(x)} ${n(y + r * 0.8)}L${n(x + r * 0.35)} ${n(y - r * 0.1)}`,
    dark(tone, 0.3),
    r * 0.1,
    0.6,
  );
