// The short sounds of the interface.
import { audioPlayer } from "../../world/sound/audio";

export type GuiSound =
  | "beep"
  | "cancel"
  | "click"
  | "learn"
  | "levelUp"
  | "questAccept"
  | "questComplete"
  | "questFail"
  | "ring"
  | "score"
  | "select"
  | "shuffle"
  | "takeoff"
  | "tick"
  | "toggle";

/** A plain click where the content has none of that name. The same sound starts again after `gap` seconds. */
export const guiSound = (name: GuiSound, volume = 1, gap?: number): void =>
  audioPlayer.play([`Sound/GUI/${name}`, "click"], { volume, gap });
