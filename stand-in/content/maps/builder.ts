// Puts a map together: merges what stands still into large pieces, keeps apart what moves, and adds simple colliders.
import {
  type GlbClip,
  type GlbMaterial,
  type GlbNode,
  type GlbScene,
  type GlbTexture,
  paintedMaterial,
  writeGlb,
} from "../kit/glb";
import { type Mesh, merge, type Placing, place, triangleCount, type Vec3 } from "../kit/mesh";
import { box } from "../kit/shapes";
import type { Spot } from "./plan";

/** A thing to set up: its look, and the simple shapes that stop a walker; without these it doesn't stop anybody. */
export interface Thing {
  readonly mesh: Mesh;
  readonly solid?: Mesh;
  /** Parts in other materials: water, light, leaves. */
  readonly parts?: readonly (readonly [Mesh, GlbMaterial])[];
}

interface Standing {
  /** Degrees about y. */
  turn?: number;
  scale?: number;
  /** Metres above the ground; a little below keeps feet in the grass. */
  up?: number;
}

const chunk = 40;

export class MapBuilder {
  readonly nodes: GlbNode[] = [];
  readonly clips: GlbClip[] = [];
  private readonly still = new Map<string, { material: GlbMaterial; meshes: Mesh[] }>();
  private readonly solids: Mesh[] = [];

  constructor(readonly height: (x: number, z: number) => number) {}

  /** The scene's point over a spot of the plan. */
  at([x, z]: Spot, up = 0): Vec3 {
    return [x, this.height(x, z) + up, -z];
  }

  /** Sets up a thing that never moves. */
  stand(thing: Thing, spot: Spot, { turn = 0, scale = 1, up = 0 }: Standing = {}): void {
    const placing: Placing = { at: this.at(spot, up), turn: [0, turn, 0], scale };
    this.add(place(thing.mesh, placing), paintedMaterial, spot);
    for (const [mesh, material] of thing.parts ?? []) this.add(place(mesh, placing), material, spot);
    if (thing.solid) this.solids.push(place(thing.solid, placing));
  }

  /** Adds a mesh that is in its place already. */
  add(mesh: Mesh, material: GlbMaterial = paintedMaterial, spot?: Spot): void {
    const [x, z] = spot ?? middle(mesh);
    const key = `${material.name}_${Math.round(x / chunk)}_${Math.round(z / chunk)}`.replace(/-/g, "m");
    const group = this.still.get(key);
    if (group) group.meshes.push(mesh);
    else this.still.set(key, { material, meshes: [mesh] });
  }

  /** An unseen wall or block in its place. */
  block(mesh: Mesh): void {
    this.solids.push(mesh);
  }

  /** An unseen box: middle of its foot on the plan, size, degrees. */
  wall(spot: Spot, size: Vec3, turn = 0, up = -1): void {
    this.solids.push(place(box({ size, bevel: 0 }), { at: this.at(spot, up), turn: [0, turn, 0] }));
  }

  /** Where players arrive: they look from the camera's side past themselves. */
  start(n: number, spot: Spot, camera: Spot): void {
    const at = this.at(spot);
    const back = this.at(camera, 2);
    this.nodes.push({
      name: `StartPoint${n}`,
      at,
      children: [{ name: `StartCamera${n}`, at: [back[0] - at[0], back[1] - at[1], back[2] - at[2]] }],
    });
  }

  async write(textures: readonly GlbTexture[] = []): Promise<Uint8Array> {
    const nodes: GlbNode[] = [];
    for (const [name, { material, meshes }] of this.still) {
      const mesh = merge(...meshes);
      // The colliders below stand in for whatever is merged here, so each piece gets an empty one of its own.
      const ground = name.startsWith("Ground");
      nodes.push({
        name,
        mesh,
        material,
        ...(!ground && { children: [{ name: `${name}_off`, extras: { collider: true } }] }),
      });
    }
    if (this.solids.length > 0)
      nodes.push({ name: "Solids", mesh: bare(merge(...this.solids)), extras: { collider: true } });
    const scene: GlbScene = { nodes: [...nodes, ...this.nodes], clips: this.clips, textures };
    return writeGlb(scene);
  }

  /** For the budget: triangles of everything that is drawn. */
  get triangles(): number {
    const of = (node: GlbNode): number => {
      const mesh = node.mesh;
      const own =
        !mesh || node.extras?.["collider"]
          ? 0
          : "positions" in mesh
            ? triangleCount(mesh)
            : mesh.reduce((sum, [part]) => sum + triangleCount(part), 0);
      return own + (node.children ?? []).reduce((sum, child) => sum + of(child), 0);
    };
    const still = [...this.still.values()].flatMap(({ meshes }) => meshes);
    return (
      still.reduce((sum, mesh) => sum + triangleCount(mesh), 0) +
      this.nodes.reduce((sum, node) => sum + of(node), 0)
    );
  }
}

export const groundMaterial: GlbMaterial = { name: "Ground" };

/** Colliders need no colours. */
const bare = (mesh: Mesh): Mesh => ({ ...mesh, colours: [] });

function middle(mesh: Mesh): Spot {
  let x = 0;
  let z = 0;
  for (let i = 0; i < mesh.positions.length; i += 3) {
    x += mesh.positions[i] ?? 0;
    z -= mesh.positions[i + 2] ?? 0;
  }
  const count = mesh.positions.length / 3 || 1;
  return [x / count, z / count];
}
