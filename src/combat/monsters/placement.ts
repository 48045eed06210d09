// Who stands where when a stage begins: the monsters that the map holds, or else those of the mission's roster.
import { type Object3D, Quaternion, Vector3 } from "three";
import { numberOr } from "../../core/read";
import { countsAsTarget } from "../../game/rules/mission-table";
import { monstersTeam, playersTeam } from "../../game/rules/sides";
import { findNode, nodeName } from "../../world/scene/node-names";
import type { PlacedMonster } from "../relay/monsters";
import { templateOf } from "./models";
import type { MonsterDirectorOptions, MonsterTemplate } from "./types";

type Placing = Pick<MonsterDirectorOptions, "map" | "roster" | "boss" | "objective" | "pvp" | "friends">;

/** Whether a list has the name, or its beginning with a star behind. */
export const isListed = (list: readonly string[], name: string): boolean =>
  list.length > 0 && countsAsTarget(list, name);

const holdsTeams = (node: Object3D): boolean => /^Teams?$/.test(nodeName(node));
const placeOf = (node: Object3D): Vector3 => node.getWorldPosition(new Vector3());

function groupsOf(root: Object3D): Set<Object3D> {
  const groups = new Set<Object3D>();
  root.traverse((node) => {
    if (holdsTeams(node)) for (const child of node.children) groups.add(child);
    else if (/^(NPC|(Team|Tram)\d+)$/.test(nodeName(node))) groups.add(node);
  });
  return groups;
}

function membersOf(group: Object3D): { team: number; nodes: readonly Object3D[] } | null {
  const name = nodeName(group);
  if (name === "NPC") return { team: playersTeam, nodes: group.children };
  if (group.userData["stats"] && !/^(Team|Tram)\d/.test(name))
    return { team: numberOr(group.userData["layer"], 15) - 7, nodes: [group] };
  return /^(Team|Tram)\d+$/.test(name) ? { team: Number(name.slice(4)), nodes: group.children } : null;
}

function mapTemplate({ map }: Placing, node: Object3D, name: string): MonsterTemplate {
  const movesIt = map.animations.filter(({ tracks }) =>
    node.getObjectByName(tracks[0]?.name.split(".")[0] ?? ""),
  );
  return templateOf(node, name, movesIt);
}

export interface MapMonster extends PlacedMonster {
  readonly node: Object3D;
  /** Its model as the map has it. */
  template(): MonsterTemplate;
}

/** The monsters of a map that take part; the others stay in it as scenery. */
export function monstersOfMap(options: Placing): MapMonster[] {
  const found: MapMonster[] = [];
  for (const group of groupsOf(options.map.root)) {
    const members = membersOf(group);
    if (!members) continue;
    const { team } = members;
    const isNpc = nodeName(group) === "NPC";
    for (const node of members.nodes) {
      const name = nodeName(node);
      if (!node.userData["stats"]) continue;
      const isNeeded = isListed(options.objective?.protect ?? [], name) || (name === "LightGate" && !isNpc);
      const isScenery = options.pvp ? isNpc : team === playersTeam || options.friends?.has(name);
      if (isScenery && !isNeeded) continue;
      const fwd = new Vector3(0, 0, -1).applyQuaternion(node.getWorldQuaternion(new Quaternion()));
      found.push({
        name,
        team,
        pos: placeOf(node),
        fwd,
        node,
        template: () => mapTemplate(options, node, name),
      });
    }
  }
  return found;
}

const ringRadius = 12;
const besideThePoint = new Vector3(1.25, 0, 0.75);

/** Two monsters at each spawn point; a boss or a single target at the farthest. */
export function placeFromRoster(
  { map, roster = [], boss, objective }: Placing,
  list?: string[],
): PlacedMonster[] {
  const wanted = list ?? roster.filter((name) => name !== boss);
  const names = wanted.length === 0 && boss ? [boss] : wanted;
  if (names.length === 0) return [];
  const startNode = findNode(map.root, "StartPoint1");
  const start = startNode ? placeOf(startNode) : new Vector3();
  const points: Vector3[] = [];
  map.root.traverse((node) => /^SpawnPoint\d+$/.test(nodeName(node)) && points.push(placeOf(node)));
  for (let i = points.length > 0 ? 6 : 0; i < 6; i += 1) {
    const angle = (i * Math.PI) / 3;
    points.push(new Vector3(Math.cos(angle), 0, Math.sin(angle)).multiplyScalar(ringRadius).add(start));
  }
  const place = (name: string, pos: Vector3): PlacedMonster => ({
    name,
    team: monstersTeam,
    pos,
    fwd: start.clone().sub(pos).setY(0).normalize(),
  });
  if (wanted.length === 0 || (list && objective?.goal === 1)) {
    const farthest = points.reduce((far, point) =>
      point.distanceTo(start) > far.distanceTo(start) ? point : far,
    );
    return [place(names[0], farthest)];
  }
  return points
    .flatMap((point) => [point.clone().sub(besideThePoint), point.clone().add(besideThePoint)])
    .map((pos, i) => place(names[i % names.length], pos));
}

/** What must be added so that the mission's goal can be reached. */
export function placeTargets(options: Placing, placed: readonly PlacedMonster[]): PlacedMonster[] {
  const targets = options.objective?.targets ?? [];
  if (targets.length === 0 || placed.some(({ name }) => isListed(targets, name))) return [];
  return placeFromRoster(
    options,
    (options.roster ?? []).filter((name) => isListed(targets, name)),
  );
}
