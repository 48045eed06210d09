import { Scene, Vector3 } from "three";
import { expect, it } from "vitest";
import type { ItemContext } from "./item-world";
import { playSpecialItem } from "./play-special";

/** Plays an item for 70 seconds on level ground, with one foe and the own player in reach of everything. */
function play(id: number, mine: boolean, more: Partial<ItemContext> = {}) {
  const done: unknown[][] = [];
  const frames = new Set<(dt: number) => void>();
  const timers = new Map<() => void, number>();
  const foe = { pos: new Vector3(2, 0, 0), maxHp: 1234 };
  const me = { pos: new Vector3(), me: true, layer: 9 };
  const scene = new Scene();
  let frame = 0;
  const ctx: ItemContext = {
    scene,
    mission: true,
    code: 967,
    rangeMod: 1,
    stats: {},
    user: { me: mine, actor: 1, ally: true },
    fx() {},
    body: async () => null,
    onFrame(fn) {
      frames.add(fn);
      return () => frames.delete(fn);
    },
    later: (seconds, fn) => timers.set(fn, frame + seconds * 10),
    now: () => frame / 10,
    gone: () => false,
    alive: () => true,
    foes: () => [foe],
    ours: () => [me],
    players: () => [me],
    hit: (_, damage, ko, push) => done.push([damage, ko, push?.x]),
    status: (_, status) => done.push([...status]),
    give: (_, payload) => done.push(Object.keys(payload)),
    message: (...told) => done.push(told),
    ray: (from, way, far) => (from.y + way.y * far <= 0 ? from.clone().setY(0) : null),
    touch: () => null,
    ...more,
  };
  playSpecialItem(ctx, id, new Vector3(), new Vector3(0, 5, 0), mine);
  for (frame = 1; frame <= 700; frame++) {
    for (const fn of frames) fn(0.1);
    for (const [fn, due] of timers) if (due <= frame && timers.delete(fn)) fn();
  }
  expect([frames.size, timers.size, scene.children.length]).toEqual([0, 0, 0]);
  return done;
}

// biome-ignore format: an item a line
it.each([
  [82,  [[5, 5, undefined]]],
  [85,  [["buff"]]],
  [91,  [[120, 0, 8]]],
  [96,  [[100, 0, 2], ["frost", 4, 3]]],
  [103, Array.from({ length: 30 }, () => [[24, 0, undefined], ["redFlag", 1, 3]]).flat()],
  [111, [["eraseBoost"]]],
  [131, [["afflict"], ["onWaterBallHit", 9]]],
  [141, []],
])("lets item %i act on its user's page alone, and leaves nothing behind", (id, done) => {
  expect(play(id, true)).toEqual(done);
  expect(play(id, false)).toEqual([]);
});

it("lets every page take an ally's area drug, but not an enemy's", () => {
  expect(play(201, false)).toEqual([["heal"]]);
  expect(play(201, false, { user: { me: false, actor: 2, ally: false } })).toEqual([]);
});
