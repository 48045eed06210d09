// The bat's support: wider curses, a guardian, and the life of his own shadows.
import type { RaceRules } from "../types";

export const bat: RaceRules<"bat"> = {
  massCast: { who: "self", run: ({ lv, cha, buff }) => buff({ name: "massCast", time: cha(3 + 3 * lv) }) },
  guardianOfTheNight: {
    who: "none",
    ownFx: ["guardian"],
    run: ({ lv, cha, summon }) =>
      summon({
        name: "guardian",
        fx: ["bat", "guardian"],
        clips: true,
        owned: true,
        time: cha(30 * lv),
        guardian: { dmg: 66 * lv + 33, lv },
      }),
  },
  shadowSacrifice: { who: "self", run: ({ n, summonCmd }) => summonCmd("sacrifice", n(0, 20)) },
};
