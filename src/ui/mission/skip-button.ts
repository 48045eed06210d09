// The button that skips a cut scene, with the count of the party's votes. Escape presses it too.
import { config } from "../../core/config";
import { onDeviceChange } from "../../core/device";
import { inputName } from "../../core/input-names";
import type { Scope } from "../../core/scope";
import { translate } from "../../core/text";
import { hasClosableWindow } from "../input/open-windows";
import { bodyClasses } from "../kit/class-names";
import { makeButton, makeElement, makeImage } from "../kit/elements";
import { isTyping, keyRanks, onKeyDown } from "../kit/key-stack";
import { showText } from "../kit/show";
import "./skip-button.css";

export class SkipButton {
  private readonly root = makeButton("cutskip");
  private readonly word = makeElement("b");
  private shown = false;

  constructor(onPress: () => void, scope: Scope) {
    const { root } = this;
    const picture = (name: string, className?: string): HTMLElement =>
      makeImage(`${config.assetBase}/ui/complete/${name}.webp`, className);
    const label = makeElement("span");
    const key = makeElement("small");
    const nameKey = (): void => showText(key, inputName("close"));
    nameKey();
    scope.add(onDeviceChange(nameKey));
    label.append(this.word, key);
    root.append(picture("button_blank"), picture("button_blank_h", "h"), label);
    root.title = "Skip Cut Scene";
    root.hidden = true;
    root.addEventListener("pointerdown", (event) => event.stopPropagation());
    root.addEventListener("click", onPress);
    document.body.append(root);
    scope.add(() => {
      this.show(false);
      root.remove();
    });
    scope.add(
      onKeyDown(keyRanks.list, ({ key, repeat, target }) => {
        if (key !== "Escape" || repeat || root.hidden || isTyping(target) || hasClosableWindow())
          return false;
        onPress();
        return true;
      }),
    );
  }

  show(on: boolean): void {
    if (this.shown === on) return;
    this.shown = on;
    this.root.hidden = !on;
    document.body.classList.toggle(bodyClasses.cutSkip, on);
  }

  /** So many of the party want to skip. */
  count(n: number, total: number, voted: boolean): void {
    showText(this.word, n > 0 && total > 1 ? translate("ข้าม {n}/{total}", { n, total }) : translate("ข้าม"));
    this.root.classList.toggle("voted", voted);
  }
}
