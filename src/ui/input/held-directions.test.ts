// @vitest-environment happy-dom
import { expect, it } from "vitest";
import { pick, seededRandom } from "../../core/random";
import { PlayerController } from "../../world/player/controller";
import { HeldDirections } from "./held-directions";

// biome-ignore format: a tilt a line
const tilts = [
  [0,    0,    []],
  [0.25, 0,    []],
  [0.2,  -1,   ["KeyW"]],
  [0.7,  -0.7, ["KeyD", "KeyW"]],
  [-0.3, 0.3,  ["KeyA", "KeyS"]],
  [-1,   0,    ["KeyA"]],
] as const;

it("holds exactly the stick's keys, whatever happens to the page, the town or a second stick", () => {
  let keys = new Set<string>();
  const newTown = (): void => {
    keys = new Set();
    PlayerController.current = { keys } as PlayerController;
  };
  addEventListener("keydown", ({ code }) => keys.add(code));
  addEventListener("keyup", ({ code }) => keys.delete(code));
  addEventListener("blur", () => keys.clear());
  const [stick, other] = [new HeldDirections(), new HeldDirections()];
  const upsets = [
    newTown,
    () => dispatchEvent(new Event("blur")),
    () => stick.release(),
    () => {
      other.push(0.7, -0.7, 0.25);
      other.release();
    },
  ];
  const random = seededRandom(7);
  newTown();
  for (let round = 0; round < 500; round++) {
    const [x, y, wanted] = pick(tilts, random);
    stick.push(x, y, 0.25);
    pick(upsets, random)();
    for (let frame = 0; frame < 2; frame++) stick.push(x, y, 0.25);
    expect([...keys].sort()).toEqual(wanted);
    expect(PlayerController.stick !== null).toBe(wanted.length > 0);
  }
});
