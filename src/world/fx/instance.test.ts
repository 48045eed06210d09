import { BoxGeometry, Group, Mesh, type MeshBasicMaterial, Object3D, Vector3 } from "three";
import { expect, it, vi } from "vitest";
import { nodeFacing } from "../body/front";
import type { GLTF } from "../scene/gltf";
import { effectPair } from "./files";
import { EffectInstance } from "./instance";
import { drawnBelow, TrialWorld } from "./test-kit";
import type { EffectControl, EffectNodeSpec, EffectOwner, LiveEffect } from "./types";

interface Wanted {
  readonly control?: Partial<EffectControl>;
  /** The nodes of the prefab, all boxes: the first is the top, the others hang below it. */
  readonly nodes?: readonly Omit<EffectNodeSpec, "i">[];
  readonly owner?: EffectOwner;
  readonly at?: Vector3;
}

/** A live effect in a world of its own. */
function live({ control, nodes = [{}], owner, at = new Vector3() }: Wanted) {
  const world = new TrialWorld();
  const [top, ...below] = nodes.map((_, i) => {
    const mesh = new Mesh(new BoxGeometry());
    mesh.userData["fx"] = i;
    return mesh;
  });
  top.name = "trial";
  for (const node of below) top.add(node);
  const specs = nodes.map((node, i) => ({ ...node, i }));
  const spec = { control, tree: { ...specs[0], k: specs.slice(1) } };
  const glb = { scene: new Group().add(top), animations: [] } as unknown as GLTF;
  const file = effectPair("/assets", glb, { trial: spec });
  const rotation = owner?.root && nodeFacing(owner.root.quaternion);
  const ownerState = owner?.state?.();
  const birth = { rc: "key", name: "trial", file, position: at, rotation, owner, ownerState };
  const effect = new EffectInstance(world, birth);
  const pass = (seconds: number): boolean => {
    world.time += seconds;
    world.cam.read(world.camera);
    return effect.update(seconds);
  };
  return { world, effect, pass, node: (i: number) => effect.root.getObjectByProperty("userData", { fx: i }) };
}

const headings = [0, 90, 180, 270];
const front = new Vector3(0, 0, -1);

function casterAt(yaw: number): Object3D {
  const root = new Object3D();
  root.position.set(5, 0, 5);
  root.rotation.y = (yaw * Math.PI) / 180;
  return root;
}

it.each(headings)("stays ahead of an owner of heading %i who walks and turns", (yaw) => {
  const root = casterAt(yaw);
  const ahead = new Vector3(0, 1, 2);
  const control = { followPosition: true, effectRotationMode: 1, life: 9 };
  const { effect, pass } = live({ control, owner: { root }, at: root.localToWorld(ahead.clone()) });
  const check = () => {
    pass(0.1);
    expect(effect.root.position.distanceTo(root.localToWorld(ahead.clone()))).toBeCloseTo(0);
    const facing = front.clone().applyQuaternion(effect.root.quaternion);
    const looks = new Vector3(0, 0, 1).applyQuaternion(root.quaternion);
    expect(facing.distanceTo(looks)).toBeCloseTo(0);
  };
  check();
  root.position.set(-3, 1, 0);
  root.rotation.y += 1;
  check();
});

it("keeps its place in the world's axes beside an owner whom it doesn't turn with", () => {
  const root = casterAt(90);
  const { effect, pass } = live({
    control: { followPosition: true },
    owner: { root },
    at: new Vector3(6, 2, 5),
  });
  root.rotation.y = 0;
  root.position.x = 0;
  pass(0.1);
  expect(effect.root.position.toArray()).toEqual([1, 2, 5]);
});

it("shows its front or its flat front to the camera", () => {
  const turned = [2, 3].map((effectRotationMode) => {
    const { world, effect, pass } = live({ control: { effectRotationMode }, owner: { root: casterAt(0) } });
    world.camera.position.set(4, 3, 0);
    world.camera.lookAt(0, 0, 0);
    pass(0.1);
    return front.clone().applyQuaternion(effect.root.quaternion);
  });
  // One looks at the camera, the other where the camera looks, along the ground.
  expect(turned[0].distanceTo(new Vector3(0.8, 0.6, 0))).toBeCloseTo(0);
  expect(turned[1].distanceTo(new Vector3(-1, 0, 0))).toBeCloseTo(0);
});

