// One monster's AI script at work, with the objects that the script finds on its monster.
import type { ScriptClasses, ScriptModule } from "../../../script/core/classes";
import type { Coroutine } from "../../../script/core/coroutines";
import { toEngineVector } from "../../../script/core/maths";
import {
  deref,
  hasPlace,
  isRecord,
  type ScriptRecord,
  type ScriptValue,
  setField,
} from "../../../script/core/values";
import type { Brain } from "../brains/types";
import type { MonsterRecord } from "../record";
import { AiCharacterControl } from "./controls";
import { type AiHost, aiClassesOf, type RunningScript } from "./host";

/**
 * Ties one monster to one running script. The host runs the methods; this object holds what they
 * work on: `self` is the script's main object, `mon` the record of the monster's class and `cc`
 * its controller. All three share the same game object.
 */
export class ScriptBrain implements Brain, RunningScript {
  readonly cc: AiCharacterControl;
  readonly mon: ScriptRecord;
  readonly self: ScriptRecord;
  /**
   * Filled, stepped and emptied by the host; the list itself is never replaced.
   */
  readonly coroutines: Coroutine[] = [];
  /**
   * Swapped by overlay while the script runs, so read it anew for each call and don't keep it.
   */
  classes: ScriptClasses;
  last: number | null = null;

  /**
   * The order matters: newObject reads `classes`, `cls` and `m` from this half-built brain, and
   * bindToSummoner needs both `cc` and `mon`. The script's own constructor isn't run here.
   */
  constructor(
    private readonly host: AiHost,
    readonly m: MonsterRecord,
    readonly cls: string,
    private readonly mod: ScriptModule,
  ) {
    this.classes = aiClassesOf(mod);
    this.cc = new AiCharacterControl(host, host.goOf(m));
    // A copy, since the script may write into the lists among them.
    const fields = structuredClone(host.monsters.brains.fieldsOf(m.name, m.moveCls));
    // The host compares this __t with the type name when a script asks for a component.
    this.mon = host.asComponent({ ...fields, __t: m.moveCls ?? m.name }, m);
    if (m.summon) this.bindToSummoner(m.summon);
    this.self = host.newObject(cls, this);
  }

  private bindToSummoner(fields: Readonly<Record<string, unknown>>): void {
    const { host, m, mon, cc } = this;
    const summoner = host.goOfPlayer(m.hitAs ?? host.monsters.myActor);
    const standIns = new Map<unknown, unknown>([
      ["@summoner", summoner],
      ["@summonerChar", host.ccOf(summoner)],
    ]);
    Object.assign(mon, { isSummon: 1, mSummoner: summoner });
    for (const [name, value] of Object.entries(fields)) setField(mon, name, standIns.get(value) ?? value);
    cc.isSummon = 1;
    // The fields may have set mSummoner to null on purpose, and then the controller gets none
    // either, though isSummon stays 1 on both.
    cc.mSummoner = mon["mSummoner"] === null ? null : summoner;
  }

  /**
   * Undoes the binding on both objects, since scripts can read it from either.
   */
  setFree(): void {
    Object.assign(this.mon, { isSummon: 0, mSummoner: null, mSummonerChar: null });
    this.cc.isSummon = 0;
    this.cc.mSummoner = null;
  }

  /**
   * Reads the script's own field, so script and engine share one state; anything but a text counts
   * as none.
   */
  get aiState(): string | null {
    const state = this.self["AI_state"];
    return typeof state === "string" ? state : null;
  }

  set aiState(state: string | null) {
    this.self["AI_state"] = state;
  }

  /** Lays a control script's types over the AI's own; without one it takes them off again. */
  overlay(control: ScriptModule | null): void {
    // Starts from the AI's own module each time, so overlays don't pile up. Where both define a
    // type, the control script's wins.
    const { types, structs } = this.mod;
    this.classes = aiClassesOf({
      types: { ...types, ...control?.types },
      structs: { ...structs, ...control?.structs },
    });
  }

  call(method: string, ...args: ScriptValue[]): ScriptValue {
    return this.host.call(this, method, this.self, args);
  }

  update(): void {
    this.host.call(this, "Update", this.self);
  }

  runCoroutines(): void {
    this.host.runCoroutines(this);
  }

  hated(actor: number): void {
    this.cc.hated(actor);
  }

  /**
   * The arguments go by position, and one of the wrong sort becomes null instead of failing.
   */
  startMove(move: string, [dest, facing, tid]: readonly ScriptValue[]): ScriptValue {
    this.host.monsters.brains.perform(this.m, move, {
      dest: hasPlace(dest) ? toEngineVector(dest) : null,
      facing: isRecord(deref(facing)) ? toEngineVector(facing) : null,
      tid: typeof tid === "number" ? tid : null,
    });
    // startCoroutine in the host knows this tag and starts nothing for it, as the move is already
    // under way.
    return { __t: "Move", name: move };
  }

  say(text: string): void {
    this.m.pilot?.src.say(text);
  }
}
