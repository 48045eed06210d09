/*
 * Holds posed bodies against three.js's own skinning and mixing, and checks what they add to it:
 * rest out of view, rarer poses far away, joints moved by hand and shared storage for bones. Where
 * the two are compared, a plain copy of the same small arm gets the same clips and steps, and
 * points or joints are measured in the world. Time passes only through the mixers' updates.
 * Drawing is imitated by updating the world matrices and then the body, while a joint may also be
 * asked for without any drawing.
 */
import {
  AnimationClip,
  AnimationMixer,
  Bone,
  BoxGeometry,
  Float32BufferAttribute,
  Group,
  LoopOnce,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  QuaternionKeyframeTrack,
  Raycaster,
  Scene,
  Skeleton,
  SkinnedMesh,
  Uint16BufferAttribute,
  Vector3,
  VectorKeyframeTrack,
} from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import { expect, it } from "vitest";
import { willMoveByHand } from "../scene/by-hand";
import { disposeObjectTree } from "../scene/scene";
import { bodyTemplate, PosedBody } from "./posed-body";

/** An arm of two bones and a hand, on a mesh that stands a little aside in its file. */
function armFile(): Group {
  // Five rings of points, at heights 0, 0.5, 1, 1.5 and 2. Those below 1 follow the upper bone,
  // the others the lower one, whose joint is at height 1. The hand bends no points, so it has to
  // be measured by its own place.
  const geometry = new BoxGeometry(0.2, 2, 0.2, 1, 4, 1).translate(0, 1, 0);
  const heights = Array.from({ length: geometry.getAttribute("position").count }, (_, i) =>
    geometry.getAttribute("position").getY(i),
  );
  geometry.setAttribute(
    "skinIndex",
    new Uint16BufferAttribute(
      heights.flatMap((y) => [y < 1 ? 0 : 1, 0, 0, 0]),
      4,
    ),
  );
  geometry.setAttribute(
    "skinWeight",
    new Float32BufferAttribute(
      heights.flatMap(() => [1, 0, 0, 0]),
      4,
    ),
  );
  const mesh = new SkinnedMesh(geometry, new MeshBasicMaterial());
  mesh.name = "Arm_tri";
  mesh.position.set(0.3, 0, 0);
  const [upper, lower, hand] = ["Upper", "Lower", "Hand"].map((name) => Object.assign(new Bone(), { name }));
  lower.position.y = 1;
  hand.position.y = 1;
  mesh.add(upper.add(lower.add(hand)));
  const file = new Group().add(mesh);
  file.updateMatrixWorld(true);
  // Without a matrix of its own, bind takes the present places of mesh and bones as the unbent
  // shape, so all positions have to be set before.
  mesh.bind(new Skeleton([upper, lower, hand]));
  return file;
}

/**
 * A turn about z that is complete after one second and undone after two. A quaternion holds half
 * the angle: for -2 the middle key is about (0, 0, -0.84, 0.54).
 */
const turn = (name: string, angle: number) =>
  new QuaternionKeyframeTrack(
    `${name}.quaternion`,
    [0, 1, 2],
    [0, 0, 0, 1, 0, 0, Math.sin(angle / 2), Math.cos(angle / 2), 0, 0, 0, 1],
  );
const bend = new AnimationClip("bend", 2, [
  turn("Upper", 1),
  turn("Lower", -2),
  new VectorKeyframeTrack("Hand.position", [0, 2], [0, 1, 0, 0, 2, 0]),
]);
const lean = new AnimationClip("lean", 2, [turn("Upper", -1.5)]);

const camera = new PerspectiveCamera(50, 1, 0.1, 500);
camera.position.set(0, 1, 8);
camera.updateMatrixWorld();

function makeBody(): PosedBody {
  const body = new PosedBody(bodyTemplate(armFile()), new MeshBasicMaterial());
  body.dressed();
  return body;
}

