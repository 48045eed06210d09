// Lists of points written as text, one comma between two of them: "0.2 0, 0.3 1.5" reads better than brackets.
import type { Vec3 } from "../kit/mesh";

const read = (text: string, size: number): number[][] =>
  text.split(",").map((part) => {
    const values = part.trim().split(/\s+/).map(Number);
    if (values.length !== size || values.some(Number.isNaN)) throw new Error(`"${part}" is no point`);
    return values;
  });

export const pairs = (text: string) => read(text, 2) as unknown as readonly (readonly [number, number])[];
export const triples = (text: string) => read(text, 3) as unknown as readonly Vec3[];
