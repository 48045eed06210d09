// Lets NPCs speak, if the player wants to hear them.
import { realClock } from "../../core/clock";
import { Settings } from "../../core/settings";
import { audioPlayer } from "./audio";

/** Plays a voice file, after some seconds when told so. */
export function playVoice(file: string | null | undefined, delay = 0): void {
  if (!file || !Settings.npcVoice) return;
  if (delay > 0) realClock.setTimeout(() => audioPlayer.play(file), 1000 * delay);
  else audioPlayer.play(file);
}
