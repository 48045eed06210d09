// What passing time does to the events: online time grows, events and boosts begin and end, duels are found.
import { ops } from "../../../src/net/codes";
import { pushLine } from "../game/pushes";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { boostStateOf, pushBoosts } from "./boosts";
import { isIdle, onlineTimeOf, pushEvents } from "./daily-rewards";
import { watchDuelQueue } from "./duel-queue";
import { currentSeason } from "./duel-ratings";
import { eventName, serverSeconds, staffBuff, tellSchedule, timesOf } from "./schedule";

/** A page sends these by itself too, so they don't show that somebody plays. */
// biome-ignore format: a list of names
const unattended = new Set<number>([
  ops.serverStatus, ops.channels, ops.events, ops.daily, ops.missionPass, ops.resume, ops.relay, ops.spawnMonster,
  ops.scriptEvent, ops.stalls, ops.ownStall, ops.rooms, ops.friends, ops.auctions, ops.myBids, ops.mySales, ops.market,
  ops.mailbox, ops.missionInfo, ops.bag, ops.readQuest, ops.myGuild, ops.guildLevel, ops.board,
]);

export function noteActivity(realm: Realm, session: Session, op: number): void {
  if (!unattended.has(op)) session.activeAt = realm.clock.now();
}

/** An event is announced so many seconds before it starts. */
const warningTime = 300;
/** Online time that a crash may lose, in seconds. */
const savedEvery = 30;

export function watchEvents(realm: Realm): void {
  const { online, schedule } = realm.tables.events;
  /** How things stood at the last look, by what they are about: the realm, or a session's events or hero. */
  const seen = new WeakMap<object, Record<string, string>>();
  function hasChanged(owner: object, what: string, facts: unknown): boolean {
    const [before, now] = [seen.get(owner), JSON.stringify(facts)];
    seen.set(owner, { ...before, [what]: now });
    return before?.[what] !== undefined && before[what] !== now;
  }

  function watchSession(session: Session, seconds: number): void {
    if (!session.player) return;
    const { account, character } = session.player;
    const time = onlineTimeOf(realm, account);
    const idle = isIdle(realm, session);
    if (online.on && !idle) {
      time.secs += seconds;
      if (time.secs % savedEvery < seconds) realm.store.changed();
    }
    const reached = online.steps.filter(([minutes]) => time.secs >= minutes * 60).length;
    if (hasChanged(session, "events", [time.day, reached, idle, account.jil]))
      pushEvents(realm, session, account);
    const boosts = boostStateOf(realm, character).boosts.map(({ kind, pct }) => [character.cid, kind, pct]);
    if (hasChanged(session, "boosts", boosts)) pushBoosts(realm, session, character);
  }

  function watchSchedule(): void {
    const times = schedule.events.map((event) => timesOf(event, realm.now()));
    if (hasChanged(realm, "schedule", [times, staffBuff(realm)])) tellSchedule(realm);
    schedule.events.forEach((event, i) => {
      const { endsAt, nextAt } = times[i];
      const wait = nextAt - serverSeconds(realm);
      const isNear = endsAt === 0 && nextAt > 0 && wait <= warningTime;
      if (!hasChanged(event, "near", isNear) || !isNear) return;
      for (const player of realm.players())
        pushLine(player, "eventSoon", {
          name: eventName(event, player.account.language),
          m: String(Math.ceil(wait / 60)),
        });
    });
  }

  let last = realm.clock.now();
  realm.every(1000, () => {
    const seconds = (realm.clock.now() - last) / 1000;
    last = realm.clock.now();
    currentSeason(realm);
    for (const session of realm.sessions) watchSession(session, seconds);
    watchSchedule();
    watchDuelQueue(realm);
  });
}
