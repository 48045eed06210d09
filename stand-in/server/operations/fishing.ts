// Fishing. The server picks the moment of the bite and the fish, fights the fight again, and believes no result.
import { config } from "../../../src/core/config";
import { randomInt } from "../../../src/core/random";
import { ownValue } from "../../../src/core/read";
import { FishFight, fishFightStepMs, replayFishFight } from "../../../src/game/rules/games/fish-fight";
import { anglerStates, areaHolds, bigFishTier, FishingRefusal } from "../../../src/game/rules/games/fishing";
import { events, keys, subs } from "../../../src/net/codes";
import type { WireFields } from "../../../src/net/wire";
import type { Account } from "../accounts/records";
import { eventFrame } from "../frames";
import { addItem, freeSlot } from "../game/bag";
import { drawTier, fishTiers } from "../game/fish";
import { addCount, counted } from "../game/periods";
import type { Player } from "../game/places";
import { pushBag } from "../game/pushes";
import { gameOf } from "../missions/game";
import { member } from "../operation";
import { BadRequest, type Params } from "../params";
import type { Realm } from "../realm";
import type { Session } from "../session";

const key = keys.fishing;
const counter = "fishing";
/** Milliseconds: the wait for a bite, the time to pull in, and what is allowed for the line and for frames. */
const timing = { soonest: 3000, latest: 9000, short: 1000, window: 1500, early: 150, late: 3000, fast: 300 };
/** Metres round an area in which a cast is still taken. */
const areaMargin = 1;
const mostToggles = 400;

/** Gives what the answer carries, or why it is refused. */
type Step = (realm: Realm, session: Session, params: Params) => WireFields | number;

/** Null where there is no limit. */
function catchesLeft(realm: Realm, { counters }: Account): number | null {
  const limit = realm.tables.fishing.cat?.limit ?? null;
  return limit === null ? null : Math.max(0, limit - counted(counters, counter, "day", realm.now()));
}

const catalogue: Step = ({ tables: { fishing } }) =>
  fishing.cat ? { [keys.reply.state]: fishing.json } : {};

const cast: Step = (realm, { player }) => {
  const { cat } = realm.tables.fishing;
  if (!cat?.on) return FishingRefusal.closed;
  if (!player?.place || gameOf(player)) return FishingRefusal.notInTown;
  const { account, motion, place } = player;
  if (!account.bag.some(({ code }) => code === cat.rod)) return FishingRefusal.noRod;
  if (player.mount) return FishingRefusal.mounted;
  const [x, z] = [motion.x / config.positionScale, motion.z / config.positionScale];
  if (!cat.areas.some((area) => area.town === place.town && areaHolds(area, x, z, areaMargin)))
    return FishingRefusal.notHere;
  if (catchesLeft(realm, account) === 0) return FishingRefusal.doneForToday;
  if (freeSlot(account) < 0) return FishingRefusal.bagFull;

  const biteIn = realm.switches.shortBite
    ? timing.short
    : randomInt(timing.soonest, timing.latest, realm.random);
  const id = ++realm.lastCast;
  player.cast = { id, from: motion, biteAt: realm.clock.now() + biteIn, hooked: null };
  return { [key.newCast]: id, [key.biteIn]: biteIn, [key.window]: timing.window };
};

const pull: Step = (realm, { player }, params) => {
  const open = player?.cast;
  if (!player || open?.id !== params.int(key.cast) || open.hooked) return FishingRefusal.gone;
  const now = realm.clock.now();
  const isEarly = now < open.biteAt - timing.early;
  if (isEarly || now > open.biteAt + timing.window + timing.late) {
    player.cast = null;
    return isEarly ? FishingRefusal.tooEarly : FishingRefusal.tooLate;
  }
  const tier = realm.switches.nextFish ?? drawTier(realm.random);
  realm.switches.nextFish = null;
  const seed = randomInt(-(2 ** 31), 2 ** 31 - 1, realm.random);
  open.hooked = { tier, seed, at: now };
  return { [key.seed]: seed, [key.params]: [...fishTiers[tier].params], [key.tier]: tier };
};

const isFightLog = (toggles: readonly number[], steps: number): boolean =>
  toggles.length <= mostToggles && toggles.every((step, i) => step > (toggles[i - 1] ?? -1) && step < steps);

const report: Step = (realm, session, params) => {
  const { player } = session;
  const open = player?.cast;
  if (!player || open?.id !== params.int(key.cast) || !open.hooked) return FishingRefusal.gone;
  const toggles = params.ints(key.toggles, mostToggles + 1);
  const { tier, seed, at } = open.hooked;
  const fish = fishTiers[tier];
  player.cast = null;
  if (!isFightLog(toggles, new FishFight(seed, fish.params).max)) return FishingRefusal.notLanded;
  const { tick, result } = replayFishFight(seed, fish.params, toggles);
  if (realm.clock.now() - at < tick * fishFightStepMs - timing.fast) return FishingRefusal.notLanded;
  if (result !== 1) return result === 2 ? FishingRefusal.snapped : FishingRefusal.offTheHook;

  const count = randomInt(1, fish.most, realm.random);
  if (!addItem(player.account, fish.code, count)) return FishingRefusal.bagFull;
  addCount(player.account.counters, counter, "day", realm.now());
  realm.store.moved();
  pushBag(session);
  if (tier >= bigFishTier) session.afterReply(() => tellNews(realm, player, fish.code));
  return { [key.item]: fish.code, [key.count]: count, [key.tier]: tier };
};

function tellNews(realm: Realm, { character, place }: Player, code: string): void {
  const { name, item, place: where } = keys.catchNews;
  const town = ownValue(config.townTable, place?.town ?? 0);
  const frame = eventFrame(events.catchNews, { [name]: character.name, [item]: code, [where]: town?.name });
  for (const player of realm.players()) player.hear(frame);
}

const cancel: Step = (_realm, { player }) => {
  if (player) player.cast = null;
  return {};
};

const steps: Readonly<Record<number, Step>> = {
  [subs.fishing.catalogue]: catalogue,
  [subs.fishing.cast]: cast,
  [subs.fishing.pull]: pull,
  [subs.fishing.report]: report,
  [subs.fishing.cancel]: cancel,
};

export const fishing = member((realm, session, params, account) => {
  const step = ownValue(steps, params.int(key.sub));
  if (!step) throw new BadRequest("no such step of fishing");
  const result = step(realm, session, params);
  const left = catchesLeft(realm, account);
  return {
    ...(typeof result === "number" ? { [keys.reply.ret]: result } : { [keys.reply.ret]: 1, ...result }),
    ...(left !== null && { [key.left]: left }),
  };
});

/** Passes on to the others of a town what an angler is doing. */
export function showAngler(realm: Realm, session: Session, params: Params, player: Player): void {
  const { what, x, y, z, item } = keys.angler;
  const state = anglerStates.find((known) => known === params.text(what));
  if (!state || gameOf(player) || !session.mayDo("angler", 10, 1000, realm.clock.now())) return;
  const code = params.text(item, "");
  const look = {
    [what]: state,
    ...(state === "cast" && { [x]: params.int(x), [y]: params.int(y), [z]: params.int(z) }),
    ...(ownValue(realm.tables.items, code) && { [item]: code }),
  };
  player.place?.tell(eventFrame(events.angler, look, player.actor), player);
}
