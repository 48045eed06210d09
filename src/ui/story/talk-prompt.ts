// The prompt that offers whatever is near, and the two ways to take the offer: the talk key and a click.
import { actionForKey } from "../../core/bindings";
import { onDeviceChange } from "../../core/device";
import { keyHint } from "../../core/input-names";
import type { Scope } from "../../core/scope";
import { isTyping, keyRanks, onKeyDown } from "../kit/key-stack";
import { showIf, showText } from "../kit/show";

const offers = new WeakMap<HTMLElement, string>();

function draw(prompt: HTMLElement): void {
  showText(prompt, keyHint("talk") + (offers.get(prompt) ?? ""));
}

/** `use` gives false when nothing is near. */
export function hearTalk(prompt: HTMLElement, scope: Scope, use: () => boolean): void {
  scope.add(onDeviceChange(() => draw(prompt)));
  scope.listen(prompt, "click", use);
  scope.add(
    onKeyDown(
      keyRanks.game,
      (event) => !event.repeat && !isTyping(event.target) && actionForKey(event) === "talk" && use(),
    ),
  );
}

/** Null takes the offer back. */
export function offerTalk(prompt: HTMLElement, text: string | null): void {
  if (text !== null) {
    offers.set(prompt, text);
    draw(prompt);
  }
  showIf(text !== null, prompt);
}
