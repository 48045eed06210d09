// @vitest-environment happy-dom
import { expect, test } from "vitest";
import { type Cell, type ScriptValue, scriptRect, scriptVector3 as v } from "../core/values";
import { testHost } from "../testing/test-host";

const near = (x: number, y: number, z: number) => ({
  x: expect.closeTo(x),
  y: expect.closeTo(y),
  z: expect.closeTo(z),
});

function cell(value: ScriptValue): Cell {
  let held = value;
  return {
    __ref: true,
    get: () => held,
    set(next) {
      held = next;
    },
  };
}

const quarterTurn = { __t: "Quaternion", x: 0, y: Math.SQRT1_2, z: 0, w: Math.SQRT1_2 };

// biome-ignore format: a case a line
test.each<[key: string, self: unknown, args: unknown[], answer: unknown]>([
  ["Hashtable.get_Item", new Map([[150, "a"]]), ["150"], "a"],
  ["Hashtable.ContainsKey", new Map([[150, "a"]]), ["150"], 0],
  ["Array.Unshift", [3], [[1, 2]], 3],
  ["Extensions.op_Equality", null, [97, "a"], 1],
  ["RuntimeServices.EqualityOperator", null, [5, "5"], 1],
  ["RuntimeServices.InvokeBinaryOperator", null, ["constructor", 1, 2], null],
  ["Vector3.op_Multiply", null, [2, v(1, 2, 3)], v(2, 4, 6)],
  ["Vector3.get_magnitude", cell(v(3, 4, 0)), [], 5],
  ["Vector3.RotateTowards", null, [v(1, 0, 0), v(0, 0, 3), Math.PI / 4, 1], near(Math.SQRT2, 0, Math.SQRT2)],
  ["Vector3.RotateTowards", null, [v(1, 0, 0), v(-1, 0, 0), 0.1, 0], near(-1, 0, 0)],
  ["Vector3.ToString", v(1, 0.5, -2), [], "(1, 0.5, -2)"],
  ["Quaternion.LookRotation", null, [v(2, 0, 0)], near(0, Math.SQRT1_2, 0)],
  ["Quaternion.op_Multiply", null, [quarterTurn, v(0, 0, 1)], near(1, 0, 0)],
  ["Quaternion.get_eulerAngles", quarterTurn, [], near(0, 90, 0)],
  ["Mathf.PingPong", null, [-1, 2], -1],
  ["Mathf.Round", null, [-2.5], -2],
  ["Mathf.Max", null, [[1, 7, 3]], 7],
  ["Math.div", null, [7, -2], -3],
  ["Rect.Contains", scriptRect(0, 0, 5, 5), [v(5, 1, 0)], 0],
  ["Stringf.getInteger", null, ["a1b2"], 12],
  ["Stringf.getTailing", null, ["a_b_c"], "b_c"],
  ["Stringf.timed", null, ["hello", 0.05], "hel"],
  ["SkillData.getEmotionCode", null, ["emo_dance"], 524],
  ["Game.getPlayerSlot", null, [], 3],
  ["Game.getPlayerBySlot", null, [2], null],
  ["Language.getMessage", null, ["Words", "onlyThai"], "ไทย"],
  ["Input.GetActionName", null, ["attack"], "key of attack"],
])("%s of %o with %o", (key, self, args, answer) => {
  const words = { Words_eng: { getMessage: () => "" }, Words_thai: { getMessage: () => "ไทย" } };
  const inputName = (action: string) => `key of ${action}`;
  const { call } = testHost(words, { members: ["5", "0", "7"], english: true, inputName });
  const result = call(key, self, ...args);
  if (typeof answer === "object" && answer) expect(result).toMatchObject(answer);
  else expect(result).toBe(answer);
});

test("packed data fills an array by its element type, as far as it reaches", () => {
  const { host, call } = testHost();
  const filled = (type: string, __blob: string) => {
    const array = host.rt.newarr(3, type);
    call("RuntimeHelpers.InitializeArray", null, array, { __blob });
    return array;
  };
  expect([filled("Int16", "0100FFFF"), filled("Single", "0000803F0"), filled("Byte", "ffzz0102")]).toEqual([
    [1, -1, 0],
    [1, 0, 0],
    [255, 0, 1],
  ]);
});

test("a spring stops at its target, also in a step of no time", () => {
  const { call } = testHost();
  const speed = cell(100);
  expect([call("Mathf.SmoothDamp", null, 0, 1, speed, 1, 0, 0.5), speed.get()]).toEqual([1, 0]);
  expect([call("Mathf.SmoothDamp", null, 1, 1, speed, 1, 0, 0), speed.get()]).toEqual([1, 0]);
});

test("a ray finds the map in script space, for the one form that is served and on its layer", () => {
  const { host, call } = testHost();
  const hit = cell(null);
  const cast = (signature: string, mask: number) =>
    host.rt.call("Physics.Raycast", signature, null, [v(1, 2, 3), v(0, -1, 1), hit, 10, mask]);
  expect([cast("ooof", 1), cast("ooofi", 2), cast("ooofi", 1)]).toEqual([0, 0, 1]);
  expect([call("RaycastHit.get_point", hit), call("RaycastHit.get_normal", hit)]).toMatchObject([
    near(1, 0, 5),
    near(0, 1, 0),
  ]);
});

test("turning around a point goes against the turn about an axis", () => {
  const { host, call } = testHost();
  const go = host.spawner.spawnNode("Moon", v(1, 0, 0));
  call("Transform.RotateAround", go.transform, v(), v(0, 1, 0), 90);
  expect(go.position).toMatchObject(near(0, 0, 1));
});
