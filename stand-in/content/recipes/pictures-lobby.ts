// The pictures of the first screens: the game's name, log-in, the list of characters, making a new one.
import { seededRandom } from "../../../src/core/random";
import {
  type RaceCode,
  RaceCodes,
  raceRow,
  type StatNumbers,
} from "../../../src/game/rules/characters/races";
import {
  box,
  circle,
  dark,
  flat,
  form,
  gradient,
  light,
  put,
  smoothLine,
  stroke,
  type Tone,
} from "../pictures/draw";
import { board, button, frame, ribbon, sheet } from "../pictures/frames";
import { both, hang, type Picture } from "../pictures/gallery";
import { letters, textWidth } from "../pictures/letters";
import { drawLogo } from "../pictures/logo";
import { type Sign, sign } from "../pictures/signs";
import type { Recipe } from "../recipe";

/**
 * The disc covers radius 21 around x 25 and so hides the banner's straight left end at 26; it has
 * to come after the banner. The name is drawn into the picture, so another name needs a new
 * picture.
 */
const logIn: readonly Picture[] = [
  ["login/login_box", 480, 360, frame(0, 0, 480, 360, 12)],
  ["login/login_check", 24, 24, stroke("M5.500 12.500L10.500 17.500L19 6.5", "Ink", 4.6)],
  // The badge of the game server on the form's edge.
  [
    "login/login_server1_sm",
    160,
    48,
    form("M26 7H150L141 24L150 41H26Z", "Brick", { line: 3 }) +
      form(circle(25, 24, 21), "Honey", { line: 3 }) +
      sign("leaf", 10, 9, 30) +
      letters("Brindle", 92, 31.5, { size: 21, tone: "Cream", anchor: "middle" }),
  ],
];

/**
 * A round button with a sign. When over is true the light honey face replaces the given tone,
 * which then has no effect. The sign takes 0.6 of the size and starts at 0.2 across, so it is
 * centred, but at only 0.17 down, because the face itself is lifted by 1.
 */
const round = (mark: Sign, size: number, over = false, tone: Tone = "Cream"): string => {
  // The radius of the whole cell; the face is 3.5 smaller, which leaves the dark disc below it in
  // sight.
  const r = size / 2;
  return (
    flat(circle(r, r + 1.5, r - 1.5), "Ink") +
    form(circle(r, r - 1, r - 3.5), over ? light("Honey", 0.3) : tone, { line: 3 }) +
    sign(mark, size * 0.2, size * 0.17, size * 0.6)
  );
};

/** A button in two looks. */

/** Paper flags on a string, from one side of the screen to the other. */
function bunting(): string {
  // The fixed seed gives the same flags on every run. The numbers are drawn in turn, so one more
  // call of next() inside the loop changes the flags that follow.
  const next = seededRandom(4);
  // The index below is drawn from 0 to 5, so a longer or shorter list needs that 6 changed too.
  const tones: readonly Tone[] = ["Brick", "Honey", "Water", "Rose", "Leaf", "Apricot"];
  // The order of the parts is the order of painting: in each span the string goes in first and its
  // flags after, so that they hang in front.
  const parts: string[] = [];
  for (const [from, to, drop] of [
    [-20, 440, 46],
    [440, 860, 40],
    [860, 1300, 48],
  ] as const) {
    // The sag of the string as a parabola: 8 at both ends and 8 + drop in the middle, so 54 for a
    // drop of 46. All spans end at the same height and therefore join.
    const y = (t: number) => 8 + 4 * t * (1 - t) * drop;
    // Twelve points need a division by 11 to include both ends. The pairs are flattened because
    // smoothLine takes x and y in turn as single arguments.
    const points = Array.from({ length: 12 }, (_, i) => [from + ((to - from) * i) / 11, y(i / 11)]).flat();
    parts.push(stroke(smoothLine(...points), "Ink", 4.5), stroke(smoothLine(...points), "Bark", 2));
    for (let i = 0; i < 9; i++) {
      // Places the nine flags from about 0.065 to 0.935 of the span, with equal space at both
      // ends, so that none hangs on the joint of two strings.
      const t = (i + 0.6) / 9.2;
      const tone = tones[(i + from) % 6 < 0 ? 0 : Math.floor(next() * 6)] ?? "Brick";
      // The slope of the parabola at t, in degrees, so that a flag follows its string. In the
      // first span the first flag gets atan2(160, 460), about 19 degrees; the middle one, at t =
      // 0.5, gets 0.
      const slope = (Math.atan2(4 * (1 - 2 * t) * drop, to - from) * 180) / Math.PI;
      // The upper edge has its middle at the origin, so the flag turns about the point where it
      // hangs and not about its own centre.
      const flag = form("M-17 0H17L0 38Z", tone, { line: 3 });
      parts.push(put(flag, { x: from + (to - from) * t, y: y(t) + 1, turn: slope + next() * 8 - 4 }));
    }
  }
  return parts.join("");
}

