// What an account may claim each day: the check-in, the steps of online time, and spins of the wheel.
import { sum } from "../../../src/core/numbers";
import type { Random } from "../../../src/core/random";
import { ownValue } from "../../../src/core/read";
import type { RewardRecord } from "../../../src/game/rules/economy/rewards";
import { events, keys, ops, subs } from "../../../src/net/codes";
import { windowRefusals } from "../../../src/net/window-refusals";
import type { Account } from "../accounts/records";
import { takeMaterials } from "../game/materials";
import { addCount, counted, periodAt, secondsOfDayLeft } from "../game/periods";
import type { Player } from "../game/places";
import { giveRewards } from "../game/rewards";
import { member } from "../operation";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { lineText } from "../texts";
import type { CheckIn, OnlineTime } from "./records";
import { scheduleOf } from "./schedule";
import type { EventsSeed } from "./seed";

const { ret, state } = keys.reply;
const told = keys.eventClaim;
const Refusal = windowRefusals.eventClaim;
const ways = { free: 0, ticket: 1, jil: 2 };
/** The day's counts of the wheel and the mini-games begin with this. */
export const eventCounter = "event:";
const spins = { free: `${eventCounter}free`, paid: `${eventCounter}paid` };

const today = (realm: Realm): number => periodAt("day", realm.now());

/** A full round stays to be looked at until the next day. */
function checkInOf(realm: Realm, { checkIn }: Account): CheckIn {
  const isOver = checkIn.claimed >= realm.tables.events.checkin.days && checkIn.day !== today(realm);
  return isOver ? { ...checkIn, claimed: 0, round: checkIn.round + 1 } : checkIn;
}

const prizesOfDay = ({ own, ms, atMs, every }: EventsSeed["checkin"], day: number): RewardRecord[] =>
  ownValue(own, day) ?? (ms.includes(day) ? atMs : every);

export function onlineTimeOf(realm: Realm, account: Account): OnlineTime {
  if (account.online.day !== today(realm)) account.online = { day: today(realm), secs: 0, got: [] };
  return account.online;
}

export const isIdle = (realm: Realm, session: Session): boolean =>
  realm.clock.now() - session.activeAt >= realm.tables.events.online.idleMin * 60_000;

const spinsLeft = (realm: Realm, { counters }: Account, kind: keyof typeof spins): number =>
  Math.max(0, realm.tables.events.wheel[kind] - counted(counters, spins[kind], "day", realm.now()));

function stateJson(realm: Realm, session: Session, account: Account): string {
  const { checkin, online, wheel } = realm.tables.events;
  const { day, ...round } = checkInOf(realm, account);
  const { secs, got } = onlineTimeOf(realm, account);
  const weights = sum(wheel.slices.map(([, weight]) => weight));
  const tickets = account.bag.filter(({ code, meta }) => code === wheel.ticket && !meta?.locked);
  return JSON.stringify({
    day: today(realm),
    reset: secondsOfDayLeft(realm.now()),
    jil: account.jil,
    checkin: {
      ...round,
      on: checkin.on,
      can: checkin.on && day !== today(realm),
      ms: checkin.ms,
      days: Array.from({ length: checkin.days }, (_, i) => prizesOfDay(checkin, i + 1)),
    },
    online: {
      ...online,
      secs: Math.floor(secs),
      idle: isIdle(realm, session),
      steps: online.steps.map(([min, n], i) => ({ min, got: got.includes(i + 1), r: [{ k: "jil", n }] })),
    },
    wheel: {
      ...wheel,
      freeLeft: spinsLeft(realm, account, "free"),
      paidLeft: spinsLeft(realm, account, "paid"),
      tickets: sum(tickets.map(({ qty }) => qty)),
      slices: wheel.slices.map(([r, weight, rare]) => ({
        r,
        rare: !!rare,
        pct: Math.round((weight * 10_000) / weights) / 100,
      })),
    },
    schedule: scheduleOf(realm, account.language),
  });
}

export function pushEvents(realm: Realm, session: Session, account: Account): void {
  session.push(events.events, { [state]: stateJson(realm, session, account) });
}

