// The world and the target as the conditions of skills see them.
import type { SkillCheckContext, TargetCheckContext } from "../../../combat/actions/skill-checks";
import { isMonster, isSelfTarget } from "../../../combat/bodies";
import { pageSeconds } from "../../../core/clock";
import { ownValue } from "../../../core/read";
import type { Needs } from "../hero/parts";

export type CheckParts = Needs<
  | "options"
  | "sides"
  | "mates"
  | "player"
  | "target"
  | "foes"
  | "monsters"
  | "buffs"
  | "statuses"
  | "statusSync"
  | "form"
  | "book"
  | "marks"
  | "me"
>;

const standingHero = { player: true, hero: true, dead: false, ko: false, deadFor: 0, race: 1, flying: false };

function targetCheckContext(parts: CheckParts, now: number): TargetCheckContext | null {
  const { monsters, mates, sides, foes, statuses } = parts;
  const target = parts.target.current;
  if (!target) return null;
  if (isSelfTarget(target)) return { ...standingHero, self: true, ally: true, dist: 0, status: () => false };
  const other = { self: false, dist: foes.gapToPlayer(target), pos: target.pos };
  if (isMonster(target)) {
    if (monsters?.byActor.get(target.nr) !== target) return null;
    return {
      ...other,
      player: false,
      hero: false,
      ally: target.friendly,
      dead: target.dead,
      ko: target.downUntil > now,
      deadFor: 0,
      race: monsters.brains.raceOf(target),
      flying: target.flying,
      noForce: monsters.brains.receivesNoForce(target),
      status: (name) => statuses.levels(target).has(name),
    };
  }
  if (mates.byActor.get(target.actor) !== target) return null;
  const deadAt = target.deadAt ?? null;
  return {
    ...standingHero,
    ...other,
    ally: sides.isAlly(target),
    dead: deadAt !== null,
    ko: !!target.ko,
    deadFor: deadAt === null ? 0 : now - deadAt,
    noForce: false,
    status: (name) => mates.hasStatus(target, name),
  };
}

export function skillCheckContext(parts: CheckParts, level: number): SkillCheckContext {
  const { options, me, player, buffs, form, book, marks, mates, sides, statusSync } = parts;
  const now = pageSeconds();
  const state = buffs.state();
  const othersOrbs = statusSync.fieldsOf("bat", "mirageOrb").map((pos) => ({ name: "mirageOrb", pos }));
  return {
    ...state,
    fields: [...state.fields, ...othersOrbs],
    hp: me.hp,
    maxHp: me.maxHp,
    mp: me.mp,
    sp: me.sp,
    lv: level,
    pos: player.pos,
    now,
    gil: options.gil(),
    t: targetCheckContext(parts, now),
    marks,
    allies: mates.all.filter((mate) => !mate.ko && sides.isAlly(mate)).length,
    bag: (code) => options.bagCount(code),
    has: (id) => book.has(id),
    status(name) {
      const status = buffs.find(name);
      return status ? (status.lv ?? 1) : 0;
    },
    passive: (anim) => [...book.learned].filter((id) => ownValue(form.skills, id)?.anim === anim).length,
  };
}
