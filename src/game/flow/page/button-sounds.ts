// Every button of the page sounds when it is clicked, each kind in its own way.
import { type GuiSound, guiSound } from "../../../ui/kit/gui-sound";

const volume = 0.6;
/** The first row whose classes a button has decides. Those of the HUD's menu sound by themselves. */
const sounds: readonly (readonly [classes: string, sound: GuiSound | null])[] = [
  [".mbtn", null],
  [".ptab, .pages", "toggle"],
  [".winx, .xbtn, .mw-close", "cancel"],
];

export function playButtonSounds(): void {
  addEventListener(
    "click",
    ({ target }) => {
      const button = target instanceof Element ? target.closest("button") : null;
      if (!button) return;
      const row = sounds.find(([classes]) => button.matches(classes));
      const sound = row ? row[1] : "click";
      if (sound) guiSound(sound, volume);
    },
    true,
  );
}