it.each<[Partial<EffectControl> | undefined, number]>([
  [undefined, 5],
  [{ life: 2 }, 2],
  [{ life: 2, afterLife: 1 }, 3],
  [JSON.parse('{ "life": null, "velocity": null }'), 5],
])("with control %j lives %i s", (control, seconds) => {
  const { pass } = live({ control });
  expect([pass(seconds - 0.01), pass(0.01)]).toEqual([true, false]);
});

it("lets what it has emitted play out after its life, which another action of the owner ends", () => {
  let action = 1;
  const emitter = { emit: true, enabled: true, minEmission: 10, maxEmission: 10, minEnergy: 3, maxEnergy: 3 };
  const cards = { Life: 0.4, repeatForever: true };
  const { effect, pass } = live({
    control: { life: 9, afterLife: 2, followState: true },
    owner: { state: () => action },
    nodes: [{}, { c: { emitter } }, { c: { ImageEmitter: cards } }],
  });
  const [sparks, pictures] = [0, 1].map((i) => effect.root.children[i]);
  const count = () => [sparks, pictures].map((node) => drawnBelow(node).points.length / 4);
  pass(1);
  pass(0.2);
  expect(count()).toEqual([12, 1]);
  action = 2;
  pass(0.1);
  expect(count()).toEqual([13, 1]);
  pass(0.2);
  pass(0.1);
  expect(count()).toEqual([13, 0]);
  expect([pass(1.6), pass(0.2)]).toEqual([true, false]);
});

it("ends with an owner who leaves the scene in the middle of his action", () => {
  const root = new Object3D();
  const { world, pass } = live({
    control: { life: 600, followState: true },
    owner: { root, state: () => 1 },
  });
  world.scene.add(root);
  expect(pass(1)).toBe(true);
  root.removeFromParent();
  pass(0.1);
  expect(pass(0.1)).toBe(false);
});

it("hides what is off, and the mesh of whatever emits", () => {
  const { effect } = live({
    nodes: [{}, { a: false, c: { emitter: {} } }, { c: { trail: {} } }, {}, { c: { emitter: null } }],
  });
  const seen = effect.root.children.map(
    (node) => node.visible && (node as Mesh<BoxGeometry, MeshBasicMaterial>).material.visible,
  );
  expect(seen).toEqual([false, false, true, true]);
  expect(effect.parts).toHaveLength(1);
});

it("fades in, stays and fades out, twice as strong where the tint is at half strength", () => {
  const AlphaTimer = {
    MaxAlpha: 0.4,
    FadeDelay: 1,
    FadeEaseIn: 1,
    FadeMiddle: 1,
    FadeEaseOut: 1,
    endDestroy: true,
  };
  const { effect, pass } = live({
    nodes: [{ m: { shader: "Particle Add" }, c: { AlphaTimer } }, { m: { shader: "Particle AddSmooth" } }],
  });
  const top = effect.root as Mesh<BoxGeometry, MeshBasicMaterial>;
  const child = top.children[0] as typeof top;
  const seen = [0.5, 1, 1, 1].map((seconds) => {
    pass(seconds);
    return [top.material.opacity, child.material.opacity].map((value) => Math.round(value * 100) / 100);
  });
  expect(seen).toEqual([
    [0, 0],
    [0.4, 0.2],
    [0.8, 0.4],
    [0.4, 0.2],
  ]);
  pass(0.5);
  expect(top.visible).toBe(false);
});

it("lets a part of it fade in its own time", () => {
  const m = { shader: "Particle Add" };
  const whole = { AlphaTimer: { FadeMiddle: 9 } };
  const part = { AlphaTimer: { MaxAlpha: 0.4, FadeMiddle: 1 } };
  const { effect, pass } = live({
    nodes: [
      { m, c: whole },
      { m, c: part },
    ],
  });
  const [child] = effect.root.children as Mesh<BoxGeometry, MeshBasicMaterial>[];
  const seen = [0.5, 1].map((seconds) => {
    pass(seconds);
    return child.material.opacity;
  });
  expect(seen).toEqual([0.8, 0]);
});

