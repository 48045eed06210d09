// Writes a scene of named nodes with meshes, marks (extras), textures, skins and clips as a binary glTF file.
import {
  type Accessor,
  type Animation,
  Document,
  type Mesh as FileMesh,
  type GLTF,
  type Material,
  type Node,
  NodeIO,
  type Texture,
} from "@gltf-transform/core";
import {
  EXTTextureWebP,
  KHRMaterialsUnlit,
  KHRMeshQuantization,
  KHRTextureTransform,
} from "@gltf-transform/extensions";
import { Matrix4 } from "three";
import { type Mesh, turnToQuaternion, type Vec3 } from "./mesh";
import { type Colour, toLinear } from "./palette";
import { shortened } from "./shorten";
import { clamp, reachOf, type SkinBinding, storedMesh } from "./vertices";

export type { SkinBinding };

type Extras = Record<string, unknown>;
type Parts = readonly (readonly [Mesh, GlbMaterial])[];
type Quat = readonly [number, number, number, number];

export interface GlbTexture {
  name: string;
  /** A finished WebP or PNG file. */
  image: Uint8Array;
  /** Without blending between its sizes: quicker where it covers half the screen. */
  steps?: boolean;
  /** How often it repeats between the coordinates 0 and 1, which are stored in half the bytes of larger ones. */
  repeats?: number;
}

export interface GlbMaterial {
  name: string;
  /** Multiplies the vertex colours; white when absent. */
  colour?: Colour;
  texture?: GlbTexture;
  alpha?: "OPAQUE" | "MASK" | "BLEND";
  cutoff?: number;
  opacity?: number;
  doubleSided?: boolean;
  /** Shows its colours as they are, whatever the light. */
  unlit?: boolean;
  /** Marks such as `shader` and `tint`. */
  extras?: Extras;
}

interface GlbSkin {
  /** Node names in the order that the bindings count by. */
  joints: readonly string[];
  /** Its mesh shows nothing, so the file needn't say how that lies against the joints. */
  unseen?: boolean;
}

export interface GlbNode {
  name?: string;
  at?: Vec3;
  /** Degrees as in `place`, or a quaternion. */
  turn?: Vec3 | Quat;
  scale?: number | Vec3;
  /** A turn that comes after skins are bound: for a skeleton that is stored in a pose. */
  posed?: Quat;
  extras?: Extras;
  /** One mesh, or one for each material. Equal meshes are stored once. */
  mesh?: Mesh | Parts;
  material?: GlbMaterial;
  skin?: GlbSkin;
  binding?: SkinBinding;
  children?: readonly GlbNode[];
}

export interface GlbTrack {
  /** Name of the node that moves. */
  node: string;
  path: "rotation" | "translation" | "scale";
  times: readonly number[];
  /** 4 numbers a key for rotations (quaternions), else 3. */
  values: readonly number[];
  step?: boolean;
}

export interface GlbClip {
  /** "<node>|<clip>" in maps and models, a plain name in hero rigs. */
  name: string;
  tracks: readonly GlbTrack[];
  /** Marks such as `wrapMode`. */
  extras?: Extras;
}

export interface GlbScene {
  nodes: readonly GlbNode[];
  clips?: readonly GlbClip[];
  /** Textures that marks point at: they come first, so that their place in this list is their index in the file. */
  textures?: readonly GlbTexture[];
  extras?: Extras;
}

const linearMipmapNearest = 9985;

/** The plain material of everything that carries its colours in its vertices. */
export const paintedMaterial: GlbMaterial = { name: "Painted" };

export const writeGlb = (scene: GlbScene): Promise<Uint8Array> => new GlbWriter().write(scene);

class GlbWriter {
  private readonly document = new Document();
  private readonly buffer = this.document.createBuffer();
  private readonly textures = new Map<GlbTexture, Texture>();
  private readonly materials = new Map<GlbMaterial, Material>();
  private readonly meshes = new Map<string, FileMesh>();
  private readonly numbers = new Map<object, number>();
  private readonly accessors = new Map<string, Accessor>();
  private readonly nodes = new Map<string, Node>();
  private readonly posed = new Map<Node, Quat>();

