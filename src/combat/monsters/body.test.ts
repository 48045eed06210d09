import {
  AnimationClip,
  Bone,
  BoxGeometry,
  Group,
  Mesh,
  Object3D,
  QuaternionKeyframeTrack,
  Vector3,
} from "three";
import { describe, expect, it } from "vitest";
import { HandItemCopy } from "../../world/fx/hand-item";
import { BodyStyle, plainStyle } from "../view/body-style";
import { makeBody } from "./body";

const swing = new AnimationClip("swing", 2, [
  new QuaternionKeyframeTrack("hand.quaternion", [0, 2], [0, 0, 0, 1, 0, 1, 0, 0]),
]);

describe.each([
  ["plain", true],
  ["posed", false],
])("the weapon in the model of a %s body", (_kind, plain) => {
  function armed() {
    const weapon = Object.assign(new Group(), { name: "axe", userData: { weapon: 1 } });
    const hand = Object.assign(new Bone(), { name: "hand" }).add(weapon.add(new Mesh(new BoxGeometry())));
    const body = makeBody({ node: new Group().add(hand), clips: new Map(), stats: null }, 1, plain);
    body.mixer.clipAction(swing).play();
    return body;
  }

  it("grows with a status, and shrinks again", () => {
    const { root, mixer } = armed();
    const size = () => mixer.update(0.5) && root.getObjectByName("axe")?.getWorldScale(new Vector3()).y;
    const style = new BodyStyle(root, null);
    style.apply({ ...plainStyle(), weaponScale: 2 });
    expect(size()).toBeCloseTo(2);
    style.dispose();
    expect(size()).toBeCloseTo(1);
  });

  it("is copied by an effect that throws it", () => {
    const node = new Object3D();
    new HandItemCopy(node, { hand: "hand" }, { root: armed().root }, false).update();
    expect(node.children.map(({ name }) => name)).toEqual(["axe"]);
  });
});