it("ends a branch before the rest", () => {
  const sparks = { emit: true, enabled: true, minEmission: 10, maxEmission: 10, minEnergy: 9, maxEnergy: 9 };
  const EffectControl = { life: 1, afterLife: 1, followPosition: false };
  const { effect, pass } = live({
    nodes: [{}, { c: { emitter: sparks, EffectControl } }, { c: { emitter: sparks } }],
  });
  const counts = [0.9, 0.2, 0.5, 0.5].map((seconds) => {
    pass(seconds);
    return effect.root.children.map((node) => (node.visible ? drawnBelow(node).points.length / 4 : null));
  });
  expect(counts).toEqual([
    [9, 9],
    [11, 11],
    [11, 16],
    [null, 21],
  ]);
});

it.each([
  [undefined, 3],
  [["nothing", "Penguin_nAttack"], 14],
])("flies ahead with the scripts %j at %i m/s until its time has come", (scripts, speed) => {
  const ProjectileControl = { velocity: [0, 0, 3], life: 2 };
  const { effect, pass } = live({
    nodes: [{ c: { ProjectileControl, scripts } }],
    owner: { root: casterAt(90) },
  });
  pass(1);
  expect(effect.root.position.x).toBeCloseTo(speed);
  pass(1.1);
  expect([effect.root.visible, effect.root.position.x]).toEqual([false, expect.closeTo(speed)]);
});

it("doesn't fly off when its holder wants it still", () => {
  const ProjectileControl = { velocity: [0, 0, 3] };
  const { effect, pass } = live({ control: { velocity: [0, 5, 0] }, nodes: [{ c: { ProjectileControl } }] });
  effect.holdStill();
  pass(1);
  expect(effect.root.position.toArray()).toEqual([0, 0, 0]);
});

it("copies what its owner holds", () => {
  const root = new Object3D();
  const hand = Object.assign(new Object3D(), { name: "mount_Hand_L" });
  const shield = Object.assign(new Object3D(), { name: "shield" });
  shield.position.set(1, 1, 1);
  root.add(hand.add(shield));
  const { effect, pass } = live({ nodes: [{ c: { scripts: ["Whale_homingShield"] } }], owner: { root } });
  pass(0.1);
  pass(0.1);
  const copies = effect.root.children.filter(({ name }) => name === "shield");
  expect(copies).toHaveLength(1);
  expect([copies[0].position.toArray(), shield.parent]).toEqual([[0, 0, 0], hand]);
  expect(
    new Vector3(1, 0, 0).applyQuaternion(copies[0].quaternion).distanceTo(new Vector3(0, 1, 0)),
  ).toBeCloseTo(0);
});

it("drives sixteen arrows into the ground round its node, and takes them along when it ends", async () => {
  const { world, effect, pass } = live({
    control: { life: 600 },
    nodes: [{ c: { scripts: ["Chameleon_needlePrison"] } }],
    at: new Vector3(10, 0, 0),
  });
  const arrows: { root: Object3D; t: number; persist: boolean; attached: boolean }[] = [];
  const spawn = vi.spyOn(world, "spawn").mockImplementation(async (_key, _name, position) => {
    const root = world.node();
    root.position.copy(position);
    const arrow = { root, t: 0, persist: false, attached: false };
    arrows.push(arrow);
    return arrow as unknown as LiveEffect;
  });
  effect.cage = 3;
  for (let i = 0; i < 14; i += 1) pass(0.05);
  expect(spawn).toHaveBeenCalledTimes(15);
  pass(0.051);
  pass(1);
  expect(spawn).toHaveBeenCalledTimes(16);
  expect(spawn.mock.calls[0].slice(0, 2)).toEqual(["key", "needlePrison_arrow"]);
  const upright = front.clone().applyQuaternion(nodeFacing(spawn.mock.calls[0][3] ?? effect.root.quaternion));
  expect(Math.abs(upright.y)).toBeCloseTo(1);
  await Promise.resolve();
  expect(arrows[0].root.getWorldPosition(new Vector3()).toArray()).toEqual([10, 0, -3]);
  expect(arrows.every(({ root, persist }) => root.parent === effect.root && persist)).toBe(true);
  effect.dispose();
  expect(arrows.every(({ t, persist }) => t === Number.POSITIVE_INFINITY && !persist)).toBe(true);
});
