// Keeps from the page the click that the browser makes of a finger that has done something else.
import { realClock } from "../../core/clock";

const swallowTime = 150;
let until = Number.NEGATIVE_INFINITY;

export function swallowClick(): void {
  until = realClock.now() + swallowTime;
}

/** Before anybody else listens for clicks on the window. */
export function guardClicks(): void {
  // The event's own time counts: a busy phone hands the click over late.
  const swallow = (event: Event): void => {
    if (event.timeStamp >= until) return;
    event.stopImmediatePropagation();
    event.preventDefault();
  };
  addEventListener("click", swallow, true);
  // The next finger's tap is its own, however soon it comes.
  addEventListener(
    "pointerdown",
    ({ isTrusted }) => {
      if (isTrusted) until = Number.NEGATIVE_INFINITY;
    },
    true,
  );
}
