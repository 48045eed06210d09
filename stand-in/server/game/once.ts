// Request ids: a request that comes again gets its first answer, and changes nothing.
import { keys } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account, Outcome } from "../accounts/records";
import { BadRequest } from "../params";
import type { Realm } from "../realm";

const keptFor = 3_600_000;
/** Far more than a page can ask for in the minutes in which it repeats a request. */
const mostKept = 500;
const longestId = 64;

const fieldsOf = ({ ret, line }: Outcome): WireFields => ({
  [keys.reply.ret]: ret,
  ...(line && { [keys.reply.line]: line }),
});

/** `run` gives a refusal, or the line of its success. The answer is saved in the same write as what it changed. */
export function once(
  realm: Realm,
  account: Account,
  whose: string,
  rid: string,
  run: () => number | string,
): WireFields {
  if (rid.length > longestId) throw new BadRequest("the request id is too long");
  const now = realm.now();
  const id = `${whose} ${rid}`;
  account.outcomes = account.outcomes.filter(({ at }) => now - at < keptFor).slice(-mostKept);
  const first = account.outcomes.find((outcome) => outcome.id === id);
  if (first) return { ...fieldsOf(first), [keys.reply.extra]: 1 };
  const result = run();
  const outcome = {
    id,
    at: now,
    ...(typeof result === "number" ? { ret: result, line: "" } : { ret: 1, line: result }),
  };
  if (rid) account.outcomes.push(outcome);
  realm.store.moved();
  return fieldsOf(outcome);
}
