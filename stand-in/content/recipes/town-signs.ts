// The signs over the exits of towns, and the list of all portraits of targets.

import { raceNames } from "../../../src/game/rules/characters/races";
import { portraitKeys } from "../monsters/tables";
import { form, n } from "../pictures/draw";
import { board } from "../pictures/frames";
import { hang, type Picture } from "../pictures/gallery";
import { letters, textWidth } from "../pictures/letters";
import { peopleNames } from "../pictures/people";
import type { Recipe } from "../recipe";
import { townName, towns } from "../tables/towns";

/** A board on two ropes, with the name of the place behind the exit. */
function signBoard(name: string, w: number, h: number): string {
  const size = Math.min(h * 0.36, (h * 0.36 * (w - 44)) / textWidth(name, h * 0.36));
  const rope = [w * 0.2, w * 0.8].map((x) => `M${n(x)} 0V${n(h * 0.3)}`).join("");
  return (
    `<path d="${rope}" stroke="#3A2E39" stroke-width="7"/><path d="${rope}" stroke="#E9CFA0" stroke-width="3"/>` +
    board(2, h * 0.2, w - 4, h * 0.72, { r: 14, seed: w + name.length }) +
    letters(name, w / 2, h * 0.56 + size * 0.36, {
      size,
      tone: "Cream",
      edge: "Ink",
      edgeWidth: size * 0.1,
      anchor: "middle",
    }) +
    [14, w - 14]
      .map((x) => form(`M${x - 3} ${n(h * 0.56)}a3 3 0 1 0 6 0a3 3 0 1 0 -6 0Z`, "Honey", { line: 1.5 }))
      .join("")
  );
}

const signs = new Map<string, Picture>();
for (const { exits } of Object.values(towns))
  for (const { town, sign } of exits) {
    if (!sign) continue;
    const [picture, width, height] = sign;
    const [, name] = townName(town);
    signs.set(picture, [`signs/${picture}`, width, height, signBoard(name, width, height)]);
  }

/** Names under which the client asks for a portrait, beside those of the pictures themselves. */
const others = { redpanda: "redpandasit", owl: "owl1", turtle: "turtle1" };

export const recipe: Recipe = {
  name: "town-signs",
  async make(out) {
    await hang(out, [...signs.values()]);
    const portraits = {
      ...Object.fromEntries(Object.values(raceNames).map((word) => [word, word])),
      ...Object.fromEntries(peopleNames.map((name) => [name, `people/${name}`])),
      ...Object.fromEntries(Object.entries(others).map(([key, name]) => [key, `people/${name}`])),
      ...Object.fromEntries(Object.values(portraitKeys).map((key) => [key, `monsters/${key}`])),
      // Two of the people bear the names of races, which belong to the heroes.
      rabbit: "rabbit",
      mole: "mole",
    };
    out.json("assets/ui/target/index.json", portraits);
  },
};
