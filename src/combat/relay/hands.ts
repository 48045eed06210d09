// The relay by which a bat steers another player, or asks him for his look.
import { listOr, recordOr, textOr } from "../../core/read";
import { eachStat, maxKo, restSp, type Stats } from "../../game/rules/characters/characters";
import { isRaceCode } from "../../game/rules/characters/races";
import { keys, relays } from "../../net/codes";
import type { PressName } from "../charge/types";
import type { RelayKind } from "./types";
import { numberAt, recordAt, saneNumber } from "./values";

export interface PlayerLook {
  readonly race: string;
  /** Equipment and shown fashion. */
  readonly eq: string;
  readonly fa: string;
  readonly skin: number;
  /** Base stats and learned skills. */
  readonly st: Readonly<Stats>;
  readonly sk: readonly number[];
  readonly mhp: number;
  readonly mp: number;
  readonly mmp: number;
  readonly sp: number;
  readonly ko: number;
}

export type HandsMessage =
  /** Move: a unit direction in the scene, or 0 and 0; `s` is 1 while he is to stand still. */
  | { readonly k: "m"; readonly x: number; readonly z: number; readonly s: number }
  /** Attack, with the target's number or 0. */
  | { readonly k: "a"; readonly a: PressName; readonly t: number }
  /** The control has ended. */
  | { readonly k: "e" }
  | { readonly k: "ask" }
  | ({ readonly k: "look" } & PlayerLook);

const presses: readonly PressName[] = ["doBeginCharge", "doReleaseCharge", "doNormalAttack"];

/** Beyond what any character reaches. */
const most = { stat: 2000, skill: 999, skills: 400, skin: 9999, hp: 50_000, mp: 20_000, sp: 100, ko: 1000 };

/** NaN for a value that is no number, or out of its range. */
function inRange(value: unknown, low: number, high: number, absent = Number.NaN): number {
  if (value === undefined) return absent;
  return typeof value === "number" && value >= low && value <= high ? value : Number.NaN;
}

/** The mimic lives by these numbers, so one wrong value drops them all. */
function readLook(told: Record<string, unknown>): HandsMessage | null {
  const race = textOr(told["race"]);
  const stats = recordOr(told["st"]);
  const st = eachStat((key) => inRange(stats[key], -most.stat, most.stat, key === "vit" ? 1 : 0));
  const sk = listOr(told["sk"])
    .slice(0, most.skills)
    .map((id) => inRange(id, 0, most.skill));
  const mmp = inRange(told["mmp"], 0, most.mp, Math.max(0, 3 * st.mag));
  const numbers = {
    skin: Math.floor(inRange(told["skin"], 0, most.skin, 100)),
    mhp: inRange(told["mhp"], 1, most.hp, Math.max(1, 10 * st.vit)),
    mmp,
    mp: inRange(told["mp"], 0, most.mp, mmp),
    sp: inRange(told["sp"], 0, Math.max(most.sp, restSp(st)), restSp(st)),
    ko: inRange(told["ko"], 0, most.ko, maxKo(st)),
  };
  if (!isRaceCode(race) || [...Object.values(st), ...sk, ...Object.values(numbers)].some(Number.isNaN))
    return null;
  return { k: "look", race, eq: textOr(told["eq"]), fa: textOr(told["fa"]), st, sk, ...numbers };
}

function readMessage(told: Record<string, unknown>): HandsMessage | null {
  const { k, x, z, s, a, t } = told;
  const press = presses.find((name) => name === a);
  if (k === "m") return { k, x: saneNumber(x), z: saneNumber(z), s: s === 1 ? 1 : 0 };
  if (k === "a") return press ? { k, a: press, t: saneNumber(t) } : null;
  if (k === "look") return readLook(told);
  return k === "e" || k === "ask" ? { k } : null;
}

interface Addressed {
  readonly to: number;
  readonly message: HandsMessage;
}

export const handsEvent: RelayKind<Addressed, Addressed & { readonly from: number }> = {
  code: relays.control,
  write: ({ to, message }, me) => ({
    [keys.control.who]: to,
    [keys.control.from]: me,
    [keys.control.order]: JSON.stringify(message),
  }),
  read(payload) {
    const message = readMessage(recordAt(payload, keys.control.order));
    return (
      message && {
        to: numberAt(payload, keys.control.who),
        from: numberAt(payload, keys.control.from),
        message,
      }
    );
  },
};