/** Gives the records as they were delivered. */
export function givePrizes(
  realm: Realm,
  session: Session,
  player: Player,
  prizes: readonly RewardRecord[],
  bound = false,
): RewardRecord[] {
  const { language } = player.account;
  const letter = { from: lineText("eventDesk", language), subject: lineText("eventPrize", language) };
  const rewards = prizes.map((prize) => (bound && prize.k === "item" ? { ...prize, b: true } : prize));
  return giveRewards(realm, session, player, rewards, letter);
}

/** Takes what the claim costs and tells what it has won, or gives the refusal and changes nothing. */
type Claim = (
  realm: Realm,
  account: Account,
  which: number,
) => number | { prizes: RewardRecord[]; bound?: boolean; slice?: number };

const checkIn: Claim = (realm, account) => {
  const rules = realm.tables.events.checkin;
  const { claimed, round, total, day } = checkInOf(realm, account);
  if (!rules.on) return Refusal.closed;
  if (day === today(realm)) return Refusal.taken;
  account.checkIn = { claimed: claimed + 1, round, total: total + 1, day: today(realm) };
  return { prizes: prizesOfDay(rules, claimed + 1) };
};

const onlineStep: Claim = (realm, account, step) => {
  const { on, steps } = realm.tables.events.online;
  const { secs, got } = onlineTimeOf(realm, account);
  if (!on) return Refusal.closed;
  if (step < 1 || step > steps.length) return Refusal.unknown;
  const [minutes, n] = steps[step - 1];
  if (got.includes(step)) return Refusal.taken;
  if (secs < minutes * 60) return Refusal.tooEarly;
  got.push(step);
  return { prizes: [{ k: "jil", n }] };
};

export function drawSlice(slices: EventsSeed["wheel"]["slices"], random: Random): number {
  let roll = random() * sum(slices.map(([, weight]) => weight));
  for (const [slice, [, weight]] of slices.entries()) {
    roll -= weight;
    if (roll < 0) return slice;
  }
  return slices.length - 1;
}

const spin: Claim = (realm, account, way) => {
  const { on, ticket, cost, slices, bound } = realm.tables.events.wheel;
  const kind = way === ways.free ? "free" : "paid";
  const isOffered =
    way === ways.free || (way === ways.ticket && ticket !== "") || (way === ways.jil && cost > 0);
  if (!on || slices.length === 0) return Refusal.closed;
  if (!isOffered) return Refusal.unknown;
  if (spinsLeft(realm, account, kind) === 0) return Refusal.noSpins;
  if (way === ways.ticket && typeof takeMaterials(account, [[ticket, 1]]) === "string")
    return Refusal.noTicket;
  if (way === ways.jil && account.jil < cost) return Refusal.noJil;
  if (way === ways.jil) account.jil -= cost;
  addCount(account.counters, spins[kind], "day", realm.now());
  const slice = drawSlice(slices, realm.random);
  return { prizes: [slices[slice][0]], bound, slice };
};

const claims = new Map([
  [subs.eventClaim.checkIn as number, checkIn],
  [subs.eventClaim.online, onlineStep],
  [subs.eventClaim.wheel, spin],
]);

export const dailyRewards = {
  [ops.events]: member((realm, session, _params, account) =>
    session.player ? { [ret]: 1, [state]: stateJson(realm, session, account) } : { [ret]: Refusal.noHero },
  ),
  [ops.eventClaim]: member((realm, session, params, account) => {
    const { player } = session;
    if (!player) return { [ret]: Refusal.noHero };
    const won = claims.get(params.int(21))?.(realm, account, params.int(22, 0)) ?? Refusal.unknown;
    if (typeof won === "number") return { [ret]: won, [state]: stateJson(realm, session, account) };
    const given = givePrizes(realm, session, player, won.prizes, won.bound);
    return {
      [ret]: 1,
      [state]: stateJson(realm, session, account),
      [told.given]: JSON.stringify(given),
      ...(won.slice !== undefined && { [told.slice]: won.slice }),
    };
  }),
};

/** For testers: everything of today can be done again. */
export function resetToday(realm: Realm, session: Session, account: Account): void {
  account.checkIn.day = 0;
  account.online.day = 0;
  for (const name of Object.keys(account.counters))
    if (name.startsWith(eventCounter)) delete account.counters[name];
  pushEvents(realm, session, account);
}
