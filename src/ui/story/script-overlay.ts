// The canvas that a content script draws its own windows on, and what those windows need of the page.
import { isTouchUi } from "../../core/device";
import { Scope } from "../../core/scope";
import type { ScriptOverlay } from "../../script/host/context";
import { bodyClasses } from "../kit/class-names";
import { guideNumberOf, makeElement } from "../kit/elements";
import { isTyping, keyRanks, onKeyDown } from "../kit/key-stack";
import { touchGuideTips } from "../touch/touch-guide-tips";
import "./script-overlay.css";

export function openScriptOverlay(): ScriptOverlay {
  const scope = new Scope();
  const canvas = makeElement("canvas", "scriptgui");
  const showZoomed = (on: boolean): void => void document.body.classList.toggle(bodyClasses.guidePage, on);
  document.body.append(canvas);
  scope.add(() => {
    canvas.remove();
    showZoomed(false);
  });
  return {
    canvas,
    typeface: getComputedStyle(document.body).fontFamily || "sans-serif",
    touchTip: (picture) => (isTouchUi() ? (touchGuideTips.get(guideNumberOf(picture) ?? 0) ?? "") : null),
    showZoomed,
    onKey: (handler) =>
      scope.add(onKeyDown(keyRanks.chat, ({ key, target }) => !isTyping(target) && handler(key))),
    dispose: () => scope.dispose(),
  };
}
