// Sums on the scripts' vectors and rotations, and the border between their space and the scene's, where z is mirrored.
import { Euler, MathUtils, Matrix4, Quaternion, Vector3 } from "three";
import { clamp01 } from "../../core/numbers";
import { contentPoint } from "../../world/space";
import {
  type ScriptQuaternion,
  type ScriptValue,
  type ScriptVector3,
  scriptQuaternion,
  scriptVector3,
  type Turn,
  turnOf,
  vectorOf,
} from "./values";

/** A vector this short has no direction. */
export const tinyLength = 0.00001;

export function addVectors(a: ScriptValue, b: ScriptValue): ScriptVector3 {
  const p = vectorOf(a);
  const q = vectorOf(b);
  return scriptVector3(p.x + q.x, p.y + q.y, p.z + q.z);
}

export function subVectors(a: ScriptValue, b: ScriptValue): ScriptVector3 {
  const p = vectorOf(a);
  const q = vectorOf(b);
  return scriptVector3(p.x - q.x, p.y - q.y, p.z - q.z);
}

export function scaleVector(v: ScriptValue, k: number): ScriptVector3 {
  const { x, y, z } = vectorOf(v);
  return scriptVector3(x * k, y * k, z * k);
}

export function dotVectors(a: ScriptValue, b: ScriptValue): number {
  const p = vectorOf(a);
  const q = vectorOf(b);
  return p.x * q.x + p.y * q.y + p.z * q.z;
}

export function crossVectors(a: ScriptValue, b: ScriptValue): ScriptVector3 {
  const p = vectorOf(a);
  const q = vectorOf(b);
  return scriptVector3(p.y * q.z - p.z * q.y, p.z * q.x - p.x * q.z, p.x * q.y - p.y * q.x);
}

export const vectorLength = (v: ScriptValue): number => Math.sqrt(dotVectors(v, v));

export function normalizeVector(v: ScriptValue): ScriptVector3 {
  const length = vectorLength(v);
  return length > tinyLength ? scaleVector(v, 1 / length) : scriptVector3();
}

/** The point at a share of the way from a to b; never before a or past b. */
export const lerpVectors = (a: ScriptValue, b: ScriptValue, t: number): ScriptVector3 =>
  addVectors(a, scaleVector(subVectors(b, a), clamp01(t)));

/** The same four numbers for three.js to reckon with; nothing is mirrored. */
export function toEngineQuaternion(q: ScriptValue, out = new Quaternion()): Quaternion {
  const { x, y, z, w } = turnOf(q);
  return out.set(x, y, z, w);
}

export const fromEngineQuaternion = ({ x, y, z, w }: Readonly<Turn>): ScriptQuaternion =>
  scriptQuaternion(x, y, z, w);

const turn = new Quaternion();
const otherTurn = new Quaternion();
const point = new Vector3();
const angles = new Euler();
const basis = new Matrix4();

export function rotateByQuaternion(q: ScriptValue, v: ScriptValue): ScriptVector3 {
  const { x, y, z } = point.copy(vectorOf(v)).applyQuaternion(toEngineQuaternion(q, turn));
  return scriptVector3(x, y, z);
}

export const multiplyQuaternions = (a: ScriptValue, b: ScriptValue): ScriptQuaternion =>
  fromEngineQuaternion(toEngineQuaternion(a, turn).multiply(toEngineQuaternion(b, otherTurn)));

export const invertQuaternion = (q: ScriptValue): ScriptQuaternion =>
  fromEngineQuaternion(toEngineQuaternion(q, turn).invert());

/** The turn by an angle in radians about an axis of any length. */
export const turnAbout = (axis: ScriptValue, radians: number): ScriptQuaternion =>
  fromEngineQuaternion(turn.setFromAxisAngle(point.copy(normalizeVector(axis)), radians));

/** From degrees: about y, then x, then z. */
export function eulerToQuaternion(x: number, y: number, z: number): ScriptQuaternion {
  angles.set(MathUtils.degToRad(x), MathUtils.degToRad(y), MathUtils.degToRad(z), "YXZ");
  return fromEngineQuaternion(turn.setFromEuler(angles));
}

/** The degrees that `eulerToQuaternion` makes this rotation from; they may be negative. */
export function quaternionToEuler(q: ScriptValue): ScriptVector3 {
  const { x, y, z } = angles.setFromQuaternion(toEngineQuaternion(q, turn), "YXZ");
  return scriptVector3(MathUtils.radToDeg(x), MathUtils.radToDeg(y), MathUtils.radToDeg(z));
}

const worldUp = scriptVector3(0, 1, 0);

export function lookRotation(forward: ScriptValue, up: ScriptValue = worldUp): ScriptQuaternion {
  const f = normalizeVector(forward);
  if (vectorLength(f) === 0) return scriptQuaternion();
  const across = normalizeVector(crossVectors(up ?? worldUp, f));
  const r = vectorLength(across) === 0 ? scriptVector3(1, 0, 0) : across;
  const u = crossVectors(f, r);
  basis.set(r.x, u.x, f.x, 0, r.y, u.y, f.y, 0, r.z, u.z, f.z, 0, 0, 0, 0, 1);
  return fromEngineQuaternion(turn.setFromRotationMatrix(basis));
}

// The border ------------------------------------------------------------------------------------------------

export function toScriptVector(v: ScriptValue): ScriptVector3 {
  const { x, y, z } = vectorOf(v);
  // A script may print it, and should not meet a negative zero.
  return scriptVector3(x, y, 0 - z);
}

export function toEngineVector(v: ScriptValue, out = new Vector3()): Vector3 {
  const { x, y, z } = vectorOf(v);
  return contentPoint(x, y, z, out);
}

export const toScriptRotation = ({ x, y, z, w }: Readonly<Turn>): ScriptQuaternion =>
  scriptQuaternion(0 - x, 0 - y, z, w);

export function toSceneRotation(q: ScriptValue, out = new Quaternion()): Quaternion {
  const { x, y, z, w } = turnOf(q);
  return out.set(-x, -y, z, w);
}
