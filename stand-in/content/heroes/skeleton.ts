// The one skeleton of all heroes: names, parents, and where the joints of a body of height 1 lie.
import type { Vec3 } from "../kit/mesh";

/** Name, parent, place. Left is +x; the body looks to +z; its crown without ears and horns is at height 1. */
const joints = [
  ["Hips", "", [0, 0.265, 0]],
  ["Spine", "Hips", [0, 0.34, 0]],
  ["Chest", "Spine", [0, 0.445, 0]],
  ["Neck", "Chest", [0, 0.565, 0]],
  ["Head", "Neck", [0, 0.6, 0]],
  ["Ear_L", "Head", [0.1, 0.93, 0]],
  ["Ear_R", "Head", [-0.1, 0.93, 0]],
  ["Arm_L", "Chest", [0.108, 0.525, 0]],
  ["Fore_L", "Arm_L", [0.19, 0.479, 0]],
  ["Hand_L", "Fore_L", [0.261, 0.442, 0.01]],
  ["mount_Hand_L", "Hand_L", [0.296, 0.423, 0.02]],
  ["Arm_R", "Chest", [-0.108, 0.525, 0]],
  ["Fore_R", "Arm_R", [-0.19, 0.479, 0]],
  ["Hand_R", "Fore_R", [-0.261, 0.442, 0.01]],
  ["mount_Hand_R", "Hand_R", [-0.296, 0.423, 0.02]],
  ["mount_Summon", "mount_Hand_R", [-0.296, 0.423, 0.02]],
  ["Leg_L", "Hips", [0.064, 0.235, 0]],
  ["Shin_L", "Leg_L", [0.069, 0.138, 0.006]],
  ["Foot_L", "Shin_L", [0.071, 0.046, -0.005]],
  ["Leg_R", "Hips", [-0.064, 0.235, 0]],
  ["Shin_R", "Leg_R", [-0.069, 0.138, 0.006]],
  ["Foot_R", "Shin_R", [-0.071, 0.046, -0.005]],
  ["Tail", "Hips", [0, 0.265, -0.105]],
  ["Tail2", "Tail", [0, 0.29, -0.205]],
] as const satisfies readonly (readonly [string, string, Vec3])[];

export type Bone = (typeof joints)[number][0];

export interface Joint {
  name: Bone;
  parent: Bone | "";
  at: Vec3;
}

/** Where a race's joints differ from the common ones; the right side follows the left. */
export type JointPlaces = Partial<Record<Bone, Vec3>>;

export const makeSkeleton = (places: JointPlaces = {}): Joint[] =>
  joints.map(([name, parent, common]) => {
    const left = name.replace(/_R$/, "_L") as Bone;
    const mirrored = places[left];
    const own =
      places[name] ??
      (left !== name && mirrored ? ([-mirrored[0], mirrored[1], mirrored[2]] as const) : undefined);
    // The summoner's pieces hang in the right hand.
    const hand = name === "mount_Summon" ? (places["mount_Hand_R"] ?? places["mount_Hand_L"]) : undefined;
    return { name, parent, at: own ?? (hand ? [-Math.abs(hand[0]), hand[1], hand[2]] : common) };
  });
