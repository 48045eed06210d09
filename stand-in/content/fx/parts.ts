// The words in which effects are written down, and the parts that most of them are made of.
import type { GlbClip, GlbMaterial, GlbNode, GlbTrack, SkinBinding } from "../kit/glb";
import type { Mesh, Vec3 } from "../kit/mesh";
import { type Colour, mix, palette } from "../kit/palette";
import { folded, lean } from "./lean";

export type Rgba = readonly [number, number, number, number];

/** What the client makes a material from. Tints are stored at half strength. */
export interface MaterialSpec {
  readonly shader?: string;
  readonly tex?: string;
  readonly uv?: readonly [number, number, number, number];
  readonly tint?: Rgba;
  readonly color?: Rgba;
  readonly emission?: Rgba;
}

export interface Control {
  readonly life: number;
  readonly afterLife?: number;
  readonly followPosition?: boolean;
  readonly followState?: boolean;
  readonly effectRotationMode?: 0 | 1 | 2 | 3;
  /** Effect space: z is forward. */
  readonly velocity?: Vec3;
}

/** One node: in the model file with its place and mesh, in the description with its parts. Places are scene space. */
export interface Part {
  readonly name: string;
  readonly at?: Vec3;
  readonly turn?: Vec3;
  readonly scale?: number | Vec3;
  readonly mesh?: Mesh;
  /** Goes into the model file; meshes without one keep their painted colours. */
  readonly material?: GlbMaterial;
  readonly m?: MaterialSpec;
  readonly c?: Readonly<Record<string, unknown>>;
  readonly k?: readonly Part[];
  /** A clip of the file that this node plays from its start, and its way of repeating. */
  readonly plays?: string;
  readonly wrap?: 2 | 4;
  /** A movement of this node alone, in place of such a clip. */
  readonly keys?: readonly Omit<GlbTrack, "node">[];
  /** The client or a skin looks for this very name. */
  readonly exact?: boolean;
  /** Names of the parts that move this mesh; every vertex follows the first. */
  readonly joints?: readonly string[];
}

export interface Effect {
  readonly control?: Control;
  readonly tree: Part;
  /** Clips of the file: the first channel's node names the owner. */
  readonly clips?: readonly GlbClip[];
}

export type Effects = Readonly<Record<string, Effect>>;

/** A file's pair: prefabs for the model file, descriptions for the json. */
export function describe(effects: Effects): {
  nodes: GlbNode[];
  clips: GlbClip[];
  json: Record<string, unknown>;
} {
  const clips = Object.values(effects).flatMap((effect) => effect.clips ?? []);
  const nodes: GlbNode[] = [];
  const json: Record<string, unknown> = {};
  for (const [name, { control, tree, clips: ownClips }] of Object.entries(effects)) {
    let next = 0;
    const build = (whole: Part, top: boolean): [GlbNode, object[]] => {
      // The client sizes the top node, and a clip of the effect may size any.
      const part = top || ownClips ? lean(whole, false) : lean(folded(whole), true);
      const id = next++;
      const children = (part.k ?? []).map((child) => build(child, false));
      // Names are unique in the file, so that clips find their nodes.
      const numbered =
        part.keys && !ownClips ? `moved${clips.length}` : `${name}_${part.name}${part.keys ? id : ""}`;
      const own = top ? name : part.exact ? part.name : numbered;
      const plays = part.keys ? `${own}|keys` : part.plays;
      if (part.keys)
        clips.push({ name: `${own}|keys`, tracks: part.keys.map((keys) => ({ ...keys, node: own })) });
      const anim = plays === undefined ? -1 : clips.findIndex((clip) => clip.name === plays);
      if (plays !== undefined && anim < 0) throw new Error(`${name} has no clip ${plays}`);
      // Of a node that only holds or places others there is nothing to say.
      const isDescribed = top || part.m !== undefined || part.c !== undefined;
      const node: GlbNode = {
        // The others are found by their number.
        name: top || part.exact || part.keys || ownClips ? own : undefined,
        at: part.at,
        turn: part.turn,
        scale: part.scale,
        mesh: part.mesh,
        material: part.material ?? (part.mesh ? painted : undefined),
        ...(part.mesh && part.joints && { skin: { joints: part.joints }, binding: rigid(part.mesh) }),
        extras: {
          ...(top && { fxName: name }),
          ...(isDescribed && { fx: id }),
          ...(anim >= 0 && { anim, wrap: part.wrap }),
        },
        children: children.map(([child]) => child),
      };
      const below = children.flatMap(([, specs]) => specs);
      const spec = {
        i: id,
        n: part.exact ? part.name : undefined,
        m: part.m,
        c: part.c,
        k: below.length > 0 ? below : undefined,
      };
      return [node, isDescribed ? [spec] : below];
    };
    // The client puts an effect's top node where the effect is played, so a place of its own needs another node.
    const [node, [spec]] = build(tree.at ? { name: "effect", k: [tree] } : tree, true);
    nodes.push(node);
    json[name] = rounded({ control: control && { afterLife: 0, ...control }, tree: spec });
  }
  return { nodes, clips, json };
}

