// Hands out what exchanges, gift codes and events give.
import type { RewardRecord } from "../../../src/game/rules/economy/rewards";
import { isEquipmentCode } from "../../../src/game/rules/items/item-traits";
import { emptyMeta } from "../../../src/game/rules/items/items";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { gainExp } from "./exp";
import { giveOrMail } from "./hand-over";
import type { NewLetter } from "./mail";
import type { Player } from "./places";
import { intoPurse, isPurse } from "./purse";
import { pushBag, pushMoney } from "./pushes";

/** Who writes and about what when the bag is full, and the reason that bound items carry. */
export interface Giver extends Pick<NewLetter, "from" | "subject"> {
  readonly bindWhy?: number;
  /** When the items end, in Unix seconds. */
  readonly expires?: number;
}

/** Gives the records as they were delivered. An item with `b` comes bound. */
export function giveRewards(
  realm: Realm,
  session: Session,
  { account }: Player,
  rewards: readonly RewardRecord[],
  { bindWhy = 3, expires = 0, ...letter }: Giver,
): RewardRecord[] {
  const given = rewards.map((reward) => {
    const { k, c: code = "", n, b } = reward;
    if (isPurse(k)) intoPurse(account, k, n);
    if (k === "exp") gainExp(realm, session, n);
    if (k !== "item") return reward;
    const letters = account.lastLetter;
    for (const qty of isEquipmentCode(code) ? new Array<number>(n).fill(1) : [n])
      giveOrMail(
        realm,
        account,
        {
          code,
          qty,
          meta: b || expires ? { ...emptyMeta(), expires, ...(b && { bound: 1, bindWhy }) } : null,
        },
        letter,
      );
    return account.lastLetter === letters ? reward : { ...reward, mail: true };
  });
  realm.store.moved();
  pushBag(session);
  pushMoney(session);
  return given;
}
