// Why a script's present call runs, which decides whether this page may do for the party what the call asks for.

export interface Cause {
  /** The account of the player whose action has caused the call; null when nobody's has. */
  readonly by: string | null;
  /** Whether every page of the party runs the call, or this one alone. */
  readonly heardBy: "party" | "page";
  /** The call has asked for the own account, so it tells this player from the others by itself. */
  readonly readsUid: boolean;
}

/** A frame, and all else that happens on every page alike. */
export const commonCause: Cause = { by: null, heardBy: "party", readsUid: false };

/** What only the own player has done: nobody else's page runs the call. */
export const ownCause = (uid: number): Cause => ({ by: String(uid), heardBy: "page", readsUid: false });

/** Whether this page gives what may come only once. Of a call that all pages run, the master's page does it. */
export const mayGive = ({ heardBy, readsUid }: Cause, master: boolean): boolean =>
  master || readsUid || heardBy === "page";
