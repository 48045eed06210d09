// The master tells somebody who is back how the monsters stand.
import type { MonsterWorld } from "../../../combat/monsters/types";
import { monsterDamageEvent } from "../../../combat/relay/hits";
import { type MonsterRow, monsterStateEvent } from "../../../combat/relay/monsters";
import { rejoinHelloEvent } from "../../../combat/relay/stage";
import type { PartyLine } from "../../../combat/relay/types";
import type { Scope } from "../../../core/scope";
import type { StagesView } from "../views";

export interface MonsterStateOptions {
  readonly line: PartyLine;
  readonly life: Scope;
  readonly stages: Pick<StagesView, "behind">;
  monsters(): Pick<MonsterWorld, "state" | "restoreNow"> | null;
  onAnswer(): void;
}

/** Hears answers, and gives the master's way to send one. */
export function shareMonsterState(options: MonsterStateOptions): (asker: number) => void {
  const { line, life, stages } = options;
  /** The rows tell how things stood at the hello. This is the damage heard between that and the answer. */
  const since = new Map<number, number>();
  let waiting = false;

  const upToDate = ([nr, hp, ...rest]: MonsterRow): MonsterRow => [nr, hp - (since.get(nr) ?? 0), ...rest];

  line.on(
    rejoinHelloEvent,
    ({ actor }) => {
      if (actor !== line.myActor) return;
      since.clear();
      waiting = true;
    },
    life,
  );
  line.on(
    monsterDamageEvent,
    ({ nr, damage }) => waiting && since.set(nr, (since.get(nr) ?? 0) + damage),
    life,
  );
  line.on(
    monsterStateEvent,
    ({ master, asker, rows, whole }) => {
      if (asker !== line.myActor || master === line.myActor) return;
      waiting = false;
      options.onAnswer();
      // While this client is behind the party, the answer is kept for the stage that it belongs to.
      if (!stages.behind) options.monsters()?.restoreNow(rows.map(upToDate), whole);
    },
    life,
  );

  return (asker) => {
    // A master who is between two stages knows nothing worth telling, and will be asked again.
    const rows = stages.behind ? null : options.monsters()?.state();
    if (rows) line.send(monsterStateEvent, { asker, rows });
  };
}
