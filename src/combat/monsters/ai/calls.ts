// What a brain's script may ask of the engine and the game, beyond the calls that all scripts share.
import { MathUtils } from "three";
import { clamp, clamp01, lerp } from "../../../core/numbers";
import { random, randomFloat } from "../../../core/random";
import {
  dotVectors,
  lerpVectors,
  lookRotation,
  normalizeVector,
  rotateByQuaternion,
  scaleVector,
  tinyLength,
  vectorLength,
} from "../../../script/core/maths";
import {
  type Call,
  listOf,
  nothing,
  ofNumbers,
  plainCalls,
  randomCalls,
  rowsFor,
} from "../../../script/core/plain-calls";
import {
  deref,
  fieldOf,
  flag,
  hasPlace,
  looselyEqual,
  NullObject,
  num,
  type ScriptValue,
  type ScriptVector3,
  scriptVector3,
  tagOf,
  textOf,
  truthy,
  vectorOf,
} from "../../../script/core/values";
import { flatDistanceSq } from "../../space/shapes";
import type { AiGameObject } from "./objects";

/** What the calls need of whoever runs the script. */
export interface CallHost {
  /**
   * The world's clock, against which hate is measured too.
   */
  readonly now: number;
  /**
   * Answers both the frame's and the fixed step's time, so scripts see no difference between them.
   */
  readonly dt: number;
  startCoroutine(iterator: ScriptValue): ScriptValue;
  /**
   * By the type's name; null when the object has no such component.
   */
  component(object: ScriptValue, type: string): ScriptValue;
  /**
   * `friends` turns the test of the layer round: true keeps those on the layer, false those on
   * other layers.
   */
  find(point: ScriptValue, range: number, layer: number, friends: boolean): AiGameObject[];
  findByName(path: ScriptValue): AiGameObject | null;
  findByTag(tag: string): AiGameObject[];
  /**
   * Gives 1 or 0 and writes the hit into the cell among the arguments.
   */
  raycast(args: readonly ScriptValue[]): number;
  readonly camera: object;
}

/**
 * Fixes the host's type once, so the rows below can use `host` without a type of their own.
 */
const members = rowsFor<CallHost>;

/**
 * A vector of almost no length has no direction, and the angle is then 0 instead of a division by
 * zero. The clamp catches rounding such as 1.0000000002, for which acos would give NaN.
 */
function radiansBetween(a: ScriptValue, b: ScriptValue): number {
  const lengths = vectorLength(a) * vectorLength(b);
  return lengths > 1e-9 ? Math.acos(clamp(dotVectors(a, b) / lengths, -1, 1)) : 0;
}

/** The unit direction at a share of the way from one to another. */
const blend = (a: ScriptValue, b: ScriptValue, share: number): ScriptVector3 =>
  normalizeVector(lerpVectors(normalizeVector(a), normalizeVector(b), share));

/**
 * An even height gives even points on a sphere, since bands of equal height have equal area; two
 * even angles would crowd the poles. A height of 0.6 leaves a circle of radius 0.8.
 */
function onUnitSphere(): ScriptVector3 {
  const height = randomFloat(-1, 1);
  const angle = randomFloat(0, 2 * Math.PI);
  const across = Math.sqrt(1 - height * height);
  return scriptVector3(across * Math.cos(angle), height, across * Math.sin(angle));
}

/**
 * Whatever truthy rejects counts as null, so two such values are equal. All else is compared by
 * identity, which works for monsters and players because the host hands out the same object for
 * each every time.
 */
const sameObject = ([a, b]: readonly ScriptValue[]): boolean =>
  (truthy(a) ? a : null) === (truthy(b) ? b : null);

/**
 * Height is left out and squares are compared, which spares the root. Of two at the same distance
 * the first found stays; without enemies the result is null.
 */
const closestEnemy: Call<CallHost> = ([point, range, layer], _, host) => {
  let closest: AiGameObject | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const enemy of host.find(point, num(range), num(layer), false)) {
    const distance = flatDistanceSq(enemy.posU, vectorOf(point));
    if (distance >= least) continue;
    least = distance;
    closest = enemy;
  }
  return closest;
};

