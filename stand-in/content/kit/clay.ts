// Clay: round lumps that melt into each other, from which animals and other soft things are modelled.
import { Matrix4, Vector3 } from "three";
import { turnToQuaternion, type Vec3 } from "./mesh";

/** What a lump is made of: whoever paints the model looks this name up. */
export interface ClayOptions {
  paint: string;
  /** The bone that carries it, for things with a skeleton. */
  bone?: string;
  /** Metres over which it melts into what lies there already. */
  blend?: number;
  /** Takes clay away instead of adding some. */
  carve?: boolean;
}

export interface Lump extends Required<ClayOptions> {
  /** Metres from a place to the surface, below 0 inside. */
  distance(x: number, y: number, z: number): number;
}

const finish = (
  distance: Lump["distance"],
  { paint, bone = "", blend = 0.02, carve = false }: ClayOptions,
): Lump => ({
  paint,
  bone,
  blend,
  carve,
  distance,
});

interface BallOptions extends ClayOptions {
  at: Vec3;
  /** Half the width, height and depth. */
  radius: number | Vec3;
  turn?: Vec3;
}

/** A ball or egg. */
export function ball(options: BallOptions): Lump {
  const { at, radius, turn = [0, 0, 0] } = options;
  const [rx, ry, rz] = typeof radius === "number" ? [radius, radius, radius] : radius;
  const m = new Matrix4().makeRotationFromQuaternion(turnToQuaternion(turn)).elements;
  return finish((px, py, pz) => {
    const x = px - at[0];
    const y = py - at[1];
    const z = pz - at[2];
    const u = (x * m[0] + y * m[1] + z * m[2]) / rx;
    const v = (x * m[4] + y * m[5] + z * m[6]) / ry;
    const w = (x * m[8] + y * m[9] + z * m[10]) / rz;
    const k0 = Math.sqrt(u * u + v * v + w * w);
    const k1 = Math.sqrt((u * u) / (rx * rx) + (v * v) / (ry * ry) + (w * w) / (rz * rz));
    return k1 < 1e-6 ? -Math.min(rx, ry, rz) : (k0 * (k0 - 1)) / k1;
  }, options);
}

interface LimbOptions extends ClayOptions {
  from: Vec3;
  to: Vec3;
  /** At both ends. */
  radius: number | readonly [number, number];
  /** Thickness against width, and the direction in which it is thin: for ears, fins, flaps. */
  flat?: readonly [number, Vec3];
}

/** A rounded stick that may taper and may be flattened. */
export function limb(options: LimbOptions): Lump {
  const { from, to, radius, flat = [1, [0, 0, 1]] } = options;
  const [r1, r2] = typeof radius === "number" ? [radius, radius] : radius;
  const along = new Vector3(...to).sub(new Vector3(...from));
  const h = Math.max(1e-4, along.length());
  along.divideScalar(h);
  const thin = new Vector3(...flat[1]);
  thin.addScaledVector(along, -thin.dot(along));
  if (thin.lengthSq() < 1e-6)
    thin
      .set(along.y, along.z, along.x)
      .addScaledVector(along, -along.dot(new Vector3(along.y, along.z, along.x)));
  thin.normalize();
  const wide = along.clone().cross(thin);
  const squash = flat[0];
  const b = Math.min(0.999, Math.max(-0.999, (r1 - r2) / h));
  const a = Math.sqrt(1 - b * b);
  return finish((px, py, pz) => {
    const x = px - from[0];
    const y = py - from[1];
    const z = pz - from[2];
    const v = x * along.x + y * along.y + z * along.z;
    const u = x * wide.x + y * wide.y + z * wide.z;
    const w = (x * thin.x + y * thin.y + z * thin.z) / squash;
    const q = Math.sqrt(u * u + w * w);
    const k = v * a - q * b;
    // k tells which part is nearest: the lower ball, the cone between, the upper ball.
    const t = k < 0 ? 0 : k > a * h ? h : v - (q * b) / a;
    const d = k < 0 ? Math.hypot(q, v) - r1 : k > a * h ? Math.hypot(q, v - h) - r2 : q * a + v * b - r1;
    if (squash === 1) return d;
    // In the squashed space distances across the thin side are too long.
    const dv = v - t;
    const size = u * u + w * w + dv * dv;
    return size < 1e-9 ? d * squash : d / Math.sqrt((u * u + (w * w) / (squash * squash) + dv * dv) / size);
  }, options);
}

interface RingOptions extends ClayOptions {
  at: Vec3;
  /** Of the ring's middle line, in x and z. */
  radius: number | readonly [number, number];
  /** Half of its thickness, and half of its height when that differs. */
  thick: number | readonly [number, number];
  turn?: Vec3;
}