  async write({ nodes, clips = [], textures = [], extras }: GlbScene): Promise<Uint8Array> {
    // Normals as bytes are an extension of the format that every loader of ours knows.
    this.document.createExtension(KHRMeshQuantization).setRequired(true);
    // A file lists only textures that some material uses, so each gets one.
    for (const texture of textures)
      this.document.createMaterial(texture.name).setBaseColorTexture(this.texture(texture));
    const scene = this.document.createScene();
    if (extras) scene.setExtras(extras);
    const skinned: (() => void)[] = [];
    for (const node of nodes) scene.addChild(this.node(node, skinned));
    for (const bind of skinned) bind();
    for (const [node, turn] of this.posed) node.setRotation([...turn]);
    for (const clip of clips) this.clip(clip);
    const io = new NodeIO().registerExtensions([
      KHRMaterialsUnlit,
      KHRMeshQuantization,
      KHRTextureTransform,
      EXTTextureWebP,
    ]);
    return shortened(await io.writeBinary(this.document));
  }

  private node(spec: GlbNode, skinned: (() => void)[]): Node {
    const node = this.document.createNode(spec.name ?? "");
    if (spec.name) this.nodes.set(spec.name, node);
    if (spec.at) node.setTranslation([...spec.at]);
    if (spec.turn) {
      const turn = spec.turn.length === 4 ? spec.turn : turnToQuaternion(spec.turn).toArray();
      node.setRotation([...turn] as [number, number, number, number]);
    }
    if (spec.scale !== undefined)
      node.setScale(typeof spec.scale === "number" ? [spec.scale, spec.scale, spec.scale] : [...spec.scale]);
    if (spec.posed) this.posed.set(node, spec.posed);
    if (spec.extras) node.setExtras(spec.extras);
    const parts = partsOf(spec);
    // A body is stored so small that its positions can be short, and its skin makes it as large again.
    const shrunk = spec.skin ? Math.max(1, ...parts.map(([mesh]) => reachOf(mesh))) : 1;
    if (parts.length > 0) node.setMesh(this.mesh(spec, parts, shrunk));
    for (const child of spec.children ?? []) node.addChild(this.node(child, skinned));
    const { skin } = spec;
    if (skin) skinned.push(() => this.skin(node, skin, shrunk));
    return node;
  }

  private mesh({ name, binding }: GlbNode, parts: Parts, shrunk: number): FileMesh {
    const pieces = parts.map(([part, material]) => {
      const { columns, indices } = storedMesh(
        { ...part, positions: part.positions.map((value) => value / shrunk) },
        binding,
      );
      return {
        material: this.material(material),
        indices: this.accessor("SCALAR", indices),
        columns: columns.map(({ name, width, numbers }) => {
          const isShare = name !== "JOINTS_0" && !(numbers instanceof Float32Array);
          const data = this.accessor(`VEC${width}`, numbers, isShare);
          // Zeros alone take no room then.
          return [name, data.setSparse(name !== "POSITION" && numbers.every((n) => n === 0))] as const;
        }),
      };
    });
    const key = pieces
      .flatMap(({ material, indices, columns }) => [material, indices, ...columns.map(([, data]) => data)])
      .map((part) => this.numberOf(part))
      .join();
    const known = this.meshes.get(key);
    if (known) return known;
    // A reader names the pieces of a mesh after it; a single one becomes its node.
    const mesh = this.document.createMesh(pieces.length > 1 ? name : "");
    for (const { material, indices, columns } of pieces) {
      const primitive = this.document.createPrimitive().setMaterial(material).setIndices(indices);
      for (const [semantic, data] of columns) primitive.setAttribute(semantic, data);
      mesh.addPrimitive(primitive);
    }
    this.meshes.set(key, mesh);
    return mesh;
  }

  private numberOf(part: object): number {
    const number = this.numbers.get(part) ?? this.numbers.size;
    this.numbers.set(part, number);
    return number;
  }

