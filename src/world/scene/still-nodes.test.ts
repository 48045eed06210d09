import { AnimationClip, Group, Object3D, Scene, VectorKeyframeTrack } from "three";
import { expect, it, vi } from "vitest";
import { willMoveByHand } from "./by-hand";
import { keepStill } from "./still-nodes";

function makeYard() {
  const [root, house, door, knob, well, bird] = Array.from({ length: 6 }, (_, i) =>
    new Object3D().translateX(i).rotateY(i),
  );
  const flag = Object.assign(new Object3D(), { name: "Flag" });
  const carrier = new Group().add(root.add(house.add(door.add(knob), flag), well));
  return { scene: new Scene().add(carrier), carrier, root, house, door, knob, well, bird, flag };
}

const steps: ((yard: ReturnType<typeof makeYard>) => unknown)[] = [
  () => {},
  ({ flag }) => flag.translateY(1),
  ({ knob }) => willMoveByHand(knob.translateY(1)),
  ({ door }) => willMoveByHand(door.rotateY(1)),
  ({ knob }) => knob.translateY(1),
  ({ well, bird }) => well.add(bird),
  ({ bird }) => bird.translateZ(2),
  ({ house, bird }) => house.add(bird),
  ({ bird }) => bird.translateZ(2),
  ({ carrier }) => carrier.translateX(5),
  ({ root }) => root.rotateY(1),
];

it("has every node where three.js would put it, and leaves the still ones alone", () => {
  const [still, plain] = [makeYard(), makeYard()];
  const hoist = new AnimationClip("hoist", 1, [new VectorKeyframeTrack("Flag.position", [0], [0, 1, 0])]);
  keepStill({ root: still.root, animations: [hoist] });
  const places = ({ scene }: typeof still): number[][] => {
    const found: number[][] = [];
    scene.updateMatrixWorld();
    scene.traverse(({ matrixWorld }) => found.push(matrixWorld.toArray()));
    return found;
  };
  for (const step of steps) {
    step(still);
    step(plain);
    expect(places(still)).toEqual(places(plain));
  }
  still.bird.removeFromParent();
  const spies = [still.house, still.well, still.bird].map((node) => vi.spyOn(node, "updateMatrixWorld"));
  places(still);
  for (const spy of spies) expect(spy).not.toHaveBeenCalled();
});
