// Who walks the player: a click on the view, an auto-walk, the auto battle. One errand at a time.
import { Vector3 } from "three";

/** Who takes the player over: he himself, by a movement key or a click on the view, or the next errand. */
export type Taker = "key" | "click" | "errand";

/** Tells an errand's owner. One that goes on in spite of the player's own key or click answers true. */
export type OnTaken = (by: Taker) => boolean;

export interface Errand {
  /** Walks straight at the point, which is copied, until he is so many metres from it; null stands still. */
  toward(point: Readonly<Vector3> | null, reach?: number): void;
  end(): void;
  readonly over: boolean;
}

const usualReach = 0.3;

export class Errands {
  private current: Errand | null = null;
  /** Nobody minds what becomes of a click: it ends where the walk does. */
  private owner: OnTaken | null = null;
  private readonly heading = new Vector3();
  private walks = false;
  /** Metres from the point that count as there. */
  reach = usualReach;

  /** Where the player is walking to. */
  get point(): Readonly<Vector3> | null {
    return this.walks ? this.heading : null;
  }

  /** Somebody walks the player, and goes on after a halt. */
  get led(): boolean {
    return this.owner !== null;
  }

  /** Ends the errand before, and tells its owner. */
  send(onTaken: OnTaken | null): Errand {
    const isCurrent = (): boolean => this.current === errand;
    const errand: Errand = {
      get over() {
        return !isCurrent();
      },
      toward: (point, reach = usualReach) => {
        if (!isCurrent()) return;
        this.walks = point !== null;
        this.reach = reach;
        if (point) this.heading.copy(point);
      },
      end: () => {
        if (isCurrent()) this.drop();
      },
    };
    const { owner } = this;
    this.drop();
    this.current = errand;
    this.owner = onTaken;
    owner?.("errand");
    return errand;
  }

  /** The player walks by himself. False when the errand goes on all the same. */
  takeOver(by: "key" | "click"): boolean {
    const { current } = this;
    if (this.owner?.(by)) return false;
    if (this.current === current) this.drop();
    return true;
  }

  /** Arrived, or kept from walking on. */
  halt(): void {
    this.walks = false;
    if (!this.led) this.current = null;
  }

  private drop(): void {
    this.current = null;
    this.owner = null;
    this.walks = false;
  }
}
