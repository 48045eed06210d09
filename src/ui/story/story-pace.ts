// How fast story lines are typed, and how long they stay when they go on by themselves.

/** Each speed with the seconds that it leaves for reading. */
const pauses = [
  [1, 2.6],
  [1.5, 2],
  [2, 1.6],
  [3, 0.9],
] as const;
const slowest = pauses[0][0];
const storyCharSeconds = 0.02;
const readingPerLetter = 0.015;

/** The offered speed that is closest to a stored one; of two as close, the slower. */
export function storySpeed(stored: number): number {
  const wanted = Number(stored) || slowest;
  let found: number = slowest;
  for (const [speed] of pauses) if (Math.abs(speed - wanted) < Math.abs(found - wanted)) found = speed;
  return found;
}

/** After the fastest comes the slowest. */
export function nextStorySpeed(stored: number): number {
  const now = pauses.findIndex(([speed]) => speed === storySpeed(stored));
  return pauses[now + 1]?.[0] ?? slowest;
}

/** The first letter is there at once. */
export const lettersTyped = (seconds: number, speed: number): number =>
  Math.floor((seconds * speed) / storyCharSeconds) + 1;

/** Seconds until a complete line goes on by itself. */
export function autoPause(speed: number, letters: number): number {
  const [, pause] = pauses.find(([one]) => one === speed) ?? pauses[0];
  return pause + readingPerLetter * letters;
}
