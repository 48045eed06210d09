// How scripts see a character: the one who fights (a monster, the hero, another player), and the account's three.
import type { MonsterRecord } from "../../combat/bodies";
import { pageClock } from "../../core/clock";
import { layerOfTeam, monstersTeam } from "../../game/rules/sides";
import { toEngineVector, toScriptVector } from "../core/maths";
import { num, type ScriptRecord, type ScriptValue, scriptVector3 } from "../core/values";
import type { ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";

const fullSp = 100;
const usualGauge = 10;
const longAgo = 1_000_000;

type Reader = () => ScriptValue;
type Member = Reader | readonly [get: Reader, set: (value: ScriptValue) => void];

/** Members that are asked anew at each read. One without a writer ignores what is written. */
export function withLiveFields(
  record: ScriptRecord,
  members: Readonly<Record<string, Member>>,
): ScriptRecord {
  for (const [name, member] of Object.entries(members)) {
    const [get, set] = typeof member === "function" ? [member, () => {}] : member;
    Object.defineProperty(record, name, { get, set, enumerable: true, configurable: true });
  }
  return record;
}

function plainView(go: ScriptGameObject): ScriptRecord {
  const { peer } = go;
  // biome-ignore format: a line for each group
  const view = {
    __t: "CharacterControl", go, gameObject: go, transform: go.transform,
    mhp: 1, sp: 0, mp: 0, msp: fullSp, mmp: 0, ko: usualGauge, mko: usualGauge,
    ActorNr: peer?.actor ?? 0, ownerID: peer?.uid ?? 0, isPlayer: peer !== undefined, isMine: !peer,
    isTransform: false, isChild: false, isSummon: false, isControlled: false,
    mLastDamageID: 0, myCommand: "", actionTime: 0, myForce: scriptVector3(),
  };
  return withLiveFields(view, {
    Type: () => go.markerName ?? go.name,
    Name: () => go.name,
    hp: () => 1,
    mOriginalLayer: () => go.layer,
    actionState: () => (peer?.ko ? "dead" : peer?.moving ? "run" : "standby"),
  });
}

function monsterView(
  { ctx, objects }: ScriptHost,
  go: ScriptGameObject,
  monster: MonsterRecord,
): ScriptRecord {
  // Scripts count in the hit points that they were written for, however the mission has scaled them.
  const ratio = monster.baseHp > 0 && monster.maxHp > 0 ? monster.baseHp / monster.maxHp : 1;
  const writeHp = (value: ScriptValue): void => {
    objects.director?.setHp(monster, num(value) / ratio);
  };
  return withLiveFields(plainView(go), {
    Type: () => monster.name,
    Name: () => monster.name,
    hp: [() => Math.max(0, Math.round(monster.hp * ratio)), writeHp],
    mhp: () => monster.baseHp,
    ActorNr: () => monster.nr,
    mOriginalLayer: () => (monster.struct ? layerOfTeam(monster.team || monstersTeam) : go.layer),
    isMine: () => ctx.isMaster?.() !== false,
    actionState: () =>
      monster.dead ? "dead" : monster.downUntil ? "ko" : monster.moving ? "run" : "standby",
  });
}

function heroView(host: ScriptHost, go: ScriptGameObject): ScriptRecord {
  const { ctx } = host;
  const { player } = ctx;
  const pool = (name: "hp" | "sp" | "mp" | "ko", unknown: number): Member => [
    () => (name === "ko" ? (ctx.vitals?.().ko ?? unknown) : Math.round(ctx.vitals?.()[name] ?? unknown)),
    (value) => ctx.setVitals?.({ [name]: num(value) }),
  ];
  const actionState = (): string => {
    if (ctx.vitals?.().dead) return "dead";
    if (!player.enabled) return "ko";
    if (pageClock.now() / 1000 < player.busyUntil) return "attack";
    return player.moving ? "run" : "standby";
  };
  return withLiveFields(plainView(go), {
    hp: pool("hp", 1),
    sp: pool("sp", 0),
    mp: pool("mp", 0),
    ko: pool("ko", usualGauge),
    mhp: () => ctx.vitals?.().maxHp ?? 1,
    msp: () => ctx.vitals?.().msp ?? fullSp,
    mmp: () => ctx.vitals?.().maxMp ?? 0,
    mko: () => ctx.vitals?.().maxKo ?? usualGauge,
    ActorNr: () => ctx.myActor ?? 0,
    ownerID: () => ctx.uid,
    isPlayer: () => true,
    isTransform: () => ctx.transformed === true,
    mLastDamageID: () => ctx.lastAttacker?.() ?? 0,
    actionTime: () => host.time - (ctx.sinceAction?.() ?? longAgo),
    actionState,
    myForce: [() => toScriptVector(player.force), (value) => toEngineVector(value, player.force)],
  });
}

export const charOf = (host: ScriptHost, go: ScriptGameObject): ScriptRecord =>
  go.componentOnce("CharacterControl", () =>
    go.monster ? monsterView(host, go, go.monster) : go.player ? heroView(host, go) : plainView(go),
  );

/** The account's character in a slot. */
export function cdat({ ctx, statics, timeOuts }: ScriptHost, slot: number): ScriptValue {
  const data = ctx.cdat?.(slot);
  if (!data) {
    const none = { __t: "CharacterDataClass", Type: "none", Name: "", slot };
    return slot === (ctx.slot ?? 1) ? statics.of("CharacterData")["current"] : none;
  }
  return {
    __t: "CharacterDataClass",
    Type: (!data.empty && ctx.contentRace?.(data.race)) || "none",
    Name: data.name,
    slot,
    Level: data.level || 1,
    lv: data.level || 1,
    CID: data.cid,
    timeOut: timeOuts[slot] ?? 0,
    data,
  };
}
