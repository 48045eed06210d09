// Lets the player find what a stage's map holds: herbs for a rabbit, treasure for a cat.
import { HerbPicking } from "../../../combat/actions/finds/herbs";
import { TreasureHunt } from "../../../combat/actions/finds/treasure";
import type { FindContext } from "../../../combat/actions/finds/types";
import { luckAdjustedChance } from "../../../combat/rules/formulas";
import { translate } from "../../../core/text";
import { FindIcon } from "../../../ui/mission/find-icon";
import type { Run } from "../run";
import type { Stage } from "../views";

const isHimself = ({ form }: Run, race: string): boolean => form.race === race && !form.body;

const findContext = (run: Run, buttonName: string): FindContext => ({
  player: run.player,
  playing: () => !run.script.busy && !run.phase.ended && !run.phase.held,
  makeButton: (onClick) => new FindIcon(run.options.engine.canvas, buttonName, onClick),
  send: (code, position, direction) => run.api.gameAction(code, position, direction),
});

export function wireTreasure(run: Run): void {
  run.treasure = new TreasureHunt({
    ...findContext(run, translate("เปิดหีบสมบัติ")),
    isCat: () => isHimself(run, "cat"),
    fxAt: (name, position) => void run.api.fxAt(name, position),
  });
}

/** Every page draws its own. */
export function drawFinds(run: Run, stage: Stage): void {
  run.treasure.stage(stage);
  run.herbs = new HerbPicking(stage, {
    ...findContext(run, translate("เก็บสมุนไพร")),
    rabbit: () => isHimself(run, "rab"),
    has: (skill) => run.book.has(skill),
    lck: (chance) => luckAdjustedChance(chance, run.form.stats().lck),
    say: run.say,
  });
}
