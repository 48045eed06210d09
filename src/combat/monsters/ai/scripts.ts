// The script host of a stage's monsters: it gives them their brains, and lets a player steer one by its control script.
import { keepLoading } from "../../../core/assets/load-retry";
import { clamp } from "../../../core/numbers";
import type { ScriptModule } from "../../../script/core/classes";
import { loadScript } from "../../../script/core/loader";
import { normalizeVector } from "../../../script/core/maths";
import { scriptVector3 } from "../../../script/core/values";
import { type Runner, runAct, runChildren } from "../brains/acts";
import { messageOf } from "../brains/look-ups";
import { integrate } from "../brains/motion";
import type { Brain, PilotPress, PilotSource, PilotState, ScriptHost } from "../brains/types";
import { play } from "../clips";
import { lasts, type MonsterRecord } from "../record";
import type { PlayerEntry } from "../types";
import { ScriptBrain } from "./brain";
import { AiHost } from "./host";

const noScript: ScriptModule = { types: {} };
const fastestPilot = 12;
/** The share of the gap to its wanted speed that a steered monster closes in a second. */
const pickUp = 4;

/** Comes late rather than never: without it the monster would behave in another way. */
const patiently = (
  load: () => Promise<ScriptModule | null>,
  stale: () => boolean,
): Promise<ScriptModule | null> => keepLoading(load, stale).catch(() => null);

export const loadAiScript = (
  assets: string,
  name: string,
  stale: () => boolean,
): Promise<ScriptModule | null> =>
  patiently(() => loadScript(assets, "ai", name, (error) => console.warn("monster AI", name, error)), stale);

function standBy({ cc }: Brain): void {
  cc.actionState = "standby";
  cc.myCommand = "none";
  cc.moveSpeed = 0;
}

export class MonsterScripts extends AiHost implements ScriptHost {
  constructor(private readonly brains: Runner) {
    super(brains.monsters);
  }

  get dt(): number {
    return this.brains.dt;
  }

  get players(): readonly PlayerEntry[] {
    return this.brains.players;
  }

  private isGone(monster: MonsterRecord): boolean {
    return monster.dead || this.brains.disposed;
  }

  async attach(monster: MonsterRecord, script: string): Promise<Brain | null> {
    const module = await loadAiScript(this.monsters.options.assets, script, () => this.isGone(monster));
    // A player may have taken it over while the script was on its way.
    if (monster.pilot) return monster.brain ?? null;
    if (!module || this.isGone(monster)) return null;
    const brain = new ScriptBrain(this, monster, script, module);
    monster.brain = brain;
    for (const method of [".ctor", "Awake", "Start"]) brain.call(method);
    return brain;
  }

  // Piloting --------------------------------------------------------------------------------------------------

  async pilot(monster: MonsterRecord, src: PilotSource, isOver: () => boolean): Promise<boolean> {
    const { brains } = this;
    const { assets } = this.monsters.options;
    await brains.ready;
    monster.moveCls ??= brains.classOf(monster.name);
    const cls = monster.moveCls;
    const stale = (): boolean => this.isGone(monster) || isOver();
    if (!cls || stale()) return false;
    const control = await patiently(() => loadScript(assets, "control", cls), stale);
    const script = brains.data?.ai.get(cls);
    const module = control && script && !monster.brain ? await loadAiScript(assets, script, stale) : null;
    if (!control || stale()) return false;

    const had = monster.brain instanceof ScriptBrain ? monster.brain : null;
    const brain = had ?? new ScriptBrain(this, monster, script ?? cls, module ?? noScript);
    monster.brain = brain;
    monster.brainState = "ready";
    monster.pilot = { src, own: monster.pilot?.own ?? !had, presses: [] };
    brains.endAct(monster, true);
    brain.overlay(control);
    standBy(brain);
    brain.cc.isAlert = 0;
    try {
      this.call(brain, "Awake", brain.mon);
    } catch (error) {
      this.warn(`${cls}.Awake: ${messageOf(error)}`);
    }
    return true;
  }

  unpilot(monster: MonsterRecord): void {
    const { pilot, brain } = monster;
    if (!pilot) return;
    monster.pilot = null;
    this.brains.endAct(monster, true);
    if (pilot.own) {
      monster.brain = null;
      monster.brainState = undefined;
    } else if (brain instanceof ScriptBrain) {
      brain.overlay(null);
      standBy(brain);
    }
  }

  press(monster: MonsterRecord, name: PilotPress): void {
    // The director doesn't step a monster that is down, so its presses would be carried out when it is up again.
    if (monster.downUntil === 0) monster.pilot?.presses.push(name);
  }

  pilotStep(monster: MonsterRecord, dt: number, now: number, players: readonly PlayerEntry[] | null): void {
    const { brains } = this;
    const { pilot, brain } = monster;
    if (!pilot || !(brain instanceof ScriptBrain)) return;
    const { cc } = brain;
    if (players) brains.players = players;
    brain.last = now;
    const isDown = monster.downUntil !== 0;
    if (isDown || lasts(monster.fx.lockUntil, now)) {
      cc.moveSpeed = 0;
      pilot.presses.length = 0;
      if (isDown) brains.interrupted(monster);
      else {
        play(monster, "root");
        brains.sendPos(monster, false, now);
      }
      return;
    }
    try {
      if (monster.act) runAct(brains, monster, now);
      else if (cc.actionState === "standby" || cc.actionState === "run") this.pilotControl(brain, pilot, dt);
      for (let name = pilot.presses.shift(); name; name = pilot.presses.shift())
        this.pilotCall(brain, pilot, name);
      runChildren(brains, monster, now);
      brain.runCoroutines();
    } catch (error) {
      this.warn(`${monster.moveCls} driven: ${messageOf(error)}`);
    }
    integrate(this.monsters, monster, cc, dt, now);
  }

  private pilotControl({ m, cc }: ScriptBrain, { src }: PilotState, dt: number): void {
    const { x, z, still, chat } = src.move();
    const sign = this.brains.statusOf(m, "drunk") ? -1 : 1;
    const direction = normalizeVector(scriptVector3(sign * x, 0, sign * z));
    const moves = (direction.x !== 0 || direction.z !== 0) && !still && !chat && !this.monsters.paused();
    const wanted = moves ? clamp(cc.runSpeed, 0, fastestPilot) : 0;
    const speed = cc.moveSpeed + (wanted - cc.moveSpeed) * Math.min(1, pickUp * dt);
    cc.actionState = moves ? "run" : "standby";
    cc.moveSpeed = moves || speed >= 0.1 * cc.runSpeed ? speed : 0;
    cc.vMovement = direction;
    if (moves) cc.gameObject.setFwdU(direction);
    this.playClip(m, moves ? "run" : "root");
  }

  private pilotCall(brain: ScriptBrain, { src }: PilotState, name: PilotPress): void {
    if (!brain.classes.method(brain.mon.__t, name)) return;
    const aim = src.aim();
    const [, target] = aim;
    if (target && target !== brain.cc.gameObject) brain.cc.myAttackTarget = target;
    this.call(brain, name, brain.mon, [aim]);
  }
}