/** What the renderer does with a body in each frame. */
function draw(body: PosedBody, view = camera): void {
  // A parent's update reaches the body too. It comes first, so that the body is updated with its
  // present place in the world.
  (body.parent ?? body).updateMatrixWorld();
  body.update(view);
}

const meshOf = (root: Object3D) => root.getObjectByName("Arm_tri") as SkinnedMesh;
/**
 * Every point as the bones bend it, worked out on the processor and taken into the world, in one
 * flat list.
 */
const skinOf = (root: Object3D): number[] => {
  const mesh = meshOf(root);
  const { count } = mesh.geometry.getAttribute("position");
  return Array.from({ length: count }, (_, i) =>
    mesh.getVertexPosition(i, new Vector3()).applyMatrix4(mesh.matrixWorld).toArray(),
  ).flat();
};
const placeOf = (root: Object3D, name: string): number[] =>
  (root.getObjectByName(name)?.getWorldPosition(new Vector3()) ?? new Vector3()).toArray();
/**
 * The largest difference of any one number counts. A number missing from what was found makes it
 * NaN, which fails as well.
 */
const expectClose = (found: readonly number[], expected: readonly number[]): void => {
  const apart = Math.max(...expected.map((value, i) => Math.abs(value - found[i])));
  expect(apart).toBeLessThan(0.02);
};

it("takes the same shape as three.js's own skinning and mixing", () => {
  const body = makeBody();
  const plain = armFile();
  const mixer = new AnimationMixer(plain);
  for (const root of [body, plain]) {
    root.position.set(0.5, 0, -1);
    root.rotation.y = 0.7;
  }
  // Each pair holds the clip that plays from the start and the one that takes over at frame 40.
  // That one is only fetched here, so it begins at time 0 when its turn comes.
  const actions = [body.mixer, mixer].map((each) => [each.clipAction(bend).play(), each.clipAction(lean)]);
  for (let frame = 0; frame < 150; frame += 1) {
    if (frame === 40) {
      for (const [before, after] of actions) {
        after.play();
        // The fade is told to both in the same words.
        before.fadeOut(0.4);
        // The two shares add up to 1 all the way: 0.1 s into the fade they are 0.75 and 0.25.
        after.fadeIn(0.4);
      }
    }
    body.mixer.update(1 / 60);
    mixer.update(1 / 60);
    draw(body);
    plain.updateMatrixWorld();
    expectClose(skinOf(body), skinOf(plain));
    expectClose(placeOf(body, "Hand"), placeOf(plain, "Hand"));
  }
});

it("holds the last pose of a clip that plays once", () => {
  const body = makeBody();
  const action = body.mixer.clipAction(lean).setLoop(LoopOnce, 1).play();
  action.clampWhenFinished = true;
  body.mixer.update(1);
  const bent = placeOf(body, "Hand");
  expect(action.isRunning()).toBe(true);
  // Backwards from 1 s, the steps lead to 0.5, 0 and -0.5. At exactly 0 the action still runs;
  // only the third step passes the end, and it is set back to 0 and paused. A looping clip would
  // have gone on at 1.5.
  action.timeScale = -1;
  body.mixer.update(0.5);
  body.mixer.update(0.5);
  body.mixer.update(0.5);
  expect([action.isRunning(), action.time]).toEqual([false, 0]);
  expect(placeOf(body, "Hand")).not.toEqual(bent);
});

it("rests out of view, and is as it should be when it is seen again", () => {
  const body = makeBody();
  const scene = new Scene().add(body);
  body.mixer.clipAction(bend).play();
  // The camera stands at z = 8 and looks along -z, so this is behind it.
  body.position.z = 50;
  body.mixer.update(0.5);
  draw(body);
  expect(body.model.visible).toBe(false);
  // Whoever asks for a bone gets its present place all the same.
  const asked = placeOf(body, "Hand");
  body.mixer.update(0.5);
  expect(placeOf(body, "Hand")).not.toEqual(asked);

  body.position.z = 0;
  draw(body);
  expect(body.model.visible).toBe(true);
  const plain = armFile();
  const mixer = new AnimationMixer(plain);
  mixer.clipAction(bend).play();
  // One step of a whole second equals the body's two halves, the second of which passed while it
  // was hidden.
  mixer.update(1);
  plain.updateMatrixWorld();
  expectClose(skinOf(body), skinOf(plain));
  expect(scene.children).toContain(body);
});

