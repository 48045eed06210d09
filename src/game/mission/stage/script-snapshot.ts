// What is kept of a stage's script for a player who comes back: its clock, its score and its plain fields.
import { listOr, numberOr, type Outside, recordOr, textOr } from "../../../core/read";
import { fieldOf, isMissing, setField } from "../../../script/core/values";
import type { ScriptHost } from "../../../script/host/host";
import { gameStates } from "../../../script/host/statics";
import type { ScriptSnapshot } from "../types";
import type { Stage } from "../views";

const gameFields = ["mGameState", "mGameTime", "mStateTime", "mGameMana", "mGameScore"] as const;

const isPrimitive = (value: unknown): boolean => ["number", "string", "boolean"].includes(typeof value);

/** Fields that begin with "_" are the runtime's, or the script's own way to say that they must not come back. */
const plainFields = (object: object): [string, unknown][] =>
  Object.entries(object).flatMap(([name, value]): [string, unknown][] => {
    const isList = Array.isArray(value) && value.every((item) => isMissing(item) || isPrimitive(item));
    return name.startsWith("_") || !(isList || isPrimitive(value))
      ? []
      : [[name, isList ? [...value] : value]];
  });

/** After the opening scene the game counts as running: what would end a talk or an altar's window goes with the page. */
const stateToKeep = ({ mission, state }: ScriptHost): number =>
  mission.hasOpened ? gameStates.running : state;

export const snapshotScript = (host: ScriptHost, stage: Pick<Stage, "index" | "scene">): ScriptSnapshot => ({
  stage: stage.index,
  scene: stage.scene,
  time: host.time,
  timeOuts: [...host.timeOuts],
  game: {
    ...Object.fromEntries(gameFields.map((name) => [name, host.statics.Game[name]])),
    mGameState: stateToKeep(host),
  },
  self: Object.fromEntries(plainFields(host.self)),
});

/** One that was stored, and may hold anything. */
export function readScriptSnapshot(stored: Outside): ScriptSnapshot | null {
  const { stage, scene, time, timeOuts, game, self } = recordOr(stored);
  if (typeof scene !== "string") return null;
  return {
    stage: numberOr(stage),
    scene: textOr(scene),
    time: numberOr(time, Number.NaN),
    timeOuts: listOr(timeOuts),
    game: recordOr(game),
    self: recordOr(self),
  };
}

/** The script has begun anew; its objects stay the new ones. */
export function restoreScript(host: ScriptHost, { time, timeOuts, game, self }: ScriptSnapshot): void {
  host.time = numberOr(time, host.time);
  host.timeOuts = host.timeOuts.map((now, slot) => numberOr(timeOuts[slot], now));
  for (const name of gameFields)
    host.statics.sset("Game", name, numberOr(game[name], numberOr(host.statics.Game[name])));
  for (const [name, value] of plainFields(self)) {
    const present = fieldOf(host.self, name);
    if (isMissing(present) || isPrimitive(present) || Array.isArray(present))
      setField(host.self, name, value);
  }
}
