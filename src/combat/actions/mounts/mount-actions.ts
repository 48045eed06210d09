// What the attack button does on the mounts that take it for themselves, and the same for other riders.
import type { Lifetime } from "../../../world/engine/lifetime";
import { yawOf } from "../../../world/space";
import type { PeerAction, PressName } from "../../charge/types";
import { saneNumber } from "../../relay/values";
import { Cannon } from "./cannon";
import { Caravan, caravanModel } from "./caravan";
import { MountFloat } from "./float";
import type { MountContext, Rider } from "./types";

type Kind = "jumper" | "caravan" | "floater" | "cannon" | "boat";

/** By model. */
const chargeMounts: ReadonlyMap<string | undefined, Kind> = new Map([
  ["mupomount1", "jumper"],
  ["mupomount2", "jumper"],
  [caravanModel, "caravan"],
  ["deathmount", "floater"],
  ["diduvizezu", "cannon"],
  ["gigacannon", "cannon"],
  ["krathongmount", "boat"],
]);

/** A player who has left has given up his mount. */
const modelOf = ({ ride }: Rider): string | undefined => ride?.spec?.model;

export class MountActions {
  private readonly caravan: Caravan;
  private readonly float: MountFloat;
  private readonly cannon: Cannon;
  private model: string | undefined;
  /** As long as he sits on this mount. */
  private seat: Lifetime;

  constructor(private readonly context: MountContext) {
    const { player, ride, life } = context;
    const me: Rider = {
      ride,
      pos: player.pos,
      get yaw() {
        return player.yaw;
      },
    };
    this.caravan = new Caravan(context, me, modelOf);
    this.float = new MountFloat(context, me);
    this.cannon = new Cannon(context);
    this.seat = life.child();
  }

  /** The attack button is the mount's. */
  takes(): boolean {
    return chargeMounts.has(this.model);
  }

  step(): void {
    const model = this.context.ride.spec?.model;
    if (model === this.model) return;
    this.model = model;
    this.seat.dispose();
    this.seat = this.context.life.child();
    const kind = chargeMounts.get(model);
    if (kind === "caravan") this.caravan.mounted();
    else if (kind === "cannon") this.cannon.mounted(this.seat);
  }

  press(name: PressName): void {
    const { player, playing, free, say, jump } = this.context;
    const kind = chargeMounts.get(this.model);
    if (!kind || !playing()) return;
    const able = free() && !player.flight && !player.jumping && !(kind === "cannon" && this.cannon.locked);
    if (name === "doReleaseCharge") {
      if (kind === "floater") this.float.release();
    } else if (name === "doBeginCharge") {
      if (kind !== "floater" && kind !== "cannon") say("This character cannot use charged attack");
      else if (able && kind === "floater") this.float.begin();
      else if (able) say("DiduVizezu doesn't need charge attack!");
    } else if (kind === "boat") say("This character cannot use normal attack");
    else if (able && kind === "caravan") this.caravan.throw();
    else if (able && kind === "cannon") this.cannon.fire(this.seat);
    else if (able) jump();
  }

  /** Shows another rider's action. */
  onAction({
    mate,
    action,
    points: [from, to],
    arg,
  }: Pick<PeerAction, "mate" | "action" | "points" | "arg">): void {
    const way = from && to?.clone().sub(from).normalize();
    const yaw = way ? yawOf(way.x, way.z) : mate.yaw;
    switch (action) {
      case "ride:potion":
        if (from && way) this.caravan.drop(mate, from, yaw, Number(arg) || 0);
        return;
      case "ride:potion_hit":
        this.caravan.burst(mate, Number(arg));
        return;
      case "ride:float1":
        this.float.show(mate, yaw);
        return;
      case "ride:float0":
        this.float.hide(mate);
        return;
      case "ride:fire":
        this.cannon.recoil(mate);
        return;
      case "ride:shell":
        if (from && way) this.cannon.launch(from, way, this.context.bodiesOf(mate));
        return;
      case "ride:hit":
        if (from) this.cannon.explode(from, mate.yaw);
        return;
      case "ride:turn": {
        const [pitch, turn] = String(arg).split(",").map(Number.parseFloat);
        if (Number.isFinite(pitch) && Number.isFinite(turn))
          mate.ride?.turnTo(saneNumber(pitch), saneNumber(turn));
      }
    }
  }
}
