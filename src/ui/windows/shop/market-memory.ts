// What the market remembers for the life of the page, whichever window shows it.
import { serverSeconds } from "../../../core/clock";
import { defaultMarketView, type MarketConfig, type MarketState } from "../../../game/rules/economy/market";

export type MarketSubTab = "buy" | "sell" | "orders" | "mine" | "box" | "log";

export const marketView = defaultMarketView();

/** The hours are the chosen durations of listings and of buy orders; 0 until one is chosen. */
export const marketSubTab = { tab: "buy" as MarketSubTab, hours: 0, ohours: 0 };

/** The price of one piece, and when it was paid, in seconds of the server's clock. */
interface Purchase {
  readonly price: number;
  readonly at: number;
}

export const recentBuyPrices = new Map<string, Purchase>();

const recent = 3600;

/** The view as the server reads it. */
export const sentView = (race: string) => ({
  ...marketView,
  cls: marketView.cls === "me" ? race : marketView.cls,
  have: Number(marketView.have),
});

/** What the player has last paid for the item, if that was within the hour. */
export function recentBuy(code: string, { log }: Pick<MarketState, "log">): Purchase | null {
  const now = serverSeconds();
  const logged = log
    .filter((entry) => entry.kind === "bought" && entry.code === code && entry.qty !== 0)
    .map(({ gil, qty, at }) => ({ price: Math.round(Math.abs(gil) / qty), at }));
  let latest: Purchase | null = null;
  for (const purchase of [recentBuyPrices.get(code), ...logged])
    if (purchase && now - purchase.at < recent && (!latest || purchase.at > latest.at)) latest = purchase;
  return latest;
}

export function hoursOf({ durations, hours }: MarketConfig, key: "hours" | "ohours"): number {
  return durations.includes(marketSubTab[key]) ? marketSubTab[key] : hours || (durations.at(0) ?? 72);
}
