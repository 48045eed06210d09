// Makes one summon from its spec: body, stats and place, and what it does each frame.
import { Vector3 } from "three";
import { pageSeconds } from "../../core/clock";
import { playersTeam } from "../../game/rules/sides";
import { comeOutBeside } from "../monsters/crowding";
import type { MonsterStats } from "../monsters/record";
import { type SummonLook, usualPillar } from "../relay/summons";
import { forward } from "../space/directions";
import { boostableStatKeys } from "../support/helpers";
import { basicBehaviour } from "./behaviours/basic";
import { Guardian } from "./behaviours/guardian";
import { gyroBehaviour } from "./behaviours/gyro";
import { knightBehaviour } from "./behaviours/knights";
import { volleyBehaviour } from "./behaviours/volley";
import type { Behaviour, SummonCore } from "./core";
import { buildFigure, type Figure, mimicTint } from "./figure";
import { illusionBehaviour } from "./illusions";
import { flyingHeight, ringRadius, Summon, slotAngle } from "./summon";
import type { SummonSpec } from "./types";

function lookOf({ fx, clips = false, model, hero, pillar = usualPillar }: SummonSpec): SummonLook {
  if (fx) return { kind: "effect", group: fx[0], name: fx[1], clips };
  if (model) return { kind: "model", name: model };
  return hero ? { kind: "hero", race: hero } : { kind: "pillar", colour: pillar };
}

export async function figureFor(core: SummonCore, spec: SummonSpec): Promise<Figure> {
  const figure = await buildFigure(lookOf(spec), { ...core, hero: core.makeHero }, spec.pillar);
  if (spec.scale) figure.root.scale.setScalar(spec.scale);
  if (spec.dark) figure.darken();
  if (spec.tint) figure.tint(spec.tint);
  if (spec.mimic) figure.tint(mimicTint);
  return figure;
}

export function statsFor({ stats: given, boost }: SummonSpec, figure: Figure): MonsterStats {
  const stats: Record<string, number | undefined> = { ...figure.stats, ...given };
  for (const key of boost ? boostableStatKeys : []) {
    const value = stats[key];
    if (boost && value !== undefined) stats[key] = Math.floor(boost * value);
  }
  const { lv = 1, mhp = 100, atk = 0, def = 0, lck = 0 } = stats;
  return { ...stats, lv, mhp, atk, def, lck };
}

function placeFor({ player, getNav }: SummonCore, spec: SummonSpec, index: number): Vector3 {
  const { at, spots, ahead, count, flying } = spec;
  const offset =
    spots?.[index] ??
    (ahead
      ? forward(player.yaw).multiplyScalar(ahead)
      : forward(player.yaw + slotAngle(index, count)).multiplyScalar(ringRadius));
  const pos = at ? new Vector3().copy(at) : player.pos.clone().add(offset);
  return pos.setY(getNav().standAt(pos.x, pos.y + 1, pos.z) + (flying ? flyingHeight : 0));
}

function behaviourOf(core: SummonCore, summon: Summon): Behaviour {
  const { illusion, knight, volley, gyro, guardian } = summon.spec;
  if (illusion) return illusionBehaviour(core, summon);
  if (knight) return knightBehaviour(core, summon);
  if (volley) return volleyBehaviour(core, summon, volley);
  if (gyro) return gyroBehaviour(core, summon);
  return guardian ? new Guardian(core, summon, guardian).step : basicBehaviour(core, summon);
}

export interface Making {
  readonly spec: SummonSpec;
  readonly figure: Figure;
  readonly stats: MonsterStats;
  readonly id: number;
  readonly index: number;
}

export function makeSummon(core: SummonCore, making: Making): Summon {
  const { spec, figure, index } = making;
  const life = core.life.child();
  life.add(() => figure.dispose());
  const pos = placeFor(core, spec, index);
  const summon = new Summon({ ...making, life, pos, owner: core.line.myActor, now: pageSeconds() });
  summon.record.yaw = spec.yaw ?? core.player.yaw;
  // In a match it fights for its owner's team.
  summon.record.team = core.getMonsters()?.pvpTeam || playersTeam;
  if (spec.copy) summon.hp = Math.max(1, core.me.hp);
  const moves = core.getMonsters()?.attacks.classes.get(spec.ai ?? "");
  summon.moves = [...(moves?.values() ?? [])].filter(
    ({ anim, hits }) => hits.length > 0 && figure.clips.has(anim) && !spec.skipMoves?.includes(anim),
  );
  const create = figure.clips.get("create");
  summon.play(create ? "create" : "root", !!create);
  if (create) life.later(create.duration, () => summon.record.current === "create" && summon.play("root"));
  summon.behaviour = behaviourOf(core, summon);
  if (spec.ahead) comeOutBeside(summon.record, core.getMonsters()?.byActor.values() ?? []);
  summon.show(0);
  core.scene.add(figure.root);
  return summon;
}
