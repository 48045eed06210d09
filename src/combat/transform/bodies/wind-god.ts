// The god of wind: a cyclone round him, a twister after one foe, a warp that leaves blasts behind, and healing.
import { inputName } from "../../../core/input-names";
import { translate } from "../../../core/text";
import { charmScaled } from "../../rules/formulas";
import { flatDist } from "../../space/shapes";
import type { BodyContext } from "../context";
import type { BodyEntry } from "../types";
import { falloff, oneClip } from "./common";

const blastRadius = 5;

function whirl(c: BodyContext, radius: number): void {
  for (const monster of c.area(c.pos, radius, 5)) c.hit(monster, 0.2 * monster.maxHp, 5);
}

export const windGod: BodyEntry = {
  own: { tal: 710, cha: 450, mp: 500, sp: 50, msp: 50 },
  help: () =>
    translate(
      "ร่างเทพลม: แตะ = ไซโคลน / ทอร์นาโดไล่เป้า (ล็อกเป้าไว้), กดค้าง = วาร์ปลม, {self} = เลือกตัวเอง แล้วกดค้าง = วิญญาณแห่งลม (ฟื้นพลัง)",
      { self: inputName("ally") },
    ),

  normal(c, { target, dir }) {
    if (target && c.ready("windTwister")) c.start("windTwister", dir, { target });
    else if (c.ready("nAttack")) c.start("cyclone", dir);
  },
  charge(c, { self }) {
    if (self && c.ready("spiritOfWind")) c.start("spiritOfWind");
    else if (c.ready("windWarp")) c.start("windWarp");
  },

  moves: {
    cyclone: {
      tl: oneClip("nAttack", 1.2, 0.1),
      fx: [[0, "cyclone_ring", false]],
      run(c) {
        c.timeout("nAttack", 2);
        c.zoom(4, 0.6);
        c.at(0.5, () => whirl(c, 5));
        c.at(0.8, () => whirl(c, 8));
        // Also when the move is cut: else the camera would stay out.
        c.later(1, () => c.zoom(0, 0.6));
      },
    },
    windTwister: {
      tl: oneClip("cast", 1.5, 0.1),
      run(c, { target }) {
        c.timeout("windTwister", 12);
        c.at(
          0.5,
          () => target && !target.dead && c.twister(target, charmScaled(6, c.s.cha, c.s.lck, c.random)),
        );
      },
    },
    windWarp: {
      tl: oneClip("cast", 1.5, 0.1),
      run(c) {
        const from = c.pos;
        c.timeout("windWarp", 12);
        c.at(0.3, () => c.fxAt("windWarp_ring", [c.pos]));
        c.at(0.6, () => c.warp(`WindWarpPoint${1 + Math.floor(4 * c.random())}`));
        c.at(1, () => {
          for (const spot of c.area(from, 50, 5).map(({ pos }) => pos.clone())) {
            c.fxAt("windWarp_hit", [spot]);
            c.later(0.8, () => {
              for (const monster of c.area(spot, blastRadius, 2))
                c.hit(monster, falloff(flatDist(monster.pos, spot), blastRadius) * c.tal(50), 100);
            });
          }
        });
      },
    },
    spiritOfWind: {
      tl: oneClip("cast", 1.3, 0.1),
      fx: [[0, "spiritOfWind_ring", true]],
      run(c) {
        c.timeout("spiritOfWind", 12);
        c.at(0.3, () => c.regen(30, 2, 9));
      },
    },
  },
};