const mathsCalls = [
  ...members("Vector3", {
    // Scripts expect degrees here, while RotateTowards below works in radians.
    Angle: ([a, b]) => MathUtils.radToDeg(radiansBetween(a, b)),
    // Direction and length are blended apart: halfway between lengths 2 and 4 the result is 3
    // long, which a plain blend of the vectors would cut short.
    Slerp: ([a, b, t]) =>
      scaleVector(blend(a, b, clamp01(num(t))), lerp(vectorLength(a), vectorLength(b), num(t))),
    // Turns the largest step into a share of the whole angle: 0.1 of 0.5 radians is a share of
    // 0.2. The lower bound keeps the division defined when both point the same way.
    RotateTowards: ([a, b, most]) => blend(a, b, num(most) / Math.max(tinyLength, radiansBetween(a, b))),
  }),
  ...members("Quaternion", {
    LookRotation: ([forward]) => lookRotation(forward),
    // Monsters stand upright, so only the yaw counts.
    Euler([x, y]) {
      // Takes either one vector or separate numbers. A yaw of 90 degrees looks along (1, 0, 0),
      // and 0 looks along (0, 0, 1).
      const yaw = MathUtils.degToRad(hasPlace(x) ? vectorOf(x).y : num(y));
      return lookRotation(scriptVector3(Math.sin(yaw), 0, Math.cos(yaw)));
    },
    op_Multiply: ([a, b]) => (tagOf(deref(b)) === "Vector3" ? rotateByQuaternion(a, b) : a),
  }),
  ...members("Mathf", {
    Min: ofNumbers((a, b) => Math.min(a, b)),
    Max: ofNumbers((a, b) => Math.max(a, b)),
  }),
  ...randomCalls<CallHost>(() => random),
  ...members("Random", {
    get_onUnitSphere: onUnitSphere,
    // Volume grows with the cube of the radius, so the cube root spreads the points evenly: a draw
    // of 0.125 lands at radius 0.5. Without it they would crowd the centre.
    get_insideUnitSphere: () => scaleVector(onUnitSphere(), Math.cbrt(random())),
  }),
];

const languageCalls = [
  ...members("MonoBehaviour", {
    "StartCoroutine StartCoroutine_Auto": ([it], _, host) => host.startCoroutine(it),
  }),
  ...members("Object", {
    op_Implicit: ([value]) => flag(truthy(value)),
    // Not the loose comparison of RuntimeServices below, which has its own rule.
    op_Equality: (args) => flag(sameObject(args)),
    op_Inequality: (args) => flag(!sameObject(args)),
    get_name: (_, self) => fieldOf(self, "name") ?? "",
  }),
  ...members("RuntimeServices", { op_Equality: ([a, b]) => flag(looselyEqual(a, b)) }),
  ...members("EngineRuntimeServices", {
    GetProperty: ([object, name]) => fieldOf(deref(object), textOf(name)),
  }),
  ...members("Array", { "Add Push": ([value], self) => void listOf(self).push(value) }),
];

/**
 * All that depends on the stage goes through the host, so another host changes the answers without
 * touching this table.
 */
const worldCalls = [
  ...members("Time", {
    get_time: (_args, _self, host) => host.now,
    "get_deltaTime get_fixedDeltaTime": (_args, _self, host) => host.dt,
  }),
  ...members("Camera", { get_main: (_args, _self, host) => host.camera }),
  ...members("Component GameObject", {
    // The type may be named by any value that textOf can read; the host looks it up by that text.
    GetComponent: ([type], self, host) => host.component(self, textOf(type)),
  }),
  ...members("GameObject", {
    Find: ([path], _, host) => host.findByName(path),
    FindGameObjectsWithTag: ([tag], _, host) => host.findByTag(textOf(tag)),
  }),
  ...members("Hate", {
    findEnemies: ([point, range, layer], _, host) => host.find(point, num(range), num(layer), false),
    findFriends: ([point, range, layer], _, host) => host.find(point, num(range), num(layer), true),
    findClosestEnemy: closestEnemy,
  }),
  ...members("Physics", { Raycast: (args, _, host) => host.raycast(args) }),
  ...members("RaycastHit", {
    // A hit that was never filled reads as the origin with its normal straight up, so scripts
    // always get vectors.
    get_point: (_, self) => fieldOf(self, "point") ?? scriptVector3(),
    get_normal: (_, self) => fieldOf(self, "normal") ?? scriptVector3(0, 1, 0),
  }),
];

/** Sounds, effects and talk come from the timelines of moves, so what scripts ask of them is let pass. */
const idleCalls = [
  ...members("NetClient", { IsInitialized: () => 1 }),
  ...members("Language", { getMessage: () => "" }),
  ...members("AudioSource", { "Play Stop": nothing, get_isPlaying: () => 0 }),
  ...members("Component", { "get_audio get_networkView get_particleEmitter": () => NullObject }),
  ...members("Debug", { "DrawLine DrawRay": nothing }),
  ...members("Chat", { SubmitChat: nothing }),
  ...members("Owl1 Owl2", { helpEvent: nothing }),
  ...members("NetworkView", { RPC: nothing }),
  ...members("ParticleEmitter", { set_emit: nothing }),
  ...members("Object", { "Destroy Instantiate": nothing }),
];

/**
 * In a Map the last entry of a key wins, so a row from a later list replaces one of the same name
 * from plainCalls.
 */
export const aiCalls: ReadonlyMap<string, Call<CallHost>> = new Map([
  ...plainCalls,
  ...mathsCalls,
  ...languageCalls,
  ...worldCalls,
  ...idleCalls,
]);
