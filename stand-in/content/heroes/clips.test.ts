import { Quaternion, Vector3 } from "three";
import { describe, expect, it } from "vitest";
import type { GlbClip } from "../kit/glb";
import { Camera } from "./motion";
import { races } from "./races";
import { makeSkeleton } from "./skeleton";
import { raceClips } from "./strikes";

const common =
  "root run falling battle standby ko getUp wave bow laugh sit sleep cry cheer beg talk pose dance pose1 " +
  "cast1 cast2 cast3 channel bigCast1 bigCast2 bigCast3";

/** Names that the game asks for without looking whether they exist: a gap would only show as a hero that stands still. */
const own: Record<string, string> = {
  wlf: "walk nAttack1 nAttack2 nAttack3 nAttack4 cAttack1 cAttack2 cAttack3 feralStrike counter1 counter2",
  bsn: "nAttack1 nAttack2 nAttack3 nAttack4 nAttack5 cAttack1 cAttack2 cAttack3 cAttack4 cAttack5 cAttack6 overSwing",
  pnd: "nAttack1 nAttack2 nAttack3 nAttack4 nAttack5 cAttack1 cAttack2 ashuraFist",
  whl: "nAttack1 nAttack2 nAttack3 cAttack1 cAttack2 shieldBash grandTide0",
  cat: "walk nAttack1 nAttack2 nAttack3 nAttack4 cAttack1 cAttack2",
  chm: "nAttack1 cAttack1 cAttack2 cAttack3 cAttack4 silentWalk quickFire1 quickFire2 quickFire3 slayer1 slayer2 allSlayer1 allSlayer2",
  rab: "nAttack cAttack1 cAttack2 cAttack3 medicalShot truceTrading mall1",
  mol: "nAttack1 nAttack2 dig1 superDig skyDrill",
  mnk:
    "nAttack1 nAttack2 mikeBlink1 mikeBlink2 gadinaArmor_nAttack1 gadinaArmor_nAttack2 gadinaArmor_nAttack3 cAttack1 " +
    "cAttack2 sentinalGuard0 sentinalGuard1 sentinalGuard2 upheaval damageCast1 damageCast2 damageCast3",
  pgn: "nAttack1 nAttack2 nAttack3 cAttack1 cAttack2",
  shp:
    "nAttack1 nAttack2 nAttack3 cAttack0 cAttack1 cAttack2 bookBash1 bookBash2 bookBash3 holyLight1 holyLight2 holyLight3 " +
    "holyLight4 lullaby",
  bat: "nAttack1 nAttack2 nAttack3 cAttack1 cAttack2",
};

const turnAt = ({ tracks }: GlbClip, node: string, key: number): Quaternion => {
  const values = tracks.find((track) => track.node === node && track.path === "rotation")?.values ?? [
    0, 0, 0, 1,
  ];
  const start = key < 0 ? values.length - 4 : key * 4;
  return new Quaternion().fromArray(values.slice(start, start + 4));
};

describe.each(races)("the clips of the $word", (race) => {
  const movements = raceClips(race.code, race.temper);
  const skeleton = makeSkeleton(race.build.joints);
  const camera = new Camera(skeleton, 1);

  it("are all there", () => {
    const wanted = `${common} ${own[race.code] ?? ""}`.split(" ");
    expect(wanted.filter((name) => !movements[name])).toEqual([]);
  });

  it("end as they begin when they are looped, ears and tail included", () => {
    for (const [name, movement] of Object.entries(movements)) {
      if (!movement.loop) continue;
      const clip = camera.film(name, movement);
      for (const { name: bone } of skeleton) {
        const jump = turnAt(clip, bone, 0).angleTo(turnAt(clip, bone, -1));
        expect(jump, `${name}: ${bone}`).toBeLessThan(0.03);
      }
    }
  });

  it("keep the standing feet on the ground", () => {
    for (const name of ["root", "battle", "dance"]) {
      const movement = movements[name];
      if (!movement) continue;
      const clip = camera.film(name, movement);
      const hips =
        clip.tracks.find(({ node, path }) => node === "Hips" && path === "translation")?.values ?? [];
      const rest = skeleton.find(({ name: bone }) => bone === "Hips")?.at ?? [0, 0, 0];
      for (let i = 0; i < hips.length; i += 3)
        expect(new Vector3(...hips.slice(i, i + 3)).distanceTo(new Vector3(...rest)), name).toBeLessThan(
          0.12,
        );
    }
  });
});
