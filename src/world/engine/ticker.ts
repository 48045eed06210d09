// A beat that goes on while the page is hidden: browsers slow a page's own timers down there, but not a worker's.
import { realClock } from "../../core/clock";

export function startTicker(beat: () => void, ms: number): void {
  const source = `setInterval(() => postMessage(0), ${ms});`;
  try {
    const address = URL.createObjectURL(new Blob([source], { type: "text/javascript" }));
    new Worker(address).onmessage = beat;
  } catch {
    // Workers may be forbidden: a slower beat is better than none.
    realClock.setInterval(beat, ms);
  }
}