/** Three places are enough for metres and seconds, two for the colours of what passes so quickly. */
const rounded = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (key, part) => {
      if (/^(Color\d|colors|tint)$/.test(key)) return roundedTo(100, part);
      return typeof part === "number" ? roundedTo(1000, part) : part;
    }),
  );

const roundedTo = (steps: number, value: unknown): unknown =>
  Array.isArray(value)
    ? value.map((part) => roundedTo(steps, part))
    : Math.round(Number(value) * steps) / steps;

const rigid = ({ positions }: Mesh): SkinBinding => ({
  joints: Array.from({ length: (positions.length / 3) * 4 }, () => 0),
  weights: Array.from({ length: (positions.length / 3) * 4 }, (_, i) => (i % 4 === 0 ? 1 : 0)),
});

/** Lit paint, as the rest of the world has it. */
const painted: GlbMaterial = { name: "Normal-Diffuse", extras: { shader: "Normal-Diffuse" } };

/** Pictures that shine from their middle: the rims are painted at half strength. */
const shining: ReadonlySet<string> = new Set([
  "glow",
  "band",
  "crescent",
  "rays",
  "streak",
  "column",
  "flame",
  "spark",
  "twinkle",
]);

/**
 * Light of one colour. It covers what is behind it, as added light turns white on a bright meadow. Shining pictures are
 * drawn at double strength, so that their rims show the colour and their middles are nearly white.
 */
export const light = (tex: string, of: Colour = [1, 1, 1], strength = 1): MaterialSpec => {
  const full = shining.has(tex) ? 1 : 0.5;
  return {
    shader: "Particle Alpha Blend",
    tex,
    tint: [of[0] * full, of[1] * full, of[2] * full, strength / 2],
  };
};

/** Something that covers what is behind it: smoke, petals, paper. */
const cover = (tex: string, of: Colour = [1, 1, 1]): MaterialSpec => ({
  shader: "Particle Alpha Blend",
  tex,
  tint: [of[0] / 2, of[1] / 2, of[2] / 2, 0.5],
});

/** Five colours over a life: comes, stays, goes. */
export const fade = (of: Colour, full = 1): Record<string, Rgba> => {
  const at = (alpha: number): Rgba => [...of, alpha];
  return { Color1: at(0), Color2: at(full), Color3: at(full), Color4: at(full * 0.8), Color5: at(0) };
};
const fadeList = (of: Colour, full = 1): Rgba[] => Object.values(fade(of, full));

/** A little brighter than the palette, as light is. */
export const bright = (of: Colour): Colour => mix(of, palette.Snow, 0.08);

interface RingOptions {
  readonly from?: number;
  readonly to?: number;
  readonly wide?: number;
  readonly life?: number;
  readonly number?: number;
  readonly repeat?: boolean;
  readonly up?: number;
}

