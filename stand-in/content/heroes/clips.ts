// The movements that all races share, by the names under which the game asks for them.
import { wave } from "./act";
import { downAndUp, emotes } from "./emotes";
import { casts } from "./fights";
import { falling, idle, run, walk } from "./gaits";
import type { Movement } from "./motion";
import { guard, holdAway, holdLeft, standing, type Temper, temperOf } from "./temper";

/** Every movement that all races share; only those that creep also walk. */
export function commonClips(given: Temper, walks: boolean): Record<string, Movement> {
  const temper = temperOf(given);
  const fight: Movement = {
    length: 1.4,
    loop: true,
    pose: (at) =>
      guard(temper, {
        chest: [4 + wave(at) * 2.5, 4, 0],
        head: [-8 + wave(at, 1, -0.12) * 2.5, 12, 0],
        legL: { ahead: 22 + wave(at) * 4, knee: 26 + wave(at) * 7, toes: 4 + wave(at) * 3, out: 6 },
        legR: { ahead: -6 + wave(at) * 4, knee: 26 + wave(at) * 7, toes: -20 + wave(at) * 3, out: 8 },
        tail: [0, wave(at) * 9, 0],
      }),
  };
  const all: Record<string, Movement> = {
    root: idle(temper),
    run: run(temper),
    ...(walks && { walk: walk(temper) }),
    falling: falling(temper),
    battle: fight,
    standby: {
      length: 2,
      loop: true,
      pose: (at) =>
        standing(temper, {
          chest: [2 + wave(at) * 2, 0, 0],
          head: [-2, wave(at) * 6, 0],
          armR: { ahead: 50, up: -54, elbow: 30, aim: [8, 20] },
          legL: { ahead: 8, knee: 10, out: 5 },
          legR: { ahead: 2, knee: 10, out: 5 },
        }),
    },
    ...downAndUp(temper),
    ...Object.fromEntries(
      Object.entries(emotes(temper)).map(([name, emote]) => [name, holdAway(emote, temper)]),
    ),
    ...casts(temper),
  };
  return Object.fromEntries(
    Object.entries(all).map(([name, movement]) => [name, holdLeft(movement, temper)]),
  );
}
