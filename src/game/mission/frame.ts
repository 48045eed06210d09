// One frame of a run, in its fixed order. The other players, the controller, the pet, the mount and the effects have
// updated themselves before it, as they do in a town.
import { drawApart } from "../../combat/monsters/crowding";
import type { Run } from "./run";
import { showBuffs } from "./wiring/buffs";
import { refreshHero } from "./wiring/hero";
import { showScore } from "./wiring/objective";

type Step = (run: Run, dt: number) => void;

/** Seconds between the things that need no more than four looks a second. */
const slowBeat = 0.25;

// biome-ignore format: one step a line
const steps: readonly Step[] = [
  // The stage script and its skip vote
  (run, dt) => run.script.update(dt),
  (run) => run.cutSkip.update(),
  // Monsters, brains, structures
  (run, dt) => run.monsters?.update(dt),
  // Statuses
  (run) => run.player.wantsMove && run.buffs.moved(),
  (run, dt) => run.buffs.update(dt),
  (run, dt) => run.monsters && drawApart(run.monsters.byActor.values(), run.monsters.players(), dt),
  // Pushes, channel, combo, charge, possession
  (run) => run.controls.settlePushes(),
  (run) => run.channel.step(),
  (run) => run.attack.step(),
  (run, dt) => run.charge.step(dt),
  (run, dt) => run.possession.step(dt),
  // Whatever has asked for every frame
  (run, dt) => run.life.step(dt),
  // Ticks on monsters, race hooks, gear, pet, regeneration
  (run) => run.dots.update(),
  (run) => run.intake.newFrame(),
  (run) => run.hooks.tick(),
  (run, dt) => run.tickGear(dt),
  (run, dt) => run.petAbilities.update(dt, !run.fall.dead && !run.phase.finished),
  (run) => run.regenerate(),
  // Target, auto battle
  (run) => run.target.update(),
  (run) => run.auto?.update(),
  // The looks of statuses, what the party is told, the HUD
  (run) => run.statusLooks.update(),
  (run) => run.statusSync.update(),
  (run) => run.tellVitals(),
  (run) => run.vitals.show(),
];

// biome-ignore format: one step a line
const slowSteps: readonly Step[] = [
  (run) => run.sides.pvp && run.mates.showSides(),
  refreshHero,
  showBuffs,
  showScore,
];

/** The map moves before those who stand on it. */
export function moveMap(run: Run): void {
  const { life, stages } = run;
  const update = (dt: number): void => {
    stages.current.map.update(dt);
    stages.current.emitters.update(run.monsters);
  };
  life.add(run.options.engine.onUpdate(update));
}

export function startFrames(run: Run): void {
  const { engine } = run.options;
  let sinceSlow = 0;

  function take(list: readonly Step[], dt: number): void {
    for (const step of list) {
      try {
        if (!run.life.disposed) step(run, dt);
      } catch (error) {
        engine.fail(error);
      }
    }
  }

  function frame(dt: number): void {
    take(steps, dt);
    sinceSlow += dt;
    if (sinceSlow < slowBeat) return;
    take(slowSteps, sinceSlow);
    sinceSlow = 0;
  }

  run.life.add(engine.onUpdate(frame));
}
