// What the smith's special recipes do to a piece of gear.
import { type Random, randomInt } from "../../../src/core/random";
import { StatKeys } from "../../../src/game/rules/characters/characters";
import { tierOf, workOf } from "../../../src/game/rules/economy/crafting";
import { emptyMeta, type ItemMeta } from "../../../src/game/rules/items/items";

const replica = 1_000_000;
const boundBySockets = 5;

function fillSocket(meta: ItemMeta, recipe: string, random: Random): void {
  const named = StatKeys.findIndex((key) => workOf(recipe) === `s_${key}`);
  const stat = named >= 0 ? named : randomInt(0, StatKeys.length - 1, random);
  const tier = tierOf(recipe);
  const value = randomInt(1, 3 * tier, random);
  meta.lv++;
  meta.att[stat] += value;
  meta.sockets.push((named >= 0 ? 100_000 : 200_000) + tier * 10_000 + stat * 1000 + value);
}

export function workOn(meta: ItemMeta, recipe: string, model: ItemMeta | null, random: Random): void {
  switch (workOf(recipe)) {
    case "s_rnw":
      meta.owner = 0;
      break;
    case "s_rsl":
      Object.assign(meta, { lv: 0, sockets: [], att: emptyMeta().att });
      if (meta.bindWhy === boundBySockets) Object.assign(meta, { bound: 0, bindWhy: 0 });
      break;
    case "s_asl":
      meta.mlv = Math.abs(meta.mlv) + 1;
      break;
    case "s_rpc": {
      const { lv, mlv, att, sockets } = model ?? emptyMeta();
      const room = Math.max(Math.abs(meta.mlv), Math.abs(mlv));
      Object.assign(meta, {
        lv,
        mlv: room,
        att,
        sockets: sockets.map((socket) => (socket % replica) + replica),
      });
      break;
    }
    default:
      fillSocket(meta, recipe, random);
  }
}
