// Builders of rounded, soft-edged shapes. Boxes, lathes and slabs stand on y 0; blobs and balls sit round the origin.
import { IcosahedronGeometry, ShapeUtils, Vector2, Vector3 } from "three";
import { type Mesh, meshOf, type Vec3, withNormals } from "./mesh";
import { type Colour, palette } from "./palette";

interface BoxOptions {
  /** Width (x), height (y), depth (z). */
  size: Vec3;
  colour?: Colour;
  /** Width of the rounded edges in metres; 0 gives a plain box of 12 triangles instead of 44. */
  bevel?: number;
  /** Size of the top against the foot, in x and z. */
  taper?: readonly [number, number];
}

/** A box with soft edges: flat sides, and edges that shade from one side to the next. */
export function box({ size, colour = palette.Cream, bevel = 0.05, taper = [1, 1] }: BoxOptions): Mesh {
  const half = [size[0] / 2, size[1] / 2, size[2] / 2] as const;
  const edge = Math.min(bevel, ...half);
  const positions: number[] = [];
  const normals: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  // One vertex for each corner and side: corner (sx, sy, sz), pulled in along the two other axes.
  const index = (corner: readonly number[], axis: number): number => {
    const sign = (k: number) => corner[k] > 0;
    return (Number(sign(0)) + Number(sign(1)) * 2 + Number(sign(2)) * 4) * 3 + axis;
  };
  for (let code = 0; code < 8; code++) {
    const corner = [code & 1 ? 1 : -1, code & 2 ? 1 : -1, code & 4 ? 1 : -1] as const;
    for (let axis = 0; axis < 3; axis++) {
      const at = corner.map((sign, k) => sign * (half[k] - (k === axis ? 0 : edge)));
      const y = at[1] + half[1];
      const up = size[1] > 0 ? y / size[1] : 0;
      positions.push(at[0] * (1 + (taper[0] - 1) * up), y, at[2] * (1 + (taper[1] - 1) * up));
      normals.push(...[0, 1, 2].map((k) => (k === axis ? corner[k] : 0)));
      colours.push(...colour);
    }
  }
  const quad = (a: number, b: number, c: number, d: number, outward: readonly number[]) => {
    const at = (i: number) => new Vector3().fromArray(positions, i * 3);
    const turn = at(b)
      .sub(at(a))
      .cross(at(c).sub(at(a)));
    const other = at(c)
      .sub(at(a))
      .cross(at(d).sub(at(a)));
    if (turn.add(other).dot(new Vector3().fromArray(outward)) >= 0) indices.push(a, b, c, a, c, d);
    else indices.push(a, c, b, a, d, c);
  };
  const signs = [-1, 1] as const;
  for (let axis = 0; axis < 3; axis++) {
    const u = (axis + 1) % 3;
    const v = (axis + 2) % 3;
    const corner = (a: number, su: number, sv: number) => {
      const out = [0, 0, 0];
      out[axis] = a;
      out[u] = su;
      out[v] = sv;
      return out;
    };
    for (const side of signs) {
      const at = (su: number, sv: number) => index(corner(side, su, sv), axis);
      quad(at(-1, -1), at(1, -1), at(1, 1), at(-1, 1), corner(side, 0, 0));
    }
    if (edge === 0) continue;
    for (const su of signs) {
      for (const sv of signs) {
        const at = (side: number, of: number) => index(corner(side, su, sv), of);
        quad(at(-1, u), at(1, u), at(1, v), at(-1, v), corner(0, su, sv));
      }
    }
  }
  if (edge > 0) {
    for (const x of signs) {
      for (const y of signs) {
        for (const z of signs) {
          const [a, b, c] = [0, 1, 2].map((axis) => index([x, y, z], axis)) as [number, number, number];
          indices.push(...(x * y * z > 0 ? [a, b, c] : [a, c, b]));
        }
      }
    }
  }
  return { positions, normals, colours, uvs: [], indices };
}

interface BlobOptions {
  size: Vec3;
  colour?: Colour;
  /** 0 has 20 triangles, 1 has 80, 2 has 180, 3 has 320. */
  detail?: number;
  /** How far the surface swells and dips, as a part of the size; the seed decides where. */
  lumps?: number;
  seed?: number;
  /** Flattens what lies below this part of the half height (0 = a half ball, 1 = a whole one). */
  flat?: number;
}

