// The button or key that the player has bound to the normal attack.
import { actionForKey, mouseBound } from "../../../core/bindings";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import type { Needs } from "./parts";

export function hearAttackInput({
  options,
  life,
  form,
  attack,
}: Needs<"options" | "life" | "form" | "attack">): void {
  // A body listens to the pointer by itself.
  life.listen(options.engine.canvas, "pointerdown", (event: PointerEvent) => {
    if (!form.body && mouseBound(event, "attack")) attack.press();
  });
  life.add(
    onKeyDown(keyRanks.game, (event) => {
      if (form.body || isTyping(event.target) || actionForKey(event) !== "attack") return false;
      if (!event.repeat) attack.press();
      return true;
    }),
  );
}
