import { AdditiveBlending, CustomBlending, type Material, MeshLambertMaterial, NormalBlending } from "three";
import { expect, it } from "vitest";
import { effectMaterial } from "./materials";
import type { MaterialSpec } from "./types";

const look = (spec: MaterialSpec): Material & { color: { r: number } } =>
  effectMaterial("/assets", spec) as Material & { color: { r: number } };

it.each<[string | undefined, number, number, number]>([
  // Shader, blending, brightness and opacity of a tint of 0.8 with an alpha of 0.3.
  [undefined, AdditiveBlending, 2.812, 0.6],
  ["Particle Add", AdditiveBlending, 2.812, 0.6],
  ["AdditiveOffset", AdditiveBlending, 2.812, 0.6],
  ["Particle AddSmooth", CustomBlending, 1, 1],
  ["Particle Alpha Blend", NormalBlending, 2.812, 0.6],
  ["AlphaOffset", NormalBlending, 2.812, 0.6],
  ["AdditiveSaturate", NormalBlending, 2.812, 0.3],
  ["Particle Premultiply", CustomBlending, 1, 1],
  ["Particle MultiplyDouble", CustomBlending, 1, 1],
  ["Ground Multiply", CustomBlending, 1, 1],
  ["Phoenix", NormalBlending, 0.604, 0.9],
])("makes %s a material of blending %i", (shader, blending, red, opacity) => {
  const tint = [0.8, 0, 0, 0.3] as const;
  const made = look({ shader, tint, color: [0.25, 0, 0, 0.9], emission: [0.2, 0, 0, 0] });
  expect([made.blending, made.opacity, made.depthWrite, made.transparent]).toEqual([
    blending,
    opacity,
    false,
    true,
  ]);
  expect(made.color.r).toBeCloseTo(red, 2);
  expect(made.polygonOffset).toBe(/Offset/.test(shader ?? ""));
});

it("lets the sun light solid things, and never draws what is invisible", () => {
  const solid = look({ shader: "Normal-Diffuse", color: [0.5, 0, 0, 1] });
  expect([solid instanceof MeshLambertMaterial, solid.color.r, solid.transparent]).toEqual([
    true,
    0.5,
    false,
  ]);
  expect(look({ shader: "Opaque Multiply" }).blending).toBe(CustomBlending);
  expect(look({ shader: "Invisible" }).visible).toBe(false);
});

it("is white at full strength when nothing is said, and never more than full", () => {
  const [plain, strong] = [look({}), look({ tint: [0.5, 0.5, 0.5, 0.6] })];
  expect([plain.color.r, plain.opacity, strong.opacity]).toEqual([1, 1, 1]);
});
