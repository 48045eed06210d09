// Things that a player gets or pays, as exchanges, gift codes and events tell them.
import { groupDigits } from "../../../core/numbers";
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import { translate } from "../../../core/text";

export interface RewardRecord {
  /** "item", "jil", "gil", "rp" or "exp". */
  readonly k: string;
  /** An item's code. */
  readonly c?: string;
  readonly n: number;
  /** It came bound to the account. */
  readonly b?: boolean;
  /** It came by mail, the bag being full. */
  readonly mail?: boolean;
}

export const readRewards = (list: Outside): RewardRecord[] =>
  listOr(list)
    .map(recordOr)
    .map(({ k, c, n, b, mail }) => ({ k: textOr(k), c: textOr(c), n: numberOr(n), b: !!b, mail: !!mail }));

export const formatAmount = (amount: number | null | undefined): string => groupDigits(amount ?? 0);

type NameOf = (code: string) => string;

export function rewardText({ k, c = "", n }: RewardRecord, nameOf: NameOf): string {
  if (k === "item") return `${nameOf(c)} x${formatAmount(n)}`;
  return `${formatAmount(n)} ${k === "jil" ? "Jil" : k === "gil" ? "Gil" : k.toUpperCase()}`;
}

/** What has been given, and how each came. */
export const receivedText = (rewards: readonly RewardRecord[], nameOf: NameOf): string =>
  rewards
    .map((reward) => {
      const how = [reward.b && translate(" (ผูกไอดี)"), reward.mail && translate(" (จดหมาย)")];
      return rewardText(reward, nameOf) + how.filter(Boolean).join("");
    })
    .join(", ");
