// The monsters: a model and a portrait for each row of the bestiary, and their tables.
import { palette } from "../kit/palette";
import { bestiary } from "../monsters/bestiary";
import { type Look, monsterFile, portraitOf, skinOf } from "../monsters/model";
import {
  monsterAttacks,
  monsterBodies,
  monsterMaterials,
  monsterMoves,
  monsterNames,
  portraitKeys,
} from "../monsters/tables";
import type { Recipe } from "../recipe";

/** The faces that pop up in the whacking game. */
const friendlyFaces: Readonly<Record<string, Look>> = {
  "plants/mupo_g": { body: "wool", colours: { wool: palette.Leaf } },
  "plants/mupo_r": { body: "wool", colours: { wool: palette.Rose } },
};

export const recipe: Recipe = {
  name: "monsters",
  async make(out) {
    for (const [table, rows] of Object.entries({ monsterAttacks, monsterMoves, monsterBodies, monsterNames }))
      out.json(`assets/data/${table}.json`, rows);
    for (const name of Object.keys(bestiary))
      out.write(`assets/monsters/${name}.glb`, await monsterFile(name));
    out.json("assets/effects/monmats.json", monsterMaterials);
    for (const [name, slots] of Object.entries(monsterMaterials))
      for (const [slot, { tex }] of Object.entries(slots))
        out.write(`assets/effects/tex/${tex}.webp`, await skinOf(name, slot));
    for (const [name, key] of Object.entries(portraitKeys))
      out.write(`assets/ui/target/monsters/${key}.webp`, await portraitOf(bestiary[name], "Brick"));
    for (const [path, look] of Object.entries(friendlyFaces))
      out.write(`assets/ui/target/${path}.webp`, await portraitOf(look));
  },
};
