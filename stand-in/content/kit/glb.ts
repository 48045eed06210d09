// Writes a scene of named nodes with meshes, marks (extras), textures, skins and clips as a binary glTF file.
import {
  type Accessor,
  type Animation,
  Document,
  type GLTF,
  type Material,
  type Node,
  NodeIO,
  type Primitive,
  type Texture,
} from "@gltf-transform/core";
import { EXTTextureWebP, KHRMeshQuantization } from "@gltf-transform/extensions";
import { Matrix4 } from "three";
import { type Mesh, turnToQuaternion, type Vec3 } from "./mesh";
import { type Colour, toLinear } from "./palette";

type Extras = Record<string, unknown>;
type Quat = readonly [number, number, number, number];

export interface GlbTexture {
  name: string;
  /** A finished WebP or PNG file. */
  image: Uint8Array;
  /** Without blending between its sizes: quicker where it covers half the screen. */
  steps?: boolean;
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
  /** Marks such as `shader` and `tint`. */
  extras?: Extras;
}

/** Four joints and four weights for each vertex; the joints are places in the list of the skin. */
export interface SkinBinding {
  joints: readonly number[];
  weights: readonly number[];
}

interface GlbSkin {
  /** Node names in the order that the bindings count by. */
  joints: readonly string[];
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
  /** One mesh, or one for each material. The same Mesh object given to several nodes is stored once. */
  mesh?: Mesh | readonly (readonly [Mesh, GlbMaterial])[];
  material?: GlbMaterial;
  /** Positions lie between -1 and 1 and are stored short; the node's scale makes metres of them. */
  packed?: boolean;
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
  private readonly primitives = new Map<Mesh, Primitive>();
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
    const io = new NodeIO().registerExtensions([KHRMeshQuantization, EXTTextureWebP]);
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
    if (spec.mesh) {
      const parts =
        "positions" in spec.mesh ? ([[spec.mesh, spec.material ?? paintedMaterial]] as const) : spec.mesh;
      const mesh = this.document.createMesh(spec.name ?? "");
      for (const [part, material] of parts)
        mesh.addPrimitive(this.primitive(part, material, spec.binding, spec.packed));
      node.setMesh(mesh);
    }
    for (const child of spec.children ?? []) node.addChild(this.node(child, skinned));
    const { skin } = spec;
    if (skin) skinned.push(() => this.skin(node, skin));
    return node;
  }

  private primitive(mesh: Mesh, material: GlbMaterial, binding?: SkinBinding, packed = false): Primitive {
    const known = this.primitives.get(mesh);
    if (known) return known.clone().setMaterial(this.material(material));
    const many = mesh.positions.length / 3 > 65535;
    const primitive = this.document
      .createPrimitive()
      .setMaterial(this.material(material))
      .setIndices(
        this.accessor("SCALAR", many ? new Uint32Array(mesh.indices) : new Uint16Array(mesh.indices)),
      )
      .setAttribute(
        "POSITION",
        packed
          ? this.accessor("VEC3", new Int16Array(mesh.positions.map((v) => Math.round(v * 32767))), true)
          : this.accessor("VEC3", new Float32Array(mesh.positions)),
      )
      .setAttribute(
        "NORMAL",
        this.accessor("VEC3", new Int8Array(mesh.normals.map((v) => Math.round(v * 127))), true),
      );
    if (mesh.colours.length > 0) {
      const colours = new Uint8Array(mesh.colours.map((part) => Math.round(toLinear(clamp(part)) * 255)));
      primitive.setAttribute("COLOR_0", this.accessor("VEC3", colours, true));
    }
    if (mesh.uvs.length > 0) {
      const inside = mesh.uvs.every((v) => v >= 0 && v <= 1);
      const uvs = inside
        ? new Uint16Array(mesh.uvs.map((v) => Math.round(v * 65535)))
        : new Float32Array(mesh.uvs);
      primitive.setAttribute("TEXCOORD_0", this.accessor("VEC2", uvs, inside));
    }
    if (binding) {
      primitive.setAttribute("JOINTS_0", this.accessor("VEC4", new Uint8Array(binding.joints)));
      primitive.setAttribute("WEIGHTS_0", this.accessor("VEC4", wholeWeights(binding.weights), true));
    }
    this.primitives.set(mesh, primitive);
    return primitive;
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
    if (spec.cutoff !== undefined) material.setAlphaCutoff(spec.cutoff);
    if (spec.texture) material.setBaseColorTexture(this.texture(spec.texture));
    if (spec.texture?.steps) material.getBaseColorTextureInfo()?.setMinFilter(linearMipmapNearest);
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

  private skin(node: Node, { joints }: GlbSkin): void {
    const skin = this.document.createSkin(node.getName());
    const own = inverse(node.getWorldMatrix());
    const matrices: number[] = [];
    for (const name of joints) {
      const joint = this.named(name);
      skin.addJoint(joint);
      matrices.push(...inverse(multiply(own, joint.getWorldMatrix())));
    }
    skin.setInverseBindMatrices(this.accessor("MAT4", new Float32Array(matrices)));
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

/** Writes the description of a file again without what goes without saying: clips and skeletons have much of that. */
function shortened(file: Uint8Array): Uint8Array {
  const old = Buffer.from(file);
  const end = 20 + old.readUInt32LE(12);
  const described: unknown = JSON.parse(old.toString("utf8", 20, end), (key, value) => {
    if (key === "byteOffset" && value === 0) return undefined;
    if (key === "interpolation" && value === "LINEAR") return undefined;
    if (key === "translation" || key === "rotation" || key === "scale")
      return Array.isArray(value) ? value.map((part: number) => Math.round(part * 1e5) / 1e5) : value;
    return value;
  });
  const text = Buffer.from(JSON.stringify(described));
  const padded = Buffer.alloc(Math.ceil(text.length / 4) * 4, " ");
  text.copy(padded);
  const out = Buffer.concat([old.subarray(0, 20), padded, old.subarray(end)]);
  out.writeUInt32LE(out.length, 8);
  out.writeUInt32LE(padded.length, 12);
  return out;
}

const clamp = (value: number, low = 0): number => Math.min(1, Math.max(low, value));

/** Weights as bytes that add up to exactly 255. */
function wholeWeights(weights: readonly number[]): Uint8Array {
  const out = new Uint8Array(weights.length);
  for (let i = 0; i < weights.length; i += 4) {
    let left = 255;
    let most = i;
    for (let k = i; k < i + 4; k++) {
      out[k] = Math.round((weights[k] ?? 0) * 255);
      left -= out[k] ?? 0;
      if ((out[k] ?? 0) > (out[most] ?? 0)) most = k;
    }
    out[most] = (out[most] ?? 0) + left;
  }
  return out;
}

const inverse = (matrix: ArrayLike<number>): number[] =>
  new Matrix4().fromArray(Array.from(matrix)).invert().toArray();
const multiply = (a: ArrayLike<number>, b: ArrayLike<number>): number[] =>
  new Matrix4()
    .fromArray(Array.from(a))
    .multiply(new Matrix4().fromArray(Array.from(b)))
    .toArray();
