// Everybody of a mission as dots around the player.
import type { MinimapDot, MinimapSource } from "../../../ui/hud/hud-records";
import type { MissionHandle } from "../../mission/handle";

type Dot = { -readonly [Key in keyof MinimapDot]: MinimapDot[Key] };

/** The map is drawn every frame, so its records are used again. */
export function minimapOf(run: MissionHandle): () => MinimapSource {
  const spare: Dot[] = [];
  const dots: Dot[] = [];
  const source = { me: run.player.pos, dots, heads: true };
  let count = 0;

  function add({ x, z }: { x: number; z: number }, kind: Dot["kind"], race?: string): void {
    spare[count] ??= { x, z, kind, race };
    const dot = spare[count];
    dot.x = x;
    dot.z = z;
    dot.kind = kind;
    dot.race = race;
    dots[count++] = dot;
  }

  return () => {
    count = 0;
    for (const mate of run.remotes.byActor.values())
      if (!mate.gmHidden && run.onRadar(mate))
        add(mate.pos, mate.label?.userData.foe ? "enemy" : "ally", mate.race);
    if (run.monsters)
      for (const monster of run.monsters.byActor.values())
        if (!monster.dead) add(monster.pos, monster.ally ? "ally" : "enemy");
    for (const box of run.treasure.dots()) add(box, box.kind);
    dots.length = count;
    return source;
  };
}
