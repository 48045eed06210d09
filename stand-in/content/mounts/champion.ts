// The champions' mounts come with a body of their own in the saddle, on bones that no hero has.
import { Quaternion } from "three";
import { dress, figureTop } from "../heroes/dress";
import { Poser } from "../heroes/pose";
import type { Race } from "../heroes/race";
import { type Joint, makeSkeleton } from "../heroes/skeleton";
import type { GlbNode } from "../kit/glb";
import { astride } from "./rider";

/**
 * The prefix goes on the nodes and on the skin's list of joints alike; if only one of the two
 * changed, the skin would name bones that don't exist.
 */
const boneName = (joint: string): string => `m_r_${joint}`;

export function championRider(race: Race): GlbNode {
  const skeleton = makeSkeleton(race.build.joints);
  const scale = race.height / (race.rigScale ?? 1) / figureTop(race);
  const turns = new Poser(skeleton).solve(astride);
  const { mesh, binding } = dress(race, 0);
  // The body is bound standing and sits by its bones' turns.
  const node = (joint: Joint): GlbNode => {
    const above = skeleton.find(({ name }) => name === joint.parent)?.at ?? [0, 0, 0];
    // The four numbers are x, y, z, w, so this is half a turn about x; for the hand mounts it
    // takes the place of the solved turn.
    const turn = joint.name.startsWith("mount_Hand") ? new Quaternion(1, 0, 0, 0) : turns.get(joint.name);
    return {
      name: boneName(joint.name),
      at: [
        (joint.at[0] - above[0]) * scale,
        (joint.at[1] - above[1]) * scale,
        (joint.at[2] - above[2]) * scale,
      ],
      ...(turn && { posed: turn.toArray() }),
      children: skeleton.filter(({ parent }) => parent === joint.name).map(node),
    };
  };
  // Root bones keep their full standing height, so the whole rider is lowered here until the hips
  // rest 0.09 * scale above the origin: with hips at 0.26 the shift is -0.17 * scale.
  const hips = skeleton.find(({ name }) => name === "Hips")?.at[1] ?? 0.26;
  return {
    name: `${race.word}_rider`,
    at: [0, (0.09 - hips) * scale, 0],
    mesh: { ...mesh, positions: mesh.positions.map((value) => value * scale) },
    binding,
    skin: { joints: skeleton.map(({ name }) => boneName(name)) },
    children: skeleton.filter(({ parent }) => parent === "").map(node),
  };
}
