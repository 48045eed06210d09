// Reading the day's tasks, claiming one's reward, and changing one for another.
import { DailyRefusal, type DailyTask } from "../../../src/game/rules/quests/daily-tasks";
import { keys, ops } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import { addItem } from "../game/bag";
import { type DailyLog, dailyJson, dailyLogOf, drawTask } from "../game/dailies";
import { gainExp } from "../game/exp";
import { changeBag, takeMaterials } from "../game/materials";
import type { Player } from "../game/places";
import { intoPurse } from "../game/purse";
import { pushBag, pushHero, pushLine, pushMoney } from "../game/pushes";
import { inPlay } from "../operation";
import type { Realm } from "../realm";
import type { Session } from "../session";

const { ret, state } = keys.reply;
const told = keys.dailyClaim;
const noRoom = 0;

function claim(realm: Realm, session: Session, player: Player, task: DailyTask): WireFields {
  const { account } = player;
  const { kind, target, need, gil, exp, rp, items } = task;
  if (task.claimed) return { [ret]: DailyRefusal.taken };
  if (kind !== "deliver" && task.done < need) return { [ret]: DailyRefusal.unfinished };
  const refusal = changeBag(account, () => {
    const taken = takeMaterials(account, kind === "deliver" ? [[target, need]] : []);
    if (typeof taken === "string")
      return taken === "locked" ? DailyRefusal.locked : DailyRefusal.itemsMissing;
    return items.every(([code, count]) => addItem(account, code, count)) ? null : noRoom;
  });
  if (refusal === noRoom) pushLine(player, "bagFull");
  if (refusal !== null) return { [ret]: refusal };
  Object.assign(task, { done: need, claimed: true });
  intoPurse(account, "gil", gil);
  intoPurse(account, "rp", rp);
  gainExp(realm, session, exp);
  realm.store.moved();
  pushBag(session);
  pushMoney(session);
  pushHero(session);
  return {
    [ret]: 1,
    [told.gil]: gil,
    [told.exp]: exp,
    [told.rp]: rp,
    [told.items]: items.map((item) => item.join("%")).join(),
  };
}

function swap(realm: Realm, { character }: Player, log: DailyLog, task: DailyTask): number {
  if (task.claimed || task.done >= task.need) return DailyRefusal.fixed;
  if (log.swaps <= 0) return DailyRefusal.noSwapLeft;
  const other = drawTask(realm, character, log, task.slot);
  if (!other) return DailyRefusal.nothingElse;
  log.tasks = log.tasks.map((one) => (one === task ? other : one));
  log.swaps--;
  realm.store.changed();
  return 1;
}

export const dailyTasks = {
  [ops.daily]: inPlay((realm, _session, _params, { character }) => ({
    [ret]: 1,
    [state]: dailyJson(realm, dailyLogOf(realm, character)),
  })),
  [ops.dailyClaim]: inPlay((realm, session, params, player) => {
    const log = dailyLogOf(realm, player.character);
    const task = log.tasks.find(({ slot }) => slot === params.int(21));
    let reply: WireFields = { [ret]: DailyRefusal.noSuchTask };
    if (task)
      reply = params.flag(22)
        ? { [ret]: swap(realm, player, log, task) }
        : claim(realm, session, player, task);
    return { ...reply, [state]: dailyJson(realm, log) };
  }),
};
