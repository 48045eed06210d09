// The round button that switches all sound on and off.
import { onSettingsChange, Settings, saveSettings } from "../../core/settings";
import { translate } from "../../core/text";
import { makeButton } from "./elements";
import { muteIcon } from "./icons";

export function muteButton(extraClass: string): HTMLButtonElement {
  const button = makeButton(`mutebtn ${extraClass}`);
  button.append(muteIcon());
  const refresh = (): void => {
    const label = Settings.muted ? translate("เปิดเสียง") : translate("ปิดเสียง");
    button.classList.toggle("muted", Settings.muted);
    button.title = label;
    button.setAttribute("aria-label", label);
    button.setAttribute("aria-pressed", String(Settings.muted));
  };
  button.addEventListener("click", (event) => {
    event.stopPropagation();
    Settings.muted = !Settings.muted;
    saveSettings();
  });
  // The game view under the button would take the press for a walk.
  button.addEventListener("pointerdown", (event) => event.stopPropagation());
  onSettingsChange(refresh);
  refresh();
  return button;
}
