// What scripts say: messages from one object to another, story lines, and their own tables of texts.

import { Vector3 } from "three";
import { emoteNames } from "../../game/rules/characters/emote-names";
import { swimScript } from "../../game/rules/swim-script";
import { yawOf } from "../../world/space";
import { toEngineVector } from "../core/maths";
import { hasPlace, int, num, type ScriptValue, textOf } from "../core/values";
import { playClip, ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";

export const emotionCodes: ReadonlyMap<string, number> = new Map(
  [...emoteNames].map(([code, name]) => [`emo_${name}`, code]),
);

const isEmote = (code: number): boolean => code > 500 && code < 600;

/** The messages that the client answers by itself. False for all others. */
function answer(
  host: ScriptHost,
  go: ScriptGameObject | null,
  message: string,
  argument: ScriptValue,
): boolean {
  const { ctx } = host;
  const player = go?.player;
  switch (message) {
    case "newGameMessage":
    case "newNoticeBar":
      ctx.notice(textOf(argument));
      return true;
    case "fadeIn":
    case "fadeOut":
      return true;
    case "selectCommand":
      if (go === host.camera.go && isEmote(num(argument))) ctx.emote?.(num(argument));
      return true;
    case "PositionEvent":
      if (player) ctx.syncPos?.();
      return true;
    case "turnToPos":
      if (player && hasPlace(argument)) {
        const way = toEngineVector(argument).sub(player.pos);
        player.turnTo(yawOf(way.x, way.z));
      }
      return true;
    case "activateIcon":
      if (player) ctx.activateIcon?.(num(argument));
      return true;
    case "EquipCDat":
    case "EquipAll":
      if (go) host.spawner.figures.dress(go, (message === "EquipCDat" && ctx.cdat?.(int(argument))) || null);
      return true;
    case "ko":
    case "dead":
    case "dance":
      if (go?.dancer) playClip(go, message === "dance" ? "dance" : "ko");
      return go?.dancer === true;
    default:
      return false;
  }
}

/** Calls the method of that name on all that belongs to the target. A message that nobody takes is dropped. */
export function message2(
  host: ScriptHost,
  target: ScriptValue,
  message: string,
  argument?: ScriptValue,
): void {
  const go = target instanceof ScriptGameObject ? target : null;
  if (answer(host, go, message, argument) || !go) return;
  if (go === host.camera.go && host.has(message)) {
    const args = argument === undefined ? [] : [argument];
    host.warnOfFailure("", () => host.callCompiled(host.cls, message, host.self, args));
  }
  for (const behaviour of [...go.behaviours]) host.behave(behaviour, message, argument);
  if (go.monster?.struct) host.objects.director?.structures.message(go.monster, message, argument);
}

const marchReach = 4;
/** By the type of the march. */
const marchScores = [1, 3, 7];

/** A body's skill has struck at a point of the scene: the marches near it are hit. */
export function hitAround(host: ScriptHost, point: Readonly<Vector3>): void {
  const place = new Vector3();
  for (const behaviour of [...host.behaviours]) {
    const { object, go } = behaviour;
    const life = num(object["mLife"]);
    if (object.__t !== swimScript.march || go.destroyed || !go.node || life <= 0) continue;
    if (go.node.getWorldPosition(place).distanceTo(point) >= marchReach) continue;
    if (life > 1) {
      host.behave(behaviour, "OnHit");
      continue;
    }
    const { mID, mAnnoniteMarchType } = object;
    host.behave(behaviour, "OnDead");
    message2(host, host.camera.go, "OnMarchDead", mID);
    message2(host, host.camera.go, "OnMarchScore", marchScores[num(mAnnoniteMarchType)] ?? 1);
  }
}

export function storyCall({ ctx }: ScriptHost, member: string, args: readonly ScriptValue[]): ScriptValue {
  const [portrait, speaker, third, fourth] = args;
  if (member === "newStoryMessage") {
    ctx.story([textOf(portrait), textOf(speaker), textOf(third), num(fourth)]);
    return 1;
  }
  if (member === "startStoryMessage") ctx.story([textOf(portrait), textOf(speaker), "", num(third)]);
  else if (member === "blank" || member === "close") ctx.story(null);
  return null;
}

/** A text of the script's own, in the player's language if it has that one. */
export function message(host: ScriptHost, table: string, key: ScriptValue): string {
  for (const language of host.ctx.english ? ["eng", "thai"] : ["thai", "eng"]) {
    try {
      const text = host.callCompiled(`${table}_${language}`, "getMessage", null, [key]);
      if (text) return textOf(text);
    } catch {
      // The other language may have it.
    }
  }
  return "";
}