/** The wooden edge of a stage, on which the buttons lie. */
const stageEdge = (): string =>
  board(-20, 70, 1320, 100, { r: 4, seed: 8 }) +
  Array.from({ length: 9 }, (_, i) => flat(circle(40 + i * 150, 84, 3.4), "Honey", 0.9)).join("");

// What the card of each race tells, in English and in Thai.
const words: Readonly<Record<RaceCode, readonly [weapon: string, english: string, weaponThai: string, thai: string]>> = {
  rab: ["Guns", "Quick feet and a lucky paw", "ปืน", "เท้าไว มือขึ้น"],
  wlf: ["Swords", "A steady blade, a loyal friend", "ดาบ", "ดาบมั่นคง เพื่อนที่ไว้ใจได้"],
  cat: ["Daggers and cards", "Always one card up her sleeve", "มีดและไพ่", "มีไพ่ในแขนเสื้อเสมอ"],
  mnk: ["Totems", "Calls a firebird and a stone giant", "โทเท็ม", "เรียกนกไฟกับยักษ์หินมาช่วย"],
  pgn: ["Staffs", "Cool head, colder magic", "ไม้เท้า", "ใจเย็น แต่เวทเย็นกว่า"],
  shp: ["Books", "Heals everybody, reads everything", "หนังสือ", "รักษาทุกคน อ่านทุกเล่ม"],
  mol: ["Guns and gadgets", "Builds it, breaks it, mends it", "ปืนและเครื่องกล", "สร้างเอง พังเอง ซ่อมเอง"],
  chm: ["Crossbows", "The hunter whom nobody sees", "หน้าไม้", "นักล่าที่ไม่มีใครเห็น"],
  bat: ["Scepters", "Charming by night, asleep by day", "คทา", "มีเสน่ห์ยามค่ำ หลับยามเช้า"],
  pnd: ["Fists", "Speaks softly, hits fast", "หมัด", "พูดเบา ต่อยไว"],
  bsn: ["Axes", "Big axe, bigger charge", "ขวาน", "ขวานใหญ่ พุ่งแรง"],
  whl: ["Lance and shield", "A shield as wide as the sea", "หอกและโล่", "โล่กว้างดั่งทะเล"],
}; // biome-ignore format: a table

const stats: readonly (readonly [mark: Sign, tone: Tone, english: string, thai: string])[] = [
  ["sword", "Brick", "Attack", "โจมตี"],
  ["shield", "Water", "Defense", "ป้องกัน"],
  ["boot", "Leaf", "Agility", "ว่องไว"],
  ["heart", "Rose", "Vitality", "พลังชีวิต"],
  ["flame", "#9B6FB0", "Magic", "เวทมนตร์"],
  ["smile", "Apricot", "Charisma", "เสน่ห์"],
  ["gear", "Stone", "Talent", "พรสวรรค์"],
  ["clover", "Moss", "Luck", "โชค"],
]; // biome-ignore format: a table

/** One line, smaller when it would be too long. */
const line = (text: string, x: number, y: number, size: number, most: number, tone: Tone = "Ink"): string =>
  letters(text, x, y, {
    size: Math.min(size, (size * most) / textWidth(text, size)),
    tone,
    anchor: "middle",
  });

/**
 * Draws in units of 360 by 420; the list of cards enlarges the result by 1.5 to 540 by 630. The
 * flag thai picks the texts only, and the layout is the same for both languages. The two lines are
 * shrunk to fit by line(), but the names of the stats are not, so a long one could run into the
 * pips at 164.
 */
function raceCard(code: RaceCode, thai: boolean): string {
  // The numbers come from the race's own row, so a card follows the rules when these change and
  // the recipe is run again. The label is the title of the Thai card, the name that of the English
  // one.
  const { name, label, stats: numbers }: { name: string; label: string; stats: StatNumbers } = raceRow(code);
  const [weapon, english, weaponThai, thaiLine] = words[code];
  // The number of pips in a row. A value above 10 fills the row and shows no more than that. Ten
  // pips end at 331.5, inside the paper, whose edge is at 349.
  const most = 10;
  return (
    board(0, 22, 360, 398, { r: 18, seed: 3 }) +
    sheet(11, 33, 338, 376, 10) +
    ribbon(36, 2, 288, 62, thai ? label : name, { size: 31 }) +
    line(thai ? thaiLine : english, 180, 92, 18, 310) +
    line(thai ? weaponThai : weapon, 180, 117, 16, 300, "Brick") +
    stats
      .map(([mark, tone, word, thaiWord], i) => {
        // Eight rows fit: the last starts at 363.5 and its sign ends at 389.5, above the end of
        // the paper at 409.
        const y = 136 + i * 32.5;
        // Matched by position, so the table of stats must keep the order of the race's numbers. A
        // missing number counts as 0 and leaves the row empty.
        const value = numbers[i] ?? 0;
        // A value of 7 fills the pips 0 to 6 and leaves three pale. The pale ones are still drawn,
        // so that the full scale can be seen.
        const pips = Array.from({ length: most }, (_, k) =>
          flat(
            box(164 + k * 17, y + 5, 14.5, 15, 4),
            k < value ? dark(tone, 0.1) : "Sand",
            k < value ? 1 : 0.6,
          ),
        ).join("");
        return sign(mark, 26, y, 26) + letters(thai ? thaiWord : word, 60, y + 19, { size: 17 }) + pips;
      })
      .join("")
  );
}

