// Tells the player that something he asked for doesn't happen.
import { audioPlayer } from "../../../world/sound/audio";
import type { Client } from "../client";

export const playCancel = (): void => audioPlayer.play("Sound/GUI/cancel");

export function showRefusal({ chat }: Pick<Client, "chat">, text: string): void {
  chat?.system(text);
  playCancel();
}
