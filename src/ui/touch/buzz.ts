// A short pulse under the finger.

/** Milliseconds, or a pattern of pulses and pauses. */
export function buzz(ms: number | number[]): void {
  try {
    if (window.__buzz) window.__buzz(Math.max(...[ms].flat()));
    else if (navigator.userActivation?.hasBeenActive !== false) navigator.vibrate(ms);
  } catch {
    // Not every phone has it, and the game is the same without.
  }
}
