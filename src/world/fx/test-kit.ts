// A small world for the tests of effects: time that passes when told to, one lot for everything that is drawn by lot,
// and a camera that looks along the effects' z axis.
import { type Material, Mesh, MeshBasicMaterial, Object3D, PerspectiveCamera, Scene } from "three";
import { CameraFrame } from "./effect-space";
import type { EffectPart, EffectWorld } from "./types";

export class TrialWorld implements EffectWorld {
  time = 0;
  /** What every draw gives, from 0 to 1: 0.5 is the middle of whatever is asked for. */
  lot = 0.5;
  readonly random = (): number => this.lot;
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(90);
  readonly cam = new CameraFrame();
  readonly canvas = {} as HTMLCanvasElement;
  readonly assets = "/assets";
  readonly material: Material = new MeshBasicMaterial();
  readonly spawn: EffectWorld["spawn"] = async () => null;

  constructor() {
    this.camera.position.z = 10;
    this.cam.read(this.camera);
  }

  node(): Object3D {
    const node = new Object3D();
    this.scene.add(node);
    return node;
  }

  /** Ticks a part, in one step unless told otherwise. */
  pass(part: EffectPart, seconds: number, ticks = 1): void {
    for (let i = 0; i < ticks; i += 1) {
      this.time += seconds / ticks;
      if (!part.dead) part.update(seconds / ticks, this);
    }
  }
}

export interface Drawn {
  /** In effect space. */
  readonly points: readonly number[][];
  readonly uvs: readonly number[][];
  readonly alphas: readonly number[];
}

const rounded = (values: readonly number[]): number[] =>
  values.map((value) => Math.round(value * 1000) / 1000 + 0);

/** The vertices of the particles right below a node that its triangles use. */
export function drawnBelow(parent: Object3D): Drawn {
  const mesh = parent.children.find((child) => child instanceof Mesh && child.renderOrder === 3);
  if (!(mesh instanceof Mesh) || !mesh.visible) return { points: [], uvs: [], alphas: [] };
  const { drawRange, index, attributes } = (mesh as Mesh).geometry;
  const used = Array.from({ length: drawRange.count }, (_, i) => index?.getX(i) ?? 0);
  const vertices = Array.from({ length: Math.max(-1, ...used) + 1 }, (_, i) => i);
  const { position, uv, color } = attributes;
  return {
    points: vertices.map((i) => rounded([position.getX(i), position.getY(i), -position.getZ(i)])),
    uvs: vertices.map((i) => rounded([uv.getX(i), uv.getY(i)])),
    alphas: rounded(vertices.map((i) => color.getW(i))),
  };
}
