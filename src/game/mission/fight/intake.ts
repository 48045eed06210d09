// Everything that hurts the local player passes his guards here, in a fixed order, and takes his hit points.
import { blindMissMarker, type HitKind, hitKinds } from "../../../combat/bodies";
import { receivedStatus } from "../../../combat/monsters/status-tuple";
import { passives as wolf } from "../../../combat/races/wolf/passives";
import type { BlowExtras, StatusTuple } from "../../../combat/relay/hits";
import { reduceByDefence } from "../../../combat/rules/formulas";
import { passiveTier } from "../../../combat/support/helpers";
import { showDamage } from "../../../combat/view/damage-numbers";
import { pageSeconds } from "../../../core/clock";
import { barred } from "../gates";
import type { Needs } from "../hero/parts";
import { maxSp } from "../limits";
import type { Intake, Push, Striker } from "./types";

type Parts = Needs<
  | "options"
  | "objective"
  | "player"
  | "buffs"
  | "hooks"
  | "petAbilities"
  | "possession"
  | "charge"
  | "gates"
  | "form"
  | "book"
  | "vitals"
  | "fall"
  | "controls"
  | "action"
>;

export interface Reactions {
  /** True when a trinket has blocked the hit. */
  trinketGuard(damage: number, attacker: Striker): boolean;
  tryAutoCounter(damage: number, attacker: Striker): void;
}

function idOf(attacker: Striker): number | null {
  if (!attacker || "self" in attacker) return null;
  return "nr" in attacker ? attacker.nr : attacker.actor;
}

export class HeroIntake implements Intake {
  /** Until when each attacker is owed something. */
  private readonly grudges = new Map<number, number>();
  /** When each of them last struck at him. */
  private readonly struck = new Map<number, number>();
  private hurtThisFrame = false;

  constructor(
    private readonly parts: Parts,
    private readonly reactions: Reactions,
  ) {}

  get mayKnock(): boolean {
    return !this.parts.buffs.out.noKo() && !this.parts.petAbilities.noKo();
  }

  onAttacked(
    damage: number,
    attacker: Striker,
    { ko: koGiven = 0, statuses: given = [], push = null, kind = hitKinds.blow }: BlowExtras = {},
  ): void {
    const { fall, form, buffs, hooks, gates, charge } = this.parts;
    if (fall.dead) return;
    const id = idOf(attacker);
    if (id !== null) this.struck.set(id, pageSeconds());
    if (damage === blindMissMarker) {
      this.show("MISS");
      return;
    }
    const statuses = this.received(given);
    const afflict = (): void => {
      if (statuses.length > 0) buffs.afflict(statuses, idOf(attacker));
    };
    const graze = (): void => {
      this.applyForce(push);
      afflict();
    };
    if (damage <= 0 && (statuses.length > 0 || push || kind !== hitKinds.blow)) {
      graze();
      return;
    }
    if (form.character.god) {
      graze();
      this.show("IMMUNE");
      return;
    }

    const idle = !gates.any(barred.idle);
    const guarded = !form.body && kind !== hitKinds.effect;
    const dodged = !form.body && damage > 0 && this.dodge(attacker, kind);
    if (dodged) {
      this.show(dodged);
      return;
    }
    let ko = koGiven > 0 && kind !== hitKinds.effect && this.shrugsOff() ? 0 : koGiven;
    const { def, lck } = form.stats();
    let dealt = kind === hitKinds.blow ? reduceByDefence(damage, def, lck) : damage;
    this.resent(attacker, dealt + 10 * ko);

    const answer = guarded ? hooks.intake({ dmg: dealt, ko, from: attacker }) : null;
    if (answer?.word) {
      this.show(answer.word);
      afflict();
      return;
    }
    if (answer) ({ dmg: dealt, ko } = answer);
    if (guarded && this.reactions.trinketGuard(dealt, attacker)) {
      graze();
      return;
    }

    this.applyForce(push);
    const unshielded = kind === hitKinds.effect ? dealt : charge.shieldDamage(dealt, attacker);
    const taken = this.petGuard(buffs.incoming(unshielded, attacker, { kind }));
    const { koStays, reversed } = buffs.lastIncoming();
    if (guarded && dealt > 0) hooks.taken({ dmg: taken, from: attacker, reversed });
    afflict();
    if (taken > 0) {
      if (this.suffer(taken, ko, kind) && idle && !fall.dead && !fall.down)
        this.reactions.tryAutoCounter(taken, attacker);
      return;
    }
    if (koStays) this.knock(ko);
    if (!reversed) this.show("MISS");
  }