/** A soft round thing of a given width, height and depth: a bush, a tree top, a stone, a cloud. */
export function blob({
  size,
  colour = palette.Leaf,
  detail = 1,
  lumps = 0,
  seed = 1,
  flat = 1,
}: BlobOptions): Mesh {
  const ball = new IcosahedronGeometry(1, detail).getAttribute("position");
  const positions: number[] = [];
  const indices: number[] = [];
  for (let i = 0; i < ball.count; i++) {
    const [x, y, z] = [ball.getX(i), ball.getY(i), ball.getZ(i)];
    const swell =
      1 +
      lumps *
        (Math.sin(x * 3.1 + seed * 1.7) + Math.sin(y * 3.7 + seed * 2.9) + Math.sin(z * 3.3 + seed * 4.1)) *
        0.5;
    positions.push(
      (x * swell * size[0]) / 2,
      (Math.max(-flat, y) * swell * size[1]) / 2,
      (z * swell * size[2]) / 2,
    );
    indices.push(i);
  }
  return meshOf(positions, indices, colour, 60);
}

interface LatheOptions {
  /** Radius and height, from the foot up; a radius of 0 closes the shape. */
  profile: readonly (readonly [number, number])[];
  colour?: Colour;
  sides?: number;
  crease?: number;
}

/** A profile turned about the y axis: posts, pots, roofs, bells. */
export function lathe({ profile, colour = palette.Bark, sides = 10, crease = 50 }: LatheOptions): Mesh {
  const rings = profile.map(([radius, y]) =>
    Array.from({ length: sides }, (_, i): Vec3 => {
      const angle = (i / sides) * Math.PI * 2;
      return [Math.sin(angle) * radius, y, Math.cos(angle) * radius];
    }),
  );
  return meshOf(...skin(rings, false), colour, crease);
}

interface TubeOptions {
  path: readonly Vec3[];
  /** One radius, or one for each point of the path. */
  radius: number | readonly number[];
  colour?: Colour;
  sides?: number;
  /** Half-round ends instead of flat ones. */
  round?: boolean;
}

/** A tube along a path: branches, ropes, handles, arches. */
export function tube({ path, radius, colour = palette.Bark, sides = 6, round = true }: TubeOptions): Mesh {
  const circle = Array.from({ length: sides }, (_, i): readonly [number, number] => {
    const angle = (i / sides) * Math.PI * 2;
    return [Math.cos(angle), Math.sin(angle)];
  });
  return sweep({ path, outline: circle, scale: radius, colour, crease: 60, round });
}

interface SweepOptions {
  path: readonly Vec3[];
  /** The cut across the path, counter-clockwise: first number to the side, second up. */
  outline: readonly (readonly [number, number])[];
  /** Size of the cut, one for all or one for each point of the path. */
  scale?: number | readonly number[];
  colour?: Colour;
  crease?: number;
  round?: boolean;
}

/** A cut of any outline drawn along a path: gutters, kerbs, banners, ribs. */
function sweep({
  path,
  outline,
  scale = 1,
  colour = palette.Bark,
  crease = 40,
  round = false,
}: SweepOptions): Mesh {
  const points = path.map((at) => new Vector3(...at));
  const sizes = points.map((_, i) => (typeof scale === "number" ? scale : (scale[i] ?? 1)));
  const tangent = (i: number) => {
    const next = points[Math.min(points.length - 1, i + 1)];
    const last = points[Math.max(0, i - 1)];
    return next.clone().sub(last).normalize();
  };
  const first = tangent(0);
  const side = new Vector3(0, 1, 0).cross(first);
  if (side.lengthSq() < 1e-4) side.set(1, 0, 0);
  side.normalize();
  const rings: Vec3[][] = [];
  const ring = (centre: Vector3, along: Vector3, size: number) => {
    // The frame is carried along the path, so that the cut never twists.
    side.addScaledVector(along, -side.dot(along)).normalize();
    const up = along.clone().cross(side);
    rings.push(
      outline.map(([u, v]) => {
        const at = centre
          .clone()
          .addScaledVector(side, u * size)
          .addScaledVector(up, v * size);
        return [at.x, at.y, at.z];
      }),
    );
  };
  points.forEach((point, i) => {
    const along = tangent(i);
    const size = sizes[i];
    if (round && i === 0) ring(point.clone().addScaledVector(along, -0.6 * size), along, size * 0.6);
    ring(point, along, size);
    if (round && i === points.length - 1)
      ring(point.clone().addScaledVector(along, 0.6 * size), along, size * 0.6);
  });
  return meshOf(...skin(rings, true), colour, crease);
}

