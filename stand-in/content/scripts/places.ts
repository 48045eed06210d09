// Where things stand in the story missions, for their maps and their scripts alike: x to the east, z to the north.

export const millYard = {
  start: [0, -18],
  miller: [3.6, -11],
  gate: [0, 17],
  door: [0, 20.6],
  wheel: [9.4, 20.6],
  pebblits: [
    [-6, 8],
    [0, 11],
    [6, 7],
  ],
} as const;

export const millHouse = {
  start: [0, -14],
  backDoor: [0, -22],
  threshold: [0, -6],
  miller: [3.6, -11],
  plate: [-7, -11],
  guest: [-10.4, -8.6],
  portrait: [-10.6, -12.6],
  lever: [4.6, 6.4],
  gate: [0, 8],
  stone: [11, -9],
  dancer: [7.6, -6],
  lamps: [-5, 6.8],
} as const;

export const caveMouth = { start: [0, -18], firefly: [2.8, -13], tunnel: [0, 26] } as const;

export const kingsHall = {
  start: [0, -23],
  altar: [-6, -18],
  lever: [5, 3],
  gate: [0, 5],
  pool: [15, -13],
  king: [0, 21],
} as const;

/** AUTO drives the Mupos to where this pen stands: `combat/auto/errands`. */
export const pasture = { ground: 50, pen: [-23, -19], penRadius: 12, start: [14, 12] } as const;
