// Finds the surface of a clay model as a fine, even net of triangles.
import { clayDistance, type Lump, lumpsNear } from "./clay";
import type { Vec3 } from "./mesh";

export interface Net {
  positions: number[];
  indices: number[];
}

/** The net within a box; `step` is the size of its squares in metres. */
export function claySurface(lumps: readonly Lump[], low: Vec3, high: Vec3, step: number): Net {
  const size = [0, 1, 2].map((axis) => Math.ceil((high[axis] - low[axis]) / step / 4) * 4 + 1);
  const [nx, ny, nz] = size;
  const field = sample(lumps, low, [nx, ny, nz], step);
  const vertexOf = new Int32Array(nx * ny * nz).fill(-1);
  const positions: number[] = [];
  const indices: number[] = [];
  const strides = [1, nx, nx * ny] as const;

  // One vertex in each cell that the surface passes, at the mean of its crossings with the cell's edges.
  for (let k = 0; k < nz - 1; k++) {
    for (let j = 0; j < ny - 1; j++) {
      for (let i = 0; i < nx - 1; i++) {
        const cell = i + j * nx + k * nx * ny;
        if (!isCrossed(field, cell, strides)) continue;
        let count = 0;
        let x = 0;
        let y = 0;
        let z = 0;
        for (let axis = 0; axis < 3; axis++) {
          const u = (axis + 1) % 3;
          const v = (axis + 2) % 3;
          for (let corner = 0; corner < 4; corner++) {
            const du = corner & 1;
            const dv = corner >> 1;
            const from = cell + du * strides[u] + dv * strides[v];
            const a = field[from];
            const b = field[from + strides[axis]];
            if (a < 0 === b < 0) continue;
            const at = [0, 0, 0];
            at[axis] = a / (a - b);
            at[u] = du;
            at[v] = dv;
            x += at[0];
            y += at[1];
            z += at[2];
            count++;
          }
        }
        if (count === 0) continue;
        vertexOf[cell] = positions.length / 3;
        positions.push(
          low[0] + (i + x / count) * step,
          low[1] + (j + y / count) * step,
          low[2] + (k + z / count) * step,
        );
      }
    }
  }

  // One square round each edge of the grid that the surface crosses.
  for (let k = 1; k < nz - 1; k++) {
    for (let j = 1; j < ny - 1; j++) {
      for (let i = 1; i < nx - 1; i++) {
        const cell = i + j * nx + k * nx * ny;
        const a = field[cell] < 0;
        for (let axis = 0; axis < 3; axis++) {
          if (a === field[cell + strides[axis]] < 0) continue;
          const u = strides[(axis + 1) % 3];
          const v = strides[(axis + 2) % 3];
          const [p, q, r, s] = [cell, cell - u, cell - u - v, cell - v].map((c) => vertexOf[c]);
          if (a) indices.push(p, q, r, p, r, s);
          else indices.push(p, r, q, p, s, r);
        }
      }
    }
  }
  return { positions, indices };
}

/** Whether the corners of a cell lie on both sides of the surface. */
function isCrossed(field: Float32Array, cell: number, [x, y, z]: readonly [number, number, number]): boolean {
  const inside = field[cell] < 0;
  return (
    inside !== field[cell + x] < 0 ||
    inside !== field[cell + y] < 0 ||
    inside !== field[cell + z] < 0 ||
    inside !== field[cell + x + y] < 0 ||
    inside !== field[cell + x + z] < 0 ||
    inside !== field[cell + y + z] < 0 ||
    inside !== field[cell + x + y + z] < 0
  );
}

/**
 * Distances on the grid, exact only near the surface: elsewhere the sign is all that matters. Works in blocks of
 * 4 x 4 x 4 points, each with only the lumps that can reach it.
 */
function sample(lumps: readonly Lump[], low: Vec3, [nx, ny, nz]: Vec3, step: number): Float32Array {
  const field = new Float32Array(nx * ny * nz);
  const radius = step * 1.5 * Math.sqrt(3);
  for (let k = 0; k < nz; k += 4) {
    for (let j = 0; j < ny; j += 4) {
      for (let i = 0; i < nx; i += 4) {
        const at: Vec3 = [low[0] + (i + 1.5) * step, low[1] + (j + 1.5) * step, low[2] + (k + 1.5) * step];
        const near = lumpsNear(lumps, at, radius);
        const rough = clayDistance(near, ...at);
        const exact = Math.abs(rough) < radius * 1.4 + step;
        for (let c = k; c < Math.min(nz, k + 4); c++) {
          for (let b = j; b < Math.min(ny, j + 4); b++) {
            for (let a = i; a < Math.min(nx, i + 4); a++) {
              field[a + b * nx + c * nx * ny] = exact
                ? clayDistance(near, low[0] + a * step, low[1] + b * step, low[2] + c * step)
                : rough;
            }
          }
        }
      }
    }
  }
  return field;
}
