// The body of a monster. Most are posed like heroes, from numbers that all of a kind share.
import { AnimationMixer, Box3, Group, type Object3D, Vector3 } from "three";
import { ActorBody } from "../../world/body/actor-body";
import { type BodyTemplate, bodyTemplate, PosedBody } from "../../world/body/posed-body";
import { isMesh, isSkinned } from "../../world/scene/node-kinds";
import { cloneFigure } from "./models";
import { measure } from "./sizes";
import type { MonsterTemplate } from "./types";

/** One model in one size. */
interface Kind {
  readonly sizes: ReturnType<typeof measure>;
  readonly height: number;
  readonly reach: number;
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

const posesPerClip = 6;
const place = new Vector3();

/** How far the model gets from its middle in any clip: its joints then, and the flesh that it has beyond them at rest. */
function reachOf(figure: Object3D, { clips }: MonsterTemplate, height: number): number {
  const middle = new Vector3(0, height / 2, 0);
  const farthestJoint = (): number => {
    let most = 0;
    figure.updateMatrixWorld(true);
    figure.traverse((node) => {
      most = Math.max(most, place.setFromMatrixPosition(node.matrixWorld).distanceTo(middle));
    });
    return most;
  };
  const atRest = farthestJoint();
  const box = new Box3().setFromObject(figure, true);
  const corner = box.isEmpty() ? 0 : place.subVectors(middle, box.min).max(box.max.sub(middle)).length();
  let most = atRest;
  const mixer = new AnimationMixer(figure);
  for (const clip of clips.values()) {
    const action = mixer.clipAction(clip).play();
    for (let i = 0; i < posesPerClip; i += 1) {
      mixer.setTime((i / posesPerClip) * clip.duration);
      most = Math.max(most, farthestJoint());
    }
    action.stop();
  }
  return most + Math.max(0, corner - atRest);
}

function makeKind(template: MonsterTemplate, scale: number): Kind {
  const figure = scaledFigure(template, scale);
  const sizes = measure(figure);
  // How large it is in the picture goes by its height, which says too little about a flat body.
  const height = Math.max(sizes.top, sizes.bodyR / 0.7);
  const reach = reachOf(scaledFigure(template, scale), template, height);
  if (!canBePosed(figure)) return { sizes, height, reach, posed: null };
  // Else the renderer would go through every vertex of each new monster.
  figure.traverse((mesh) => isSkinned(mesh) && mesh.computeBoundingSphere());
  return { sizes, height, reach, posed: bodyTemplate(new Group().add(figure)) };
}

/** A plain body has ordinary nodes, for those who bend it themselves or bump into its parts. */
export function makeBody(template: MonsterTemplate, scale: number, plain: boolean) {
  const byScale = kinds.get(template) ?? new Map<number, Kind>();
  const kind = byScale.get(scale) ?? makeKind(template, scale);
  kinds.set(template, byScale.set(scale, kind));
  const { sizes, height, reach, posed } = kind;
  const root = posed && !plain ? new PosedBody(posed) : new ActorBody(scaledFigure(template, scale), height);
  Object.assign(root, { height, reach });
  return { root, mixer: root.mixer, clips: template.clips, ...sizes };
}