  private material(spec: GlbMaterial): Material {
    const known = this.materials.get(spec);
    if (known) return known;
    const [r, g, b] = (spec.colour ?? [1, 1, 1]).map(toLinear) as [number, number, number];
    const material = this.document
      .createMaterial(spec.name)
      .setBaseColorFactor([r, g, b, spec.opacity ?? 1])
      .setRoughnessFactor(1)
      .setMetallicFactor(0)
      .setAlphaMode(spec.alpha ?? "OPAQUE")
      .setDoubleSided(spec.doubleSided ?? false);
    if (spec.unlit) {
      const unlit = this.document.createExtension(KHRMaterialsUnlit).createUnlit();
      material.setExtension(unlit.extensionName, unlit);
    }
    if (spec.cutoff !== undefined) material.setAlphaCutoff(spec.cutoff);
    if (spec.texture) material.setBaseColorTexture(this.texture(spec.texture));
    if (spec.texture?.steps) material.getBaseColorTextureInfo()?.setMinFilter(linearMipmapNearest);
    const repeats = spec.texture?.repeats;
    if (repeats) {
      const tiling = this.document.createExtension(KHRTextureTransform).setRequired(true).createTransform();
      material
        .getBaseColorTextureInfo()
        ?.setExtension(tiling.extensionName, tiling.setScale([repeats, repeats]));
    }
    if (spec.extras) material.setExtras(spec.extras);
    this.materials.set(spec, material);
    return material;
  }

  private texture(spec: GlbTexture): Texture {
    const known = this.textures.get(spec);
    if (known) return known;
    const png = spec.image[0] === 0x89;
    if (!png) this.document.createExtension(EXTTextureWebP).setRequired(true);
    const texture = this.document
      .createTexture(spec.name)
      .setImage(spec.image)
      .setMimeType(png ? "image/png" : "image/webp");
    this.textures.set(spec, texture);
    return texture;
  }

  private skin(node: Node, { joints, unseen }: GlbSkin, shrunk: number): void {
    const skin = this.document.createSkin(node.getName());
    const own = inverse(node.getWorldMatrix());
    const grown = new Matrix4().makeScale(shrunk, shrunk, shrunk).toArray();
    const matrices: number[] = [];
    for (const name of joints) {
      const joint = this.named(name);
      skin.addJoint(joint);
      matrices.push(...multiply(inverse(multiply(own, joint.getWorldMatrix())), grown));
    }
    if (!unseen) skin.setInverseBindMatrices(this.accessor("MAT4", new Float32Array(matrices)));
    node.setSkin(skin);
  }

  private clip({ name, tracks, extras }: GlbClip): void {
    const animation: Animation = this.document.createAnimation(name);
    if (extras) animation.setExtras(extras);
    for (const { node, path, times, values, step } of tracks) {
      const turning = path === "rotation";
      const output = turning
        ? this.accessor("VEC4", new Int16Array(values.map((v) => Math.round(clamp(v, -1) * 32767))), true)
        : this.accessor("VEC3", new Float32Array(values));
      const sampler = this.document
        .createAnimationSampler()
        .setInput(this.accessor("SCALAR", new Float32Array(times)))
        .setOutput(output)
        .setInterpolation(step ? "STEP" : "LINEAR");
      const channel = this.document
        .createAnimationChannel()
        .setTargetNode(this.named(node))
        .setTargetPath(path)
        .setSampler(sampler);
      animation.addSampler(sampler).addChannel(channel);
    }
  }

  private named(name: string): Node {
    const node = this.nodes.get(name);
    if (!node) throw new Error(`No node named ${name}`);
    return node;
  }

  /** Equal arrays are stored once, so that clips that share key times and curves stay small. */
  private accessor(
    type: GLTF.AccessorType,
    array: NonNullable<ReturnType<Accessor["getArray"]>>,
    normalized = false,
  ): Accessor {
    const bytes = Buffer.from(array.buffer, array.byteOffset, array.byteLength);
    const key = `${type} ${array.constructor.name} ${normalized} ${bytes.toString("base64")}`;
    const known = this.accessors.get(key);
    if (known) return known;
    const accessor = this.document
      .createAccessor()
      .setType(type)
      .setArray(array)
      .setNormalized(normalized)
      .setBuffer(this.buffer);
    this.accessors.set(key, accessor);
    return accessor;
  }
}

function partsOf({ mesh = [], material = paintedMaterial }: GlbNode): Parts {
  const parts: Parts = "positions" in mesh ? [[mesh, material]] : mesh;
  return parts.filter(([{ indices }]) => indices.length > 0);
}

const inverse = (matrix: ArrayLike<number>): number[] =>
  new Matrix4().fromArray(Array.from(matrix)).invert().toArray();
const multiply = (a: ArrayLike<number>, b: ArrayLike<number>): number[] =>
  new Matrix4()
    .fromArray(Array.from(a))
    .multiply(new Matrix4().fromArray(Array.from(b)))
    .toArray();
