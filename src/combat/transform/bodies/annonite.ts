// A swimmer that never stops, and throws tridents on its way.
import { deviceInUse } from "../../../core/device";
import { withInputNames } from "../../../core/input-names";
import { translate } from "../../../core/text";
import type { BodyEntry } from "../types";
import { oneClip } from "./common";

/**
 * Describes a body that swims and has a single move: the normal attack hands the aimed point to
 * nAttack, which releases a trident shortly after the clip begins.
 */
export const annonite: BodyEntry = {
  own: { tal: 10, cha: 10, mp: 10, sp: 10, msp: 10 },
  swims: true,
  // The text is chosen each time it is asked for, so it follows a change of device. Only the text
  // for other devices than keys has placeholders to fill in.
  help: () =>
    deviceInUse() !== "keys"
      ? withInputNames(
          translate(
            "ร่างแอมโมไนท์: ว่ายไปข้างหน้าเสมอ, จอยสติ๊กขึ้น / ลง = ขึ้น / ลง, ซ้าย / ขวา = เลี้ยว, {target} = ว่ายพุ่ง, {attack} = ยิงตรีศูลไปข้างหน้า (ใช้ 1 อัน)",
          ),
        )
      : translate(
          "ร่างแอมโมไนท์: ว่ายไปข้างหน้าเสมอ, W / S = ขึ้น / ลง, A / D = เลี้ยว, Space = ว่ายพุ่ง, คลิกเมาส์ = ยิงตรีศูลไปที่เคอร์เซอร์ (ใช้ 1 อัน), ปุ่มดาบไขว้ = ยิงไปข้างหน้า",
        ),

  // While the nAttack timer runs, a further click starts nothing.
  normal: (c, { dir, point }) => c.ready("nAttack") && c.start("nAttack", dir, { point }),

  moves: {
    nAttack: {
      tl: oneClip("nAttack", 0.3, 0.3),
      light: true,
      // The timer is as long as the clip, 0.3 seconds, and the trident leaves at 0.2. A missing
      // point becomes null.
      run(c, { point = null }) {
        c.timeout("nAttack", 0.3);
        c.at(0.2, () => c.trident(point));
      },
    },
  },
};
