import { BoxGeometry, Group, Mesh, Object3D, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import type { StaticTown } from "../../rules/static-data";
import { findArrival, hideStartMarkers, startNameFrom } from "./town-map";

const exit = (town: number, pos: [number, number, number]) => ({
  kind: "exit",
  name: `to${town}`,
  pos,
  town,
});
const town: StaticTown = {
  start: { StartPoint1: [0, 48, -30], StartPoint2: [43, 48, 0], StartPoint3: [-43, 48, 0] },
  interact: [exit(51, [50, 48, 0]), exit(52, [-50, 48, 0]), { kind: "gui", name: "Owl1", pos: [-44, 48, 0] }],
};

it("lets a walker in by the exit to where he comes from", () => {
  expect(startNameFrom(town, 51)).toBe("StartPoint2");
  expect(startNameFrom(town, 52)).toBe("StartPoint3");
  expect(startNameFrom(town, 36)).toBe("StartPoint1");
  expect(startNameFrom(town, null)).toBe("StartPoint1");
});

describe("a start point", () => {
  const root = new Group();
  const node = new Object3D();
  node.name = "StartPoint1";
  node.position.set(3, 48, 30);
  const camera = new Object3D();
  camera.name = "StartCamera1";
  camera.position.set(0, 2, 5);
  const marker = new Mesh(new BoxGeometry());
  node.add(camera, marker);
  root.add(node);

  it("is the map's node, seen by its camera", () => {
    const { position, yaw } = findArrival(root, town, "StartPoint1");
    expect(position.toArray()).toEqual([3, 48, 30]);
    expect(yaw).toBeCloseTo(0);
    const back = findArrival(root, town, "StartPoint1", new Vector3(8, 48, 35));
    expect([back.position.x, back.yaw]).toEqual([8, expect.closeTo(-Math.PI / 2)]);
  });

  it("may stand in the town's record alone, in the server's axes", () => {
    expect(findArrival(root, town, "StartPoint2").position.toArray()).toEqual([43, 48, -0]);
  });

  it("is the first one when nobody knows it, and high above the ground without any", () => {
    expect(findArrival(root, town, "StartPoint9").position.x).toBe(3);
    const nowhere = findArrival(new Group(), { start: {}, interact: [] }, "StartPoint1");
    expect(nowhere.position.toArray()).toEqual([0, 50, 0]);
  });

  it("hides what marks it", () => {
    hideStartMarkers(root);
    expect(marker.visible).toBe(false);
  });
});
