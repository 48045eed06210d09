// Where the airship flies, and for how much.

export interface Camp {
  readonly town: number;
  readonly fare: number;
  readonly name: string;
  /** Pixels of the world map. */
  readonly x: number;
  readonly y: number;
  readonly ticket: string | null;
}

// biome-ignore format: a camp a line
export const airshipCamps: readonly Camp[] = [
  { town: 56, fare: 0,   name: "Plain Colosseum",  x: 371, y: 742, ticket: null },
  { town: 32, fare: 10,  name: "Snow Camp",        x: 357, y: 375, ticket: "snowcamp" },
  { town: 33, fare: 20,  name: "Crystal Beach",    x: 663, y: 612, ticket: "crystalbeach" },
  { town: 34, fare: 40,  name: "Excavation Camp",  x: 612, y: 408, ticket: "excavationcamp" },
  { town: 35, fare: 70,  name: "Underground Camp", x: 77,  y: 569, ticket: "undergroundcamp" },
  { town: 36, fare: 100, name: "Forest Camp",      x: 726, y: 274, ticket: "forestcamp" },
];
