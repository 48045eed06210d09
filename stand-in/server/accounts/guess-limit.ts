// Passwords and delete codes that are typed, with a limit on guessing.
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
async function attempt(realm: Realm, counter: string, secret: string, hash: string): Promise<Proof> {
  const now = realm.now();
  const tries = realm.tries.get(counter) ?? { wrong: [], lockedUntil: 0 };
  if (tries.lockedUntil > now) return "locked";
  // A try counts as wrong until it is known to be right, or many sockets could all guess at once.
  const wrong = [...tries.wrong.filter((at) => now - at < time), now];
  const locked = wrong.length >= most;
  realm.tries.set(counter, { wrong: locked ? [] : wrong, lockedUntil: locked ? now + time : 0 });
  if (!(await matchesSecret(secret, hash))) return "wrong";
  realm.tries.delete(counter);
  return "right";
}

/** For somebody who is logged in, and has to type a secret again. */
export const prove = (realm: Realm, account: Account, secret: string, hash: string): Promise<Proof> =>
  attempt(realm, String(account.uid), secret, hash);

/** For somebody who isn't. Each address has its own tries, so that nobody can lock another player out. */
export const provePassword = (
  realm: Realm,
  address: string,
  account: Account,
  secret: string,
): Promise<Proof> => attempt(realm, `${account.uid} from ${address}`, secret, account.password);

/** What deleting a character asks for: 1 the delete code, 2 the password, 0 nothing (a guest has neither). */
export const deleteMode = (account: Account): 0 | 1 | 2 => (account.guest ? 0 : account.deleteCode ? 1 : 2);
