// Connects the objective and the end of a run with the server, the HUD and the client flow.
import { gainEvent, itemFoundEvent } from "../../../combat/relay/outcome";
import { itemName } from "../../rules/items/item-traits";
import { chapterOf } from "../../rules/mission-table";
import type { Run } from "../run";
import { Objective } from "../stage/objective";
import { hearResult } from "../stage/result";

export function wireObjective(run: Run): void {
  const { options, life, line, phase, sides, election, stages } = run;
  const { session, chat, code, mission, items } = options;
  const objective = new Objective({
    line,
    life,
    phase,
    sides,
    election,
    stages,
    chat,
    chapter: chapterOf(code, mission),
    course: run.catchUp,
    session,
    onStatus(status) {
      run.vitals.push();
      showScore(run);
      options.onStatus(status);
    },
  });
  run.objective = objective;
  line.on(gainEvent, (gain) => run.purse.addScore(10 * gain), life);
  line.on(itemFoundEvent, (item) => chat.system(`received ${itemName(items, item)}!`), life);
  const onDone: typeof options.onDone = (result) => {
    run.respawn.closePicker();
    run.story.hide();
    options.onDone(result);
  };
  hearResult({ line, life, phase, pvp: sides.pvp, objective, onDone });
}

/** At the end of the set-up: from now on the clock of the run ticks. */
export function startObjective({ life, objective }: Run): void {
  const tick = (): void => {
    life.later(1, tick);
    objective.tick();
  };
  life.later(1, tick);
}

/** The HUD's line of score and mana. */
export function showScore({ options, sides, objective, purse }: Run): void {
  const score = sides.pvp ? (objective.teamScores[sides.myTeam] ?? 0) : purse.score;
  options.hud.score.set({ score, mana: purse.mana, advance: options.advance });
}
