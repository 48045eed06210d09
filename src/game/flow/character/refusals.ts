// Tells the player that something he asked for doesn't happen.
import { guiSound } from "../../../ui/kit/gui-sound";
import type { Client } from "../client";

export function showRefusal({ chat }: Pick<Client, "chat">, text: string): void {
  chat?.system(text);
  guiSound("cancel");
}
