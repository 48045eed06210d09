// The purses of an account. All that is earned, won, paid back or found goes in here.
import type { Account } from "../accounts/records";

export type Purse = "gil" | "jil" | "rp";

export const isPurse = (kind: string): kind is Purse => kind === "gil" || kind === "jil" || kind === "rp";

/** The most that a purse holds, and the most that one deal is worth. */
export const fullPurse = 2_000_000_000;

/** Deals ask before anything moves, and are refused. */
export const hasRoomFor = (account: Account, purse: Purse, amount: number): boolean =>
  account[purse] + amount <= fullPurse;

/** A reward fills the purse, and what doesn't fit is lost. */
export function intoPurse(account: Account, purse: Purse, amount: number): void {
  account[purse] = Math.min(fullPurse, account[purse] + amount);
  // The rank is made of all that was ever earned.
  if (purse === "rp") account.rpEver = Math.min(fullPurse, account.rpEver + amount);
}
