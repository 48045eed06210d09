// The limits that keep the game quick on every machine. A recipe that breaks one fails and says by how much.
import { type Mesh, triangleCount } from "./mesh";

export function withinSize(name: string, file: Uint8Array, kilobytes: number): Uint8Array {
  if (file.length > kilobytes * 1024)
    throw new Error(`${name} has ${Math.ceil(file.length / 1024)} kB, ${kilobytes} are allowed`);
  return file;
}

export function withinTriangles(name: string, mesh: Mesh, triangles: number): Mesh {
  const count = triangleCount(mesh);
  if (count > triangles) throw new Error(`${name} has ${count} triangles, ${triangles} are allowed`);
  return mesh;
}
