// The stages that have a script, by scene, with the data that lies beside it. All places are in scene space.
import { type StageItem, view } from "./stage-items";

export interface ScriptedStage {
  readonly script: URL;
  /** Position and rotation. */
  readonly markers?: Readonly<Record<string, readonly number[]>>;
  readonly items?: readonly StageItem[];
}

export const scriptedStages: Readonly<Record<string, ScriptedStage>> = {
  M100_WelcomeWalk1: {
    script: new URL("./missions/welcome-walk.ts", import.meta.url),
    // The player's camera goes on at the angle of the shot, so this one looks along the path.
    markers: { PostView: view([0, 53.9, 9.4], [0, 52.5, 4]) },
  },
  M105_SkillYard1: { script: new URL("./missions/skill-yard.ts", import.meta.url) },
};
