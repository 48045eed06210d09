// A change of gear in a mission: when it is refused, and the new model, put on once nothing else moves the player.
import type { BuffRuntime } from "../../../combat/buffs/types";
import { buildWholeHero } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import { shownFashion } from "../../rules/items/looks";
import { barred, maskOf } from "../gates";
import type { Needs } from "./parts";

const unsettled = maskOf("body", "mimicking", "motion", "dead", "down");

const ownForms = ["fireAvatar", "earthForm", "cosmicRift"];

/** A skill has turned him into something that can neither dress nor eat. */
export const inOwnForm = (buffs: Pick<BuffRuntime, "find">): boolean =>
  ownForms.some((name) => buffs.find(name));

/** Why nothing can be put on or taken off now, or null. */
export function equipBlock({ buffs, gates }: Needs<"buffs" | "gates">): string | null {
  if (inOwnForm(buffs)) return "Cannot equip in this form";
  if (gates.any(maskOf("body", "mounted"))) return "Cannot equip during mount";
  return gates.any(barred.idle | maskOf("dead", "scriptBusy")) ? "Cannot equip during action" : null;
}

export function relooker(
  parts: Needs<"options" | "life" | "phase" | "player" | "form" | "gates">,
): () => Promise<void> {
  let newest = 0;
  return async () => {
    const { options, life, phase, player, gates, form } = parts;
    const turn = ++newest;
    const { character } = form;
    const { race, equipment, skin } = character;
    const stale = (): boolean => life.disposed || turn !== newest;
    const fashion = shownFashion(character);
    const model = await buildWholeHero(stale, options.assets, race, equipment, skin, fashion).catch(
      () => null,
    );
    if (!model) return;
    const waiting = life.child();
    waiting.add(() => player.avatar === model || disposeObjectTree(model.root));
    waiting.every(() => {
      const wanted = !phase.finished && turn === newest && form.character === character;
      if (wanted && gates.any(unsettled)) return true;
      if (wanted) {
        model.root.visible = player.avatar.root.visible;
        player.setAvatar(model);
        model.play("root");
      }
      waiting.dispose();
      return false;
    });
  };
}
