// Actions that the server itself settles, such as a trade with a monster, and the wait for its answer.
import type { ServerApi } from "../../../combat/hero-api";
import { settledActionEvent } from "../../../combat/relay/settled";
import type { Needs } from "../hero/parts";

export function serverApi({
  options,
  life,
  line,
  phase,
}: Needs<"options" | "life" | "line" | "phase">): ServerApi {
  return {
    payGil(amount, reason) {
      if (amount > 0) options.payGil(amount, reason);
    },
    gameAction(id, pos, dir, arg = 0) {
      const way = dir.clone().normalize();
      options.session.settledAction(
        id,
        { x: pos.x, y: pos.y, z: -pos.z },
        { x: way.x, y: way.y, z: -way.z },
        arg,
      );
    },
    awaitAction(id, secs, fn) {
      const waiting = life.child();
      const settle = (value: number | null): void => {
        if (waiting.disposed) return;
        waiting.dispose();
        if (!phase.ended) fn(value);
      };
      line.on(
        settledActionEvent,
        (answer) => answer.actor === line.myActor && answer.id === id && settle(answer.value),
        waiting,
      );
      waiting.later(secs, () => settle(null));
    },
  };
}
