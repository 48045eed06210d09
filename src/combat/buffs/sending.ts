// What the buff runtime sends: support to players, marks to monsters, and the hate that healing draws.
import type { Vector3 } from "three";
import type { Mate, MonsterRecord } from "../bodies";
import { markEvent, supportEvent } from "../relay/support";
import type { MonsterStatusPayload, SupportPayload } from "./payloads";
import type { BuffRuntimeOptions } from "./types";

export type Sender = Pick<
  BuffRuntimeOptions,
  "line" | "player" | "me" | "remotes" | "isAlly" | "getMonsters" | "onScore"
>;

const hateRange = 24;

export function scoreHeal({ onScore }: Sender, { heal = 0 }: SupportPayload): void {
  if (heal > 0) onScore(Math.ceil(0.2 * heal));
}

export function giveTo(sender: Sender, to: number, payload: SupportPayload): void {
  // A heal for oneself scores when it comes back.
  if (to !== sender.line.myActor) scoreHeal(sender, payload);
  sender.line.send(supportEvent, { to, payload });
}

/** The fallen too. */
export const alliesOf = ({ remotes, isAlly }: Sender): Mate[] =>
  [...remotes.values()].filter((mate) => isAlly(mate));

export function giveAllies(sender: Sender, range: number | null | undefined, payload: SupportPayload): void {
  for (const mate of alliesOf(sender))
    if (!mate.ko && mate.pos.distanceTo(sender.player.pos) < (range ?? Number.POSITIVE_INFINITY))
      giveTo(sender, mate.actor, payload);
}

/** To the player and to those of the mates who stand where the test says. */
export function giveWhere(
  sender: Sender,
  mates: Iterable<Mate>,
  isInside: (pos: Vector3) => boolean,
  payload: SupportPayload,
): void {
  if (isInside(sender.player.pos)) giveTo(sender, sender.line.myActor, payload);
  for (const mate of mates) if (isInside(mate.pos)) giveTo(sender, mate.actor, payload);
}

export const monstersNear = (
  { getMonsters }: Sender,
  point: Readonly<Vector3>,
  radius: number,
): MonsterRecord[] => getMonsters()?.near(point, radius) ?? [];

/** As it is, whatever the monsters refuse. */
export function sendMarks(
  { line }: Sender,
  monsters: readonly MonsterRecord[],
  payload: MonsterStatusPayload,
): void {
  for (const { nr } of monsters) line.send(markEvent, { to: nr, payload });
}

type MarkKey = keyof MonsterStatusPayload;
const keySet = (...keys: MarkKey[]): ReadonlySet<string> => new Set(keys);
const hate: MarkKey[] = ["hate", "unhate", "hateCut", "hateMove"];
const carriers: MarkKey[] = ["time", "by", "of", "force"];
const hateKeys = keySet(...hate);
/** Alone, these carry nothing. */
const markCarrierKeys = keySet(...carriers);
const refusedStatusKeepKeys = keySet(...hate, ...carriers, "sap", "drainMp", "drainSp", "unswallow", "clear");

/** What is left of a mark for a monster that refuses things; null when that is nothing. */
export function withoutRefused(
  payload: MonsterStatusPayload,
  refuse: ReadonlySet<string>,
): MonsterStatusPayload | null {
  const passes = (key: string): boolean =>
    (!refuse.has("status") || refusedStatusKeepKeys.has(key)) && !(refuse.has("hate") && hateKeys.has(key));
  const kept = Object.entries(payload).filter(([key, value]) => value !== undefined && passes(key));
  return kept.some(([key]) => !markCarrierKeys.has(key)) ? Object.fromEntries(kept) : null;
}

export function mark(
  sender: Sender,
  monsters: readonly MonsterRecord[],
  payload: MonsterStatusPayload,
): void {
  for (const monster of monsters) {
    const refuse = monster.parts ? undefined : sender.getMonsters()?.prefabOf(monster).refuse;
    const left = refuse ? withoutRefused(payload, refuse) : payload;
    if (left) sendMarks(sender, [monster], left);
  }
}

/** Runs what restores the player, and has the monsters around him hate the giver for what it brought. */
export function restoreFrom(sender: Sender, giver: number | null, restore: () => void, extraHate = 0): void {
  const { me } = sender;
  const before = me.hp + me.mp + me.sp;
  restore();
  const amount = Math.round(extraHate + 2 * (me.hp + me.mp + me.sp - before));
  if (amount <= 0 || giver === null || giver === sender.line.myActor) return;
  const foes = monstersNear(sender, sender.player.pos, hateRange).filter(
    ({ ally, extern }) => !ally && !extern,
  );
  sendMarks(sender, foes, { hate: amount, by: giver, time: 0.1 });
}
