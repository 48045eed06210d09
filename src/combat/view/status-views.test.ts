import { BoxGeometry, Group, Mesh, MeshLambertMaterial, Object3D, Texture, Vector3 } from "three";
import { expect, test } from "vitest";
import { randomInt, seededRandom } from "../../core/random";
import type { LiveEffect } from "../../world/fx/types";
import { type BubbleBody, StatusBubbles } from "./bubbles";
import { evalSizeExpr } from "./size-text";
import { readStatusFx } from "./status-table";
import { StatusVisuals } from "./status-visuals";

test.each([
  [2, 2],
  [undefined, 0],
  ["clamp(2 * radius, 0.5, 2.0) + 0.1", 0.7],
  ["clamp(height, 0.5, 3.0)", 3],
  ["-(0.1 * (lv))", -0.2],
  ["9 - lv - 2 * 3 / 6", 6],
  ["2 * width", 1],
  ["(2", 1],
  ["2 3", 1],
  ["5 / 0", 1],
])("the size %j is %d", (size, value) => {
  expect(evalSizeExpr(size, { radius: 0.3, height: 4, lv: 2 })).toBeCloseTo(value);
});

function visualsKit(code = 0) {
  const spawned: LiveEffect[] = [];
  async function spawn(_: string, name: string): Promise<LiveEffect> {
    const effect = { name, root: new Object3D(), t: 0, c: { life: 600 }, persist: false } as LiveEffect;
    spawned.push(effect);
    return effect;
  }
  const file = {
    reduce: {},
    enlarge: { grow: 0.5, wep: 2 },
    invisible: { alpha: 0.9 },
    snowMan: { fx: [{ race: "status", fx: "snowMan" }] },
    poison: { tint: [0.43, 0.86, 0.86], fx: [{ race: "status", fx: "poison", at: "top", off: [1, 0, 2] }] },
  };
  const visuals = new StatusVisuals({ spawn, assets: "" }, readStatusFx(file), { code });
  const material = new MeshLambertMaterial({ map: new Texture() });
  const [mesh, weapon] = [0, 1].map(() => new Mesh(new BoxGeometry(), material));
  weapon.userData["weapon"] = 1;
  const root = new Group().add(mesh, weapon);
  const show = async (...statuses: (readonly [name: string, lv?: number])[]): Promise<void> =>
    visuals.sync(
      { key: "me", root, race: "wlf" },
      statuses.map(([name, lv]) => ({ name, lv })),
    );
  const living = () => spawned.filter(({ persist, t }) => persist || t < 600);
  return { visuals, material, mesh, weapon, root, show, living };
}

test("looks add up on a copy of the material, which other bodies share", async () => {
  const { material, mesh, root, show, living } = visualsKit();
  await show(["poison"], ["blend"], ["invisible"], ["reduce", 2], ["unknown"]);
  expect([mesh.material.opacity, mesh.material.color.getHex(), root.scale.x.toFixed(2)]).toEqual([
    0.35,
    0x80ffff,
    "0.80",
  ]);
  expect([material.opacity, material.color.getHex()]).toEqual([1, 0xffffff]);
  const places = living().map((effect) => root.worldToLocal(effect.root.getWorldPosition(new Vector3())));
  expect(places.map((place) => place.toArray().map((part) => part.toFixed(1)))).toEqual([
    ["-1.0", "1.7", "2.0"],
  ]);
});

test.each([
  [0, "groundLock"],
  [401, "giantLock"],
])("the ring of a ground lock in mission %i", async (code, name) => {
  const { show, living } = visualsKit(code);
  await show(["groundLock"]);
  await show(["groundLock"]);
  expect(
    living().map(({ name, root }) => [name, Math.hypot(root.position.x, root.position.z).toFixed(2)]),
  ).toEqual(Array(6).fill([name, "0.70"]));
});

test("of many statuses the newest three hang on the body, beside what covers it; an older one comes back", async () => {
  const { show, living } = visualsKit();
  const armour = ["fireAvatar", "snowMan"] as const;
  const names = [...armour, "coma", "spiritOfWind", "plague", "poison", "groundLock"] as const;
  const seen = () => [...new Set(living().map(({ name }) => name))];
  for (const count of names.keys()) await show(...names.slice(0, count + 1).map((name) => [name] as const));
  expect(seen()).toEqual(["phoenixArmor", "snowMan", "plague", "poison", "groundLock"]);
  await show(...names.filter((name) => name !== "plague").map((name) => [name] as const));
  expect(seen().sort()).toEqual(["groundLock", "phoenixArmor", "poison", "snowMan", "spiritOfWind"]);
});

test("after any statuses every look comes off, also an effect that arrives late", async () => {
  const { visuals, material, mesh, weapon, root, show, living } = visualsKit();
  const dice = seededRandom(5);
  for (let i = 0; i < 200; i += 1) {
    const shown = show(
      ...[...visuals.table.keys()]
        .filter((name) => name !== "flameOfReggu" && dice() < 0.3)
        .map((name) => [name, randomInt(1, 3, dice)] as const),
    );
    if (dice() < 0.5) await shown;
  }
  const late = show(["poison", 5], ["petrify"]);
  expect(mesh.material.customProgramCacheKey()).toBe("fx-petrify");
  visuals.clear("me");
  await late;
  expect([mesh.material, mesh.visible, weapon.scale.x, root.scale.x, living()]).toEqual([
    material,
    true,
    1,
    1,
    [],
  ]);
});

test("a sleeper snores when he falls asleep, not for a refresh, and then every three seconds", () => {
  const times: number[] = [];
  let now = 0;
  const bubbles = new StatusBubbles({ effects: { spawn: async () => null }, bubble: () => times.push(now) });
  const sleep = { name: "sleep", until: 7 };
  const body: BubbleBody = {
    key: "me",
    avatar: { root: new Group(), height: 1 },
    own: true,
    alive: true,
    statuses: [sleep],
    center: () => new Vector3(),
  };
  for (; now < 12; now += 0.25) {
    if (now === 2) sleep.until = 7.3;
    if (now === 3) sleep.until = 9;
    bubbles.tick([body], now);
  }
  expect(times).toEqual([0, 1.5, 3, 4.5, 7.5]);
});
