// The keys and the pointer that choose a target.
import { actionForKey, mouseBound } from "../../../core/bindings";
import type { Scope } from "../../../core/scope";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";
import type { Targeting } from "./target";

export interface TargetInputOptions {
  readonly life: Scope;
  readonly canvas: HTMLElement;
  readonly target: Pick<Targeting, "nextEnemy" | "nextAlly" | "pointer">;
  selectAt(x: number, y: number): boolean;
}

export function hearTargetInput({ life, canvas, target, selectAt }: TargetInputOptions): void {
  life.listen(canvas, "pointerdown", (event: PointerEvent) => {
    if (mouseBound(event, "select")) selectAt(event.clientX, event.clientY);
  });
  life.listen(window, "pointermove", ({ clientX, clientY }: PointerEvent) => {
    target.pointer ??= { x: 0, y: 0 };
    target.pointer.x = clientX;
    target.pointer.y = clientY;
  });
  life.add(
    onKeyDown(keyRanks.game, (event) => {
      const action = isTyping(event.target) ? null : actionForKey(event);
      if (action === "target") target.nextEnemy();
      else if (action === "ally") target.nextAlly();
      else return false;
      return true;
    }),
  );
}
