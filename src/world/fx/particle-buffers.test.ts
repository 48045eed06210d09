import { Box3, type Mesh } from "three";
import { expect, it } from "vitest";
import { Cards } from "./cards";
import { freeSpareBuffers } from "./particle-buffers";
import { Rings } from "./rings";
import { Sparks } from "./sparks";
import { Spiral } from "./spiral";
import { drawnBelow, TrialWorld } from "./test-kit";

const world = new TrialWorld();
const { material } = world;
const emitter = { emit: true, enabled: true, minEmission: 100, maxEmission: 100 };

const framedSparks = () =>
  new Sparks(world.node(), { emitter, renderer: { uvTiles: [4, 4] } }, material, world);
const cards = () => new Cards(world.node(), { Emission: 20, endWidth: 1, endHeight: 1 }, material);
const spiral = () => new Spiral(world.node(), { vortexCount: 3, length: 99, endRadius: 1 }, material, world);
const rings = () => new Rings(world.node(), { Emission: 2, ringTri: 16, endRadius: 1 }, material);

it.each([
  ["squares", framedSparks, cards],
  ["strips", spiral, rings],
])("draws %s in a used buffer as in a new one, whatever its last user does", (_kind, makeOther, make) => {
  const draw = (part: ReturnType<typeof make | typeof makeOther>) => {
    world.pass(part, 0.3, 15);
    const { geometry } = part.node.children[0] as Mesh;
    const picture = () => [drawnBelow(part.node), geometry.index?.array.slice(0, geometry.drawRange.count)];
    return { geometry, picture };
  };
  freeSpareBuffers();
  const expected = draw(make()).picture();
  freeSpareBuffers();
  const other = makeOther();
  const used = draw(other).geometry;
  other.dispose();
  const { geometry, picture } = draw(make());
  expect(geometry).toBe(used);
  // Parts that have ended by themselves are switched off and disposed again.
  if (other instanceof Sparks) other.forget();
  other.dispose();
  expect(draw(makeOther()).geometry).not.toBe(used);
  expect(picture()).toEqual(expected);
});

it("leaves what others wrote into a buffer out of a body's box, and out of its copies", () => {
  freeSpareBuffers();
  const far = new Cards(world.node(), { Emission: 16, Life: 9, startHeight: 500, endHeight: 500 }, material);
  world.pass(far, 0.1);
  far.dispose();
  const near = new Cards(world.node(), { Emission: 1, Life: 9, startHeight: 1, endHeight: 1 }, material);
  world.pass(near, 0.1);
  for (const precise of [true, false])
    expect(new Box3().setFromObject(near.node, precise).max.y).toBeLessThan(2);
  expect(drawnBelow(near.node).points).toHaveLength(4);
  expect(drawnBelow(near.node.clone()).points).toEqual([]);
});
