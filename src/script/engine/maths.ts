// Vectors, rotations, colours, numbers and dice. All of it stays in script space.
import { MathUtils, Quaternion, Vector3 } from "three";
import { clamp, clamp01, lerp } from "../../core/numbers";
import type { Random } from "../../core/random";
import {
  addVectors,
  crossVectors,
  dotVectors,
  eulerToQuaternion,
  fromEngineQuaternion,
  invertQuaternion,
  lerpVectors,
  lookRotation,
  multiplyQuaternions,
  normalizeVector,
  quaternionToEuler,
  rotateByQuaternion,
  scaleVector,
  toEngineQuaternion,
  turnAbout,
  vectorLength,
} from "../core/maths";
import { ofNumbers, randomCalls } from "../core/plain-calls";
import {
  areaOf,
  deref,
  fieldOf,
  flag,
  hasPlace,
  int,
  isCell,
  isRecord,
  num,
  numOr,
  type ScriptValue,
  type ScriptVector3,
  scriptColor,
  scriptVector2,
  scriptVector3,
  tagOf,
  textOf,
  tintOf,
  vectorOf,
} from "../core/values";
import type { ScriptHost } from "../host/host";
import { type CallRows, type EngineCall, members, nothing } from "./table";

const copyOf = (v: ScriptValue): ScriptVector3 => scaleVector(v, 1);

const angleBetween = (a: ScriptValue, b: ScriptValue): number =>
  Math.acos(clamp(dotVectors(normalizeVector(a), normalizeVector(b)), -1, 1));

/** Three numbers or one vector, and the argument after them. */
export function vectorArguments(args: readonly ScriptValue[]): [vector: ScriptVector3, next: ScriptValue] {
  const [x, y, z, next] = args;
  return isRecord(x) ? [copyOf(x), y] : [scriptVector3(num(x), num(y), num(z)), next];
}

export function turnByAngles(angles: ScriptValue) {
  const { x, y, z } = vectorOf(angles);
  return eulerToQuaternion(x, y, z);
}

/** One step of a spring that doesn't swing past its target. */
function damp(current: number, target: number, velocity: number, smoothTime: number, dt: number) {
  const omega = 2 / Math.max(0.0001, smoothTime);
  const x = omega * dt;
  const fade = 1 / (1 + x + 0.48 * x * x + 0.235 * x * x * x);
  const change = current - target;
  const rest = (velocity + omega * change) * dt;
  const value = target + (change + rest) * fade;
  if (target - current > 0 === value > target) return { value: target, velocity: 0 };
  return { value, velocity: (velocity - omega * rest) * fade };
}

const dampVector: EngineCall = ([current, target, speed, time, , dt], _, host) => {
  const [x, y, z] = (["x", "y", "z"] as const).map((axis) =>
    damp(
      vectorOf(current)[axis],
      vectorOf(target)[axis],
      vectorOf(speed)[axis],
      num(time),
      numOr(dt, host.dt),
    ),
  );
  if (isCell(speed)) speed.set(scriptVector3(x.velocity, y.velocity, z.velocity));
  return scriptVector3(x.value, y.value, z.value);
};

const dampNumber: EngineCall = ([current, target, speed, time, , dt], _, host) => {
  const step = damp(num(current), num(target), num(deref(speed)), num(time), numOr(dt, host.dt));
  if (isCell(speed)) speed.set(step.velocity);
  return step.value;
};

const rotateTowards: EngineCall = ([current, target, mostAngle, mostChange]) => {
  const from = vectorLength(current);
  const to = vectorLength(target);
  if (from === 0 || to === 0) return copyOf(target);
  const u = scaleVector(current, 1 / from);
  const v = scaleVector(target, 1 / to);
  const angle = angleBetween(u, v);
  const share = angle === 0 ? 1 : Math.min(1, num(mostAngle) / angle);
  const axis = crossVectors(u, v);
  const sine = vectorLength(axis);
  const turns = sine * sine > 1e-12 && share < 1;
  const way = turns ? rotateByQuaternion(turnAbout(scaleVector(axis, 1 / sine), angle * share), u) : v;
  return scaleVector(way, from + clamp(to - from, -num(mostChange), num(mostChange)));
};

const vectorCalls = members("Vector3", {
  Slerp: ([a, b, t]) => lerpVectors(a, b, num(t)),
  SmoothDamp: dampVector,
  RotateTowards: rotateTowards,
  Normalize_: nothing,
  Angle: ([a, b]) => MathUtils.radToDeg(angleBetween(a, b)),
  get_Item: ([index], self) => fieldOf(vectorOf(self), "xyz".charAt(int(index))),
  ToString: (_, self) => textOf(copyOf(self)),
});

const direction = (v: ScriptValue): Vector3 => new Vector3().copy(normalizeVector(v));