/** Rings that grow on the ground. */
export const ring = (
  of: Colour,
  { from = 0.2, to = 1.2, wide = 0.3, life = 0.8, number = 2, repeat = false, up = 0.05 }: RingOptions = {},
): Part => ({
  name: "ring",
  at: [0, up, 0],
  m: light("rays"),
  c: {
    RingEmitter: {
      Delay: 0,
      Life: life,
      Emission: number,
      EmissionPeriod: 0.25,
      repeatForever: repeat,
      // A wide one would have corners.
      ringTri: Math.max(from, to) > 4 ? 48 : 24,
      localVelocity: [0, 0, 0],
      rndVelocity: [0, 0, 0],
      rndRadius: 0,
      rndHeight: 0,
      startRadius: from,
      endRadius: to,
      startWidth: wide,
      endWidth: wide / 6,
      startHeight: 0,
      endHeight: 0,
      uvTile: 4,
      uvRotation: 0,
      ...fade(of),
    },
  },
});

interface StreakOptions {
  readonly number?: number;
  readonly life?: number;
  readonly time?: number;
  readonly from?: number;
  readonly to?: number;
  readonly wide?: number;
  readonly long?: readonly [number, number];
  readonly direction?: Vec3;
  readonly spread?: Vec3;
  readonly repeat?: boolean;
}

/** Streaks that shoot out of the middle, upward unless told otherwise. */
export const streaks = (
  of: Colour,
  {
    number = 12,
    life = 0.5,
    time = 0.4,
    from = 0.2,
    to = 1.5,
    wide = 0.18,
    long = [0.4, 0.8],
    direction = [0, 1, 0],
    spread = [0.3, 0, 0.3],
    repeat = false,
  }: StreakOptions = {},
): Part => ({
  name: "streaks",
  m: light("streak"),
  c: {
    LineEmitter: {
      Delay: 0,
      Life: life,
      Emission: number,
      EmissionTime: time,
      repeatForever: repeat,
      localVelocity: direction,
      rndVelocity: spread,
      rndRadius: 0.2,
      rndHeight: 0.2,
      rndWidth: 0,
      localRotation: [0, 0, 0],
      startRadius: from,
      endRadius: to,
      startWidth: wide,
      endWidth: 0,
      startHeight: long[0],
      endHeight: long[1],
      lineEmitterMode: 3,
      ...fade(of),
    },
  },
});

interface CardOptions {
  readonly tex?: string;
  readonly covers?: boolean;
  readonly number?: number;
  readonly life?: number;
  readonly time?: number;
  readonly size?: readonly [number, number];
  readonly box?: Vec3;
  readonly speed?: number;
  readonly rise?: Vec3;
  readonly mode?: 0 | 1 | 2 | 3;
  readonly spin?: number;
  readonly repeat?: boolean;
  readonly at?: Vec3;
  /** How much of what is behind they hide. */
  readonly strength?: number;
}

/** Pictures that fly apart: petals, smoke, hearts, sparks. */
export const cards = (
  of: Colour,
  {
    tex = "spark",
    covers = false,
    number = 10,
    life = 0.6,
    time = 0.5,
    size = [0.25, 0.05],
    box = [0.4, 0.2, 0.4],
    speed = 0.5,
    rise = [0, 0, 0],
    mode = 0,
    spin = 0,
    repeat = false,
    at,
    strength = 1,
  }: CardOptions = {},
): Part => ({
  name: `cards_${tex}`,
  at,
  m: covers ? cover(tex) : light(tex),
  c: {
    ImageEmitter: {
      Delay: 0,
      Life: life,
      Emission: number,
      EmissionTime: time,
      repeatForever: repeat,
      startPosition: box,
      useWorldSpace: false,
      localVelocity: speed,
      rndVelocity: speed / 2,
      rndScale: 0.4,
      rndRotation: 6.28,
      startAngle: 0,
      spreadAngle: 0,
      rndLife: 0,
      worldVelocity: rise,
      Rotation: spin,
      startWidth: size[0],
      endWidth: size[1],
      startHeight: size[0],
      endHeight: size[1],
      ImageEmitterMode: mode,
      ...fade(of, strength),
    },
  },
});

interface SpiralOptions {
  readonly arms?: number;
  readonly from?: number;
  readonly to?: number;
  readonly wide?: number;
  readonly rise?: number;
  readonly length?: number;
  readonly repeat?: boolean;
}