it("carries what hangs on its bones, and stays drawn for what may reach into view", () => {
  const body = makeBody();
  const torch = new Mesh(new BoxGeometry(), new MeshBasicMaterial());
  body.getObjectByName("Hand")?.add(torch);
  body.mixer.clipAction(bend).play();
  body.mixer.update(1);
  draw(body);
  // The torch's matrix is read as the drawing left it, whereas placeOf brings the hand up to date
  // itself.
  expectClose(new Vector3().setFromMatrixPosition(torch.matrixWorld).toArray(), placeOf(body, "Hand"));
  body.position.z = 50;
  draw(body);
  expect(body.model.visible).toBe(true);
  torch.removeFromParent();
  draw(body);
  expect(body.model.visible).toBe(false);
});

it("poses far bodies less often than near ones", () => {
  const poses = (distance: number): number => {
    const body = makeBody();
    const mesh = meshOf(body);
    body.mixer.clipAction(bend).play();
    body.position.z = 8 - distance;
    let count = 0;
    let before = "";
    // Sixty frames are the first second of the clip, in which the joints turn one way only. So
    // each newly worked out pose differs from the one before, and counting changes counts poses.
    for (let frame = 0; frame < 60; frame += 1) {
      body.mixer.update(1 / 60);
      draw(body);
      const now = [...(mesh.skeleton.boneMatrices ?? [])].join();
      if (now !== before) count += 1;
      before = now;
    }
    return count;
  };
  expect(poses(6)).toBe(60);
  expect(poses(60)).toBeLessThan(25);
  expect(poses(60)).toBeGreaterThan(8);
});

it("moves parts that have no bones", () => {
  // Built anew for each side, since a node can have only one parent.
  const file = () => {
    const rotor = Object.assign(new Mesh(new BoxGeometry(), new MeshBasicMaterial()), { name: "Rotor" });
    rotor.position.y = 1;
    const tip = Object.assign(new Mesh(new BoxGeometry(), new MeshBasicMaterial()), { name: "Tip" });
    tip.position.x = 1;
    return new Group().add(rotor.add(tip));
  };
  const spin = new AnimationClip("spin", 2, [turn("Rotor", 3)]);
  const body = new PosedBody(bodyTemplate(file()));
  body.dressed();
  body.position.x = 2;
  body.mixer.clipAction(spin).play();
  body.mixer.update(0.7);
  draw(body);
  const plain = file();
  plain.position.x = 2;
  const mixer = new AnimationMixer(plain);
  mixer.clipAction(spin).play();
  mixer.update(0.7);
  plain.updateMatrixWorld();
  // The tip has no track of its own and must be carried round by the rotor. Whole matrices are
  // compared, so a wrong rotation shows even where the place is right.
  for (const name of ["Rotor", "Tip"])
    expectClose(
      body.getObjectByName(name)?.matrixWorld.elements ?? [],
      plain.getObjectByName(name)?.matrixWorld.elements ?? [],
    );
});

it("is copied as an ordinary skeleton in its present pose", () => {
  const body = makeBody();
  body.mixer.clipAction(bend).play();
  body.mixer.update(1);
  draw(body);
  // The body stands at the origin, so its model alone, copied without it, covers the same points
  // in the world.
  const copy = clone(body.children[0]);
  copy.updateMatrixWorld(true);
  expectClose(skinOf(copy), skinOf(body));
  const mixer = new AnimationMixer(copy);
  // The clip moves the copy's bones by name, which shows that they obey a plain mixer and no
  // longer hang on the body.
  mixer.clipAction(lean).play();
  mixer.update(1);
  copy.updateMatrixWorld(true);
  expect(placeOf(copy, "Hand")).not.toEqual(placeOf(body, "Hand"));
});