const quaternionCalls = members("Quaternion", {
  Euler: (args) => turnByAngles(vectorArguments(args)[0]),
  LookRotation: ([forward, up]) => lookRotation(forward, up),
  op_Multiply: ([a, b]) =>
    tagOf(deref(b)) === "Quaternion" ? multiplyQuaternions(a, b) : rotateByQuaternion(a, b),
  "Slerp Lerp": ([a, b, t]) =>
    fromEngineQuaternion(toEngineQuaternion(a).slerp(toEngineQuaternion(b), clamp01(num(t)))),
  AngleAxis: ([degrees, axis]) => turnAbout(axis, MathUtils.degToRad(num(degrees))),
  FromToRotation: ([a, b]) =>
    fromEngineQuaternion(new Quaternion().setFromUnitVectors(direction(a), direction(b))),
  Inverse: ([q]) => invertQuaternion(q),
  get_eulerAngles: (_, self) => quaternionToEuler(self),
  set_eulerAngles([angles], self) {
    const own = deref(self);
    if (isRecord(own)) Object.assign(own, turnByAngles(angles));
  },
});

const numbersIn = (args: readonly ScriptValue[]): number[] =>
  (Array.isArray(args[0]) ? args[0] : args).map(num);

const numberCalls = members("Mathf", {
  Tan: ofNumbers(Math.tan),
  Max: (args) => Math.max(...numbersIn(args)),
  Min: (args) => Math.min(...numbersIn(args)),
  Round: ofNumbers(Math.round),
  SmoothStep: ofNumbers((from, to, t) => lerp(from, to, MathUtils.smoothstep(t, 0, 1))),
  PingPong: ofNumbers((t, length) => length - Math.abs((t % (2 * length)) - length)),
  Repeat: ofNumbers((t, length) => t - Math.floor(t / length) * length),
  Approximately: ofNumbers((a, b) => flag(Math.abs(a - b) < 0.000001)),
  SmoothDamp: dampNumber,
});

const eitherWay = (dice: Random): number => 2 * dice() - 1;
const inCube = (dice: Random): ScriptVector3 =>
  scriptVector3(eitherWay(dice), eitherWay(dice), eitherWay(dice));
const usualSpread = 3;

export const mathsCalls: CallRows = [
  ...vectorCalls,
  ...quaternionCalls,
  ...numberCalls,
  ...members("Vector2", {
    op_Addition([a, b]) {
      const { x, y } = addVectors(a, b);
      return scriptVector2(x, y);
    },
    get_zero: () => scriptVector2(),
  }),
  ...members("Color", {
    Lerp([from, to, share]) {
      const [a, b, t] = [tintOf(from), tintOf(to), num(share)];
      return scriptColor(lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t));
    },
    get_white: () => scriptColor(1, 1, 1, 1),
    get_black: () => scriptColor(0, 0, 0, 1),
    get_clear: () => scriptColor(0, 0, 0, 0),
    get_red: () => scriptColor(1, 0, 0, 1),
  }),
  ...members("Math", {
    vFlat: ([v]) => scriptVector3(vectorOf(v).x, 0, vectorOf(v).z),
    div: ([a, b], _, { rt }) => rt.idiv(a, b),
    divf: ofNumbers((a, b) => (b === 0 ? 0 : a / b)),
    "getRandomSpawnPos getSpawnPos": ([centre, spread], _, { dice }) =>
      addVectors(
        centre,
        scaleVector(scriptVector3(eitherWay(dice), 0, eitherWay(dice)), numOr(spread, usualSpread)),
      ),
  }),
  ...randomCalls<ScriptHost>(({ dice }) => dice),
  ...members("Random", {
    get_insideUnitSphere(_args, _self, { dice }) {
      const point = inCube(dice);
      return vectorLength(point) > 1 ? normalizeVector(point) : point;
    },
    get_insideUnitCircle(_args, _self, { dice }) {
      const angle = 2 * Math.PI * dice();
      const radius = Math.sqrt(dice());
      return scriptVector2(Math.cos(angle) * radius, Math.sin(angle) * radius);
    },
    get_onUnitSphere(_args, _self, { dice }) {
      const point = normalizeVector(inCube(dice));
      return vectorLength(point) > 0 ? point : scriptVector3(0, 1, 0);
    },
  }),
  ...members("Rect", {
    get_x: (_, self) => areaOf(self).x,
    get_y: (_, self) => areaOf(self).y,
    get_width: (_, self) => areaOf(self).width,
    get_height: (_, self) => areaOf(self).height,
    Contains([point], self) {
      const { x, y } = vectorOf(point);
      const area = areaOf(self);
      return flag(
        hasPlace(point) && x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height,
      );
    },
  }),
  ...members("Bounds", {
    get_center: (_, self) => copyOf(fieldOf(deref(self), "center")),
    get_extents: (_, self) => copyOf(fieldOf(deref(self), "extents")),
    get_size: (_, self) => scaleVector(fieldOf(deref(self), "extents"), 2),
  }),
];
