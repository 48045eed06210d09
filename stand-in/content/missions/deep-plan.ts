// Where everything is in Deep Patrol, for its map and its scripts. Points are in content space.
export const seaFloor = 22;
export const pathMarkers = 16;
const pathRadius = 38;
/** Metres from one marker to the next. */
export const pathLeg = (2 * Math.PI * pathRadius) / pathMarkers;

/** The path is a loop that rises and dips twice. `way` counts markers. */
export function pathPoint(way: number): [x: number, y: number, z: number] {
  const angle = (2 * Math.PI * way) / pathMarkers;
  return [
    pathRadius * Math.sin(angle),
    seaFloor + 4 + 2 * Math.sin(2 * angle),
    -pathRadius * Math.cos(angle),
  ];
}

/** Where each begins, its metres a second, and its type: one of a higher type takes more tridents and is worth more. */
// biome-ignore format: one march a line
export const marches = [
  { from: 2,  speed: 2.5, type: 0 },
  { from: 5,  speed: 2.5, type: 0 },
  { from: 8,  speed: 3,   type: 1 },
  { from: 11, speed: 3.5, type: 2 },
] as const;

/** The racks of tridents stand on the path. */
export const racks = [1, 6.5, 12].map((way) => pathPoint(way));
export const fullQuiver = 12;
