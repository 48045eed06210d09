// The short sounds of the character's windows.
import { audioPlayer } from "../../../world/sound/audio";

/** Plays a sound of the interface, or a plain click where the content has none of that name. */
export const playGuiSound = (name: string, volume = 1): void =>
  audioPlayer.play([`Sound/GUI/${name}`, "click"], { volume });
