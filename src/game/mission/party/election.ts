// Which client runs the monsters. Nobody is told: each takes the first member that it doesn't know as gone.
//
// Whoever comes back steps to the end of the row. The others count him as gone from his hello on, and he counts
// everybody who is there as before him. All hear the hellos in one order, so exactly one has nobody before him.
import { type Hello, rejoinHelloEvent } from "../../../combat/relay/stage";
import type { PartyLine } from "../../../combat/relay/types";
import type { Undo } from "../../../core/scope";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { ElectionView, PhaseView } from "../views";

/** Seconds. A burst of comings and goings costs one election. */
const settleTime = 3;
/** Who hasn't come so long after the own set-up won't be let in any more. */
const arrivalTime = 120;

export interface ElectionOptions {
  readonly line: PartyLine;
  readonly life: Lifetime;
  readonly phase: Pick<PhaseView, "ended" | "held">;
  readonly members: readonly string[];
  readonly uid: number;
  /** The run was entered to resume it. */
  readonly resumed: boolean;
  /** The other players that are there now, by their actors. */
  readonly present: ReadonlyMap<number, { readonly uid: number }>;
  onChange(master: boolean): void;
  /** The master has heard somebody else's hello. */
  onHello(actor: number, hello: number): void;
}

export class Election implements ElectionView {
  master: boolean;

  private readonly uid: string;
  private readonly others: readonly string[];
  private readonly seen = new Set<string>();
  private readonly gone = new Set<string>();
  /** The own account is no candidate while anybody else is. */
  private rejoining: boolean;
  private started = false;
  private stopSettling: Undo | null = null;
  private stopCounting: Undo | null = null;

  constructor(private readonly options: ElectionOptions) {
    this.uid = String(options.uid);
    this.others = options.members.filter((member) => member !== "0" && member !== this.uid);
    this.rejoining = options.resumed;
    this.master = this.isFirst();
    options.line.on(rejoinHelloEvent, (heard) => this.hearHello(heard), options.life);
  }

  /** At the end of the set-up. Until then changes are only noted. */
  start(): void {
    this.started = true;
    this.elect();
    this.options.life.later(arrivalTime, () => {
      for (const uid of this.others) if (!this.seen.has(uid) && !this.isPresent(uid)) this.gone.add(uid);
      this.elect();
    });
  }

  /** Somebody has come or gone. */
  playersChanged(): void {
    this.noteSeen();
    this.stopSettling?.();
    this.stopSettling = this.options.life.later(settleTime, () => this.elect());
  }

  /** Before a second join: the others may have a new master, and there must not be two until the hello is said. */
  resign(): void {
    if (this.options.present.size > 0) this.master = false;
  }

  /** Tells the party that this client has just come, and goes to the end of the row. */
  sayHello(hello: number): void {
    const { line, life, phase } = this.options;
    this.stepBack();
    line.send(rejoinHelloEvent, { uid: this.uid, hello });
    this.elect();
    this.stopCounting?.();
    this.stopCounting = life.later(settleTime, () => {
      if (phase.ended || phase.held) return;
      for (const uid of this.others) if (!this.isPresent(uid)) this.gone.add(uid);
      this.elect();
    });
  }

  private hearHello({ actor, uid, hello }: Hello & { readonly actor: number }): void {
    const { line, present, phase } = this.options;
    if (phase.ended) return;
    if (uid === this.uid) {
      // The hellos heard until now were said before this one.
      if (actor === line.myActor) this.stepBack();
      this.elect();
      return;
    }
    // The server speaks for members who never came; a player speaks only for himself.
    const sender = present.get(actor);
    if (actor === line.myActor || (sender && String(sender.uid) !== uid)) return;
    this.gone.add(uid);
    this.elect();
    if (this.master && this.started) this.options.onHello(actor, hello);
  }

  private stepBack(): void {
    this.rejoining = true;
    for (const { uid } of this.options.present.values()) this.gone.delete(String(uid));
  }

  private elect(): void {
    const { phase } = this.options;
    if (!this.started || phase.ended || phase.held) return;
    this.noteSeen();
    for (const uid of this.seen) if (!this.isPresent(uid)) this.gone.add(uid);
    if (this.isFirst() === this.master) return;
    this.master = !this.master;
    this.options.onChange(this.master);
  }

  private isFirst(): boolean {
    const first = this.options.members.find((member) =>
      member === this.uid ? !this.rejoining : member !== "0" && !this.gone.has(member),
    );
    return first === undefined || first === this.uid;
  }

  private noteSeen(): void {
    for (const { uid } of this.options.present.values()) this.seen.add(String(uid));
  }

  private isPresent(uid: string): boolean {
    for (const player of this.options.present.values()) if (String(player.uid) === uid) return true;
    return false;
  }
}
