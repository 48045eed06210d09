// Where the airship flies, and for how much.

export interface Camp {
  readonly town: number;
  readonly fare: number;
  /** Pixels of the world map. */
  readonly x: number;
  readonly y: number;
  readonly ticket: string | null;
}

// biome-ignore format: a camp a line
export const airshipCamps: readonly Camp[] = [
  { town: 56, fare: 0,   x: 371, y: 742, ticket: null },
  { town: 32, fare: 10,  x: 357, y: 375, ticket: "snowcamp" },
  { town: 33, fare: 20,  x: 663, y: 612, ticket: "crystalbeach" },
  { town: 34, fare: 40,  x: 612, y: 408, ticket: "excavationcamp" },
  { town: 35, fare: 70,  x: 77,  y: 569, ticket: "undergroundcamp" },
  { town: 36, fare: 100, x: 726, y: 274, ticket: "forestcamp" },
];
