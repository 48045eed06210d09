// A steam pipe: its jet grows hotter by the second, until it bursts.
import { ConeGeometry, DoubleSide, Mesh, MeshBasicMaterial } from "three";
import { clamp01 } from "../../../core/numbers";
import { monsterAttackEvent } from "../../relay/hits";
import { flatDist } from "../../space/shapes";
import type { MonsterRecord } from "../record";
import type { MonsterWorld, PlayerEntry } from "../types";

export const fuseSeconds = 24;
const burst = { radius: 6, damage: 300 } as const;
const jet = { length: 6, halfWidth: 0.5, every: 0.5, damagePerSecond: 2 } as const;
const height = 4;
const ko = 10;

export function giveFuse(monster: MonsterRecord, now: number): void {
  // Its tip at the pipe, opening forward.
  const cone = new ConeGeometry(0.5, 1, 14, 1, true).rotateX(-Math.PI / 2).translate(0, 0, 0.5);
  const material = new MeshBasicMaterial({
    color: 0xf4f7fa,
    transparent: true,
    opacity: 0.3,
    depthWrite: false,
    side: DoubleSide,
  });
  const steam = new Mesh(cone, material);
  steam.userData["ownGeometry"] = true;
  steam.position.y = 1;
  monster.root.add(steam);
  monster.steam = steam;
  monster.fuseAt = now + fuseSeconds;
  monster.aggressive = false;
}

/** On every page. Answers whether the seconds on its tag have changed. */
export function burnFuse(monster: MonsterRecord, now: number): boolean {
  const { fuseAt, steam, fuseShown } = monster;
  if (fuseAt === undefined || !steam) return false;
  const heat = clamp01(1 - (fuseAt - now) / fuseSeconds);
  steam.scale.set(0.3 + 0.9 * heat, 0.3 + 0.9 * heat, 1 + 5 * heat);
  steam.material.opacity = 0.2 + 0.35 * heat;
  monster.fuseShown = Math.ceil(fuseAt - now);
  return monster.fuseShown !== fuseShown;
}

export function leak(
  world: MonsterWorld,
  pipe: MonsterRecord,
  now: number,
  foes: readonly PlayerEntry[],
): void {
  const { nr, pos, yaw, fuseAt } = pipe;
  if (pipe.exploded || fuseAt === undefined || (now < fuseAt && now < (pipe.steamAt ?? 0))) return;
  const scald = (damage: number, reaches: (foe: PlayerEntry) => boolean): void => {
    for (const foe of foes)
      if (Math.abs(foe.pos.y - pos.y) < height && reaches(foe))
        world.line.send(monsterAttackEvent, { nr, target: foe.actor, damage, ko });
  };
  if (now >= fuseAt) {
    pipe.exploded = true;
    scald(burst.damage, (foe) => flatDist(foe.pos, pos) <= burst.radius);
    world.hooks.onScript?.("onZapperPipeExplode", 1);
    world.report(nr);
    return;
  }
  pipe.steamAt = now + jet.every;
  const seconds = Math.floor(now - (fuseAt - fuseSeconds));
  if (seconds <= 0) return;
  scald(jet.damagePerSecond * seconds, (foe) => {
    const x = foe.pos.x - pos.x;
    const z = foe.pos.z - pos.z;
    const along = x * Math.sin(yaw) + z * Math.cos(yaw);
    return (
      along >= 0 && along <= jet.length && Math.abs(x * Math.cos(yaw) - z * Math.sin(yaw)) <= jet.halfWidth
    );
  });
}
