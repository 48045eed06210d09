// A short pulse under the finger.

export function buzz(ms: number): void {
  try {
    if (window.__buzz) window.__buzz(ms);
    else navigator.vibrate(ms);
  } catch {
    // Not every phone has it, and the game is the same without.
  }
}
