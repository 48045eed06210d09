// Tells the player that something he asked for doesn't happen.
import { translate } from "../../../core/text";
import { audioPlayer } from "../../../world/sound/audio";
import type { Client } from "../client";

export const playCancel = (): void => audioPlayer.play("Sound/GUI/cancel");

export function showRefusal({ chat }: Pick<Client, "chat">, text: string): void {
  chat?.system(text);
  playCancel();
}

/** For something that this client can't do. */
export const showNotOpen = ({ hud }: Pick<Client, "hud">, what: string): void =>
  hud.gameMessage(translate("{what} ยังไม่เปิดในเวอร์ชันเบราว์เซอร์", { what }));
