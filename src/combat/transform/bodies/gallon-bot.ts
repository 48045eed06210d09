// A machine that swings its arms, drills what is near and sends missiles after what is far.
import { MathUtils } from "three";
import { deviceInUse } from "../../../core/device";
import { inputName } from "../../../core/input-names";
import { pick } from "../../../core/random";
import { translate } from "../../../core/text";
import type { MonsterRecord } from "../../bodies";
import { forward } from "../../space/directions";
import type { BodyContext } from "../context";
import type { BodyEntry } from "../types";
import { oneClip } from "./common";

/** The mission in which it has no missiles. */
const unarmedMission = 801;
const drillSp = 50;
const drillRange = 6;

function strike(c: BodyContext, struck: readonly MonsterRecord[], atk: number, ko: number, fx: string): void {
  for (const monster of struck) {
    c.hit(monster, atk, ko);
    c.fxAt(fx, [c.mid(monster)]);
    c.sp += 1;
  }
}

export const gallonBot: BodyEntry = {
  own: { tal: 60, cha: 60, mp: 10, sp: 30, msp: 30 },
  help: (code) =>
    translate("ร่างแกลลอนบ๊อท: แตะ {button} = ตี (ได้ SP), กดค้าง 0.3 วิ = สว่าน (50 SP)", {
      button:
        deviceInUse() === "keys"
          ? translate("Space / ปุ่มดาบไขว้").replace("Space", inputName("attack"))
          : inputName("attack"),
    }) + (code === unarmedMission ? "" : translate(", กดค้างตอนเป้าไกลเกิน 6 ม. = มิสไซล์")),

  normal: (c, { dir }) => c.ready("nAttack") && c.start("nAttack", dir),
  charge(c, { dist2, target, flat, dir }) {
    if (dist2 > drillRange ** 2 && c.code !== unarmedMission) {
      if (c.ready("gallonMissile")) c.start("gallonMissile", dir);
      else c.say("GallonMissile is not ready");
    } else if (!c.ready("drill")) c.say("GallonDrill is not ready");
    else if (c.sp < drillSp) c.say("GallonDrill needs 50 sp!");
    else {
      c.sp -= drillSp;
      c.start("drill", target ? flat : dir);
    }
  },

  moves: {
    nAttack: {
      tl: oneClip("nAttack", 1, 0.05),
      run(c) {
        c.timeout("nAttack", 1);
        for (const t of [0.5, 0.7])
          c.at(t, () => strike(c, c.area(c.pos, 1.5), 0.5 * c.s.atk, 1, "nAttack_hit"));
      },
    },
    drill: {
      // biome-ignore format: a timeline
      tl: oneClip("drill", 0.6, 0.05, [[0, -1, "f"], [0.1, 0, "f"]]),
      fx: [[0, "drill", true]],
      run(c) {
        c.timeout("drill", 9);
        for (const t of [0.2, 0.3, 0.4, 0.5])
          c.at(t, () => strike(c, c.rectAt(c.pos, 1, 3, 2), 0.5 * c.s.atk + c.tal(15), 2, "drill_hit"));
      },
    },
    gallonMissile: {
      tl: oneClip("missile", 1.6, 0.05),
      run(c) {
        c.timeout("gallonMissile", 15);
        c.at(0.7, () => {
          const foes = c.area(c.pos, 24, 10);
          for (const toRight of [45, 135, 225, 315])
            c.missile(
              foes.length > 0 ? pick(foes, c.random) : null,
              forward(c.yaw - MathUtils.degToRad(toRight)),
            );
        });
      },
    },
  },
};
