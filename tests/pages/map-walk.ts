// Walks a map of the sample content with the client's own collisions: who and what can be reached from the first start point?
import { type Object3D, Raycaster, Vector3 } from "three";
import { CollisionWorld } from "../../src/world/collision/collision";
import { isMesh } from "../../src/world/scene/node-kinds";
import { loadMap } from "../../src/world/scene/scene";
import { strollFromStarts } from "./map-stroll";

interface Place {
  readonly name: string;
  readonly kind: string;
  readonly pos: readonly [number, number, number];
}

interface Town {
  readonly map: string;
  readonly start: Readonly<Record<string, readonly [number, number, number]>>;
  readonly interact: readonly Place[];
}

interface WalkReport {
  readonly faults: string[];
  readonly reached: number;
  readonly triangles: number;
  readonly drawCalls: number;
}

/** Metres between the places that are tried, and the steps from one to the next: a body in a hurry. */
const grid = 0.6;
const strides = 4;
/** Metres of water that reach to a hero's knees. */
const kneeDeep = 0.4;

const isWater = (node: Object3D): boolean =>
  isMesh(node) && [node.material].flat().some(({ name }) => name === "Water");

/** Whether the surface of a water lies higher over somebody's feet than his knees. */
function isDeep(at: Vector3, waters: Object3D[]): boolean {
  const above = 6;
  const down = new Raycaster(at.clone().setY(at.y + above), new Vector3(0, -1, 0), 0, above - kneeDeep);
  return down.intersectObjects(waters, false).length > 0;
}

async function walkTown(id: string): Promise<WalkReport> {
  const towns: Record<string, Town> = await (await fetch("/assets/data/towns.json")).json();
  const town = towns[id];
  if (!town) throw new Error(`no town ${id}`);
  const scene = await loadMap("/assets", town.map);
  const world = new CollisionWorld(scene.root);
  const faults: string[] = [];

  const starts: { name: string; at: Vector3 }[] = [];
  const waters: Object3D[] = [];
  let triangles = 0;
  let drawCalls = 0;
  scene.root.traverse((node: Object3D & { isMesh?: boolean; geometry?: { index: { count: number } } }) => {
    if (/^StartPoint\d$/.test(node.name))
      starts.push({ name: node.name, at: node.getWorldPosition(new Vector3()) });
    if (!node.isMesh || !node.visible) return;
    if (isWater(node)) waters.push(node);
    drawCalls++;
    triangles += (node.geometry?.index.count ?? 0) / 3;
  });
  for (const { name, at } of starts) {
    const ground = world.standAt(at.x, at.y, at.z);
    if (Math.abs(ground - at.y) > 0.6)
      faults.push(`${name} stands ${(at.y - ground).toFixed(1)} m off the ground`);
    for (const exit of town.interact.filter(({ kind }) => kind === "exit")) {
      const away = Math.hypot(exit.pos[0] - at.x, -exit.pos[2] - at.z);
      if (away < 3.5) faults.push(`${name} is only ${away.toFixed(1)} m from ${exit.name}`);
    }
  }

  // Flood the map from the first start point in small steps, as a body would walk.
  const first = starts.find(({ name }) => name === "StartPoint1")?.at ?? new Vector3(0, 48, 0);
  const body = new Vector3(first.x, world.standAt(first.x, first.y, first.z), first.z);
  const key = (x: number, z: number) => `${Math.round(x / grid)},${Math.round(z / grid)}`;
  const seen = new Map<string, Vector3>([[key(body.x, body.z), body]]);
  const open = [body];
  const step = { x: 0, z: 0 };
  for (let from = open.pop(); from; from = open.pop()) {
    for (const [dx, dz] of [
      [grid, 0],
      [-grid, 0],
      [0, grid],
      [0, -grid],
    ] as const) {
      const at = key(from.x + dx, from.z + dz);
      if (seen.has(at)) continue;
      const next = from.clone();
      step.x = dx / strides;
      step.z = dz / strides;
      let free = true;
      for (let i = 0; free && i < strides; i++) free = world.move(next, step) && !world.slid;
      if (!free) continue;
      if (from.y - next.y > 3) continue;
      seen.set(at, next);
      open.push(next);
    }
  }
  const reached = [...seen.values()];
  for (const { name, kind, pos } of town.interact) {
    const near = kind === "exit" ? 2.2 : 2.4;
    const close = reached.some(
      (at) => Math.hypot(at.x - pos[0], at.z + pos[2]) < near && Math.abs(at.y - pos[1]) < 3.9,
    );
    if (!close) faults.push(`nobody gets to ${name}`);
  }
  const out = reached.find((at) => Math.hypot(at.x, at.z) > 64);
  if (out) faults.push(`one can walk off the map at ${out.x.toFixed(0)}, ${(-out.z).toFixed(0)}`);
  const deep = reached.find((at) => isDeep(at, waters));
  if (deep) faults.push(`one wades too deep at ${deep.x.toFixed(0)}, ${(-deep.z).toFixed(0)}`);
  scene.dispose();
  return { faults, reached: reached.length, triangles, drawCalls };
}

/** The same town by chance: 10,000 steps from each start point. */
async function strollTown(map: string): Promise<string[]> {
  const scene = await loadMap("/assets", map);
  const faults = strollFromStarts(scene.root);
  scene.dispose();
  return faults;
}

export type MapWalks = { walkTown: typeof walkTown; strollTown: typeof strollTown };
Object.assign(globalThis, { walkTown, strollTown } satisfies MapWalks);
document.title = "ready";
