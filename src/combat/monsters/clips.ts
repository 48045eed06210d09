// Plays a monster's clips.
import { type AnimationAction, LoopOnce, LoopRepeat } from "three";
import { ActorBody } from "../../world/body/actor-body";
import { soundDirector } from "../../world/sound/sound-director";
import type { MonsterRecord } from "./record";

const crossFade = 0.15;

// biome-ignore format: as many as fit a line
const noAttack = new RegExp(`^(${[
  "root", "run", "walk", "move", "ko", "getUp", "dead", "die", "death", "idle\\d*", "damage\\d*", "hurt", "turnLeft",
  "turnRight", "fly", "flyUp", "flyDown", "flyBackward", "swim[a-z0-9]*", "followLeft", "followRight", "jump", "hide",
  "burrow", "surface", "cheer", "farm", "complain", "create", "destroy", "summon", "unsummon", "Base Stack", "battle",
  "disable", "potion", "heal", "hpTransfer",
].join("|")})$`, "i");

/** What a model's clips are for, by their names. A copy of a hero attacks with his plain and charged blows only. */
export function sortClips(
  names: readonly string[],
  isCopy: boolean,
): Pick<MonsterRecord, "attackClips" | "attackClip" | "deathClip" | "runClip"> {
  const attackClips = names.filter((name) => (isCopy ? /^[nc]Attack\d$/.test(name) : !noAttack.test(name)));
  return {
    attackClips,
    attackClip: attackClips[0] ?? null,
    deathClip: names.find((name) => /^(dead|die|death|ko)$/i.test(name)) ?? null,
    runClip: names.find((name) => /^(run|walk|move|fly|swim)$/i.test(name)) ?? null,
  };
}

export const cue = (monster: MonsterRecord, name: string): void =>
  soundDirector.monster(monster, `RPC_${name}`);

export const isAttacking = ({ current, attackClip }: MonsterRecord): boolean =>
  current !== null && current === attackClip;

/** Joints rest while nobody looks; this brings them to where the clip is. */
export function pose({ root }: MonsterRecord): void {
  if (root instanceof ActorBody) root.catchUp();
}

export function advanceClips({ root, mixer }: MonsterRecord, dt: number): void {
  if (root instanceof ActorBody) root.advance(dt);
  else mixer?.update(dt);
}

export function clipTime({ root, currentAction }: MonsterRecord): number | null {
  if (!currentAction) return null;
  return root instanceof ActorBody ? root.timeOf(currentAction as AnimationAction) : currentAction.time;
}

/** Without a sound. False when the model lacks the clip. */
export function startClip(monster: MonsterRecord, name: string, once: boolean): boolean {
  const clip = monster.clips.get(name);
  if (!clip || !monster.mixer) return false;
  pose(monster);
  const action = monster.mixer.clipAction(clip);
  action.reset().setLoop(once ? LoopOnce : LoopRepeat, once ? 1 : Number.POSITIVE_INFINITY);
  action.clampWhenFinished = once;
  const before = monster.currentAction;
  if (before && before !== action) action.crossFadeFrom(before, crossFade, false);
  monster.current = name;
  monster.currentAction = action.play();
  return true;
}

/** Nothing happens when the model lacks the clip or plays it already. */
export function play(monster: MonsterRecord, name: string | null, once = false): void {
  if (name === null || name === monster.current || !startClip(monster, name, once)) return;
  const hasOwnCue = name === "ko" || name === "getUp" || name === monster.deathClip;
  if ((once && !hasOwnCue) || name === "battle") cue(monster, name);
}

/** From its beginning, also when it plays already. */
export function replay(monster: MonsterRecord, name: string, once = false): void {
  monster.current = null;
  play(monster, name, once);
}

/** What a monster shows while it can't act. */
export const playHeld = (monster: MonsterRecord, now: number): void =>
  play(monster, (monster.fx.sleepUntil ?? 0) > now && monster.clips.has("sleep") ? "sleep" : "root");
