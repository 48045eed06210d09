// The chat takes Enter before any script hears it. A script that is asking for that key gets it instead.
import type { Scope } from "../../../core/scope";
import type { ScriptHost } from "../../../script/host/host";
import { enterKey } from "../../../script/host/keys";
import { isTyping, keyRanks, onKeyDown } from "../../../ui/kit/key-stack";

/** A script asks in every frame for as long as it wants a key. */
const askedWithin = { ms: 250, frames: 2 };

export function lendEnterKey({ keys }: ScriptHost, scope: Scope): void {
  const take = (event: KeyboardEvent): boolean => {
    if (event.key !== "Enter" || isTyping(event.target)) return false;
    if (!keys.askedWithin(enterKey, askedWithin.ms, askedWithin.frames)) return false;
    keys.hold(enterKey, true);
    return true;
  };
  scope.add(onKeyDown(keyRanks.chat + 1, take));
}
