// The body of a monster. Most are posed like heroes, from numbers that all of a kind share.
import { Group, type Object3D } from "three";
import { ActorBody } from "../../world/body/actor-body";
import { type BodyTemplate, bodyTemplate, PosedBody } from "../../world/body/posed-body";
import { isMesh, isSkinned } from "../../world/scene/node-kinds";
import { cloneFigure } from "./models";
import { measure } from "./sizes";
import type { MonsterTemplate } from "./types";

/** One model in one size. */
interface Kind {
  readonly sizes: ReturnType<typeof measure>;
  /** Null for a model that needs three.js's own mixer. */
  readonly posed: BodyTemplate | null;
}

const kinds = new WeakMap<MonsterTemplate, Map<number, Kind>>();

function scaledFigure(template: MonsterTemplate, scale: number): Object3D {
  const figure = cloneFigure(template);
  figure.scale.multiplyScalar(scale);
  return figure;
}

const posedTypes: ReadonlySet<string> = new Set(["Object3D", "Group", "Bone", "Mesh", "SkinnedMesh"]);

/** Whether a model is nothing but joints and meshes that go with them, and has all its bones in itself. */
function canBePosed(model: Object3D): boolean {
  const nodes: Object3D[] = [];
  model.traverse((node) => nodes.push(node));
  return nodes.every(
    (node) =>
      posedTypes.has(node.type) &&
      !(isMesh(node) && (node.morphTargetInfluences || "isInstancedMesh" in node)) &&
      (!isSkinned(node) || node.skeleton.bones.every((bone) => nodes.includes(bone))),
  );
}

function makeKind(template: MonsterTemplate, scale: number): Kind {
  const figure = scaledFigure(template, scale);
  const sizes = measure(figure);
  if (!canBePosed(figure)) return { sizes, posed: null };
  // Else the renderer would go through every vertex of each new monster.
  figure.traverse((mesh) => isSkinned(mesh) && mesh.computeBoundingSphere());
  return { sizes, posed: bodyTemplate(new Group().add(figure)) };
}

/** A plain body has ordinary nodes, for those who bend it themselves or bump into its parts. */
export function makeBody(template: MonsterTemplate, scale: number, plain: boolean) {
  const byScale = kinds.get(template) ?? new Map<number, Kind>();
  const kind = byScale.get(scale) ?? makeKind(template, scale);
  kinds.set(template, byScale.set(scale, kind));
  const { sizes, posed } = kind;
  // Whether it is in view goes by its height, which says too little about a long, flat body.
  const height = Math.max(sizes.top, sizes.bodyR / 0.7);
  const root = posed && !plain ? new PosedBody(posed) : new ActorBody(scaledFigure(template, scale), height);
  root.height = height;
  return { root, mixer: root.mixer, clips: template.clips, ...sizes };
}