/**
 * Two even-odd bands: a dark one from radius 15 to 23 and a light one from 17 to 20 on top, which
 * leaves dark lines of 3 outside and 2 inside. Only "Honey" brightens the light band; null gets
 * the pale look.
 */
const paintPot = (tone: Tone | null): string =>
  // The race's own colour shows through the middle.
  `<path fill-rule="evenodd" fill="#3A2E39" d="${circle(24, 24, 23)}${circle(24, 24, 15)}"/>` +
  `<path fill-rule="evenodd" fill="${tone === "Honey" ? "#FFE39B" : "#FFF3DC"}" d="${circle(24, 24, 20)}${circle(24, 24, 17)}"/>` +
  flat("M14 19A13 13 0 0 1 24 11.500A13 13 0 0 0 16 22Z", "Snow", 0.65);

/**
 * The common start of the names for the screen that makes a character, used by the cards as well.
 */
const create = "lobby/createchar";
/**
 * Holds a definition and the fill that refers to it. Both have to go into the same picture, as
 * bottombar does, or the fill would point to nothing.
 */
const shade = gradient([
  [0, "Night", 0],
  [1, "Night", 0.4],
]);
/**
 * The bunting and the stage edge run past the cell on purpose, from -20 to 1300 on a width of
 * 1280, so that their ends do not show. The shade of bottombar covers 40 to 72 and so overlaps the
 * top of the stage board at 70. The three color buttons share one drawing and differ only in name.
 */
const lobby: readonly Picture[] = [
  [
    "lobby/selectchar/bar_statuswindow",
    1000,
    200,
    board(0, 64, 860, 102, { r: 50, seed: 6 }) + flat(box(68, 76, 724, 78, 38), "Night", 0.34),
  ],
  ["lobby/selectchar/button_arrowleft", 60, 60, round("arrowLeft", 60)],
  ["lobby/selectchar/button_arrowright", 60, 60, round("arrowRight", 60)],
  [`${create}/createpanel`, 420, 760, frame(0, 0, 420, 760, 12)],
  [`${create}/topbg`, 1280, 120, bunting()],
  [`${create}/bottombg`, 1280, 140, stageEdge()],
  [
    `${create}/bottombar`,
    1280,
    140,
    // A soft shade, so that the hero stands out from the boards.
    `${shade.def}<path d="${box(0, 40, 1280, 32)}" fill="${shade.fill}"/>`,
  ],
  ...both(`${create}/button_plain`, 160, 44, (over) => button(0, 0, 160, 44, "", { tone: "Cream", over })),
  ...both(`${create}/button_create`, 203, 60, (over) => button(0, 0, 203, 60, "", { over, r: 14 })),
  ...both(`${create}/button_arrowleft`, 60, 60, (over) => round("arrowLeft", 60, over)),
  ...both(`${create}/button_arrowright`, 60, 60, (over) => round("arrowRight", 60, over)),
  ...both(`${create}/button_rotateleft`, 56, 56, (over) => round("turnLeft", 56, over)),
  ...both(`${create}/button_rotateright`, 56, 56, (over) => round("turnRight", 56, over)),
  ...both(`${create}/button_face`, 56, 56, (over) => round("smile", 56, over)),
  ...both(`${create}/button_close`, 48, 48, (over) => round("cross", 48, over)),
  ...[1, 2, 3].flatMap((i) =>
    both(`${create}/button_color${i}`, 48, 48, (over) => paintPot(over ? "Honey" : null)),
  ),
];

/** Small letters need finer pictures than their frames. */
const cards: readonly Picture[] = RaceCodes.flatMap((code) =>
  (["english", "thai"] as const).map(
    (language): Picture => [
      `${create}/${language}/info_${raceRow(code).name.toLowerCase()}`,
      540,
      630,
      put(raceCard(code, language === "thai"), { scale: 1.5 }),
    ],
  ),
);

/**
 * Unlike the other two recipes, this one also writes a file itself, the logo, beside the pictures
 * that go through hang.
 */
export const recipe: Recipe = {
  name: "pictures-lobby",
  // The steps run one after the other, and a failure in one rejects the whole and keeps the later
  // ones from starting; what was written before stays.
  async make(out) {
    // The logo is finished before write is called, so a failed drawing writes nothing.
    out.write("assets/ui/title/gamelogo.webp", await drawLogo());
    await hang(out, [...logIn, ...lobby]);
    // The cards go in a call of their own because they take a third argument, which the other
    // lists do without. Their names use the race's name in lower case, so renaming a race renames
    // its two pictures.
    await hang(out, cards, 66);
  },
};
