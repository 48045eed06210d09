// A gun that turns after its target, and a stone that lets a hammer fall.
import { type Object3D, Quaternion, Vector3 } from "three";
import { pick } from "../../../../core/random";
import { soundDirector } from "../../../../world/sound/sound-director";
import { type Flat, type Point, yawOf } from "../../../../world/space";
import type { StructureAction } from "../../../relay/monsters";
import { talentScaled } from "../../../rules/formulas";
import { raised, upAxis } from "../../../space/directions";
import { refuses } from "../../stats";
import { type Character, middle } from "../characters";
import { find } from "../looks";
import { look, Structure } from "../structure";

const burstLength = 20;
const toTarget = new Vector3();

/** The joint that turns, how it rests, and the vertical as its parent sees it. */
interface Leg {
  readonly node: Object3D;
  readonly rest: Quaternion;
  readonly up: Vector3;
  readonly yaw: number;
}

export class AutoGallonGun extends Structure {
  override readonly gated = true;
  private target: Character | null = null;
  private leg: Leg | null | undefined;

  override awake(): void {
    this.lookAt = this.now + 2;
    this.begin("create", "create");
    this.clip("create", true);
    soundDirector.play("AutoGallonGun", "create", { pos: this.m.pos });
    this.standByAfter(0.8, () => this.clip("root"));
  }

  override ai(): void {
    const { m } = this;
    if (this.looks(1)) {
      const near = this.host.characters.enemies(m, 32);
      this.target = near.length > 0 ? pick(near) : null;
      if (!this.target) return;
      const dir = middle(this.target).sub(m.pos).normalize();
      this.fire(m.pos, dir, true);
      this.send(1, { dir });
    } else if (this.target && this.state === "standby") {
      if (toTarget.subVectors(this.target.pos, m.pos).lengthSq() > 1600) this.target = null;
      else this.aim(toTarget);
    }
  }

  override act({ code, pos, dir }: StructureAction): void {
    if (code === 1) this.fire(pos, dir, false);
  }

  private findLeg(): Leg | null {
    const node = find(this.m, /^leg1/);
    if (!node?.parent) return null;
    const up = upAxis.clone().applyQuaternion(node.parent.getWorldQuaternion(new Quaternion()).invert());
    return { node, rest: node.quaternion.clone(), up, yaw: this.m.yaw };
  }

  private aim({ x, z }: Readonly<Flat>): void {
    if (this.leg === undefined) this.leg = this.findLeg();
    if (!this.leg || (x === 0 && z === 0)) return;
    const { node, rest, up, yaw } = this.leg;
    node.quaternion.setFromAxisAngle(up, yawOf(x, z) - yaw).multiply(rest);
  }

  private fire(from: Readonly<Point>, dir: Readonly<Point>, damage: boolean): void {
    const start = new Vector3().copy(from);
    const ahead = new Vector3(dir.x, 0, dir.z).normalize();
    this.begin("nAttack");
    this.to("nAttack", 2);
    this.aim(dir);
    this.clip("fire");
    soundDirector.play("AutoGallonGun", "RPC_nAttack", { pos: start });
    this.fx("@nAttack", raised(start, 1.5), look(ahead));
    if (damage) {
      this.after(0.1, () => this.burst(start, ahead));
      this.after(0.2, () => this.burst(start.clone().addScaledVector(ahead, burstLength), ahead));
    }
    this.standByAfter(0.7, () => this.clip("root"));
  }

  private burst(start: Vector3, dir: Vector3): void {
    const lane = { start, dir, near: 0.2, far: 0.5, length: burstLength, height: 2 };
    for (const victim of this.host.characters.rect(this.m, lane))
      this.blow(victim, Math.floor(0.65 * this.m.stats.atk), 1, { move: "nAttack" });
  }

  override dead(): number {
    this.clip("destroy", true);
    return 3;
  }
}

/** By a structure's race: the races that it cannot see. */
const raceBlindness: ReadonlyMap<number, readonly number[]> = new Map([
  [1, [2, 6]],
  [3, [4, 5]],
  [5, [2, 3, 6]],
  [6, [2]],
]);

const hammerCodes = { hammer: 1, fall: 2 } as const;

export class HammerStone extends Structure {
  private sees(one: Character): boolean {
    const { world } = this;
    if (raceBlindness.get(world.brains.raceOf(this.m))?.includes(one.race)) return false;
    return (
      !this.has(one, "invisible") && !this.has(one, "blend") && !(one.m && refuses(world, one.m, "target"))
    );
  }

  override ai(): void {
    const target = this.looks(2) && this.host.characters.enemies(this.m, 50).find((one) => this.sees(one));
    if (!target) return;
    this.hammer();
    this.fall(target.pos.clone(), true);
    this.send(hammerCodes.fall, { pos: target.pos });
    this.send(hammerCodes.hammer, { arg: target.actor });
  }

  override act({ code, pos }: StructureAction): void {
    if (code === hammerCodes.hammer) this.hammer();
    else if (code === hammerCodes.fall) this.fall(pos, false);
  }

  private hammer(): void {
    this.begin("stoneHammer");
    this.to("nAttack", 6);
    this.standByAfter(0.4);
  }

  private fall(point: Readonly<Point>, damage: boolean): void {
    const { m } = this;
    this.fx("@stoneHammer", point);
    const land = (): void => {
      for (const victim of this.host.characters.area(m, point, 3, 6))
        this.blow(victim, talentScaled(40, this.statOf("tal"), m.stats.lck), 40, { move: "stoneHammer" });
    };
    if (damage) this.after(1, land, true);
  }

  override dead(): number {
    this.clip("ko", true);
    return 3;
  }
}
