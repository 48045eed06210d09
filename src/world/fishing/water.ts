// Finds the point of deep, open water that an angler faces.
import { Box3, Mesh, type Object3D, Raycaster, SkinnedMesh, Vector3 } from "three";
import type { FishingArea } from "../../game/rules/games/fishing";
import type { CollisionWorld } from "../collision/collision";
import { isGrass } from "../collision/collision-rules";
import { materialsOf } from "../scene/scene";
import type { Point } from "../space";

const minWaterDepth = 0.4;
/** Of the cast's distance, in the order in which they are tried. */
const castFactors = [1, 0.75, 1.25];
/** Metres round an area in which something may reach over its water. */
const coverMargin = 6;

/** The room over an area's water, in the scene. */
function roomOver({ shape, box: [x1 = 0, y1 = 0, x2 = 0, y2 = 0], water }: FishingArea): Box3 {
  const room = new Box3();
  const isCircle = shape === "circle";
  room.expandByPoint(new Vector3(x1, water + 0.05, -y1));
  room.expandByPoint(new Vector3(isCircle ? x1 : x2, water + 10, isCircle ? -y1 : -y2));
  const margin = coverMargin + (isCircle ? x2 : 0);
  return room.expandByVector(new Vector3(margin, 0, margin));
}

const isOpaque = (mesh: Mesh): boolean =>
  materialsOf(mesh).some(({ transparent, alphaTest }) => !transparent && alphaTest === 0);

/** Piers, bridges and whatever else no line could fall through. */
function coverOf(root: Object3D, area: FishingArea): Mesh[] {
  const room = roomOver(area);
  const bounds = new Box3();
  const cover: Mesh[] = [];
  root.updateMatrixWorld(true);
  root.traverseVisible((node) => {
    if (!(node instanceof Mesh) || node instanceof SkinnedMesh || isGrass(node)) return;
    if (isOpaque(node) && bounds.setFromObject(node).intersectsBox(room)) cover.push(node);
  });
  return cover;
}

export class FishingWater {
  private readonly ray = new Raycaster(new Vector3(), new Vector3(0, -1, 0), 0, 7.95);
  private area: FishingArea | null = null;
  private cover: Mesh[] = [];
  /** Somebody who stands still asks the same ten times a second, and a map's meshes are slow to ask. */
  private readonly asked = { pos: new Vector3(), yaw: Number.NaN };
  private found: Vector3 | null = null;

  constructor(
    private readonly nav: Pick<CollisionWorld, "surfaceAt">,
    private readonly mapRoot: Object3D,
  ) {}

  /** Where a cast of that distance lands; null where the water is too shallow, covered, or none. */
  waterAhead(area: FishingArea, pos: Vector3, yaw: number, distance: number): Vector3 | null {
    const { asked } = this;
    if (area !== this.area) {
      this.area = area;
      this.cover = coverOf(this.mapRoot, area);
    } else if (yaw === asked.yaw && pos.equals(asked.pos)) return this.found;
    asked.pos.copy(pos);
    asked.yaw = yaw;
    this.found = this.search(area.water, pos, yaw, distance);
    return this.found;
  }

  private search(water: number, pos: Point, yaw: number, distance: number): Vector3 | null {
    for (const factor of castFactors) {
      const x = pos.x + Math.sin(yaw) * distance * factor;
      const z = pos.z + Math.cos(yaw) * distance * factor;
      const bed = this.nav.surfaceAt(x, z, Math.max(pos.y, water) + 4, 80);
      if (bed !== null && bed <= water - minWaterDepth && !this.covered(x, water, z))
        return new Vector3(x, water, z);
    }
    return null;
  }

  private covered(x: number, water: number, z: number): boolean {
    this.ray.ray.origin.set(x, water + 8, z);
    return this.ray.intersectObjects(this.cover, false).length > 0;
  }
}
