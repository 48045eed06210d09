// Bodies of one kind that are in the picture together are drawn in one go, and so are their shadows. One by one, sixty
// monsters are as many drawings, twice in each frame. One in a material of his own is drawn by himself, so he has it only
// for as long as the look lasts.
import {
  BufferGeometry,
  Group,
  InstancedBufferAttribute,
  type Material,
  type Matrix4,
  type Mesh,
  MeshDepthMaterial,
  type Object3D,
  type Scene,
  SkinnedMesh,
  Sphere,
} from "three";
import { isSkinned } from "../scene/node-kinds";
import type { StoredSkeleton } from "./bone-store";

/** Whoever finds no place is drawn by himself. */
const places = 64;

/** A mesh of a model file, drawn wherever a body that has joined for this picture stands. */
export class Crowd extends SkinnedMesh {
  readonly isInstancedMesh = true;
  override count = 0;
  readonly instanceMatrix = new InstancedBufferAttribute(new Float32Array(places * 16), 16);
  readonly instanceColor = null;
  readonly morphTexture = null;
  private readonly firstTexels = new InstancedBufferAttribute(new Float32Array(places), 1);

  constructor(source: SkinnedMesh, look = source.material) {
    // The file's points, and what the shader of the bones asks for each body.
    super(new BufferGeometry().setIndex(source.geometry.index), look);
    Object.assign(this.geometry.attributes, source.geometry.attributes, { firstTexel: this.firstTexels });
    this.bindMatrix.copy(source.bindMatrix);
    // The renderer's own is made ready anew whenever a single body follows a crowd.
    this.customDepthMaterial = new MeshDepthMaterial();
    this.boundingSphere = new Sphere();
    this.frustumCulled = this.matrixAutoUpdate = false;
  }

  /** False when there is no place left. */
  join({ castShadow, receiveShadow }: Mesh, skeleton: StoredSkeleton, place: Matrix4): boolean {
    const { count, instanceMatrix, firstTexels } = this;
    if (count === places) return false;
    place.toArray(instanceMatrix.array, count * 16);
    instanceMatrix.needsUpdate = true;
    if (firstTexels.getX(count) !== skeleton.firstTexel) {
      firstTexels.setX(count, skeleton.firstTexel);
      firstTexels.needsUpdate = true;
    }
    // All skeletons have the same texture.
    this.skeleton = skeleton;
    this.castShadow = castShadow;
    this.receiveShadow = receiveShadow;
    this.count += 1;
    this.visible = true;
    return true;
  }

  /** Nobody can click on it, only on the bodies. */
  override raycast(): void {}

  /** For a sample whose programs are linked: they stay, and so do the file's points. */
  release(): void {
    const { geometry, firstTexels } = this;
    geometry.setIndex(null).attributes = { firstTexel: firstTexels };
    super.dispose();
    geometry.dispose();
  }

  override dispose(): void {
    super.dispose();
    this.geometry.dispose();
    this.customDepthMaterial?.dispose();
  }
}

/** The crowds of the scene that is being drawn. Portraits and the like do without. */
let gathering: Crowds | null = null;

class Crowds extends Group {
  /** By their points and their material. */
  private readonly known = new Map<BufferGeometry, Map<Material, Crowd>>();

  /** They stand where the world begins. */
  override updateMatrixWorld(): void {}

  of(source: SkinnedMesh, look: Material): Crowd {
    const alike = this.known.get(source.geometry) ?? this.open(source.geometry);
    let crowd = alike.get(look);
    if (!crowd) {
      crowd = new Crowd(source, look);
      alike.set(look, crowd);
      this.add(crowd);
    }
    return crowd;
  }

  private open(geometry: BufferGeometry): Map<Material, Crowd> {
    const crowds = new Map<Material, Crowd>();
    this.known.set(geometry, crowds);
    const forget = (): void => {
      geometry.removeEventListener("dispose", forget);
      this.known.delete(geometry);
      this.remove(...crowds.values());
      for (const crowd of crowds.values()) crowd.dispose();
    };
    geometry.addEventListener("dispose", forget);
    return crowds;
  }

  disperse(): void {
    for (const crowd of this.children as Crowd[]) {
      crowd.count = 0;
      crowd.visible = false;
    }
  }
}

/** The crowds that such models will be drawn in, for linking their shader programs beforehand. */
export function crowdSamples(model: Object3D): Crowd[] {
  const samples: Crowd[] = [];
  model.traverse((node) => {
    if (!isSkinned(node)) return;
    const crowd = new Crowd(node);
    crowd.skeleton = node.skeleton;
    crowd.count = 1;
    samples.push(crowd);
  });
  return samples;
}

/** From now on the bodies of this scene gather while the renderer goes through it. */
export function drawInCrowds(scene: Scene): void {
  const crowds = new Crowds();
  const { onBeforeRender, onAfterRender } = scene;
  scene.onBeforeRender = (...drawing) => {
    onBeforeRender.apply(scene, drawing);
    // The renderer must come to the crowds after all bodies.
    if (scene.children.at(-1) !== crowds) scene.add(crowds);
    crowds.disperse();
    gathering = crowds;
  };
  scene.onAfterRender = (...drawing) => {
    onAfterRender.apply(scene, drawing);
    gathering = null;
  };
}

/** Copies that look like a material which many share, at present. */
const alike = new WeakMap<Material, Material>();

/** Lets bodies in a copy be drawn with all others that look like the shared material, until the copy is changed. */
export function looksLike(copy: Material, shared: Material | null): void {
  if (shared) alike.set(copy, shared);
  else alike.delete(copy);
}

/** Has the mesh of a body drawn with its kin; false when it must be drawn by itself. */
export function joinCrowd(
  source: SkinnedMesh,
  mesh: SkinnedMesh,
  skeleton: StoredSkeleton,
  body: Matrix4,
): boolean {
  const worn = mesh.material;
  if (!gathering || Array.isArray(worn) || worn.transparent) return false;
  const look = alike.get(worn) ?? (worn === source.material ? worn : null);
  // A mirrored body shows its other side.
  if (!look || body.determinant() <= 0) return false;
  return gathering.of(source, look).join(mesh, skeleton, body);
}
