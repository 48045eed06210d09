// The stages that have a script, by scene, with the data that lies beside it. All places are in scene space.
import { Matrix4, Quaternion, Vector3 } from "three";

type Triple = readonly [x: number, y: number, z: number];

export interface ScriptedStage {
  readonly script: URL;
  /** Position and rotation. */
  readonly markers?: Readonly<Record<string, readonly number[]>>;
}

/** A marker for a shot from one point to another. */
function view(from: Triple, to: Triple): number[] {
  const look = new Matrix4().lookAt(new Vector3(...from), new Vector3(...to), new Vector3(0, 1, 0));
  return [...from, ...new Quaternion().setFromRotationMatrix(look).toArray()].map((n) =>
    Number(n.toFixed(5)),
  );
}

export const scriptedStages: Readonly<Record<string, ScriptedStage>> = {
  M100_WelcomeWalk1: {
    script: new URL("./missions/welcome-walk.ts", import.meta.url),
    // The player's camera goes on at the angle of the shot, so this one looks along the path.
    markers: { PostView: view([0, 53.9, 9.4], [0, 52.5, 4]) },
  },
  M105_SkillYard1: { script: new URL("./missions/skill-yard.ts", import.meta.url) },
};
