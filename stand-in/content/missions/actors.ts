// Monsters that stand in a map from the start. Their models travel in the map's own file.
import type { GlbNode } from "../kit/glb";
import type { MapBuilder } from "../maps/builder";
import { type Spot, towards } from "../maps/plan";
import { monsterScene, monsterStats } from "../monsters/model";

export type Actor = readonly [name: string, at: Spot, up?: number];

/** By team: 5 are the foes, 1 is the players' side, and NPC those whom they protect. All look at `seen`. */
export async function placeActors(
  builder: MapBuilder,
  teams: Readonly<Record<string, readonly Actor[]>>,
  seen: Spot | ((from: Spot) => Spot),
): Promise<void> {
  const modelled = new Set<string>();
  const groups: GlbNode[] = [];
  for (const [team, actors] of Object.entries(teams)) {
    const children: GlbNode[] = [];
    for (const [name, spot, up] of actors) {
      // The first of a name is the whole monster; the others are only places.
      const model = modelled.has(name) ? null : await monsterScene(name);
      modelled.add(name);
      builder.clips.push(...(model?.clips ?? []));
      const node = model?.nodes[0] ?? { name, extras: { stats: monsterStats(name) } };
      const turn = towards(typeof seen === "function" ? seen(spot) : seen, spot);
      children.push({ ...node, at: builder.at(spot, up), turn: [0, turn, 0] });
    }
    groups.push({ name: team === "NPC" ? team : `Team${team}`, children });
  }
  builder.nodes.push({ name: "Teams", children: groups });
}
