// The monsters: a model and a portrait for each row of the bestiary, and their tables.
import { bestiary } from "../monsters/bestiary";
import { monsterFile, monsterPortrait } from "../monsters/model";
import { monsterAttacks, monsterBodies, monsterMoves, monsterNames, portraitKeys } from "../monsters/tables";
import type { Recipe } from "../recipe";

export const recipe: Recipe = {
  name: "monsters",
  async make(out) {
    for (const [table, rows] of Object.entries({ monsterAttacks, monsterMoves, monsterBodies, monsterNames }))
      out.json(`assets/data/${table}.json`, rows);
    for (const name of Object.keys(bestiary))
      out.write(`assets/monsters/${name}.glb`, await monsterFile(name));
    for (const [name, key] of Object.entries(portraitKeys))
      out.write(`assets/ui/target/monsters/${key}.webp`, await monsterPortrait(name));
  },
};
