// What all pages of one mission must have in common.
import assert from "node:assert/strict";
import type { MissionHandle } from "../../../src/game/mission/handle";

function storyOf({ stage, kills, monsters }: MissionHandle) {
  const living = [...(monsters?.byActor.values() ?? [])].filter(({ nr, dead }) => nr > 0 && !dead);
  const rows = living
    .sort((a, b) => a.nr - b.nr)
    .map(({ nr, name, hp }) => `${nr} ${name} ${Math.round(hp)}`);
  return { stage, kills, monsters: rows };
}

/** Whether the own hero and the others walk on the stage that the page shows. */
const groundOf = ({ nav, player, remotes }: MissionHandle) => ({
  own: player.nav === nav,
  others: remotes.nav === nav,
});

/** One master, everybody on the ground of his stage, and the same stage, kills, monsters and hit points everywhere. */
export function expectAgreement(runs: readonly MissionHandle[]): void {
  const [first, ...others] = runs;
  if (!first) throw new Error("Nobody is in a mission");
  assert.deepEqual({ masters: runs.filter(({ master }) => master).length }, { masters: 1 });
  for (const run of runs) assert.deepEqual(groundOf(run), { own: true, others: true });
  for (const run of others) assert.deepEqual(storyOf(run), storyOf(first));
}
