// Gear that does something on a beat of its own: weapons that bite their wielder, trinkets and boots that restore.
import { hitKinds } from "../../../combat/bodies";
import { splitCodes } from "../../rules/items/items";
import type { ApiNeeds } from "../api/parts";
import { maskOf } from "../gates";

type Parts = ApiNeeds<"player" | "gates" | "form" | "buffs" | "me" | "intake" | "api">;

interface GearTick {
  /** The first worn piece of this family counts. */
  readonly family: string;
  readonly every: number;
  act(code: string, parts: Parts): void;
}

const ticks: readonly GearTick[] = [
  {
    family: "w_",
    every: 4,
    act(code, { intake, player }) {
      if (/\D8[1-4]$/.test(code))
        intake.onAttacked(39, { self: true, pos: player.pos }, { kind: hitKinds.effect });
    },
  },
  {
    family: "t_",
    every: 13,
    act(code, { api, buffs, me }) {
      if (code === "t_all68") api.addHeal(270);
      if (code === "t_all69" && !buffs.out.noRegen()) me.setMp(me.mp + 70);
    },
  },
  {
    family: "b_",
    every: 13,
    act(code, { buffs, me }) {
      if (code === "b_all66" && !buffs.out.noRegen()) me.setSp(me.sp + 13);
    },
  },
];

const resting = maskOf("dead", "finished", "body", "scriptBusy");

/** Gives the step for each frame. */
export function gearTicks(parts: Parts): (dt: number) => void {
  const timers = ticks.map((tick) => ({ tick, seconds: 0 }));
  return (dt) => {
    if (parts.gates.any(resting) || parts.me.hp <= 0 || parts.buffs.find("hide")) return;
    for (const timer of timers) {
      const { family, every, act } = timer.tick;
      timer.seconds += dt;
      if (timer.seconds < every) continue;
      timer.seconds -= every;
      act(splitCodes(parts.form.character.equipment).find((code) => code.startsWith(family)) ?? "", parts);
    }
  };
}
