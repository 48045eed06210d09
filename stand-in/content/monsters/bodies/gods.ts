// Two gods in bodies of their own element: one burns, the other floats on a cloud.
import { ball, limb, pair, ring } from "../../kit/clay";
import { colour, palette } from "../../kit/palette";
import { type Body, face, feet, patch, skeleton } from "../body";

// biome-ignore format: one lump a line
export const fireGod: Body = {
  joints: skeleton(["Head", "Body", [0, 0.5, 0]], ["Top", "Head", [0, 0.78, -0.02]], ["Tail", "Body", [0, 0.3, -0.16]], ["Arm_", "Body", [0.24, 0.46, 0]], ["Foot_", "Body", [0.1, 0.17, 0]]),
  face: [0.66, 0.6],
  portrait: [0.74, 0.95],
  triangles: 700,
  colours: { skin: colour("#8E3B36"), dark: colour("#54303F"), flame: colour("#F0623A"), light: palette.Honey },
  lumps: [
    limb({ from: [0, 0.24, 0], to: [0, 0.42, 0], radius: [0.14, 0.22], paint: "skin", bone: "Body" }),
    ball({ at: [0, 0.65, 0.03], radius: [0.2, 0.175, 0.18], paint: "skin", bone: "Head", blend: 0.01 }),
    ball({ at: [0, 0.63, 0.21], radius: 0.028, paint: "dark", bone: "Head", blend: 0.008 }),
    // Hair, beard and shoulders are flames.
    ...[-2, -1, 0, 1, 2].map((i) => limb({ from: [i * 0.065, 0.77 - Math.abs(i) * 0.02, -0.02], to: [i * 0.15, 1.06 - Math.abs(i) * 0.1, -0.1], radius: [0.085, 0.012], paint: i % 2 ? "light" : "flame", bone: "Top", blend: 0.012 })),
    ...[-1, 0, 1].map((i) => limb({ from: [i * 0.07, 0.53, 0.14], to: [i * 0.09, 0.4 + Math.abs(i) * 0.05, 0.25], radius: [0.06, 0.012], paint: i ? "flame" : "light", bone: "Head", blend: 0.01 })),
    ...[0, 1].map((i) => limb({ from: [0, 0.28, -0.14], to: [(i - 0.5) * 0.3, 0.56 - i * 0.08, -0.46], radius: [0.085, 0.012], paint: i ? "light" : "flame", bone: "Tail", blend: 0.01 })),
    ...pair((side, end) => [
      limb({ from: [side * 0.25, 0.47, 0], to: [side * 0.4, 0.72, -0.06], radius: [0.095, 0.012], paint: "flame", bone: `Arm${end}`, blend: 0.012 }),
      limb({ from: [side * 0.25, 0.45, 0], to: [side * 0.4, 0.27, 0.06], radius: [0.075, 0.07], paint: "skin", bone: `Arm${end}`, blend: 0.01 }),
      ball({ at: [side * 0.42, 0.24, 0.07], radius: 0.1, paint: "dark", bone: `Arm${end}`, blend: 0.008 }),
    ]),
    ...feet([0.115, 0.07, 0.04], [0.095, 0.085, 0.13]),
  ],
  marks: [
    ...face({ at: [0.092, 0.68, 0.18], size: 0.042, on: "skin", brows: 22 }),
    patch("light", [0, 0.36, 0.2], [0.045, 0.07], ["skin"]),
    patch("flame", [0.11, 0.27, 0.16], [0.02, 0.06], ["skin"], 30),
  ],
};

// biome-ignore format: one lump a line
export const windGod: Body = {
  joints: skeleton(["Head", "Body", [0, 0.5, 0]], ["Top", "Head", [0, 0.92, 0]], ["Tail", "Body", [0, 0.2, 0]], ["Arm_", "Body", [0.2, 0.46, 0]]),
  face: [0.68, 0.62],
  portrait: [0.72, 0.95],
  triangles: 700,
  voice: "chirp",
  colours: { skin: colour("#DCEBF7"), cloud: palette.Snow, dark: palette.Water, light: palette.Honey },
  lumps: [
    // A whirl instead of feet, and on it a cloud.
    ...[[0.02, 0.05, 0.05], [-0.05, 0.13, 0.085], [0.045, 0.22, 0.13]].map(([x = 0, y = 0, r = 0]) => ball({ at: [x, y, 0], radius: [r * 1.25, r * 0.62, r * 1.25], paint: "dark", bone: "Tail", blend: 0.01 })),
    ...[[0, 0.36, 0.06, 0.19], [0.2, 0.35, 0, 0.14], [-0.2, 0.34, 0.02, 0.15], [0.1, 0.36, -0.16, 0.16], [-0.12, 0.38, -0.15, 0.15]].map(([x = 0, y = 0, z = 0, r = 0]) => ball({ at: [x, y, z], radius: [r, r * 0.82, r], paint: "cloud", bone: "Body", blend: 0.02 })),
    ball({ at: [0, 0.69, 0.02], radius: [0.21, 0.195, 0.185], paint: "skin", bone: "Head", blend: 0.01 }),
    ball({ at: [0, 0.66, 0.205], radius: 0.026, paint: "Rose", bone: "Head", blend: 0.008 }),
    // Beard and hair blow to one side.
    ...[[0.09, 0.54, 0.15, 0.075], [-0.09, 0.54, 0.15, 0.075], [0, 0.5, 0.18, 0.085], [0.1, 0.84, 0.05, 0.1], [-0.07, 0.86, 0.05, 0.1], [0.2, 0.8, -0.04, 0.09]].map(([x = 0, y = 0, z = 0, r = 0]) => ball({ at: [x, y, z], radius: r, paint: "cloud", bone: "Head", blend: 0.012 })),
    limb({ from: [0.22, 0.82, -0.05], to: [0.42, 0.9, -0.12], radius: [0.07, 0.012], paint: "cloud", bone: "Head", blend: 0.02 }),
    ring({ at: [0, 1.03, -0.02], radius: 0.16, thick: 0.024, turn: [-14, 0, 0], paint: "light", bone: "Top", blend: 0.004 }),
    ...pair((side, end) => [
      limb({ from: [side * 0.2, 0.45, 0.02], to: [side * 0.42, 0.5, 0.1], radius: [0.06, 0.075], paint: "skin", bone: `Arm${end}`, blend: 0.01 }),
      ball({ at: [side * 0.34, 0.47, 0.06], radius: [0.07, 0.09, 0.09], paint: "cloud", bone: `Arm${end}`, blend: 0.01 }),
    ]),
  ],
  marks: [
    ...face({ at: [0.095, 0.71, 0.18], size: 0.04, on: "skin", brows: -14 }),
    patch("mouth", [0, 0.59, 0.2], [0.03, 0.024], ["skin"]),
    patch("light", [0, 0.8, 0.17], [0.024, 0.024], ["skin"]),
  ],
};
