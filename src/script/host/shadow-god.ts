// The one class of the game that mission scripts call without bringing its code: the false god whose core explodes.

import type { MonsterRecord } from "../../combat/bodies";
import { num, type ScriptRecord, type ScriptValue, waitRecord } from "../core/values";
import type { ScriptMonsters } from "./context";
import { heldObject, type ScriptGameObject } from "./game-object";
import type { ScriptHost } from "./host";
import { strike } from "./objects";

const godClass = "FakeShadowGod";
const explosionClass = `${godClass}/$explosion`;
const coreDamage = 19999;

function hurt(director: ScriptMonsters, god: MonsterRecord): void {
  if (!director.master) return;
  const scale = god.baseHp > 0 ? god.maxHp / god.baseHp : 1;
  strike(director, god, Math.max(1, Math.round(coreDamage * scale)), 0);
  if (god.hp <= 0) director.report(god.nr);
}

/** What happens, and the seconds until the next step. */
const explosion: readonly (readonly [(director: ScriptMonsters, god: MonsterRecord) => void, number])[] = [
  [(director, god) => director.play(god, "getHit", true), 1],
  [hurt, 1.5],
  [(director, god) => director.play(god, "cast", true), 3.6],
];

export function fakeShadowGod(host: ScriptHost, go: ScriptGameObject): ScriptRecord {
  function MoveNext(_rt: unknown, iterator: ScriptValue): number {
    const run = iterator as ScriptRecord;
    const god = heldObject(run["view"])?.monster;
    const { director } = host.objects;
    const state = num(run["_state"]);
    if (!god || god.dead || !director || state >= explosion.length) return 0;
    const [act, seconds] = explosion[state];
    act(director, god);
    run["_state"] = state + 1;
    run["_current"] = waitRecord(seconds);
    return 1;
  }
  if (!host.classes.has(explosionClass))
    host.classes.merge({
      types: {
        [godClass]: {
          onMachineGodCoreExplosion: (_rt, view) => ({ ...host.classes.newObject(explosionClass), view }),
        },
        [explosionClass]: { MoveNext },
      },
    });
  return go.componentOnce(godClass, () => ({ __t: godClass, go }));
}