/** Rings of equal length joined to a closed skin; ends of some width are capped. */
function skin(rings: readonly (readonly Vec3[])[], capped: boolean): [number[], number[]] {
  const sides = rings[0].length;
  const positions = rings.flat(2);
  const indices: number[] = [];
  for (let ring = 0; ring + 1 < rings.length; ring++) {
    for (let i = 0; i < sides; i++) {
      const a = ring * sides + i;
      const b = ring * sides + ((i + 1) % sides);
      indices.push(a, b, b + sides, a, b + sides, a + sides);
    }
  }
  const fan = (start: number, turned: boolean) => {
    for (let i = 1; i + 1 < sides; i++) {
      indices.push(start, start + (turned ? i + 1 : i), start + (turned ? i : i + 1));
    }
  };
  if (capped) {
    fan(0, true);
    fan((rings.length - 1) * sides, false);
  }
  return [positions, indices];
}

interface SlabOptions {
  /** Corners of the front seen from +z, counter-clockwise, in metres. */
  outline: readonly (readonly [number, number])[];
  depth: number;
  colour?: Colour;
  /** Width of the slanted rim of the front and back. */
  bevel?: number;
  crease?: number;
}

/** A flat shape with thickness, standing in the x-y plane: signs, gables, shutters, stars. Its middle lies on z 0. */
export function slab({ outline, depth, colour = palette.Bark, bevel = 0, crease = 40 }: SlabOptions): Mesh {
  const inner = bevel > 0 ? inset(outline, bevel) : outline;
  const half = depth / 2;
  const layer = (points: readonly (readonly [number, number])[], z: number) =>
    points.map(([x, y]): Vec3 => [x, y, z]);
  const rings =
    bevel > 0
      ? [layer(inner, -half), layer(outline, -half + bevel), layer(outline, half - bevel), layer(inner, half)]
      : [layer(outline, -half), layer(outline, half)];
  const [positions, indices] = skin(rings, false);
  const front = (rings.length - 1) * outline.length;
  for (const [a, b, c] of ShapeUtils.triangulateShape(
    inner.map(([x, y]) => new Vector2(x, y)),
    [],
  )) {
    indices.push(front + a, front + b, front + c, a, c, b);
  }
  return meshOf(positions, indices, colour, crease);
}

/** The outline moved inward by a distance. */
function inset(outline: readonly (readonly [number, number])[], by: number): (readonly [number, number])[] {
  const at = (i: number) => new Vector2(...outline[(i + outline.length) % outline.length]);
  return outline.map((_, i) => {
    const before = at(i)
      .sub(at(i - 1))
      .normalize();
    const after = at(i + 1)
      .sub(at(i))
      .normalize();
    const inward = new Vector2(-before.y - after.y, before.x + after.x).normalize();
    const reach = by / Math.max(0.35, inward.dot(new Vector2(-after.y, after.x)));
    const point = at(i).addScaledVector(inward, reach);
    return [point.x, point.y];
  });
}

interface GroundOptions {
  /** Corners in metres: from x, from z, to x, to z. */
  area: readonly [number, number, number, number];
  step: number;
  height: (x: number, z: number) => number;
  colour: (x: number, z: number, y: number) => Colour;
  /** Leaves out a square by its middle, for pits and ponds with ground of their own. */
  without?: (x: number, z: number) => boolean;
}

/** A landscape from a height function, sampled on a grid. */
export function ground({ area, step, height, colour, without }: GroundOptions): Mesh {
  const [x0, z0, x1, z1] = area;
  const across = Math.round((x1 - x0) / step);
  const deep = Math.round((z1 - z0) / step);
  const positions: number[] = [];
  const colours: number[] = [];
  const indices: number[] = [];
  for (let j = 0; j <= deep; j++) {
    for (let i = 0; i <= across; i++) {
      const x = x0 + i * step;
      const z = z0 + j * step;
      const y = height(x, z);
      positions.push(x, y, z);
      colours.push(...colour(x, z, y));
      if (i === across || j === deep || without?.(x + step / 2, z + step / 2)) continue;
      const a = j * (across + 1) + i;
      const c = a + across + 1;
      // The diagonal changes from square to square, so that slopes show no grain.
      if ((i + j) % 2 === 0) indices.push(a, c, c + 1, a, c + 1, a + 1);
      else indices.push(a, c, a + 1, a + 1, c, c + 1);
    }
  }
  return withNormals({ positions, normals: positions, colours, uvs: [], indices }, 60);
}
