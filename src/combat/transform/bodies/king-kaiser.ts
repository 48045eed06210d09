// The mole's giant robot: three punches, and with upgrades missiles and a beam that has to be charged.
import { translate } from "../../../core/text";
import { localOffset } from "../../space/directions";
import type { BodyEntry } from "../types";
import { oneClip } from "./common";

const beamSp = 75;
const beamCharge = 6.5;
const missileRange = 10;

// biome-ignore format: one punch a line
const punches = [
  { at: 0.7, from: [1, 0, 0],     width: 2,   length: 5, height: 3, factor: 1,   sp: 1 },
  { at: 1.7, from: [0, 0, 0],     width: 1.5, length: 4, height: 3, factor: 1.2, sp: 0 },
  { at: 2.4, from: [-1, 0.5, -2], width: 2.5, length: 6, height: 2, factor: 1.3, sp: 1 },
] as const;

export const kingKaiser: BodyEntry = {
  own: { tal: 150, cha: 200, mp: 200, sp: 50, msp: 50, ko: 150 },
  group: "mon:KingKaiser",
  help: (_, kaiserLv) =>
    translate("คิงไคเซอร์: แตะ = ต่อย 3 จังหวะ (ได้ SP)") +
    (kaiserLv >= 2 ? translate(", เป้าไกลเกิน 10 ม. = มิสไซล์") : "") +
    (kaiserLv >= 3 ? translate(", กดค้าง = ชาร์จไคเซอร์บีม (75 SP) ปล่อยหลัง 6.5 วิ = ยิง") : ""),

  normal(c, { dist2, flat, target, point }) {
    if (!c.ready("nAttack")) return;
    if (c.kaiserLv >= 2 && dist2 > missileRange ** 2) c.start("kaiserMissile", flat, { target, point });
    else c.start("nAttack", flat);
  },
  charge(c, { flat }) {
    if (c.kaiserLv < 3) c.say("Need KaiserBeam Upgrade to use charged attack");
    else if (c.sp < beamSp) c.say("Kaiser Beam needs 75 sp");
    else c.start("kaiserBeam1", flat);
  },
  release(c) {
    if (c.playing === "kaiserBeam1") c.chain(c.since >= beamCharge ? "kaiserBeam2" : "kaiserBeam0");
  },

  moves: {
    nAttack: {
      // biome-ignore format: a timeline
      tl: oneClip("punch", 2.8, 0.3, [
        [0, 0, "f"], [0.5, 2, "f"], [0.8, 0, "f"], [1, 3, "f"], [1.5, 5, "f"], [1.6, 2, "f"], [1.8, 0, "f"], [2.2, 2, "f"], [2.5, 0, "f"],
      ]),
      run(c) {
        c.timeout("nAttack", 4);
        for (const { at, from, width, length, height, factor, sp } of punches)
          c.at(at, () => {
            for (const monster of c.rectAt(c.local(from[0], from[1], from[2]), width, length, height)) {
              c.hit(monster, factor * c.s.atk, 1);
              c.sp += sp;
              c.fxAt("nAttack_hit", [c.mid(monster)]);
            }
          });
      },
    },
    kaiserMissile: {
      tl: oneClip("missile", 2.3, 0.3),
      run(c, { target, point }) {
        const aim = (target?.pos ?? point ?? c.pos).clone().setY(c.pos.y);
        const salvo = (depth: number): void => {
          c.fxAt("kaiserMissile", [c.local(-1.7, 2.7, 2.7), c.local(1.7, 2.7, 2.7)]);
          for (const side of [-2.4, 2.4]) {
            const impact = c.ground(localOffset(side, 0, depth, c.yaw).add(aim));
            c.fxAt("kaiserMissile_hit", [impact]);
            for (const monster of c.area(impact, 5, 5)) {
              c.hit(monster, 100, 5);
              c.sp += 1;
            }
          }
        };
        c.timeout("nAttack", 4);
        c.at(1, () => salvo(-1.2));
        c.at(1.6, () => salvo(1.2));
      },
    },
    kaiserBeam1: {
      // biome-ignore format: a timeline
      tl: { dur: 2, open: true, clips: [[0, "beam1", 0.3, 1, 1], [2, "beam2", 0.3, 2, 1]] },
      hold: 3600,
      fx: [[2, "kaiserBeam_charge", true]],
    },
    kaiserBeam2: {
      // biome-ignore format: a timeline
      tl: { dur: 3.2, clips: [[0, "beam3", 0.3, 1, 1], [2.7, "beam0", 0.3, 1, 1]], move: [[0, -2, "f"], [0.2, 0, "f"]] },
      fx: [[0, "kaiserBeam", true]],
      run(c) {
        c.ramp("kaiserRamp", [0, 0.3, 0.2, 0.3]);
        for (const t of [0.2, 0.5, 0.8, 1.1, 1.4])
          c.at(t, () => {
            c.sp -= 15;
            for (const monster of c.rectAt(c.pos, 4, 32, 6)) c.hit(monster, 300, 1);
          });
      },
    },
    kaiserBeam0: { tl: oneClip("beam0", 0.5, 0.3) },
    summon: { tl: oneClip("create", 3, 0.3) },
    unsummon: { tl: oneClip("root", 2, 0.3) },
    dead: { tl: oneClip("ko", 2, 0.2) },
  },
};
