// The death mount's float: at speed it leaps and glides for as long as the button is held.
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import { endEffect } from "../../../world/fx/end-effect";
import type { Mount } from "../../../world/mounts/mounts";
import { forward, yawTurn } from "../../space/directions";
import { MountLooks } from "./looks";
import type { MountContext, Rider } from "./types";

const usualSpeed = 8;
/** Seconds from the start; the last is later than any float ends, for a rider whose word about it never comes. */
const times = { rise: 0.4, glide: 0.8, nextJump: 2, over: 7 };

export class MountFloat {
  private readonly looks: MountLooks;
  private readonly floats = new WeakMap<Rider, Lifetime>();

  constructor(
    private readonly context: MountContext,
    private readonly me: Rider,
  ) {
    this.looks = new MountLooks(context.effects, "mount:DeathMount");
  }

  begin(): void {
    const { player, ride, say, send } = this.context;
    const { me } = this;
    if (player.moveSpeed < (ride.drive?.float ?? usualSpeed)) say("Not enough speed to float");
    else if (player.sideHit) say("Not enough room to float");
    else if (player.startFlight((phase) => phase === "end" && this.landed())) {
      player.restJump(pageSeconds() + times.nextJump);
      send("ride:float1", [me.pos, forward(me.yaw).add(me.pos)]);
      this.show(me, me.yaw);
    }
  }

  release(): void {
    const { player } = this.context;
    if (!player.flight) return;
    player.endFlight();
    this.landed();
  }

  /** The leap and its rings, of any rider. */
  show(rider: Rider, yaw: number): void {
    const { ride } = rider;
    const root = ride?.root;
    this.hide(rider);
    if (!ride || !root) return;
    const life = this.context.arena.stage.child();
    this.floats.set(rider, life);
    leap(ride);
    life.every(() => ride.root === root || life.dispose());
    life.later(times.rise, () => void this.looks.spawn("jump_ring", rider.pos, yawTurn(yaw)));
    life.later(times.glide, () => {
      const state = () => (life.disposed ? "landed" : "flying");
      const ring = this.looks.spawn("float_ring", rider.pos, yawTurn(yaw), { root, state });
      life.add(() => endEffect(ring));
    });
    life.later(times.over, () => life.dispose());
  }

  hide(rider: Rider): void {
    this.floats.get(rider)?.dispose();
  }

  private landed(): void {
    this.hide(this.me);
    this.context.send("ride:float0", [this.me.pos]);
  }
}

function leap(ride: Mount): void {
  ride.play("jump", true, 0.1);
  ride.busyUntil = pageSeconds() + times.glide;
}
