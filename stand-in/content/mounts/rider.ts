// The seats of a mount: a sitting skeleton for each race, onto which the client puts the player's own body.
import { Matrix4, Quaternion, Vector3 } from "three";
import { figureTop } from "../heroes/dress";
import { type Pose, Poser } from "../heroes/pose";
import type { Race } from "../heroes/race";
import { races } from "../heroes/races";
import { type Joint, makeSkeleton } from "../heroes/skeleton";
import { emptyBinding, emptyTriangle } from "../kit/empty-skin";
import type { GlbNode } from "../kit/glb";

/** How riders sit, with their hands at the reins. */
export const astride: Pose = {
  spine: [6, 0, 0],
  head: [-4, 0, 0],
  armL: { ahead: 66, up: -46, elbow: 34 },
  armR: { ahead: 66, up: -46, elbow: 34, aim: [-10, 40] },
  legL: { ahead: 58, out: 42, knee: 58 },
  legR: { ahead: 58, out: 42, knee: 58 },
};

/** Legs out in front, as in a boat. */
export const seated: Pose = {
  armL: { ahead: 50, up: -40, elbow: 36 },
  armR: { ahead: 50, up: -40, elbow: 36, aim: [-10, 40] },
  legL: { ahead: 86, out: 10, knee: 22 },
  legR: { ahead: 86, out: 10, knee: 22 },
};

/** From the seat of the trousers to the hips on a body of height 1. */
const seatBelowHips = 0.09;

/** Those who fight with their fists keep on what they wear there. */
const fighters: ReadonlySet<string> = new Set(["pnd"]);

/** From the breast to the grip of a weapon on the back, and where its blade points. */
const sheath = { out: 0.13, up: 0.12, behind: -0.17, to: [0.62, -0.78, 0] } as const;

/** While he rides, a weapon hangs across the rider's back, and his hands are free for the reins. */
function sheathed(joint: Joint, skeleton: readonly Joint[]): Joint {
  const chest = skeleton.find(({ name }) => name === "Chest")?.at;
  if (!chest || !joint.name.startsWith("mount_")) return joint;
  const side = Math.sign(joint.at[0]);
  const at = [chest[0] + side * sheath.out, chest[1] + sheath.up, chest[2] + sheath.behind] as const;
  // A summoner's piece hangs on the grip.
  return { ...joint, parent: joint.parent === "mount_Hand_R" ? joint.parent : "Chest", at };
}

/** Its blade lies along +z of the grip, flat against the back. */
function sheathTurn(side: number): Quaternion {
  const along = new Vector3(-side * sheath.to[0], sheath.to[1], sheath.to[2]).normalize();
  const flat = new Vector3(0, 0, 1);
  const basis = new Matrix4().makeBasis(flat, along.clone().cross(flat), along);
  return new Quaternion().setFromRotationMatrix(basis);
}

/** One race's rider below a seat: bones named as in the hero's rig with the number of the race behind. */
function riderNode(race: Race, number: number, pose: Pose): GlbNode {
  const standing = makeSkeleton(race.build.joints);
  const armed = !fighters.has(race.code);
  const skeleton = armed ? standing.map((joint) => sheathed(joint, standing)) : standing;
  const rigScale = race.rigScale ?? 1;
  const scale = race.height / rigScale / figureTop(race);
  const turns = new Poser(skeleton).solve(pose);
  // Weapons lie upside down in the frame of a hand.
  const gripTurn = new Quaternion(1, 0, 0, 0);
  const turnOf = ({ name, at }: Joint): Quaternion | undefined => {
    if (!name.startsWith("mount_Hand")) return turns.get(name);
    return armed ? sheathTurn(Math.sign(at[0])).multiply(gripTurn) : gripTurn;
  };
  const node = (joint: Joint): GlbNode => {
    const above = skeleton.find(({ name }) => name === joint.parent)?.at ?? [
      0,
      joint.at[1] - seatBelowHips,
      0,
    ];
    const turn = turnOf(joint);
    return {
      name: `${joint.name}_${number}`,
      at: [
        (joint.at[0] - above[0]) * scale,
        (joint.at[1] - above[1]) * scale,
        (joint.at[2] - above[2]) * scale,
      ],
      ...(turn && { turn: turn.toArray() }),
      children: skeleton.filter(({ parent }) => parent === joint.name).map(node),
    };
  };
  const rider: GlbNode = {
    name: `${race.word}_rider`,
    mesh: emptyTriangle,
    binding: emptyBinding,
    skin: { joints: skeleton.map(({ name }) => `${name}_${number}`), unseen: true },
    children: skeleton.filter(({ parent }) => parent === "").map(node),
  };
  return rigScale === 1 ? rider : { name: `m_small_${number}`, scale: rigScale, children: [rider] };
}

export const allRiders = (pose: Pose): GlbNode[] =>
  races.map((race, number) => riderNode(race, number, pose));
