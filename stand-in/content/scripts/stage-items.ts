// Writes what lies beside a stage's script. Places are spots of the map's plan; the files have them in scene space.
import { Matrix4, Quaternion, Vector3 } from "three";
import type { Vec3 } from "../kit/mesh";
import type { Spot } from "../maps/plan";
import { missionGround } from "../missions/field";

/** A record of data/missionInteract.json. */
export type StageItem = Readonly<Record<string, unknown>>;

export const over = ([x, z]: Spot, up = 0): Vec3 => [x, missionGround + up, -z];

/** A marker for a shot from one point to another. */
export function view(from: Vec3, to: Vec3): number[] {
  const look = new Matrix4().lookAt(new Vector3(...from), new Vector3(...to), new Vector3(0, 1, 0));
  return [...from, ...new Quaternion().setFromRotationMatrix(look).toArray()].map((n) =>
    Number(n.toFixed(5)),
  );
}

/** A box that stands on the ground. */
export const boxOn = (spot: Spot, [wide, tall, deep]: Vec3) => ({
  c: over(spot, tall / 2),
  h: [wide / 2, tall / 2, deep / 2],
  q: [0, 0, 0, 1],
});

export const sphereOn = (spot: Spot, r: number) => ({ c: over(spot, 0.5), r });

/** The command is a method of the script's main class. */
const ofKind =
  (kind: string) =>
  (name: string, spot: Spot, command: string, more: StageItem = {}): StageItem => ({
    kind,
    name,
    pos: over(spot),
    command,
    ...more,
  });

export const npc = ofKind("npc");
export const icon = ofKind("icon");
/** These three need a `box` or a `sphere`. */
export const enter = ofKind("enter");
export const exit = ofKind("exit");
export const trigger = ofKind("trigger");

/** Values for the fields of the script's main object. */
export const ownFields = (fields: StageItem): StageItem => ({ kind: "self", fields });