it("follows bones that somebody else moves through the world", () => {
  const body = makeBody();
  const plain = armFile();
  const mixer = new AnimationMixer(plain);
  mixer.clipAction(bend).play();
  mixer.update(1);
  plain.position.set(4, 1, -3);
  plain.updateMatrixWorld();
  for (const bone of meshOf(body).skeleton.bones) {
    // With both switched off, updating the scene doesn't work the world matrices out again and
    // wipe what is written next.
    bone.matrixAutoUpdate = bone.matrixWorldAutoUpdate = false;
    bone.matrixWorld.copy((plain.getObjectByName(bone.name) as Bone).matrixWorld);
  }
  draw(body);
  expectClose(skinOf(body), skinOf(plain));
});

it("lets a hand move what its clip leaves alone, as three.js does", () => {
  const body = makeBody();
  const plain = armFile();
  const mixers = [body.mixer, new AnimationMixer(plain)];
  for (const mixer of mixers) mixer.clipAction(lean).play();
  const [own, others] = [body, plain].map((root) =>
    ["Arm_tri", "Upper", "Lower"].flatMap((name) => root.getObjectByName(name) ?? []),
  );
  own.forEach(willMoveByHand);
  for (let frame = 1; frame < 5; frame += 1) {
    // The hand writes before the mixers run, so the clip wins where it moves something: the upper
    // bone's rotation. The rest adds up from frame to frame; after four, the mesh has gone 0.8
    // along z and the lower bone has turned by 1.2.
    for (const [mesh, upper, lower] of [own, others]) {
      mesh.position.z += 0.2;
      upper.scale.setScalar(1 + frame / 4);
      upper.rotateX(1);
      lower.rotateZ(0.3);
    }
    for (const mixer of mixers) mixer.update(0.2);
    draw(body);
    plain.updateMatrixWorld();
    expectClose(skinOf(body), skinOf(plain));
    expectClose(placeOf(body, "Hand"), placeOf(plain, "Hand"));
  }
});

it("keeps what a hand has written beside a clip that holds it still, until the next clip gives its own value", () => {
  const still = (name: string, scale: number) =>
    new AnimationClip(name, 2, [
      turn("Upper", 1),
      new VectorKeyframeTrack("Lower.scale", [0, 2], Array(6).fill(scale)),
    ]);
  const clips = [still("one", 1), still("two", 1), still("three", 2)];
  const body = makeBody();
  const plain = armFile();
  const mixers = [body.mixer, new AnimationMixer(plain)];
  willMoveByHand(body.getObjectByName("Lower") as Bone);
  clips.forEach((clip, i) => {
    for (const mixer of mixers) {
      // The new clip starts before the old one stops. Otherwise three.js would find the scale
      // unused for a moment and put its original value back.
      mixer.clipAction(clip).play();
      if (i > 0) mixer.clipAction(clips[i - 1]).stop();
      mixer.update(0.3);
    }
    draw(body);
    for (let frame = 0; frame < 3; frame += 1) {
      if (frame === 1)
        for (const root of [body, plain]) root.getObjectByName("Lower")?.scale.setScalar(3 + i);
      // The second clip gives 1 as the first did, so the hand's 3 outlasts the change, until the
      // hand writes 4. The third gives 2, which is new and replaces the 4, until the hand writes
      // 5. The hand bone stands as far from the lower one as this scale says.
      for (const mixer of mixers) mixer.update(0.3);
      draw(body);
      plain.updateMatrixWorld();
      expectClose(placeOf(body, "Hand"), placeOf(plain, "Hand"));
    }
  });
});

