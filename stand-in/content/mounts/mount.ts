// What makes a mount: clay in metres, looking to +z, with its joints, a seat and clips.
import type { Pose } from "../heroes/pose";
import type { Mark } from "../kit/bake";
import type { Lump } from "../kit/clay";
import { figureNode, type Joint, makeFigure } from "../kit/figure";
import { type GlbNode, writeGlb } from "../kit/glb";
import { type PartPose, sampleClip } from "../kit/keyframes";
import type { Vec3 } from "../kit/mesh";
import type { Colour } from "../kit/palette";
import { allRiders } from "./rider";

/** Seconds, and how the parts stand at a part (0 to 1) of them. */
type MountClip = readonly [seconds: number, pose: (at: number) => Record<string, PartPose>];

export interface Mount {
  /** Names begin with "m_", so that none is taken for a hero's; m_seat carries the rider. */
  joints: readonly Joint[];
  /** Middle and width of the face, which gets a quarter of the texture. */
  face: readonly [x: number, y: number, width: number];
  lumps: readonly Lump[];
  marks?: readonly Mark[];
  /** Corners of the space that holds all clay. */
  low: Vec3;
  high: Vec3;
  triangles?: number;
  sits: Pose;
  clips: Readonly<Record<string, MountClip>>;
  /** Clips that loop for ever on parts of their own: by the part's name. */
  always?: Readonly<Record<string, MountClip>>;
}

/** The file of a mount in the colours of one coat. `riders` replaces the seats for all races. */
export async function mountFile(
  name: string,
  mount: Mount,
  colours: Record<string, Colour>,
  riders?: readonly GlbNode[],
): Promise<Uint8Array> {
  const { joints, face, lumps, marks, low, high, triangles = 900, sits, clips, always = {} } = mount;
  const [x, y, width] = face;
  const size = Math.max(high[0] - low[0], high[1] - low[1], high[2] - low[2]);
  const figure = makeFigure({
    lumps,
    marks: marks ?? [],
    joints,
    triangles,
    pixels: 256,
    low,
    high,
    step: size / 78,
    weight: (_x, py, pz) => (py > y - width / 2 && pz > 0 ? 1.6 : 1),
    front: () => ({ x, y, width, share: 0.5, takes: () => true }),
  });
  const body = await figureNode(`m_${name}_body`, figure, joints, colours);
  const seated = withSeats(body, riders ?? allRiders(sits));
  const looping = Object.keys(always);
  const marked = looping.length > 0 ? markLooping(seated, looping) : seated;
  const rest = restOf(joints);
  return writeGlb({
    // The client expects mounts to look to -z.
    nodes: [{ name, children: [{ turn: [0, 180, 0] as const, children: [marked] }] }],
    clips: [
      ...Object.entries(clips).map(([clip, [length, pose]]) =>
        sampleClip({ name: `${name}|${clip}`, length, keys: 10, rest, pose }),
      ),
      ...Object.entries(always).map(([part, [length, pose]]) =>
        sampleClip({ name: `${part}|always`, length, keys: 8, rest, pose }),
      ),
    ],
  });
}

function restOf(joints: readonly Joint[]): Record<string, Vec3> {
  return Object.fromEntries(
    joints.map(({ name, parent, at }) => {
      const above = joints.find((joint) => joint.name === parent)?.at ?? [0, 0, 0];
      return [name, [at[0] - above[0], at[1] - above[1], at[2] - above[2]] as Vec3];
    }),
  );
}

const changed = (node: GlbNode, change: (node: GlbNode) => GlbNode): GlbNode => {
  const next = change(node);
  return next.children ? { ...next, children: next.children.map((child) => changed(child, change)) } : next;
};

const withSeats = (body: GlbNode, riders: readonly GlbNode[]): GlbNode => {
  let done = false;
  return changed(body, (node) => {
    if (node.name !== "m_seat" || done) return node;
    done = true;
    return { ...node, children: riders };
  });
};

const markLooping = (body: GlbNode, names: readonly string[]): GlbNode =>
  changed(body, (node) =>
    names.includes(node.name ?? "") ? { ...node, extras: { defaultClip: "always" } } : node,
  );
