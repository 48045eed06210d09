// What the auction house's lists mean for the one who looks at them.
import type { AuctionRecord } from "../../../net/session/session-activities";

/** Of a bid, and of a piece on a stall. */
export const highestPrice = 99_999_999;
export const listingDays: readonly number[] = [1, 3, 7];

// biome-ignore format: a list
export const auctionTopics = ["wep", "arm", "acc", "bot", "trn", "pet", "fld", "fod", "mat", "rcp", "pin"] as const;
export type AuctionTopic = (typeof auctionTopics)[number];

/** The first letters of each topic's codes. */
const topicLetters = ["w", "a", "c", "b", "t", "p", "o", "fd", "m", "r"];

export const auctionTopicOf = (code: string): AuctionTopic =>
  auctionTopics.find((_, i) => code !== "" && topicLetters[i]?.includes(code.charAt(0))) ?? "pin";

/** A listing within the last hour of a day already counts the next. */
export function auctionTimeText(seconds: number): string {
  const minutes = Math.floor(seconds / 60);
  if (minutes <= 0) return "ended";
  if (minutes < 60) return `${minutes}m`;
  return minutes < 1440 ? `${Math.floor(minutes / 60)}h` : `${Math.floor((minutes + 60) / 1440)}d`;
}

export type AuctionState = "sold" | "won" | "lose" | "nobid" | "highbid" | "outbid" | "bid";

export function auctionState(
  { status, sellerCid, bidderCid }: Pick<AuctionRecord, "status" | "sellerCid" | "bidderCid">,
  me: number,
  inMyBids: boolean,
): AuctionState {
  if (status === 1) return sellerCid === me ? "sold" : bidderCid === me ? "won" : "lose";
  if (status === 2) return sellerCid === me ? "nobid" : "lose";
  if (inMyBids) return bidderCid === me ? "highbid" : "outbid";
  return bidderCid ? "bid" : "nobid";
}
