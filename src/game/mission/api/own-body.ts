// What skills do to the hero's own hit points, mana and skill points.
import type { DamageApi } from "../../../combat/hero-api";
import { baseDamage } from "../../../combat/rules/formulas";
import { showDamage } from "../../../combat/view/damage-numbers";
import { clamp } from "../../../core/numbers";
import { luckyDamage, scaledForce, whole } from "./amounts";
import type { ApiNeeds } from "./parts";

export type OwnBodyApi = Pick<
  DamageApi,
  | "selfHit"
  | "recoil"
  | "selfBlow"
  | "selfRaw"
  | "addDamage"
  | "addHeal"
  | "heal"
  | "sp"
  | "useMana"
  | "rise"
  | "refund"
>;

type Parts = ApiNeeds<
  | "options"
  | "player"
  | "buffs"
  | "form"
  | "hooks"
  | "intake"
  | "fall"
  | "me"
  | "vitals"
  | "purse"
  | "objective"
  | "skills"
>;

/** Whom nothing can hurt, nothing heals. */
const outOfTheWorld = ["cosmicRift", "cosmicFriday"];

export function ownBodyApi(parts: Parts): OwnBodyApi {
  const { player, options } = parts;
  const himself = { self: true, pos: player.pos } as const;
  const rolled = (amount: number): number =>
    baseDamage(amount, parts.form.stats().lck, parts.buffs.out.mult());
  const counts = (amount: number): boolean => amount > 0 && !parts.fall.dead;
  const showWord = (word: string): void => showDamage(options.engine, player.pos, word);

  return {
    selfHit(amount, ko = 0, code = 100) {
      if (!counts(amount)) return;
      const changed = parts.hooks.outgoing(null, amount, code);
      const damage = changed?.lucky
        ? luckyDamage(changed.dmg, parts.buffs.out.mult(), parts.form.stats().lck)
        : rolled(whole(changed?.dmg ?? amount, 1));
      parts.intake.onAttacked(damage, himself, { ko });
    },
    recoil(amount) {
      if (counts(amount)) parts.intake.onAttacked(rolled(whole(amount, 1)), himself);
    },
    selfBlow(amount, ko, force = null) {
      if (parts.fall.dead) return;
      parts.intake.onAttacked(Math.max(1, rolled(whole(amount))), himself, {
        ko,
        push: scaledForce(force, parts),
      });
    },
    selfRaw(amount) {
      if (counts(amount)) parts.me.damage(amount);
    },
    addDamage(amount, ko = 0) {
      const { intake } = parts;
      if (!counts(amount) || parts.form.body) return;
      const asked = { dmg: Math.floor(amount), ko, from: himself };
      const answer = parts.hooks.intake({ ...asked });
      if (answer?.word) return showWord(answer.word);
      const hit = answer ?? asked;
      const damage = intake.petGuard(parts.buffs.incoming(hit.dmg, null));
      if (damage === 0) return showWord("MISS");
      if (hit.ko > 0 && intake.mayKnock) intake.dropKoGauge(hit.ko);
      intake.takeDamage(damage);
    },
    addHeal(amount) {
      const { buffs, me } = parts;
      if (!counts(amount) || buffs.out.noRegen() || outOfTheWorld.some((name) => buffs.find(name))) return;
      parts.purse.addScore(Math.ceil(0.2 * amount));
      me.setHp(me.hp + amount);
      const { height, root } = player.avatar;
      showDamage(
        options.engine,
        player.pos.clone().setY(player.pos.y + height * root.scale.y),
        Math.round(amount),
        "heal",
      );
    },
    heal: (amount) => parts.me.setHp(parts.me.hp + amount),
    sp: (amount) => parts.me.setSp(parts.me.sp + amount),
    useMana: (amount, plain = false) => parts.me.setMp(parts.me.mp - amount, plain),
    rise(hp) {
      const { vitals } = parts;
      if (parts.fall.dead) return;
      vitals.put({ hp: clamp(hp, 1, vitals.maxHp), koGauge: vitals.mko });
      vitals.push();
      parts.objective.reportStatus();
    },
    refund: () => parts.skills.refund(),
  };
}
