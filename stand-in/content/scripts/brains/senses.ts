// What the AI scripts know of the objects that the client hands them, and the few sums that all of them do.
import type { Runtime, Vector } from "../kit/game";

export interface Body {
  readonly layer: number;
  readonly radius: number;
  readonly transform: { position: Vector };
}

export interface Control {
  readonly gameObject: Body;
  readonly ActorNr: number;
  readonly Race: number;
  readonly hp: number;
  readonly mhp: number;
  readonly runSpeed: number;
  readonly recieveTarget: number;
  readonly mSummoner: Body | null;
  readonly mOriginalPosition: Vector;
  readonly actionTime: number;
  actionState: string;
  myAttackTarget: Body | null;
  moveSpeed: number;
  vMovement: Vector;
  isTimeOut(name: string): number;
  addTimeOut(name: string, seconds: number): void;
  hasSkill(id: number): number;
  addHate(actor: number, amount: number): void;
  getHate(actor: number): number;
  getHateTarget(preferred: number, range: number): Body | null;
  turnToPos(point: Vector): void;
}

export const ask = <T>(rt: Runtime, name: string, receiver: unknown = null, ...args: unknown[]): T =>
  rt.call(name, "o".repeat(args.length), receiver, args) as T;

export const controlOf = (rt: Runtime, object: unknown): Control =>
  ask(rt, "GameObject.GetComponent", object, "CharacterControl");

export const placeOf = ({ transform }: Body): Vector => transform.position;

export const wayTo = (rt: Runtime, from: Body, to: Vector): Vector =>
  ask(rt, "Vector3.op_Subtraction", null, to, placeOf(from));

export const flatLength = ({ x, z }: Vector): number => Math.hypot(x, z);
