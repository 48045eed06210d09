// The field of a window's own small chat. Its keys are not the game's.
import { makeElement } from "../../kit/elements";

export interface ChatInput {
  readonly input: HTMLInputElement;
  /** Says what is typed, as Enter does. */
  send(): void;
}

export function makeChatInput(className: string, longest: number, say: (text: string) => void): ChatInput {
  const input = makeElement("input", className);
  input.maxLength = longest;
  input.enterKeyHint = "send";
  input.autocomplete = "off";
  // Enter comes here instead of opening the town's chat.
  input.dataset["enterfocus"] = "1";
  const send = (): void => {
    const text = input.value.trim();
    if (text === "") return;
    input.value = "";
    say(text);
  };
  input.addEventListener("keydown", (event) => {
    event.stopPropagation();
    if (event.isComposing) return;
    if (event.key === "Enter") send();
    else if (event.key === "Escape") input.blur();
  });
  return { input, send };
}
