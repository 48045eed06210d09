// The moving parts of a cannon mount: the base turns, the barrel pitches, the gears run with it.
import { MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import { clamp } from "../../core/numbers";

/** Degrees per second at a full stick. */
const turretRate = 12;
const gearRate = 120;
const lowestPitch = 30;
const levelPitch = 90;
/** A shot begins this far before the barrel's pivot. */
const muzzleReach = 1;

const zAxis = new Vector3(0, 0, 1);
const yAxis = new Vector3(0, 1, 0);
const turned = new Quaternion();

/** How the parts turn by degrees: the base about its z axis, the barrel and the gears about their y axis. */
const turretAxisRotations = {
  yaw: (degrees: number, out = turned): Quaternion =>
    out.setFromAxisAngle(zAxis, MathUtils.degToRad(degrees)),
  pitch: (degrees: number, out = turned): Quaternion =>
    out.setFromAxisAngle(yAxis, -MathUtils.degToRad(degrees)),
};

export class Turret {
  readonly cannon1: Object3D | undefined;
  readonly cannon2: Object3D | undefined;
  readonly gear1: Object3D | undefined;
  readonly gear2: Object3D | undefined;
  yaw = 0;
  pitch = levelPitch;
  /** The angles that another player reported. */
  want: [pitch: number, yaw: number] | null = null;

  constructor(model: Object3D) {
    this.cannon1 = model.getObjectByName("cannon1");
    this.cannon2 = model.getObjectByName("cannon2");
    this.gear1 = model.getObjectByName("gear1");
    this.gear2 = model.getObjectByName("gear2");
  }

  /** Turns the cannon by the player's axes. Answers [pitch, yaw] in degrees. */
  aim(h: number, v: number, dt: number): [pitch: number, yaw: number] | null {
    if (!this.cannon1 || !this.cannon2) return null;
    this.yaw = (this.yaw - turretRate * h * dt + 360) % 360;
    this.pitch = clamp(this.pitch + turretRate * v * dt, lowestPitch, levelPitch);
    turretAxisRotations.yaw(this.yaw, this.cannon1.quaternion);
    turretAxisRotations.pitch(this.pitch, this.cannon2.quaternion);
    if (v !== 0) {
      const turn = turretAxisRotations.pitch(gearRate * v * dt);
      this.gear1?.quaternion.multiply(turn);
      this.gear2?.quaternion.multiply(turn);
    }
    return [this.pitch, this.yaw];
  }

  /** Eases toward the angles that another player reported. */
  follow(dt: number): void {
    if (!this.want) return;
    const [pitch, yaw] = this.want;
    const part = Math.min(1, dt);
    this.cannon2?.quaternion.slerp(turretAxisRotations.pitch(pitch), part);
    this.cannon1?.quaternion.slerp(turretAxisRotations.yaw(yaw), part);
  }

  /** Where a shot leaves the barrel, and which way. */
  muzzle(): { at: Vector3; dir: Vector3 } | null {
    const barrel = this.cannon2;
    if (!barrel) return null;
    const at = barrel.getWorldPosition(new Vector3());
    const dir = new Vector3(0, 0, 1).transformDirection(barrel.matrixWorld);
    return { at: at.addScaledVector(dir, muzzleReach), dir };
  }
}
