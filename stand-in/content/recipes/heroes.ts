// The race table and the trinkets, which all races share.
import { trinkets } from "../heroes/hats";
import { races } from "../heroes/races";
import { heroEntry } from "../heroes/table";
import { writeGlb } from "../kit/glb";
import { paintLight, type Vec3 } from "../kit/mesh";
import type { Recipe } from "../recipe";

/** The bubbles go round for ever; the other trinkets hang still. */
const circling = {
  name: "bubbles|turn",
  tracks: [
    {
      node: "charm",
      path: "rotation" as const,
      times: [0, 1, 2, 3],
      values: [0, 1, 2, 3].flatMap((third) => [
        0,
        Math.sin((third * Math.PI) / 3),
        0,
        Math.cos((third * Math.PI) / 3),
      ]),
    },
  ],
};

/** The halo hovers as a whole, since it sheds light from its middle. */
const places: Readonly<Record<string, Vec3>> = { halo: [0, 0.84, 0] };

export const recipe: Recipe = {
  name: "heroes",
  async make(out) {
    out.json(
      "assets/heroes/heroes.json",
      Object.fromEntries(races.map((race) => [race.code, heroEntry(race)])),
    );
    for (const [name, make] of Object.entries(trinkets)) {
      const nodes = [{ name, children: [{ name: "charm", at: places[name], mesh: paintLight(make()) }] }];
      out.write(
        `assets/heroes/trinkets/${name}.glb`,
        await writeGlb({ nodes, clips: name === "bubbles" ? [circling] : [] }),
      );
    }
  },
};
