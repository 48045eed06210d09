// What every operation looks like: it gets the sender and the request, and gives what the answer carries.
import type { WireFields } from "../../src/net/wire";
import type { Account } from "./accounts/records";
import type { Player } from "./game/places";
import { BadRequest, type Params } from "./params";
import type { Realm } from "./realm";
import type { Session } from "./session";

/** Only what has to hash a secret gives a promise; it looks again afterwards whether what it checked still holds. */
export type Reply = WireFields | undefined | Promise<WireFields>;

/** Synchronous from its checks to its changes, so that two players never get the same thing. */
export type Operation = (realm: Realm, session: Session, params: Params) => Reply;

/** For whoever is logged in. */
export const member =
  (run: (realm: Realm, session: Session, params: Params, account: Account) => Reply): Operation =>
  (realm, session, params) => {
    if (!session.account) throw new BadRequest("nobody is logged in");
    return run(realm, session, params, session.account);
  };

/** For whoever has a character in play. */
export const inPlay =
  (
    run: (realm: Realm, session: Session, params: Params, player: Player) => WireFields | undefined,
  ): Operation =>
  (realm, session, params) => {
    if (!session.player) throw new BadRequest("no character is in play");
    return run(realm, session, params, session.player);
  };
