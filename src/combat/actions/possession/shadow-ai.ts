// Runs the AI script of his race on a raised player's own body, and reads back where it wants him to go.
import { raceRow } from "../../../game/rules/characters/races";
import type { ScriptClasses } from "../../../script/core/classes";
import { toEngineVector } from "../../../script/core/maths";
import {
  flag,
  num,
  type ScriptRecord,
  type ScriptValue,
  textOf,
  vectorOf,
} from "../../../script/core/values";
import type { Flat } from "../../../world/space";
import { AiHost, aiClassesOf, type RunningScript } from "../../monsters/ai/host";
import type { AiGameObject } from "../../monsters/ai/objects";
import { loadAiScript } from "../../monsters/ai/scripts";
import { messageOf } from "../../monsters/brains/look-ups";
import { type MonsterRecord, newMonsterRecord } from "../../monsters/record";
import type { MonsterWorld, PlayerEntry } from "../../monsters/types";
import { rounded } from "../../relay/values";
import { flatDist } from "../../space/shapes";
import { PlayerCharacterControl } from "./player-control";
import type { ServantAiContext } from "./types";

const slowestWalk = 0.05;

/** The player as a monster's record. Only his facing can be written through it. */
function servantBody(context: ServantAiContext, name: string): MonsterRecord {
  const { player, me } = context;
  const stats = { lv: context.level(), mhp: me.maxHp, atk: 0, def: 0, lck: 0 };
  const own = { nr: context.myActor(), root: player.avatar.root, pos: player.pos, radius: 0.4, height: 1.8 };
  return Object.defineProperties(newMonsterRecord({ ...own, name, stats, summon: {}, friendly: true }), {
    pos: { get: () => player.pos.clone() },
    root: { get: () => player.avatar.root },
    dead: { get: () => context.state() === "dead" },
    team: { get: () => context.side() },
    yaw: { get: () => player.yaw, set: (yaw: number) => player.turnTo(yaw) },
  });
}

export class ShadowAi extends AiHost {
  dt = 0;
  players: readonly PlayerEntry[] = [];
  readonly cc: PlayerCharacterControl;
  private readonly script: RunningScript;
  private readonly self: ScriptRecord;
  private hasFailed = false;

  constructor(
    private readonly context: ServantAiContext,
    world: MonsterWorld,
    readonly cls: string,
    classes: ScriptClasses,
  ) {
    super(world);
    const type = raceRow(context.race()).name;
    const m = servantBody(context, type);
    const view = {
      __t: type,
      get mGrandCrossMark() {
        return flag(context.grandMark());
      },
    };
    this.cc = new PlayerCharacterControl(context, this, this.goOf(m));
    this.script = {
      cls,
      classes,
      m,
      cc: this.cc,
      mon: this.asComponent(view, m),
      coroutines: [],
      startMove: (move, args) => this.fireSkill(move, args),
    };
    this.self = this.newObject(cls, this.script);
  }

  /** It may throw. */
  start(summoner: number): void {
    this.players = this.context.players();
    for (const method of [".ctor", "Awake", "Start"]) this.call(this.script, method, this.self);
    const master = this.goOfActor(summoner);
    if (master) this.call(this.script, "AddAISummoner", this.self, [master]);
  }

  step(dt: number): void {
    this.dt = dt;
    this.players = this.context.players();
    try {
      this.call(this.script, "Update", this.self);
      this.runCoroutines(this.script);
    } catch (error) {
      if (!this.hasFailed) console.warn("[servant]", this.cls, messageOf(error));
      this.hasFailed = true;
    }
  }

  /** A unit direction in the scene. */
  way(): Flat | null {
    const { actionState, moveSpeed, vMovement } = this.cc;
    const { x, z } = vectorOf(vMovement);
    const length = Math.hypot(x, z);
    const runs = actionState === "run" && moveSpeed > slowestWalk && length >= 1e-6;
    return runs ? { x: x / length, z: -z / length } : null;
  }

  /** For the console. */
  get view() {
    const { isAlert, want, moveSpeed, myAttackTarget } = this.cc;
    const state = this.self["AI_state"] ?? null;
    return {
      alert: isAlert,
      want,
      speed: rounded(moveSpeed, 2),
      state,
      target: myAttackTarget?.actor ?? null,
    };
  }

  isOnHisSide({ monster, actor }: AiGameObject): boolean {
    return (monster?.team ?? this.playerOf(actor ?? 0)?.team) === this.context.side();
  }

  /** Sides count here, not layers: a servant may stand on any. */
  override find(point: ScriptValue, range: number, _layer: number, friends: boolean): AiGameObject[] {
    const centre = toEngineVector(point);
    const isNear = ({ pos }: { readonly pos: Readonly<Flat> }): boolean => flatDist(pos, centre) < range;
    const players = this.players.filter((one) => one.actor !== this.context.myActor() && isNear(one));
    const monsters = [...this.monsters.byActor.values()].filter(
      (one) => !one.dead && !one.hidden && !one.untargetable && isNear(one),
    );
    return [
      ...players.map(({ actor }) => this.goOfPlayer(actor)),
      ...monsters.map((one) => this.goOf(one)),
    ].filter((object) => this.isOnHisSide(object) === friends);
  }

  override sget(type: string, field: string): ScriptValue {
    return type === "Game" && field === "mGameState" ? this.context.gameState() : super.sget(type, field);
  }

  /** The player's controller chooses his clips. */
  protected override playClip(): void {}

  private fireSkill(move: string, args: readonly ScriptValue[]): null {
    const isCast = move === "cast" || move === "cast1";
    const [, facing, target, level] = isCast ? args.slice(1) : args;
    // The player's own keys couldn't strike from the ground either.
    if (this.context.state() !== "ko")
      this.context.aiSkill(
        isCast ? textOf(args[0]) : move,
        num(level) || 1,
        num(target),
        isCast,
        vectorOf(facing),
      );
    return null;
  }
}

/** Null when the script can't be loaded, or fails while it starts. */
export async function startShadowAI(
  context: ServantAiContext,
  world: MonsterWorld,
  summoner: number,
): Promise<ShadowAi | null> {
  const cls = `Shadow${raceRow(context.race()).name}_AI`;
  await world.brains.ready;
  const module = await loadAiScript(context.assets, cls, () => world.disposed);
  const classes = module && aiClassesOf(module);
  if (!classes?.has(cls)) return null;
  try {
    const ai = new ShadowAi(context, world, cls, classes);
    ai.start(summoner);
    return ai;
  } catch (error) {
    console.warn("[servant]", cls, messageOf(error));
    return null;
  }
}
