// What a player tells the party of himself: his falls, his blows on others, his actions and his numbers.
import { Vector3 } from "three";
import { textOr } from "../../core/read";
import { keys, relays } from "../../net/codes";
import type { Point } from "../../world/space";
import type { HitKind } from "../bodies";
import { hitKindAt, readStatusTuple, type StatusTuple } from "./hits";
import type { RelayKind } from "./types";
import {
  amountAt,
  jsonAt,
  listAt,
  numberAt,
  optionalNumberAt,
  pushAt,
  pushText,
  rounded,
  rowsAt,
  saneNumber,
  textAt,
  tripleOf,
} from "./values";

// Falling and rising --------------------------------------------------------------------------------------

const koCodes = { down: 1, revived: 2, placed: 3 } as const;

export type KoState = keyof typeof koCodes | "dead";

export interface KoHeard {
  readonly actor: number;
  readonly state: KoState;
  /** He lies until he tells that he is up again. */
  readonly staysDown: boolean;
}

export const koStateEvent: RelayKind<{ state: KoState; attacker?: number }, KoHeard> = {
  code: relays.death,
  write: ({ state, attacker = 0 }, me) =>
    state === "dead"
      ? { [keys.death.who]: me, [keys.death.attacker]: attacker, [keys.death.reserved]: 0 }
      : { [keys.death.who]: me, [keys.death.phase]: koCodes[state] },
  read(payload) {
    const code = numberAt(payload, keys.death.phase);
    return {
      actor: numberAt(payload, keys.death.who),
      state: (["down", "revived", "placed"] as const).find((state) => koCodes[state] === code) ?? "dead",
      staysDown: optionalNumberAt(payload, keys.death.reserved) === 0,
    };
  },
};

// A hit on a player ---------------------------------------------------------------------------------------

export interface PlayerHit {
  readonly target: number;
  readonly damage: number;
  readonly ko?: number;
  readonly kind?: HitKind;
  readonly force?: Readonly<Point> | null;
  /** Which attack it was; below 10 a normal one. */
  readonly attackId?: number | null;
  readonly statuses?: readonly StatusTuple[];
}

export type PlayerHitHeard = Required<PlayerHit> & { readonly attacker: number };

export const playerHitEvent: RelayKind<PlayerHit, PlayerHitHeard> = {
  code: relays.hitPlayer,
  write: ({ target, damage, ko = 0, kind, force, attackId, statuses }, me) => ({
    [keys.hitPlayer.who]: target,
    [keys.hitPlayer.damage]: damage,
    [keys.hitPlayer.attacker]: me,
    [keys.hitPlayer.ko]: ko > 0 ? Math.floor(ko) : undefined,
    [keys.hitPlayer.statuses]: statuses && JSON.stringify(statuses),
    [keys.hitPlayer.attack]: attackId ?? undefined,
    [keys.hitPlayer.push]: pushText(force),
    [keys.hitPlayer.raw]: kind || undefined,
  }),
  read(payload) {
    return {
      target: numberAt(payload, keys.hitPlayer.who),
      attacker: numberAt(payload, keys.hitPlayer.attacker),
      damage: amountAt(payload, keys.hitPlayer.damage),
      ko: amountAt(payload, keys.hitPlayer.ko),
      kind: hitKindAt(payload, keys.hitPlayer.raw),
      force: pushAt(payload, keys.hitPlayer.push),
      attackId: optionalNumberAt(payload, keys.hitPlayer.attack),
      statuses: rowsAt(payload, keys.hitPlayer.statuses, readStatusTuple),
    };
  },
};

// An action, to be shown ----------------------------------------------------------------------------------

export interface PlayerAction {
  /** A name, or a command of `action-text`. */
  readonly action: string;
  readonly clip: string;
  /** 0 starts something that is replayed as a cast; 1 is anything else. */
  readonly phase: 0 | 1;
  readonly points: readonly Readonly<Point>[];
  readonly level: number;
  /** Which optional steps of its effects the sender's skills allow. */
  readonly gates: string;
  readonly yaw: number | null;
  readonly arg: number | string | null;
}

