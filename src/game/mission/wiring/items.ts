// Lets the player use his items in a run, and shows everybody's.
import { UseEffectBroadcaster, type UserBody } from "../../../combat/items/use-effects";
import { ItemUse } from "../items/item-use";
import { SpecialItems } from "../items/special-items";
import type { Run } from "../run";

const iceBucket = 1112;

function bodyOf({ line, player, form, mates }: Run, actor: number): UserBody | undefined {
  if (actor !== line.myActor) return mates.byActor.get(actor);
  return { pos: player.pos, yaw: player.yaw, race: form.race, name: form.character.name };
}

export function wireItems(run: Run): void {
  const { options, life, line, phase, fall, buffs } = run;
  run.specialItems = new SpecialItems(run);
  run.itemFx = new UseEffectBroadcaster({
    session: options.session,
    effects: () => run.effects,
    myActor: () => line.myActor,
    alive: () => !phase.ended,
    bodyOf: (actor) => bodyOf(run, actor),
    onLine: (text) => options.chat.system(text),
    onCold(code) {
      if (!fall.dead) buffs.afflict([code === iceBucket ? ["ice", 6, 12, 0] : ["frost", 6, 6, 0]]);
    },
  });
  life.add(run.itemFx.dispose);
  run.items = new ItemUse(run);
}
