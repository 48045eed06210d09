// What skills may ask about the hero and about other bodies. Nothing here changes anything.
import { playerSize } from "../../../combat/arena/body-size";
import { isMate, isMonster, isSelfTarget } from "../../../combat/bodies";
import type { Foe, HeroValues, QueryApi } from "../../../combat/hero-api";
import { sharedPassives } from "../../../combat/races/passives";
import { pageSeconds } from "../../../core/clock";
import { numberOr, ownValue } from "../../../core/read";
import { keys } from "../../../net/codes";
import { carryWeight, setBonusStats } from "../../rules/characters/characters";
import { raceRow } from "../../rules/characters/races";
import { splitCodes } from "../../rules/items/items";
import type { ApiNeeds } from "./parts";

const playersRace = 1;
const unknownRace = 3;
const idleClip = /^(root|idle|standby|walk|run|patrol)/;

const itemWeight = ({ options }: ApiNeeds<"options">, code: string): number =>
  ownValue(options.items, code)?.weight ?? 0;

export const heroValues = (
  parts: ApiNeeds<"options" | "player" | "stages" | "sides" | "buffs" | "form" | "book" | "me" | "marks">,
): HeroValues => ({
  get mem() {
    return parts.marks.mem;
  },
  get cid() {
    return parts.form.character.cid;
  },
  get level() {
    return parts.form.level;
  },
  get weapon() {
    return parts.form.worn.weapon ?? null;
  },
  get hp() {
    return parts.me.hp;
  },
  get mhp() {
    return parts.me.maxHp;
  },
  get s() {
    return parts.form.stats();
  },
  get rm() {
    return parts.buffs.out.rangeMul();
  },
  get skin() {
    return parts.form.character.skin || 100;
  },
  get team() {
    return parts.sides.pvp ? parts.sides.myTeam + 1 : 1;
  },
  get gil() {
    return parts.options.gil();
  },
  get jil() {
    return numberOr(parts.options.session.login?.get(keys.money.jil));
  },
  get weight() {
    const { form, book, options, buffs } = parts;
    const worn = splitCodes(form.character.equipment).map((code) => itemWeight(parts, code));
    return (
      carryWeight(raceRow(form.race).name, [...book.learned], worn, options.bagStacks()) + buffs.weight()
    );
  },
  get avatar() {
    return parts.player.avatar;
  },
  get nav() {
    return parts.stages.current.nav;
  },
  get grand() {
    const mark = parts.marks.grand;
    return mark && { pos: mark.clone(), lv: mark.lv };
  },
  get cage() {
    const { cage } = parts.marks;
    return cage && cage.until > pageSeconds() ? { pos: cage.clone() } : null;
  },
});

// biome-ignore format: a list
type Parts = ApiNeeds<
  | "options" | "line" | "player" | "arena" | "monsters" | "target" | "gates" | "charge" | "form" | "book" | "me" | "fall"
  | "action" | "channel" | "statuses" | "auto"
>;

export function queryApi(parts: Parts): QueryApi {
  const { player, arena } = parts;
  const ally: QueryApi["ally"] = (body) => isMate(body) && arena.isAlly(body);
  const lockedAny = (): Foe | null => {
    const { valid } = parts.target;
    return isSelfTarget(valid) ? null : valid;
  };
  return {
    now: pageSeconds,
    myAvatar: () => player.avatar,
    myActor: () => parts.line.myActor,
    myHeight: () => player.avatar.height * player.avatar.root.scale.y,
    has: (id) => parts.book.has(id),
    pas: (name) => parts.book.pas(name),
    /** The ten points of the mastery are no part of the base. */
    baseStat(key) {
      const { race, character } = parts.form;
      const stats = parts.options.session.stats ?? character.stats;
      const passives = setBonusStats(race, character.skills, () => null)[key];
      return (stats?.[key] ?? 10) + passives - (parts.book.has(sharedPassives.mastery) ? 10 : 0);
    },
    worn: () => parts.form.worn,
    bag: () =>
      parts.options.bagList().map(({ code, qty }) => ({ code, num: qty, weight: itemWeight(parts, code) })),
    skillMp(code) {
      const skill = Object.values(parts.form.skills).find((one) => one.code === code);
      return skill ? (skill.mp ?? 0) : null;
    },
    curSp: () => parts.me.sp,
    restSp: () => parts.me.restSp,
    mana: () => parts.me.mp,
    down: () => parts.fall.dead || parts.fall.down,
    charging: () => parts.gates.is("charging"),
    chargeMove: () => parts.charge.state?.name ?? null,
    command: () => parts.action.command,
    castNow: () => parts.channel.state,
    wantsMove: () => player.wantsMove || (parts.auto?.movesOn ?? false),

    statsOf: (body) =>
      isMonster(body) ? (parts.monsters?.brains.statsAt(body, player.pos) ?? body.stats) : {},
    weightOf(body) {
      if (!isMonster(body)) return body?.race ? carryWeight(raceRow(body.race).name, [], [], 0) : 0;
      return (
        (parts.monsters?.prefabOf(body).weight ?? 0) + 15 * (parts.statuses.levels(body).get("heavy") ?? 0)
      );
    },
    raceOf: (body) => (isMonster(body) ? (parts.monsters?.brains.raceOf(body) ?? unknownRace) : playersRace),
    bodyHeight: (body) => (body ? arena.sizeOf(body) : playerSize).height,
    bodyRadius: (body) => (body ? arena.sizeOf(body) : playerSize).girth,
    idle: (body) => (isMonster(body) ? !body.current || idleClip.test(body.current) : !body.motion?.active),
    running(body) {
      if (!body) return player.moving && !player.motion.active;
      if (body.moving || !isMonster(body)) return body.moving;
      return body.brain?.cc.actionState === "run" || (body.current !== null && body.current === body.runClip);
    },
    there: (body) =>
      !!body && (isMonster(body) ? arena.monsters.get(body.nr) : arena.mates.get(body.actor)) === body,
    ally,
    lockedAny,
    locked: () => (ally(lockedAny()) ? null : lockedAny()),
  };
}
