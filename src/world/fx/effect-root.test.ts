/*
 * Checks that an effect built over a plain Object3D, whose still nodes keep their matrices, puts
 * its models exactly where a copy that three.js updates in full would have them. `start` makes one
 * trial effect, and its `frame` moves time on, updates effect and scene, and gives back the world
 * matrices of the visible models. The table's steps are done to an `own` and a `plain` trial
 * alike, and the frames after each step are compared. Two further tests look at which nodes are
 * updated, and at measuring without a frame in between.
 */
import { AnimationClip, Box3, BoxGeometry, Group, Mesh, Object3D, VectorKeyframeTrack } from "three";
import { expect, it, vi } from "vitest";
import type { GLTF } from "../scene/gltf";
import { effectPair } from "./files";
import { EffectInstance } from "./instance";
import { TrialWorld } from "./test-kit";

const slide = (name: string, node: string) =>
  new AnimationClip(name, 9, [new VectorKeyframeTrack(`${node}.position`, [0, 9], [0, 0, 0, 9, 9, 9])]);

/** The components of the nodes, each of which holds a model that stands aside. */
const moving = {
  still: {},
  slides: {},
  later: {},
  flies: { ProjectileControl: { velocity: [1, 0, 0] } },
  turns: { LineEmitter: { Life: 9, localRotation: [1, 0, 0] } },
  spins: { VortexEmitter: { Life: 9, length: 99, Spin: [0, 1, 0] } },
};

/** A prefab with a group at its top is copied in the plain way. */
function start(top: Object3D, nodes: Record<string, Record<string, unknown>>) {
  // The number in `fx` ties a node to its entry in the tree: 0 is the top, and the nodes below
  // count from 1 in the order of `nodes`.
  Object.assign(top, { name: "trial", userData: { fx: 0 } });
  const k = Object.entries(nodes).map(([name, c], i) => {
    const userData = { fx: i + 1, anim: name === "slides" ? 0 : undefined };
    top.add(
      Object.assign(new Object3D(), { name, userData })
        .translateY(i)
        .add(new Mesh(new BoxGeometry()).translateX(1)),
    );
    return { i: i + 1, c };
  });
  const animations = [slide("slide", "slides"), slide("trial|open", "later")];
  const glb = { scene: new Group().add(top), animations } as unknown as GLTF;
  const file = effectPair("", glb, { trial: { tree: { i: 0, k } } });
  const world = new TrialWorld();
  // A scene that renews its own matrix forces new world matrices on what hangs in it, every frame.
  // Without that, a matrix that was wrongly left old stays old and shows up in the comparison.
  world.scene.matrixAutoUpdate = false;
  const effect = new EffectInstance(world, { rc: "", name: "trial", file });
  /** Where everything is that shows after another frame. */
  const frame = (): number[][] => {
    world.time += 0.1;
    effect.update(0.1);
    world.scene.updateMatrixWorld();
    const places: number[][] = [];
    // `toArray` copies the matrix, so a later frame can't change an earlier answer. Hidden
    // branches are skipped, so a model that wrongly vanishes makes the list shorter.
    world.scene.traverseVisible((node) => node instanceof Mesh && places.push(node.matrixWorld.toArray()));
    return places;
  };
  return { effect, root: effect.root, scene: world.scene, holder: world.node(), guest: new Mesh(), frame };
}

type Step = (trial: ReturnType<typeof start>) => unknown;
const wait: Step = () => {};
/**
 * The guest is moved only after frames have passed with it inside, since a root that rested again
 * would miss that move.
 */
const guestSteps: Step[] = [
  ({ root, guest }) => root.children[0].add(guest),
  ({ guest }) => guest.translateZ(2),
];

// The step that goes 3 along and back asks for a world matrix in between: the pose then equals the
// remembered one, though the matrix was worked out elsewhere.
it.each<[string, Parameters<typeof start>[1], Step[]]>([
  [
    "moves",
    moving,
    [
      wait,
      ({ root }) => root.translateX(1),
      ({ root }) => root.rotateY(1),
      ({ root }) => root.scale.setY(2),
      ({ root }) => root.translateX(3).updateWorldMatrix(true, false) && root.translateX(-3),
      ({ effect }) => effect.playClip("open"),
      ({ root, holder }) => holder.translateZ(4).add(root),
      ({ holder }) => holder.rotateX(1),
      ({ root, scene }) => scene.add(root),
      ...guestSteps,
    ],
  ],
  [
    "has outlived its parts",
    { fades: { AlphaTimer: { endDestroy: true } }, slides: {} },
    [wait, wait, ({ root }) => root.translateX(1)],
  ],
  [
    "shows nothing more, until it gets a guest",
    { fades: { AlphaTimer: { endDestroy: true } } },
    [wait, wait, ({ root, guest }) => root.translateX(1).add(guest), guestSteps[1]],
  ],
  [
    "was hidden with the body that it hangs on while its last part ended",
    { ends: { EffectControl: {} }, still: {} },
    [
      ({ root, holder }) =>
        holder.add(root) && Object.assign(root.children[1].children[0], { visible: false }),
      ({ root }) => Object.assign(root.children[1].children[0], { visible: true }),
      ({ holder }) => holder.translateZ(4),
    ],
  ],
])("has every model of an effect that %s where three.js would put it", (_name, nodes, steps) => {
  const [own, plain] = [start(new Object3D(), nodes), start(new Group(), nodes)];
  for (const step of steps) {
    step(own);
    step(plain);
    // The first frame follows the change, and the second may already take the short way of a root
    // at rest.
    for (let i = 0; i < 2; i += 1) expect(own.frame()).toEqual(plain.frame());
  }
});

it("leaves the still nodes of a standing effect alone", () => {
  const { root, frame } = start(new Object3D(), moving);
  frame();
  // The first child is `still`, which has no components. The spy comes after one full frame, as
  // that one has to visit every node.
  const update = vi.spyOn(root.children[0], "updateMatrixWorld");
  frame();
  expect(update).not.toHaveBeenCalled();
});

it("is measured where it is now, also when it wasn't drawn there", () => {
  const [own, plain] = [new Object3D(), new Group()].map((top) => {
    const { root, holder, frame } = start(top, moving);
    holder.add(root);
    frame();
    // No frame follows the shift by 30. The box asks each node for its own matrix only, from the
    // top down, so the root has to renew everything below it when it is asked.
    return new Box3().setFromObject(holder.translateX(30));
  });
  expect(own).toEqual(plain);
});
