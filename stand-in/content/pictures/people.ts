// Portraits of the townspeople: standing for talks and windows, and as medals for the target bar.
import sharp from "sharp";
import { races } from "../heroes/races";
import { mix, palette } from "../kit/palette";
import type { Recipe } from "../recipe";
import { castFigure, castHero } from "./cast";
import { toWebp } from "./gallery";
import { medal } from "./medals";
import { outlined, type Photo, printed } from "./post-processing";
import { type Clay, Film } from "./studio";

interface Person {
  /** Whose clay it is, where the name of the picture doesn't tell. */
  readonly figure?: string;
  readonly width: number;
  readonly height: number;
  /** Degrees from the front. */
  readonly turn?: number;
}

const size = (width: number, height: number, figure?: string, turn?: number): Person => ({
  width,
  height,
  figure,
  turn,
});
const talk = (figure: string): Person => size(396, 512, figure);

/** Picture names as the client asks for them. */
const people: Readonly<Record<string, Person>> = {
  owl1: size(354, 448, "Owl1"),
  owl2: size(364, 432, "Owl2"),
  mouse: size(256, 447, "Mouse1"),
  warthog: size(449, 552, "Warthog1"),
  alpaca: size(399, 709, "Alpaca1"),
  koala: size(443, 449, "Koala1"),
  reindeer: size(344, 512, "Reindeer"),
  panther: size(334, 600, "Panther1"),
  crocodile: size(441, 570, "Crocodile1"),
  humpback: size(555, 711, "Humpback1"),
  rabbit: size(324, 440, "rab"),
  mole: size(329, 360, "mol"),
  catfish: size(512, 471, "Catfish1"),
  duck: size(396, 512, "Duck1"),
  baboon: size(448, 497, "Baboon1"),
  pilotmole: size(438, 428, "PilotMole1"),
  redpandasit: size(512, 512, "RedPanda"),
  skunk: size(326, 610, "Skunk1"),
  raccoon: talk("Raccoon1"),
  lemur: talk("Lemur1"),
  bear: size(308, 532, "Bear1"),
  turtle1: talk("Turtle1"),
  fox: talk("Fox"),
  hermit: talk("Hermit1"),
  elder: talk("Elder"),
  milo: talk("Milo"),
  juni: talk("Juni"),
  tomo: talk("Tomo"),
  miller: talk("Mouse1"),
  minicat: talk("MiniCat"),
  breadbasket: size(512, 512, "BreadBasket"),
  firefly: talk("Firefly1"),
  keeper: talk("Elder"),
  statue: talk("statue"),
};

async function clayOf(figure: string): Promise<Clay> {
  if (figure === "statue") {
    // The founder, in stone from head to foot.
    const founder = await clayOf("rab");
    const stone = mix(palette.Stone, palette.Moss, 0.14);
    const colours = Object.fromEntries(Object.keys(founder.colours).map((paint) => [paint, stone]));
    return { lumps: founder.lumps, marks: founder.marks, colours };
  }
  const race = races.find(({ code }) => code === figure);
  return race
    ? (
        await castHero(race, {
          pose: { armL: { ahead: 30, up: -56, elbow: 40 }, armR: { ahead: 30, up: -56, elbow: 40 } },
        })
      ).clay
    : castFigure(figure);
}

/** Metres that a portrait shows from its lower to its upper edge: rabbits have long ears, and everybody has elbows. */
const shownOf = (figure: string, width: number, height: number): number =>
  Math.max(figure === "rab" || figure === "statue" ? 1.46 : 1.24, (0.92 * height) / width);

/** The head alone, cut from the whole portrait. */
async function headOf({ width, height, pixels }: Photo, shown: number): Promise<Photo> {
  const metre = height / shown;
  const edge = Math.round(Math.min(width, 0.74 * metre));
  const top = Math.round(Math.min(height - edge, Math.max(0, height - 0.04 * metre - 1.14 * metre)));
  const cut = await sharp(pixels, { raw: { width, height, channels: 4 } })
    .extract({ left: Math.floor((width - edge) / 2), top, width: edge, height: edge })
    .raw()
    .toBuffer();
  return { width: edge, height: edge, pixels: cut };
}

/** The keepers whose faces the quick menu shows, and the names that it asks for. */
const menuFaces: Readonly<Record<string, string>> = {
  owl1: "owl1",
  owl2: "owl2",
  lemur: "lemur",
  redpandasit: "redpanda",
};

/** Every so-many-th of the people, so that several recipes share the work. */
export const peopleRecipe = (part: number, parts: number): Recipe => ({
  name: `people-${part}`,
  async make(out) {
    const mine = Object.entries(people).filter((_, i) => i % parts === part - 1);
    for (const [name, { width, height, figure = name, turn = 20 }] of mine) {
      const shown = shownOf(figure, width, height);
      const film = new Film({ width, height, at: [0, shown / 2 - 0.04, 0], tall: shown, turn, tilt: 3 });
      film.clay(await clayOf(figure));
      const photo = outlined({ width, height, pixels: film.develop() }, Math.round(height / 130));
      out.write(`assets/ui/res/gamegui/story/characters/${name}.webp`, await toWebp(printed(photo)));
      const head = await medal(await headOf(photo, shown), { size: 128, rim: "Honey", ground: "#DDEBF2" });
      const face = await toWebp(head);
      out.write(`assets/ui/target/people/${name}.webp`, face);
      const menuName = menuFaces[name];
      if (menuName) out.write(`assets/ui/target/plumes/${menuName}.webp`, face);
    }
  },
});

export const peopleNames = Object.keys(people);
