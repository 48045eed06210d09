// Where a game object is, how it is turned, and what it hangs on.

import { MathUtils } from "three";
import { findNode } from "../../world/scene/node-names";
import {
  addVectors,
  invertQuaternion,
  lookRotation,
  multiplyQuaternions,
  quaternionToEuler,
  rotateByQuaternion,
  subVectors,
  toEngineVector,
  toScriptVector,
  turnAbout,
} from "../core/maths";
import {
  deref,
  fieldOf,
  num,
  numOr,
  type ScriptValue,
  scriptQuaternion,
  scriptVector3,
  textOf,
  vectorOf,
} from "../core/values";
import { leafOf, type ScriptGameObject } from "../host/game-object";
import type { ScriptHost } from "../host/host";
import { turnByAngles, vectorArguments } from "./maths";
import { onObject } from "./scene";
import { type CallRows, type EngineCall, members, nothing } from "./table";

/** The other space is the object's own. */
const worldSpace = 0;

const zero = () => scriptVector3();

/** Turns about the vertical axis alone. */
export function turnTo(go: ScriptGameObject, point: ScriptValue): void {
  const { x, z } = subVectors(point, go.position);
  go.rotation = lookRotation(scriptVector3(x, 0, z));
}

const axis = (x: number, y: number, z: number): EngineCall =>
  onObject(
    (go) => rotateByQuaternion(go.rotation, scriptVector3(x, y, z)),
    () => scriptVector3(x, y, z),
  );

/** Takes a vector from one space into another. Without an object both are the same. */
const converts =
  (convert: (vector: ScriptValue, position: ScriptValue, rotation: ScriptValue) => ScriptValue): EngineCall =>
  (args, self, { objects }) => {
    const go = objects.goOf(self);
    return convert(vectorArguments(args)[0], go?.position, go?.rotation);
  };

function setParent(go: ScriptGameObject, [transform]: readonly ScriptValue[], host: ScriptHost): void {
  const parent = host.objects.goOf(transform);
  const rider = go.player ?? go.peer;
  if (go === host.camera.go) host.camera.parentNode = parent?.node ?? null;
  else if (rider) Object.assign(rider, { rideOn: parent?.obj ?? null, rideAt: null });
  else if (go.node && host.spawner.spawned.has(go.node)) {
    (parent?.front ?? host.ctx.engine.scene).attach(go.node);
    go.carrier = parent?.obj ? parent : null;
  }
}

export const transformCalls: CallRows = members("Transform", {
  get_position: onObject((go) => go.position, zero),
  set_position: onObject((go, [position]) => {
    go.position = position;
  }),
  get_localPosition: onObject((go) => (go.carrier ? toScriptVector(go.node?.position) : go.position), zero),
  set_localPosition: onObject((go, [position]) => {
    if (go.carrier && go.node) toEngineVector(position, go.node.position);
    else go.position = position;
  }),
  get_rotation: onObject((go) => go.rotation, scriptQuaternion),
  set_rotation: onObject((go, [rotation]) => {
    go.rotation = rotation;
  }),
  get_localRotation: onObject((go) => go.localRotation, scriptQuaternion),
  set_localRotation: onObject((go, [rotation]) => {
    go.localRotation = rotation;
  }),
  get_forward: axis(0, 0, 1),
  get_right: axis(1, 0, 0),
  get_up: axis(0, 1, 0),
  get_eulerAngles: onObject((go) => quaternionToEuler(go.rotation), zero),
  set_eulerAngles: onObject((go, [angles]) => {
    go.rotation = turnByAngles(angles);
  }),
  get_localEulerAngles: onObject((go) => quaternionToEuler(go.localRotation), zero),
  set_localEulerAngles: onObject((go, [angles]) => {
    go.localRotation = turnByAngles(angles);
  }),
  get_localScale(_, self, { objects }) {
    const { x = 1, y = 1, z = 1 } = objects.goOf(self)?.posed?.scale ?? {};
    return scriptVector3(x, y, z);
  },
  set_localScale: onObject((go, [scale]) => void go.obj?.scale.copy(vectorOf(scale))),
  TransformDirection: converts((vector, _, rotation) => rotateByQuaternion(rotation, vector)),
  InverseTransformDirection: converts((vector, _, rotation) =>
    rotateByQuaternion(invertQuaternion(rotation), vector),
  ),
  TransformPoint: converts((point, position, rotation) =>
    addVectors(position, rotateByQuaternion(rotation, point)),
  ),
  InverseTransformPoint: converts((point, position, rotation) =>
    rotateByQuaternion(invertQuaternion(rotation), subVectors(point, position)),
  ),
  LookAt: onObject((go, [target], { objects }) => turnTo(go, objects.goOf(target)?.position ?? target)),
  RotateAround: onObject((go, [pivot, about, degrees]) => {
    const part = (name: string, fallback: number): number => numOr(fieldOf(deref(about), name), fallback);
    const turn = turnAbout(
      scriptVector3(part("x", 0), part("y", 1), part("z", 0)),
      -MathUtils.degToRad(num(degrees)),
    );
    go.position = addVectors(pivot, rotateByQuaternion(turn, subVectors(go.position, pivot)));
    go.rotation = multiplyQuaternions(turn, go.rotation);
  }),
  Rotate: onObject((go, args) => {
    const [angles, space] = vectorArguments(args);
    const turn = turnByAngles(angles);
    go.rotation =
      space === worldSpace ? multiplyQuaternions(turn, go.rotation) : multiplyQuaternions(go.rotation, turn);
  }),
  Translate: onObject((go, args) => {
    const [step, space] = vectorArguments(args);
    go.position = addVectors(
      go.position,
      space === worldSpace ? step : rotateByQuaternion(go.rotation, step),
    );
  }),
  "Find FindChild": onObject((go, [path], { objects }) => {
    const name = leafOf(textOf(path));
    const node = name ? (findNode(go.rig, name) ?? findNode(go.obj, name)) : null;
    return node && objects.nodeGO(node).transform;
  }),
  get_parent: nothing,
  set_parent: onObject(setParent),
  get_childCount: (_, self, { objects }) => objects.goOf(self)?.obj?.children.length ?? 0,
});
