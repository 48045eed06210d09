// The other players of a town who are fishing, as their pages tell it.
import { Vector3 } from "three";
import { isSafeName, numberOr, textOr } from "../../core/read";
import { keys } from "../../net/codes";
import { bobberScale } from "../../net/session/session-fishing";
import type { Payload } from "../remotes/remote-events";
import type { RemotePlayer } from "../remotes/remote-player";
import type { RemotePlayers } from "../remotes/remotes";
import type { Ripples } from "./ripples";
import { swell, Tackle } from "./tackle";

interface RemoteAngler {
  readonly player: RemotePlayer;
  /** Where his bobber lies, and where he stood as he cast. */
  readonly at: Vector3;
  readonly from: Vector3;
  readonly tackle: Tackle;
  state: string;
  /** When the tackle is put away after a catch. */
  until: number;
}

/** Metres that he may be from where he cast. */
const leash = 1.5;

export class OtherAnglers {
  private readonly others = new Map<number, RemoteAngler>();
  /** Seconds. */
  private time = 0;

  constructor(
    private readonly remotes: Pick<RemotePlayers, "byActor" | "myActor">,
    private readonly ripples: Pick<Ripples, "group" | "splash" | "flyCatch">,
  ) {}

  heard(actor: number, look: Payload): void {
    const { what, x, y, z, item } = keys.angler;
    const state = textOr(look.get(what));
    const player = this.remotes.byActor.get(actor);
    if (!state || !player?.avatar || actor === this.remotes.myActor) return;
    if (state === "stop" || state === "cast") this.dropOther(actor);
    if (state === "cast") {
      const at = new Vector3(...[x, y, z].map((key) => numberOr(look.get(key)) / bobberScale));
      const tackle = new Tackle(this.ripples.group, player.avatar);
      const until = Number.POSITIVE_INFINITY;
      this.others.set(actor, { player, at, from: player.pos.clone(), tackle, state, until });
    }
    const angler = this.others.get(actor);
    if (!angler) return;
    angler.state = state;
    if (state === "bite" || state === "land") this.ripples.splash(angler.at, true);
    if (state !== "land") return;
    const code = textOr(look.get(item));
    if (isSafeName(code)) this.ripples.flyCatch(code, angler.at, player);
    angler.until = this.time + 1.2;
  }

  update(time: number): void {
    this.time = time;
    if (this.others.size > 0) this.others.forEach(this.follow);
  }

  private readonly follow = (
    { player, at, from, tackle, state, until }: RemoteAngler,
    actor: number,
  ): void => {
    const { time } = this;
    const isHere = this.remotes.byActor.get(actor) === player && player.avatar === tackle.avatar;
    const hasLeft = Math.hypot(player.pos.x - from.x, player.pos.z - from.z) > leash;
    if (!isHere || !tackle.avatar.root.parent || hasLeft || time > until) {
      this.dropOther(actor);
      return;
    }
    if (state === "fight") tackle.float(at, 0.06 * Math.sin(time * 31) - 0.1, 0.06 * Math.sin(time * 23));
    else tackle.float(at, state === "bite" ? -0.13 : swell(time));
    tackle.layLine(state === "fight" ? 0.1 : 0.8);
  };

  private dropOther(actor: number): void {
    this.others.get(actor)?.tackle.dispose();
    this.others.delete(actor);
  }

  dispose(): void {
    for (const actor of this.others.keys()) this.dropOther(actor);
  }
}
