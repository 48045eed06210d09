// Passwords and delete codes that have to be typed again, with a limit on guessing.
import type { Realm } from "../realm";
import type { Account } from "./records";
import { matchesSecret } from "./secrets";

const most = 5;
const time = 10 * 60_000;

export interface Tries {
  wrong: number[];
  lockedUntil: number;
}

export type Proof = "right" | "wrong" | "locked";

/** After five wrong tries in ten minutes nothing is right for another ten. */
export function prove(realm: Realm, account: Account, secret: string, hash: string): Proof {
  const now = realm.now();
  const tries = realm.tries.get(account.uid) ?? { wrong: [], lockedUntil: 0 };
  if (tries.lockedUntil > now) return "locked";
  if (matchesSecret(secret, hash)) {
    realm.tries.delete(account.uid);
    return "right";
  }
  const wrong = [...tries.wrong.filter((at) => now - at < time), now];
  const locked = wrong.length >= most;
  realm.tries.set(account.uid, { wrong: locked ? [] : wrong, lockedUntil: locked ? now + time : 0 });
  return "wrong";
}

/** What deleting a character asks for: 1 the delete code, 2 the password, 0 nothing (a guest has neither). */
export const deleteMode = (account: Account): 0 | 1 | 2 => (account.guest ? 0 : account.deleteCode ? 1 : 2);
