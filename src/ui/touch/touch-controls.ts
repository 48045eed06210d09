// Switches the page between mouse and touch. What only towns and missions need joins later, with their code.
import { setTouchUi } from "../../core/device";
import { onSettingsChange } from "../../core/settings";
import { TouchAccessoryBar } from "./accessory-bar";
import { markPhoneKeyboard } from "./phone-keyboard";
import { watchTaps } from "./taps";
import { coarsePointer, publishTouchVariables, touchModeOn, tuneForPhone } from "./touch-mode";
import type { TouchPlay } from "./touch-play";
import type { TouchOptions } from "./types";
import { ViewGestures } from "./view-gestures";
import "./touch.css";

export class TouchControls {
  private isOn = false;
  private play: TouchPlay | null = null;
  private readonly bar: TouchAccessoryBar;

  /** Lives as long as the page. */
  constructor(readonly options: TouchOptions) {
    const { hud, screen, hudLayout, closeChat } = options;
    const systemMenu = (): void => hud.onOption?.();
    this.bar = new TouchAccessoryBar({ inGame: () => !screen.hidden, hudLayout, closeChat, systemMenu });
    watchTaps();
    new ViewGestures(options);
    markPhoneKeyboard();
    const apply = (): void => this.apply();
    addEventListener("resize", apply);
    matchMedia(coarsePointer).addEventListener("change", apply);
    onSettingsChange(apply);
    apply();
  }

  get on(): boolean {
    return this.isOn;
  }

  join(play: TouchPlay): void {
    this.play = play;
    play.apply(this.isOn);
  }

  /** Follows the settings and the screen. */
  apply(): void {
    const on = touchModeOn();
    const changed = on !== this.isOn;
    this.isOn = on;
    setTouchUi(on);
    publishTouchVariables();
    this.play?.apply(on);
    if (on) tuneForPhone();
    if (!changed) return;
    this.bar.poll();
    this.options.hud.chat.view();
    dispatchEvent(new Event("resize"));
  }

  guide(): void {
    this.play?.guide();
  }

  menu(): void {
    this.play?.menu.openMenu();
  }

  sheet(): void {
    this.bar.openSheet();
  }

  closeTop(): void {
    this.bar.closeTop();
  }
}
