// Minigear: a clockwork ball with one eye, carried by its own propeller.
import { ball, limb, pair, ring } from "../kit/clay";
import { swing } from "../kit/keyframes";
import { palette } from "../kit/palette";
import type { Pet } from "./pet";

/**
 * Builds a floating clockwork ball with a toothed belt, one eye, two arms and a propeller, and
 * uses one pose for both clips. The propeller's shaft and blades belong to Rotor, so they spin
 * while the shell only sways. At the end of the clip at * 720 has made exactly two turns, so the
 * loop closes without a jump; another speed needs a multiple of 360.
 */
const still: Pet["root"] = [
  1.2,
  (at) => ({
    Body: { turn: [swing(at) * 3, swing(at, 1, 0.2) * 10, 0], move: [0, swing(at, 2) * 0.01, 0] },
    Rotor: { turn: [0, at * 720, 0] },
    ArmL: { turn: [swing(at, 1, -0.1) * 14, 0, 8] },
    ArmR: { turn: [-swing(at, 1, -0.1) * 14, 0, -8] },
  }),
];

/**
 * The eye is layered: a Cream lump, an Ink mark limited to Cream, then a Snow glint limited to
 * Ink. No lump is painted Ink, so the glint needs the pupil before it.
 */
export const minigear: Pet = {
  face: [0, 0.27, 0.26],
  joints: [
    { name: "Body", parent: "", at: [0, 0.24, 0] },
    { name: "Rotor", parent: "Body", at: [0, 0.46, 0] },
    { name: "ArmL", parent: "Body", at: [0.14, 0.23, 0] },
    { name: "ArmR", parent: "Body", at: [-0.14, 0.23, 0] },
  ],
  lumps: [
    ball({ at: [0, 0.24, 0], radius: [0.148, 0.14, 0.14], paint: "shell", bone: "Body" }),
    ring({
      at: [0, 0.235, 0],
      radius: 0.145,
      thick: [0.016, 0.024],
      paint: "trim",
      bone: "Body",
      blend: 0.004,
    }),
    // The teeth of the gear that it is.
    ...Array.from({ length: 8 }, (_, i) => {
      // The half step sets the teeth at 22.5, 67.5 degrees and so on, leaving a gap straight ahead
      // under the eye.
      const angle = ((i + 0.5) * Math.PI) / 4;
      // Angle 0 points to +z. The first tooth lands near x 0.064, z 0.155, at the belt's own
      // height.
      return ball({
        at: [Math.sin(angle) * 0.168, 0.235, Math.cos(angle) * 0.168],
        radius: [0.026, 0.024, 0.026],
        paint: "trim",
        bone: "Body",
        blend: 0.006,
      });
    }),
    ball({
      at: [0, 0.285, 0.118],
      radius: [0.066, 0.066, 0.03],
      turn: [-18, 0, 0],
      paint: "Cream",
      bone: "Body",
      blend: 0.004,
    }),
    limb({ from: [0, 0.37, 0], to: [0, 0.45, 0], radius: 0.018, paint: "trim", bone: "Rotor", blend: 0.01 }),
    ...pair((side, end) => [
      limb({
        from: [side * 0.02, 0.46, 0],
        to: [side * 0.17, 0.465, 0],
        radius: [0.02, 0.04],
        flat: [0.4, [0, 1, 0.35 * side]],
        paint: "blade",
        bone: "Rotor",
        blend: 0.01,
      }),
      limb({
        from: [side * 0.15, 0.2, 0],
        to: [side * 0.19, 0.1, 0.02],
        radius: 0.016,
        paint: "trim",
        bone: `Arm${end.slice(1)}`,
        blend: 0.006,
      }),
      ball({
        at: [side * 0.195, 0.085, 0.022],
        radius: 0.032,
        paint: "blade",
        bone: `Arm${end.slice(1)}`,
        blend: 0.005,
      }),
    ]),
  ],
  marks: [
    { on: ["Cream"], shape: ball({ at: [0, 0.288, 0.15], radius: [0.036, 0.042, 0.05], paint: "Ink" }) },
    { on: ["Ink"], shape: ball({ at: [0.014, 0.306, 0.15], radius: [0.012, 0.012, 0.05], paint: "Snow" }) },
  ],
  coats: {
    minigear: { shell: palette.Honey, trim: palette.Bark, blade: palette.Brick },
    minigear2: { shell: palette.Water, trim: palette.Night, blade: palette.Honey },
  },
  root: still,
  run: still,
};
