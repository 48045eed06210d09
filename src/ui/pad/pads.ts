// The one gamepad that counts, and its vibration.
import { clamp } from "../../core/numbers";
import { Settings } from "../../core/settings";

/** What browsers without vibration effects offer in their place. */
interface PulsingPad {
  readonly hapticActuators?: readonly { pulse(strength: number, ms: number): Promise<unknown> }[];
}

export function firstPad(): Gamepad | null {
  try {
    for (const pad of navigator.getGamepads()) if (pad?.connected) return pad;
  } catch {
    // A page that isn't served securely, or that lies in a frame, may not ask.
  }
  return null;
}

export function rumble(strong: number, weak = strong, duration = 140): void {
  const pad = Settings.padOn && Settings.padRumble ? firstPad() : null;
  if (pad) shake(pad, clamp(strong, 0, 1), clamp(weak, 0, 1), duration).catch(() => {});
}

async function shake(
  pad: Gamepad & PulsingPad,
  strong: number,
  weak: number,
  duration: number,
): Promise<void> {
  const effect = { startDelay: 0, duration, strongMagnitude: strong, weakMagnitude: weak };
  await (pad.vibrationActuator?.playEffect?.("dual-rumble", effect) ??
    pad.hapticActuators?.[0]?.pulse(strong, duration));
}
