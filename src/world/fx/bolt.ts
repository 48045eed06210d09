// Lightning from a node to a target: zig-zag bands, drawn anew in every tick so that they flicker.

import { type Material, type Object3D, Vector3 } from "three";
import { lerp } from "../../core/numbers";
import { randomFloat } from "../../core/random";
import { flipZ, NodeSpace } from "./effect-space";
import { StripMesh } from "./mesh";
import { numberAt, readLifeColours, readLifeNumbers, readParams } from "./params";
import type { EffectPart, EffectWorld } from "./types";
import { copyVector, readVector } from "./vectors";

const defaults = {
  /** Where it strikes when nobody is aimed at, in the world's effect space. */
  TargetPosition: [0, 0, 0],
  /** Metres from one corner to the next. */
  Height: 0,
  BoltCount: 1,
  StartWidth: 0,
  EndWidth: 0,
  rndWidth: 0,
  rndZigg: 0,
};

const space = new NodeSpace();
const end = new Vector3();
const along = new Vector3();
const side = new Vector3();
const left = new Vector3();
const right = new Vector3();

export class Bolt implements EffectPart {
  /** By this a holder finds the bolt among an effect's parts, to move its end. */
  readonly kind = "bolt";
  private readonly params;
  private readonly colours;
  /** How far the zig-zag may swing, along the way. */
  private readonly swing: readonly number[];
  private readonly mesh;
  private readonly sibling: Object3D | null;

  constructor(
    readonly node: Object3D,
    component: unknown,
    material: Material,
    /** In the scene. */
    public target: Readonly<Vector3> | null,
  ) {
    this.params = readParams(defaults, component);
    this.colours = readLifeColours(component);
    this.swing = readLifeNumbers(component, "Width");
    this.mesh = new StripMesh(node, material);
    this.sibling =
      node.parent?.children.find((other) => other !== node && other.name.startsWith("BoltTarget")) ?? null;
  }

  private findEnd(): void {
    if (this.sibling) flipZ(this.sibling.getWorldPosition(end));
    else if (this.target) flipZ(end.copy(this.target));
    else readVector(this.params.TargetPosition, 0, end);
  }

  update(_dt: number, { cam, random }: EffectWorld): void {
    const { params, mesh } = this;
    space.read(this.node);
    this.findEnd();
    along.subVectors(end, space.position);
    const reach = along.length();
    if (reach === 0 || params.Height <= 0) {
      mesh.clear();
      return;
    }
    along.divideScalar(reach);
    space.toLocalDir(side.crossVectors(along, cam.forward));
    space.toLocalDir(along);
    const points = Math.floor(reach / params.Height) + 1;
    mesh.start();
    for (let bolt = 0; bolt < params.BoltCount; bolt += 1) {
      let off = 0;
      for (let i = 0; i < points; i += 1) {
        const part = i / points;
        const swing = numberAt(this.swing, part);
        const half = lerp(params.StartWidth, params.EndWidth, part) + randomFloat(0, params.rndWidth, random);
        off += randomFloat(-params.rndZigg, params.rndZigg, random);
        off = Math.min(swing, Math.max(-swing, off));
        copyVector(along, left).multiplyScalar(i * params.Height);
        copyVector(left, right).addScaledVector(side, half + off);
        left.addScaledVector(side, off - half);
        mesh.colourAt(this.colours, part);
        mesh.pair(left, right, part);
      }
      mesh.joinLast(points);
    }
    mesh.write();
  }

  dispose(): void {
    this.mesh.dispose();
  }
}