it.each([1, 0.5, 0.01])("is hit from head to foot when its mesh counts in units of %d m", (unit) => {
  const file = armFile();
  const mesh = meshOf(file);
  // Points and bone offsets grow by as much as the mesh shrinks: at 0.01 the arm is 200 units long
  // and still 2 m tall in the world. The rays therefore fit all three cases.
  mesh.geometry.scale(1 / unit, 1 / unit, 1 / unit);
  mesh.scale.setScalar(unit);
  // The file's mesh stands 0.3 aside and is only 0.1 wide to each side, so rays at x = 0 would
  // miss it.
  mesh.position.set(0, 0, 0);
  for (const bone of mesh.skeleton.bones) bone.position.divideScalar(unit);
  file.updateMatrixWorld(true);
  // The old inverses belong to the old units, so the same bones are bound afresh.
  mesh.bind(new Skeleton(mesh.skeleton.bones));
  const body = new PosedBody(bodyTemplate(file), new MeshBasicMaterial());
  body.dressed();
  draw(body);
  for (const height of [0.1, 1, 1.9])
    expect(
      new Raycaster(new Vector3(0, height, 8), new Vector3(0, 0, -1)).intersectObject(body).length,
    ).toBeGreaterThan(0);
});

it("brings a joint that a hand has only held back to rest when its clip is over", () => {
  const body = makeBody();
  const plain = armFile();
  const mixers = [body.mixer, new AnimationMixer(plain)];
  willMoveByHand(body.getObjectByName("Lower") as Bone);
  for (const [before, clip] of [
    [lean, bend],
    [bend, lean],
  ]) {
    // In the second round the lower bone's node still holds the turn that the first clip gave it.
    // That mustn't pass for something a hand wrote, or the joint would stay bent under a clip that
    // doesn't touch it.
    for (const mixer of mixers) {
      mixer.clipAction(before).stop();
      mixer.clipAction(clip).play();
      mixer.update(0.8);
    }
    expectClose(placeOf(body, "Hand"), placeOf(plain, "Hand"));
  }
});

it("isn't hit by rays where it was last seen", () => {
  const body = makeBody();
  draw(body);
  body.position.z = 50;
  draw(body);
  // Aimed at the arm's former place, 0.3 beside the origin, where the first drawing left it.
  expect(new Raycaster(new Vector3(0.3, 1, 8), new Vector3(0, 0, -1)).intersectObject(body)).toEqual([]);
});

it("is as tall as what it wears", () => {
  const body = new PosedBody(bodyTemplate(armFile()), new MeshBasicMaterial());
  body.dressed();
  expect(body.height).toBeCloseTo(2);
  const hat = new Mesh(new BoxGeometry(1, 1, 1), new MeshBasicMaterial());
  // The hand is at height 2, and the hat's cube reaches half a unit above its middle, hence 2.5.
  // The height takes it in once dressed is called again.
  body.getObjectByName("Hand")?.add(hat);
  body.dressed();
  expect(body.height).toBeCloseTo(2.5);
});

it("shares geometry with others of its file, and is hit by rays where it is drawn", () => {
  const template = bodyTemplate(armFile());
  const [one, other] = [0, 1].map(() => {
    const body = new PosedBody(template, new MeshBasicMaterial());
    body.dressed();
    return body;
  });
  expect(meshOf(one).geometry).toBe(meshOf(other).geometry);
  one.position.x = 3;
  draw(one);
  const cast = (x: number) =>
    new Raycaster(new Vector3(x, 1, 8), new Vector3(0, 0, -1)).intersectObject(one, true);
  expect([cast(3.3).length > 0, cast(0.3).length]).toEqual([true, 0]);
});

it("has bones of its own again when it was put aside and comes back", () => {
  const template = bodyTemplate(armFile());
  // Asking for a point makes the body see to its bones. The offset tells its place in the shared
  // matrices and stays the same when that store grows.
  const placeOf = (body: PosedBody): number | undefined => {
    const mesh = body.getObjectByName("Arm_tri") as SkinnedMesh;
    mesh.getVertexPosition(0, new Vector3());
    return mesh.skeleton.boneMatrices?.byteOffset;
  };
  const first = new PosedBody(template);
  disposeObjectTree(first);
  // The new body is asked first and may take the place that was given back. The old one, asked
  // after it, must not go on using that same place.
  expect(placeOf(new PosedBody(template))).not.toBe(placeOf(first));
});
