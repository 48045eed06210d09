// The multipliers that a hero has from items. They run by the clock, also while nobody plays.
import { type BoostPart, partsAfter } from "../../../src/game/rules/events/boosts";
import { events, keys } from "../../../src/net/codes";
import type { Character } from "../accounts/records";
import type { Realm } from "../realm";
import type { Session } from "../session";
import { multipliersOf } from "./schedule";

const kinds = ["exp", "gil"] as const;
type Kind = (typeof kinds)[number];

const cap = 300;
const itemSeconds = 3600;
const boostItems: ReadonlyMap<string, readonly [Kind, pct: number]> = new Map([
  ["f_bexp1", ["exp", 150]],
  ["f_bexp2", ["exp", 200]],
  ["f_bgil1", ["gil", 150]],
]);

const partsOf = (realm: Realm, { boosts }: Character, kind: Kind): BoostPart[] =>
  boosts ? partsAfter(boosts[kind], Math.max(0, realm.now() - boosts.at) / 1000) : [];

/** False when the item is no boost. */
export function addBoost(realm: Realm, character: Character, code: string): boolean {
  const item = boostItems.get(code);
  if (!item) return false;
  const [kind, pct] = item;
  const boosts = {
    at: realm.now(),
    exp: partsOf(realm, character, "exp"),
    gil: partsOf(realm, character, "gil"),
  };
  const left = itemSeconds + (boosts[kind].find((part) => part.pct === pct)?.left ?? 0);
  boosts[kind] = [...boosts[kind].filter((part) => part.pct !== pct), { pct, left }].sort(
    (a, b) => b.pct - a.pct,
  );
  character.boosts = boosts;
  return true;
}

export const boostStateOf = (realm: Realm, character: Character) => ({
  cap,
  boosts: kinds.flatMap((kind) => {
    const [running, ...queue] = partsOf(realm, character, kind).map(({ pct, left }) => ({
      pct,
      left: Math.ceil(left),
    }));
    return running ? { kind, ...running, queue } : [];
  }),
});

export function pushBoosts(realm: Realm, session: Session, character: Character): void {
  session.push(events.boosts, { [keys.reply.state]: JSON.stringify(boostStateOf(realm, character)) });
}

/** An amount with the server's multiplier and the hero's own. */
export function boosted(realm: Realm, character: Character, kind: Kind, amount: number): number {
  const own = Math.min(cap, partsOf(realm, character, kind)[0]?.pct ?? 100);
  return Math.floor((amount * multipliersOf(realm)[kind] * own) / 10_000);
}