/** A ring lying flat: scarves, belts, brims. */
export function ring(options: RingOptions): Lump {
  const { at, radius, thick, turn = [0, 0, 0] } = options;
  const [rx, rz] = typeof radius === "number" ? [radius, radius] : radius;
  const [side, tall] = typeof thick === "number" ? [thick, thick] : thick;
  const m = new Matrix4().makeRotationFromQuaternion(turnToQuaternion(turn)).elements;
  return finish((px, py, pz) => {
    const x = px - at[0];
    const y = py - at[1];
    const z = pz - at[2];
    const u = x * m[0] + y * m[1] + z * m[2];
    const v = x * m[4] + y * m[5] + z * m[6];
    const w = x * m[8] + y * m[9] + z * m[10];
    // The distance from an oval, to first order.
    const k0 = Math.hypot(u / rx, w / rz);
    const k1 = Math.hypot(u / (rx * rx), w / (rz * rz));
    const out = k1 < 1e-6 ? -Math.min(rx, rz) : (k0 * (k0 - 1)) / k1;
    const small = Math.min(side, tall);
    return (
      Math.hypot(Math.max(0, Math.abs(out) - side + small), Math.max(0, Math.abs(v) - tall + small)) - small
    );
  }, options);
}

interface BlockOptions extends ClayOptions {
  at: Vec3;
  /** Half the width, height and depth. */
  half: Vec3;
  /** Radius of its edges. */
  round?: number;
  turn?: Vec3;
}

/** A box with round edges: bags, books, buckles. */
export function block(options: BlockOptions): Lump {
  const { at, half, turn = [0, 0, 0], round = Math.min(...half) * 0.5 } = options;
  const m = new Matrix4().makeRotationFromQuaternion(turnToQuaternion(turn)).elements;
  return finish((px, py, pz) => {
    const x = px - at[0];
    const y = py - at[1];
    const z = pz - at[2];
    const u = Math.abs(x * m[0] + y * m[1] + z * m[2]) - half[0] + round;
    const v = Math.abs(x * m[4] + y * m[5] + z * m[6]) - half[1] + round;
    const w = Math.abs(x * m[8] + y * m[9] + z * m[10]) - half[2] + round;
    const outside = Math.hypot(Math.max(0, u), Math.max(0, v), Math.max(0, w));
    return outside + Math.min(0, Math.max(u, v, w)) - round;
  }, options);
}

interface TrailOptions extends Omit<ClayOptions, "bone"> {
  path: readonly Vec3[];
  radius: readonly number[];
  flat?: readonly [number, Vec3];
  /** One for each stretch between two points, or one for all. */
  bone?: string | readonly string[];
}

/** A bent, tapering limb through many points: tails, horns, trunks. */
export const trail = ({ path, radius, bone = "", ...options }: TrailOptions): Lump[] =>
  path.slice(1).map((to, i) =>
    limb({
      ...options,
      from: path[i],
      to,
      radius: [radius[i] ?? 0.02, radius[i + 1] ?? 0.02],
      bone: typeof bone === "string" ? bone : (bone[i] ?? bone.at(-1) ?? ""),
      blend: i === 0 ? (options.blend ?? 0.02) : 0.005,
    }),
  );

/** The same for both sides: 1 is the left (+x), -1 the right. */
export const pair = (make: (side: 1 | -1, suffix: "_L" | "_R") => Lump | Lump[]): Lump[] =>
  [make(1, "_L"), make(-1, "_R")].flat();

/** The distance to the surface of all clay so far after one more lump. */
export function addLump(all: number, own: number, blend: number, carve: boolean): number {
  if (carve) {
    const h = Math.max(0, blend - Math.abs(all + own)) / blend;
    return Math.max(all, -own) + h * h * blend * 0.25;
  }
  const h = Math.max(0, blend - Math.abs(all - own)) / blend;
  return Math.min(all, own) - h * h * blend * 0.25;
}

/** The distance to the surface of all lumps together, in the order they were put on. */
export function clayDistance(lumps: readonly Lump[], x: number, y: number, z: number): number {
  let all = 1e3;
  for (const { distance, blend, carve } of lumps) all = addLump(all, distance(x, y, z), blend, carve);
  return all;
}

/** The lumps that shape the surface within a ball; the others are too far away to matter there. */
export function lumpsNear(lumps: readonly Lump[], [x, y, z]: Vec3, radius: number): Lump[] {
  const distances = lumps.map(({ distance }) => distance(x, y, z));
  let nearest = 1e3;
  for (let i = 0; i < lumps.length; i++) if (!lumps[i].carve) nearest = Math.min(nearest, distances[i]);
  return lumps.filter(({ blend }, i) => distances[i] < Math.max(0, nearest) * 1.1 + radius * 2.2 + blend);
}

/** Which way the surface looks at a place; `reach` smooths small dents away. */
export function clayNormal(lumps: readonly Lump[], at: Vec3, reach = 0.008): Vec3 {
  const [x, y, z] = at;
  const dx = clayDistance(lumps, x + reach, y, z) - clayDistance(lumps, x - reach, y, z);
  const dy = clayDistance(lumps, x, y + reach, z) - clayDistance(lumps, x, y - reach, z);
  const dz = clayDistance(lumps, x, y, z + reach) - clayDistance(lumps, x, y, z - reach);
  const size = Math.hypot(dx, dy, dz) || 1;
  return [dx / size, dy / size, dz / size];
}
