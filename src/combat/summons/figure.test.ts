import { Mesh, MeshLambertMaterial, Vector3 } from "three";
import { expect, it } from "vitest";
import { usualPillar } from "../relay/summons";
import { Figure } from "./figure";

const player = new Vector3(0, 0, 0);
const eye = new Vector3(0, 3, -6);

it.each([
  ["between the camera and the player", [0, 0, -3], 4, 0.25],
  ["right beside him, and wide", [1, 0, -1], 4, 0.25],
  ["ahead of him", [0, 0, 2], 4, 1],
  ["so large that he stands in it", [0, 0, 1], 8, 0.25],
  ["to the side", [4, 0, -3], 4, 1],
  ["too low to hide him", [0, 0, -3], 1, 1],
] as const)("turns pale in the player's view, and back again: %s", (_where, place, height, shown) => {
  const material = new MeshLambertMaterial();
  const root = new Mesh(undefined, material);
  const figure = new Figure({ kind: "pillar", colour: usualPillar }, { root, height });
  root.position.fromArray(place);
  for (let i = 0; i < 10; i += 1) figure.clearView(eye, player, 0.1);
  expect(figure.alpha).toBe(1);
  const own = root.material as MeshLambertMaterial;
  expect(own.opacity).toBeCloseTo(shown);
  root.position.set(0, 0, 9);
  for (let i = 0; i < 10; i += 1) figure.clearView(eye, player, 0.1);
  expect(own.opacity).toBe(1);
});