/** Ribbons that wind round the body. */
export const spiral = (
  of: Colour,
  { arms = 2, from = 0.7, to = 0.3, wide = 0.5, rise = 1.6, length = 40, repeat = false }: SpiralOptions = {},
): Part => ({
  name: "spiral",
  m: light("band"),
  c: {
    VortexEmitter: {
      Delay: 0,
      Life: 0.6,
      Spin: [0, 0, 0],
      vortexCount: arms,
      length,
      Rotation: 8,
      vortexRadian: 6.283 / arms,
      rndRadius: 0,
      repeatForever: repeat,
      startRadius: from,
      endRadius: to,
      startWidth: wide,
      endWidth: 0,
      localVelocity: [0, rise, 0],
      alwaysUp: true,
      UVTile: 1,
      ...fade(of),
    },
  },
});

interface SparkOptions {
  readonly tex?: string;
  readonly covers?: boolean;
  readonly rate?: readonly [number, number];
  readonly energy?: readonly [number, number];
  readonly size?: readonly [number, number];
  readonly box?: Vec3;
  readonly speed?: Vec3;
  readonly force?: Vec3;
  readonly burst?: boolean;
  /** Seconds of emission; 0 never stops by itself. */
  readonly life?: number;
  readonly grow?: number;
  readonly at?: Vec3;
  readonly stretch?: number;
}

/** Upright, and turned to the camera. */
const standing = 5;
/** Pictures that would look wrong on their side. */
const havingTop: ReadonlySet<string> = new Set(["bolt", "cross", "drop", "flame", "heart", "note", "skull"]);

/** Single sparks with a life of their own: they rise, fall, spin and fade. */
export const sparks = (
  of: Colour,
  {
    tex = "glow",
    covers = false,
    rate = [30, 40],
    energy = [0.5, 1],
    size = [0.14, 0.26],
    box = [0.6, 0.3, 0.6],
    speed = [0, 1.3, 0],
    force = [0, 0, 0],
    burst = false,
    life = 1,
    grow = 0,
    at,
    stretch = havingTop.has(tex) ? standing : 0,
  }: SparkOptions = {},
): Part => ({
  name: `sparks_${tex}`,
  at,
  m: covers ? cover(tex) : light(tex),
  c: {
    emitter: {
      emit: true,
      enabled: true,
      worldSpace: true,
      oneShot: burst,
      minEmission: rate[0],
      maxEmission: rate[1],
      minEnergy: energy[0],
      maxEnergy: energy[1],
      minSize: size[0],
      maxSize: size[1],
      ellipsoid: box,
      // Most sparks belong round a body, not inside it.
      minEmitterRange: 0.5,
      localVelocity: speed,
      worldVelocity: [0, 0, 0],
      rndVelocity: [0.3, 0.3, 0.3],
      rndRotation: true,
      angularVelocity: 0,
      rndAngularVelocity: 90,
    },
    animator: {
      force,
      rndForce: [0, 0, 0],
      damping: 0.6,
      sizeGrow: grow,
      autodestruct: false,
      animateColor: true,
      colors: fadeList(of),
    },
    ...(stretch > 0 && { renderer: { stretch, velocityScale: 0.12 } }),
    ...(life > 0 && { EmitterControl: { Delay: 0, Life: life, AfterLife: energy[1] } }),
  },
});

interface FountainOptions {
  readonly tex?: string;
  readonly covers?: boolean;
  readonly rate?: number;
  readonly burst?: number;
  readonly speed?: readonly [number, number];
  readonly life?: readonly [number, number];
  readonly size?: number;
  readonly angle?: number;
  readonly gravity?: number;
  readonly loop?: boolean;
  readonly sheet?: readonly [number, number];
  readonly colours?: readonly Colour[];
  readonly at?: Vec3;
  /** Forward (effect z) instead of up. */
  readonly forward?: boolean;
  readonly shape?: object;
}