  /** What is left of a hit after all guards. False when it has cost no hit points. */
  private suffer(damage: number, ko: number, kind: HitKind): boolean {
    const { buffs, form, vitals } = this.parts;
    if (kind === hitKinds.effect) {
      const armoured = form.race === "mnk" && (buffs.find("fireAvatar") || buffs.find("earthForm"));
      if (!armoured) this.knock(ko);
      this.takeDamage(damage, true);
      return true;
    }
    const taken = buffs.find("tent") ? vitals.maxHp : damage;
    const larva = buffs.find("nemesisLarva");
    if (larva) {
      const seconds = Math.ceil((3 * taken) / 10);
      if (larva.until - pageSeconds() <= seconds) buffs.unbuff(larva.name);
      else larva.until -= seconds;
      return false;
    }
    this.knock(ko);
    this.takeDamage(taken);
    return true;
  }

  private received(statuses: readonly StatusTuple[]) {
    const { form, buffs } = this.parts;
    const levels = { get: (name: string) => buffs.list().find((status) => status.name === name)?.lv };
    return statuses.map((status) => receivedStatus(status, { cha: form.stats().cha, levels }));
  }

  private dodge(from: Striker, kind: HitKind): string | null | undefined {
    const { hooks, form, action } = this.parts;
    if (kind === hitKinds.blow) return hooks.dodge(from);
    return kind === hitKinds.effect && form.race === "pnd" && action.command === "rollAround"
      ? "IMMUNE"
      : null;
  }

  private shrugsOff(): boolean {
    const { form, book } = this.parts;
    const level = form.race === "wlf" ? passiveTier(book, wolf.steadyStance) : 0;
    return level > 0 && form.lucky(20 * level);
  }

  private resent(attacker: Striker, amount: number): void {
    const id = idOf(attacker);
    if (id === null || amount <= 0) return;
    const now = pageSeconds();
    const until = this.grudges.get(id) ?? 0;
    this.grudges.set(id, (until > now ? until : Math.ceil(now)) + amount);
    this.parts.possession.hurt(id, amount);
  }

  struckAt(attacker: number): number {
    return this.struck.get(attacker) ?? Number.NEGATIVE_INFINITY;
  }

  spendGrudge(): number {
    const now = pageSeconds();
    let owed = 0;
    for (const until of this.grudges.values())
      if (until > Math.ceil(now)) owed += Math.ceil((until - now) / 10);
    this.grudges.clear();
    return owed;
  }

  petGuard(damage: number): number {
    return this.parts.petAbilities.guard(damage);
  }

  applyForce(force: Push): void {
    const { charge, buffs, player } = this.parts;
    if (!force || charge.shielding || buffs.out.noForce()) return;
    if (buffs.out.flatForce()) player.force.y += force.y;
    else player.force.add(force);
  }

  private knock(amount: number): void {
    if (amount > 0 && this.mayKnock) this.dropKoGauge(amount);
  }

  dropKoGauge(amount: number): void {
    const { fall, form, vitals } = this.parts;
    if (fall.dead || fall.down || form.character.god) return;
    vitals.put({ koGauge: Math.max(0, vitals.koGauge - amount) });
    if (vitals.koGauge <= 0) fall.knockDown();
  }

  takeDamage(amount: number, effect = false): void {
    const { fall, form, vitals, options, player, hooks, objective } = this.parts;
    if (fall.dead || !(amount > 0) || form.character.god) return;
    showDamage(options.engine, player.pos, amount, "hurt");
    const share = amount / vitals.maxHp;
    options.rumble(0.25 + share, 0.15 + 0.6 * share, 140);
    const sp = this.hurtThisFrame ? vitals.sp : Math.min(maxSp, vitals.sp + 1);
    this.hurtThisFrame = true;
    hooks.hurt();
    vitals.put({ hp: Math.max(0, vitals.hp - amount), sp });
    if (vitals.hp > 0 && !effect) hooks.damaged(amount);
    if (vitals.hp <= 0) this.runOut();
    objective.reportStatus();
  }

  /** No hit points are left: a body, a possession or a spare life may still save him. */
  private runOut(): void {
    const { form, vitals, controls, possession, petAbilities, buffs, hooks, fall } = this.parts;
    const ofBody = form.body?.spent();
    if (ofBody === "holds") {
      vitals.put({ hp: 1 });
      controls.hold("body", true);
    }
    if (ofBody === "holds" || ofBody === "left") return;
    vitals.put({ hp: 0 });
    if (possession.falling()) return;
    const life = buffs.autoLife() || petAbilities.revive() || hooks.dying();
    if (life > 0) vitals.put({ hp: Math.min(vitals.maxHp, life) });
    else fall.die();
  }

  /** Only the first damage of a frame earns a skill point. */
  newFrame(): void {
    this.hurtThisFrame = false;
  }

  private show(word: string): void {
    showDamage(this.parts.options.engine, this.parts.player.pos, word);
  }
}
