// Brings the gamepad in. Its code comes when a pad first shows itself, or when its settings are opened.
import { loadCode } from "../../../core/assets/code";
import type { GamepadInput } from "../../../ui/pad/gamepad-input";
import { firstPad } from "../../../ui/pad/pads";
import type { Client } from "../client";

export let gamepad: GamepadInput | null = null;

export async function loadGamepad(client: Client): Promise<GamepadInput> {
  const { GamepadInput } = await loadCode(() => import("../../../ui/pad/gamepad-input"));
  const { engine, hud, state, session } = client;
  gamepad ??= new GamepadInput({
    engine,
    hud,
    player: () => (state.mission ?? state.town)?.player ?? null,
    mission: () => state.mission,
    onLine: (text) => client.chat?.system(text),
    nav: { nameSuggest: () => session.nameSuggest() },
  });
  return gamepad;
}

export function awaitGamepad(client: Client): void {
  const load = (): void => void loadGamepad(client).catch((error: unknown) => console.error("[pad]", error));
  addEventListener("gamepadconnected", load);
  if (firstPad()) load();
}