export interface ActionHeard extends PlayerAction {
  readonly actor: number;
  readonly points: readonly Vector3[];
}

/** Each point costs the receiver an effect. No honest action has as many. */
const mostPoints = 128;

export const pointsText = (points: readonly Readonly<Point>[]): string =>
  points.map(({ x, y, z }) => `${x.toFixed(2)},${y.toFixed(2)},${(0 - z).toFixed(2)}`).join(";");

/** What is no point is left out. */
export const pointsOf = (text: string): Vector3[] =>
  text.split(";", mostPoints).flatMap((part) => {
    const point = tripleOf(part);
    return point ? [new Vector3(point.x, point.y, 0 - point.z)] : [];
  });

export const actionEvent: RelayKind<PlayerAction, ActionHeard> = {
  code: relays.action,
  write: ({ action, clip, phase, points, level, gates, yaw, arg }, me) => ({
    [keys.relayAction.who]: me,
    [keys.relayAction.name]: action,
    [keys.relayAction.clip]: clip,
    [keys.relayAction.phase]: phase,
    [keys.relayAction.points]: pointsText(points),
    [keys.relayAction.level]: level,
    [keys.relayAction.gates]: gates,
    [keys.relayAction.yaw]: Math.round((yaw ?? 0) * 1000),
    [keys.relayAction.extra]: arg ?? undefined,
  }),
  read(payload, frame) {
    const yaw = optionalNumberAt(payload, keys.relayAction.yaw);
    const arg = payload.get(keys.relayAction.extra);
    return {
      actor: optionalNumberAt(payload, keys.relayAction.who) ?? numberAt(frame, keys.frame.actor),
      action: textAt(payload, keys.relayAction.name),
      clip: textAt(payload, keys.relayAction.clip),
      phase: numberAt(payload, keys.relayAction.phase) === 1 ? 1 : 0,
      points: pointsOf(textAt(payload, keys.relayAction.points)),
      level: numberAt(payload, keys.relayAction.level, 1),
      gates: textAt(payload, keys.relayAction.gates),
      yaw: yaw === null ? null : yaw / 1000,
      arg: typeof arg === "string" ? arg : optionalNumberAt(payload, keys.relayAction.extra),
    };
  },
};

// The numbers ---------------------------------------------------------------------------------------------

interface ToldStatus {
  readonly name: string;
  readonly lv: number;
  /** Seconds. */
  readonly left: number;
  readonly side?: number;
}

export interface VitalsTold {
  /** hp, maxHp, mp, maxMp, sp, ko, mko. */
  readonly numbers: readonly number[];
  readonly statuses: readonly ToldStatus[];
  readonly passives: readonly number[];
}

const vitalsCount = 7;

export const vitalsEvent: RelayKind<VitalsTold, VitalsTold & { readonly actor: number }> = {
  code: relays.vitals,
  write: ({ numbers, statuses, passives }, me) => ({
    [keys.vitals.who]: me,
    [keys.vitals.numbers]: JSON.stringify(numbers),
    [keys.vitals.statuses]: JSON.stringify(
      statuses.map(({ name, lv, left, side }) => [name, lv, rounded(left, 1), ...(side ? [side] : [])]),
    ),
    [keys.vitals.passives]: JSON.stringify(passives),
  }),
  read(payload) {
    const numbers = jsonAt(payload, keys.vitals.numbers);
    if (!Array.isArray(numbers)) return null;
    return {
      actor: numberAt(payload, keys.vitals.who),
      numbers: Array.from({ length: vitalsCount }, (_, i) => Math.max(0, saneNumber(numbers[i]))),
      statuses: rowsAt(payload, keys.vitals.statuses, ([name, lv, left, side]) =>
        textOr(name)
          ? {
              name: textOr(name),
              lv: saneNumber(lv, 1),
              left: saneNumber(left),
              side: saneNumber(side) || undefined,
            }
          : null,
      ),
      passives: listAt(payload, keys.vitals.passives).map((id) => saneNumber(id)),
    };
  },
};