/** Particles whose values run along curves: thrown out of a cone, pulled down by their weight. */
export const fountain = (
  of: Colour,
  {
    tex = "glow",
    covers = false,
    rate = 40,
    burst = 20,
    speed = [3, 4],
    life = [0.8, 1.2],
    size = 0.22,
    angle = 25,
    gravity = 1,
    loop = false,
    sheet,
    colours,
    at,
    forward = false,
    shape,
  }: FountainOptions = {},
): Part => ({
  name: `fountain_${tex}`,
  at,
  // The cone opens along the node's forward axis; this turns it up.
  turn: forward ? undefined : [90, 0, 0],
  m: covers ? cover(tex) : light(tex),
  c: {
    shuriken: {
      play: true,
      local: false,
      len: 1,
      loop,
      rate,
      max: 80,
      bursts: [[0, burst]],
      shape: shape ?? { type: 4, r: 0.1, angle },
      v0: ["r", ...speed],
      life: ["r", ...life],
      size: ["r", size * 0.7, size * 1.3],
      rot: ["r", 0, 6.28],
      col: colours ? ["rk", [...(colours[0] ?? of), 1], [...(colours[1] ?? of), 1]] : ["k", [...of, 1]],
      grav: gravity,
      rotOL: ["r", -3, 3],
      sizeOL: [
        "c",
        1,
        [
          [0, 0.4, 0, 3],
          [0.2, 1, 0, 0],
          [1, 0.5, 0, 0],
        ],
      ],
      colOL: [
        "g",
        {
          c: [
            [0, 1, 1, 1],
            [1, 1, 1, 1],
          ],
          a: [
            [0, 1],
            [0.7, 1],
            [1, 0],
          ],
        },
      ],
      ...(sheet && {
        uv: {
          type: 0,
          tiles: sheet,
          frame: [
            "c",
            1,
            [
              [0, 0, 1, 1],
              [1, 1, 1, 1],
            ],
          ],
          cycles: 3,
        },
      }),
    },
  },
});

/** A ribbon that faces the camera and follows what flies. */
export const ribbon = (of: Colour, wide = 0.3, time = 0.4): Part => ({
  name: "ribbon",
  m: light("band"),
  c: {
    trail: {
      time,
      minVertexDistance: 0.1,
      startWidth: wide,
      endWidth: 0,
      colors: [
        [...of, 0.9],
        [...of, 0.8],
        [...of, 0.5],
        [...of, 0.25],
        [...of, 0],
      ],
    },
  },
});

/** One that nothing solid draws: it is thin and faint at its head, too. */
export const streamer = (...options: Parameters<typeof ribbon>): Part => ({
  ...ribbon(...options),
  m: light("streak"),
});

/** A zig-zag towards the target that flickers anew each moment. */
export const bolt = (of: Colour, number = 3): Part => ({
  name: "bolt",
  m: light("band"),
  c: {
    BoltEmitter: {
      TargetPosition: [0, 0, 0],
      Height: 0.4,
      BoltCount: number,
      Width1: 0.05,
      Width2: 0.4,
      Width3: 0.5,
      Width4: 0.4,
      Width5: 0.05,
      StartWidth: 0.05,
      EndWidth: 0.05,
      rndWidth: 0.02,
      rndZigg: 0.25,
      ...fade(of),
      Color1: [...of, 1],
      Color5: [...of, 1],
    },
  },
});

/** Comes, stays and goes by its opacity; doubled on tinted materials. */
export const alphaTimer = (ease = 0.2, middle = 0.5, out = 0.5, most = 0.5) => ({
  AlphaTimer: {
    MinAlpha: 0,
    MaxAlpha: most,
    FadeDelay: 0,
    FadeEaseIn: ease,
    FadeMiddle: middle,
    FadeEaseOut: out,
    repeat: false,
    endDestroy: true,
  },
});

/** The shining rim of a bubble, always towards the camera. */
export const rim = (colour: Colour, size: number, high: number, life: number, repeat = false): Part => {
  const made = cards(colour, {
    tex: "bubble",
    covers: true,
    number: 2,
    time: repeat ? life : 0.2,
    life,
    size: [size, size],
    strength: 0.6,
    box: [0, 0, 0],
    speed: 0,
    repeat,
    at: [0, high, 0],
  });
  const emitter = {
    ...(made.c?.["ImageEmitter"] as object),
    rndScale: 0,
    rndRotation: 0,
    startAngle: Math.PI,
  };
  return { ...made, name: "rim", c: { ImageEmitter: emitter } };
};

/** Cards whose pictures have a top, such as hearts and drops. */
export const upright = (part: Part): Part => ({
  ...part,
  c: { ImageEmitter: { ...(part.c?.["ImageEmitter"] as object), rndRotation: 0, startAngle: Math.PI / 2 } },
});
