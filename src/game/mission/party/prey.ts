// The players as monsters see them. It is asked for every frame, so the list and its records are used again.
import { Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { PlayerEntry } from "../../../combat/monsters/types";
import { pageSeconds } from "../../../core/clock";
import type { Needs } from "../hero/parts";

type Parts = Needs<"line" | "sides" | "mates" | "player" | "form" | "fall" | "buffs"> & {
  readonly script: { readonly benched: boolean };
};

type Entry = { -readonly [Key in keyof PlayerEntry]: PlayerEntry[Key] };

const usualClass = 1;

/** Some statuses make a player look like an element or a building, which not every monster attacks. */
function sightClass(has: (status: string) => boolean): number {
  if (has("fireAvatar") || has("earthForm")) return 5;
  return has("bunker") ? 6 : usualClass;
}

/** Monsters leave alone a foe who is knocked down in a match; with `downed` he is listed until he is dead. */
export function preyList(parts: Parts, { downed = false } = {}): () => readonly PlayerEntry[] {
  const records: Entry[] = [];
  const list: Entry[] = [];
  let asked: Mate | null = null;
  const has = (status: string): boolean =>
    asked ? parts.mates.hasStatus(asked, status) : parts.buffs.find(status) !== null;

  function put(at: number, actor: number, { pos, yaw }: Pick<Mate, "pos" | "yaw">, team: number): void {
    records[at] ??= { actor: 0, pos: new Vector3(), yaw: 0, team: 0, race: 1 };
    const entry = records[at];
    entry.actor = actor;
    entry.pos = pos;
    entry.yaw = yaw;
    entry.team = team;
    entry.race = asked && !asked.statuses?.length ? usualClass : sightClass(has);
    list[at] = entry;
  }

  return () => {
    const { line, sides, mates, player, form, fall, buffs, script } = parts;
    const { pvp } = sides;
    const now = pageSeconds();
    let count = 0;
    // The fallen are left out everywhere, or monsters would camp on the body.
    const isOut = fall.dead || (pvp && (sides.myTeam < 0 || script.benched));
    asked = null;
    if (!isOut && !buffs.out.hidden() && !form.character.gmHidden)
      put(count++, line.myActor, player, pvp ? sides.mySide() : 0);
    for (let i = 0; i < mates.all.length; i += 1) {
      const mate = mates.all[i];
      const isDown = mate.ko && ((pvp && !downed) || typeof mate.deadAt === "number");
      const onlyWatches = pvp && (mate.benched || sides.teamIndexOf(mate.uid) < 0);
      asked = mate;
      if (!isDown && !onlyWatches && !mate.gmHidden && (mate.hiddenUntil ?? 0) <= now)
        put(count++, mate.actor, mate, pvp ? sides.sideOf(mate) : 0);
    }
    list.length = count;
    return list;
  };
}
