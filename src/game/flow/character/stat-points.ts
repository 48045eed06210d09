// Spends the points that levels give, one by one or by a plan.
import { translate } from "../../../core/text";
import { guiSound } from "../../../ui/kit/gui-sound";
import { canRaiseStat, StatKeys, StatLabels } from "../../rules/characters/characters";
import type { Client } from "../client";
import { refreshCharacterViews } from "./character-views";

/** What a stat counts when the server hasn't told it. */
const usualStat = 10;

/** Puts one point into a stat; false when the rules don't allow it. A quiet one leaves showing it to the caller. */
export function spendStatPoint(client: Client, stat: number, quiet = false): boolean {
  const { game, session } = client;
  const { ch } = game;
  const key = StatKeys[stat];
  if (!ch || !key || !canRaiseStat(ch.level, ch.bonus, stat)) return false;
  ch.bonus[stat] = (ch.bonus[stat] ?? 0) + 1;
  if (session.stats) session.stats[key] = (session.stats[key] ?? usualStat) + 1;
  session.statUp(stat);
  if (!quiet) showSpending(client);
  return true;
}

function showSpending(client: Client): void {
  guiSound("tick");
  client.state.mission?.restat();
  refreshCharacterViews(client);
}

/** Carries out a plan of points for each stat as far as they go, and says what became of it. */
export function spendStatPlan(client: Client, plan: readonly number[]): void {
  const spent = StatKeys.flatMap((key, stat) => {
    let count = 0;
    while (count < (plan[stat] ?? 0) && spendStatPoint(client, stat, true)) count += 1;
    return count > 0 ? [`${StatLabels[key]} +${count}`] : [];
  });
  if (spent.length === 0) return;
  showSpending(client);
  client.chat?.system(translate("แจกแต้มสเตตัสแล้ว: {list}", { list: spent.join(", ") }));
}
