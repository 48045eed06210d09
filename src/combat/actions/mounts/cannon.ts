// The giga cannon: the movement keys turn its barrel, and every six seconds it throws a shell that shakes a whole field.
import { Quaternion, Vector3 } from "three";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import { addOverlayLayer, projectToScreen } from "../../../world/labels/overlay";
import type { PictureSheet } from "../../../world/labels/picture-sheet";
import { TextPicture } from "../../../world/labels/text-picture";
import { soundDirector } from "../../../world/sound/sound-director";
import { yawOf } from "../../../world/space";
import { flyLob, type LobBodies, rayBodies } from "../../arena/lobs";
import { yawTurn } from "../../space/directions";
import { MountLooks } from "./looks";
import type { MountContext, Rider } from "./types";

/** Seconds. */
const times = { setUp: 1, reload: 6, recoil: 0.8, fuse: 0.1, turning: 0.2 };
const shell = { speed: 30, life: 6, radius: 24, height: 6, damage: 1200, ko: 10 };
/** Degrees by which the barrel turns before the party is told. */
const toldTurn = 3;
const countdown = { layer: 6, up: 3, reach: 30, size: 20, colour: "rgb(204, 77, 77)" };

const rightAxis: Readonly<Vector3> = new Vector3(1, 0, 0);
const above = new Vector3();

/** The shortest turn from one angle to another, in degrees. */
const angleDelta = (a: number, b: number): number => ((((b - a) % 360) + 540) % 360) - 180;

export class Cannon {
  private readonly looks: MountLooks;
  private readyAt = 0;
  private lockedUntil = 0;
  private turningUntil = 0;
  private told: readonly [pitch: number, yaw: number] = [90, 0];
  private stopSound: (() => void) | null = null;
  private readonly countdown = new TextPicture();

  constructor(private readonly context: MountContext) {
    this.looks = new MountLooks(context.effects, "mount:DiduVizezu");
  }

  get locked(): boolean {
    return pageSeconds() < this.lockedUntil;
  }

  /** `seat` ends when he gets off. */
  mounted(seat: Lifetime): void {
    this.lockedUntil = pageSeconds() + times.setUp;
    this.readyAt = pageSeconds() + times.reload;
    this.told = [90, 0];
    seat.every((dt) => this.turn(dt));
    seat.add(addOverlayLayer(countdown.layer, (...view) => this.drawCountdown(...view)));
    seat.add(() => this.sound(false));
  }

  fire(seat: Lifetime): void {
    const { ride, player, arena, say, send } = this.context;
    if (pageSeconds() < this.readyAt) {
      say("Attack TimeOut!");
      return;
    }
    this.readyAt = pageSeconds() + times.reload;
    this.lockedUntil = pageSeconds() + times.recoil;
    send("ride:fire");
    this.recoil({ ride, pos: player.pos });
    seat.later(times.fuse, () => {
      const muzzle = ride.muzzle();
      if (!muzzle) return;
      this.launch(muzzle.at, muzzle.dir, rayBodies(arena), (point) => this.strike(point));
      send("ride:shell", [muzzle.at, muzzle.at.clone().add(muzzle.dir)]);
    });
  }

  recoil({ ride, pos }: Pick<Rider, "ride" | "pos">): void {
    if (!ride?.root) return;
    const at = pos.clone();
    ride.play("fire", true, 0);
    this.context.life.later(times.fuse, () => this.context.player.camera.shake(0.5, at));
  }

  launch(from: Vector3, dir: Vector3, bodies: LobBodies, onHit?: (point: Vector3) => void): void {
    const { looks } = this;
    const pitch = new Quaternion().setFromAxisAngle(rightAxis, -Math.atan2(dir.y, Math.hypot(dir.x, dir.z)));
    void looks.spawn("nAttack_fx", from.clone().add(dir), yawTurn(yawOf(dir.x, dir.z)).multiply(pitch));
    const vel = dir.clone().multiplyScalar(shell.speed);
    const lob = {
      fx: looks.name("nAttack_fire"),
      from,
      vel,
      life: shell.life,
      gravity: looks.falls("nAttack_fire"),
      onHit,
    };
    flyLob(this.context.arena, looks.key, lob, bodies);
  }

  explode(point: Readonly<Vector3>, yaw: number): void {
    void this.looks.spawn("nAttack_hit", point, yawTurn(yaw));
    this.context.player.camera.shake(0.5, point);
  }

  private strike(point: Vector3): void {
    const { area, hit, player, send } = this.context;
    this.explode(point, player.yaw);
    for (const target of area(shell.radius, shell.height, point.clone().setY(point.y - 1)))
      hit(
        target,
        Math.floor(shell.damage * (1 - (0.5 * target.pos.distanceTo(point)) / shell.radius)),
        shell.ko,
      );
    send("ride:hit", [point]);
  }

  private turn(dt: number): void {
    const { player, ride, free, send } = this.context;
    const axes = player.turretAxes;
    const aim =
      axes && (axes.h !== 0 || axes.v !== 0) && !this.locked && free() && ride.aim(axes.h, axes.v, dt);
    if (aim) {
      this.turningUntil = pageSeconds() + times.turning;
      const turned = Math.max(
        Math.abs(angleDelta(this.told[0], aim[0])),
        Math.abs(angleDelta(this.told[1], aim[1])),
      );
      if (turned > toldTurn) {
        this.told = aim;
        send("ride:turn", [], aim.map((degrees) => degrees.toFixed(1)).join(","));
      }
    }
    this.sound(pageSeconds() < this.turningUntil);
  }

  private sound(on: boolean): void {
    const { root } = this.context.ride;
    if (on && root) this.stopSound ??= soundDirector.own("diduvizezu", root);
    else {
      this.stopSound?.();
      this.stopSound = null;
    }
  }

  private drawCountdown(sheet: PictureSheet, width: number, height: number): void {
    const left = Math.ceil(this.readyAt - pageSeconds());
    if (left <= 0) return;
    const { pos } = this.context.player;
    const seen = projectToScreen(above.copy(pos).setY(pos.y + countdown.up), width, height);
    if (!seen || seen.depth >= countdown.reach) return;
    this.countdown.draw(sheet, String(left), seen.x, seen.y - countdown.size / 2, countdown);
  }
}
