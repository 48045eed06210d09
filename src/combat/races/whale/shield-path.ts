// The loop that the whale's thrown shield flies in one second.

export const flyingShieldHeight = 1.36;

// biome-ignore format: a table
export const flyingShieldPath: readonly (readonly [time: number, right: number, ahead: number])[] = [
  [0,     -0.76, 0.91],  [0.067, -1.61, 1.46],  [0.133, -2.57, 2.59],  [0.2,   -3.31, 4.47],
  [0.267, -3.52, 6.7],   [0.333, -3,    8.9],   [0.4,   -1.93, 10.71], [0.467, -0.54, 11.81],
  [0.533,  0.94, 11.85], [0.6,    2.27, 10.75], [0.667,  3.23, 8.91],  [0.733,  3.57, 6.7],
  [0.8,    3.08, 4.47],  [0.867,  1.93, 2.59],  [0.933,  0.52, 1.46],  [1,     -0.76, 0.91],
];
