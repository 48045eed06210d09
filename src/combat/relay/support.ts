// The relays by which players help and hinder: support for a player, and marks on monsters.
import { listOr } from "../../core/read";
import { keys, relays } from "../../net/codes";
import type { Affliction, MonsterStatusPayload, Sap, SupportPayload } from "../buffs/payloads";
import { aCount, aFlag, aListOf, aNumber, aRecordOf, aText, aTriple, either, type Reader } from "./records";
import { aStatus, statReaders } from "./status-reader";
import type { Payload, RelayKind } from "./types";
import { jsonAt, numberAt } from "./values";

export interface Addressed<Content> {
  /** A player's actor, or a monster's number. */
  readonly to: number;
  readonly payload: Content;
  /** A monster that marks others does so in its own name. */
  readonly from?: number;
}

export interface Heard<Content> extends Addressed<Content> {
  readonly from: number;
}

function addressed<Content>(
  code: number,
  key: typeof keys.support | typeof keys.mark,
  read: Reader<Content>,
): RelayKind<Addressed<Content>, Heard<Content>> {
  return {
    code,
    write: ({ to, payload, from }, me) => ({
      [key.who]: to,
      [key.from]: from ?? me,
      [key.record]: JSON.stringify(payload),
    }),
    read(map: Payload, frame: Payload) {
      const payload = read(jsonAt(map, key.record));
      if (!payload) return null;
      return { to: numberAt(map, key.who, numberAt(frame, key.who)), from: numberAt(map, key.from), payload };
    },
  };
}

const aSap = aRecordOf<Sap>({ sp: aNumber, mpPct: aNumber });

const anAffliction: Reader<Affliction> = (value) => {
  const [name, lv, seconds, amount] = listOr(value);
  return typeof name === "string" ? [name, aCount(lv), aNumber(seconds), aNumber(amount)] : undefined;
};

// biome-ignore format: a line for each group
const aSupport = aRecordOf<SupportPayload>({
  revive: aNumber, after: aNumber, sap: aSap, hate: aNumber,
  heal: aNumber, sp: aNumber, mp: aNumber, ko: aNumber, hpPart: aTriple, mpPart: aTriple,
  healPct: aNumber, mpPct: aNumber, spPct: aNumber, koPct: aNumber, up: aFlag,
  eraseBoost: aNumber, cleanse: aFlag, burstBubble: aFlag, dispell: aNumber, cure: aText,
  shift: aRecordOf({ x: aNumber, z: aNumber }, "x", "z"), moveTo: aTriple, shown: aFlag,
  buff: aStatus, buffs: aListOf(aStatus),
  afflict: aListOf(anAffliction), unless: aText, debuffOf: aNumber,
  shot: aRecordOf({ status: aText, upTo: aCount, time: aNumber }, "status", "upTo", "time"),
});

// biome-ignore format: a line for each group
const aMark = aRecordOf<MonsterStatusPayload>({
  time: aNumber, clear: aFlag, of: either(aText, aNumber), lv: aNumber,
  sleep: aNumber, lock: aFlag, root: aFlag, slow: aNumber, shell: aNumber, shellKind: aText, shellLv: aNumber,
  force: (value) => (value === "all" || value === "flat" ? value : undefined),
  weak: aNumber, weakTal: aNumber, ignite: aNumber, presence: aNumber, sanctuary: aFlag, amp: aNumber, blind: aNumber,
  defDown: aNumber, down: aRecordOf({ ...statReaders, key: aText }), pillage: aNumber,
  strip: aListOf(aText), wash: aNumber, dispell: aNumber, cut: aNumber, dissolve: aNumber,
  calm: aFlag, taunt: aFlag, provoke: aFlag, hate: aNumber, by: aNumber, unhate: aFlag, hateCut: aNumber,
  hateMove: aRecordOf({ min: aNumber, to: aNumber }, "to"),
  charm: aRecordOf({ team: aNumber, lv: aNumber, by: aNumber }),
  mind: aRecordOf({ by: aNumber, team: aNumber, lv: aNumber }), unmind: aFlag,
  cancel: aFlag, reveal: aFlag, disarm: aNumber, manaBurn: aNumber, drainMp: aNumber, drainSp: aNumber, sap: aSap,
  swallow: aFlag, unswallow: aFlag, moveTo: aTriple,
});

/** Support for oneself is sent like any other, and acts when it comes back. */
export const supportEvent = addressed(relays.support, keys.support, aSupport);
/** Every client applies a mark, the sender too. */
export const markEvent = addressed(relays.mark, keys.mark, aMark);
