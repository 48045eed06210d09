// @vitest-environment happy-dom
import { Quaternion, Vector3 } from "three";
import { expect, test } from "vitest";
import { namedNode } from "./host/objects";
import { MissionInteraction } from "./interaction";
import { type PrefabDefinition, readItem } from "./items";
import { testHost } from "./testing/test-host";

function stageOf(...items: object[]) {
  const calls: string[] = [];
  const note = (name: string) => [name, () => calls.push(name)];
  const { host, player, engine } = testHost({ Main: Object.fromEntries(["In", "Out", "Talk"].map(note)) });
  Object.assign(player, { enabled: true });
  const interact = new MissionInteraction(host, () => {});
  interact.addScene(items.map(readItem));
  const goTo = (...xs: number[]): void => {
    for (const x of xs) {
      player.pos.x = x;
      interact.update();
    }
  };
  return { host, engine, player, interact, calls, goTo };
}

const box = { c: [10, 1, 0], h: [1, 1, 1] };

test.each([
  [{ kind: "trigger", exitCommand: "Out" }, "In Out In Out"],
  [{ kind: "trigger", exitCommand: "Out", once: true }, "In"],
  [{ kind: "trigger", exitCommand: "Out", exitOnce: true }, "In Out"],
  [{ kind: "exit" }, "In In"],
  [{ kind: "enter", command: "Unknown" }, ""],
])("the volume %o, walked into twice", (item, fired) => {
  const { calls, goTo } = stageOf({ command: "In", box, ...item });
  goTo(8.59, 8.61, 10, 0, 10, 0);
  expect(calls.join(" ")).toBe(fired);
});

test("who is carried into a volume by a cut scene enters it afterwards", () => {
  const { host, calls, goTo } = stageOf({ kind: "enter", command: "In", box });
  host.state = 3;
  goTo(10);
  expect(calls).toEqual([]);
  host.state = 4;
  goTo(10, 10);
  expect(calls).toEqual(["In"]);
});

test("the nearest on the player's floor is offered; the auto battle tries people first, and each once in 30 s", () => {
  const person = (name: string, ...pos: number[]) => ({ kind: "npc", command: "Talk", name, pos });
  const door = { kind: "enter", command: "In", name: "Door", box };
  const { interact, goTo } = stageOf(
    door,
    person("Far", 22.5, 0, 0),
    person("Near", 18, 0, 0),
    person("Above", 20, 5, 0),
  );
  goTo(20);
  expect(interact.near?.name).toBe("Near");
  goTo(12);
  const tried = [100, 100, 100, 100, 129, 130].map((now) => {
    const goal = interact.autoGoal(now, false);
    goal?.skip();
    return goal?.key.name;
  });
  expect(tried).toEqual(["Near", "Above", "Far", "Door", undefined, "Near"]);
});

test("a zone takes its volumes and walls along", () => {
  const { engine, player, interact, calls, goTo } = stageOf();
  const zone = namedNode("Zone");
  zone.position.set(-20, 0, 0);
  zone.rotation.y = Math.PI;
  engine.scene.add(zone);
  const authored = { pos: new Vector3(7, 0, 0), rot: new Quaternion() } as PrefabDefinition;
  interact.add([readItem({ kind: "enter", command: "In", box, solid: box })], zone, authored);
  goTo(10, -17);
  expect(calls).toEqual([]);
  goTo(-23);
  expect([calls, player.nav.hitBelow(-23, 0, 5, 9)?.point.y]).toEqual([["In"], expect.closeTo(2)]);
});
