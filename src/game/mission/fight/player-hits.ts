// Hears the blows that other players aim at the local one.
import type { Mate } from "../../../combat/bodies";
import { playerHitEvent } from "../../../combat/relay/party";
import { raceCode } from "../../rules/characters/races";
import type { Needs } from "../hero/parts";

const dodgingTrinkets: readonly unknown[] = ["t_mal66", "t_fem66"];

export function hearPlayerHits(
  parts: Needs<"line" | "life" | "phase" | "mates" | "possession" | "form" | "fall" | "intake">,
): void {
  const { line, life, phase, mates, form, fall } = parts;

  /** The attacks that the trinkets let their wearer slip. */
  const slippable = (attacker: Mate, attack: number): boolean => {
    const race = raceCode(attacker.race);
    if (race === "wlf") return attack >= 210 && attack <= 219;
    return race === "bsn" && attack <= 9 && mates.hasStatus(attacker, "berserkerRush");
  };

  line.on(
    playerHitEvent,
    (hit) => {
      if (hit.target !== line.myActor || phase.finished) return;
      fall.lastAttacker = hit.attacker;
      const attacker = mates.byActor.get(hit.attacker) ?? null;
      const slips = attacker && hit.attackId !== null && slippable(attacker, hit.attackId);
      if (slips && dodgingTrinkets.includes(form.worn.trinket) && form.lucky(24)) return;
      if (fall.dead && parts.possession.heardDead(hit.statuses, hit.attacker)) return;
      parts.intake.onAttacked(hit.damage, attacker, { ...hit, push: hit.force });
    },
    life,
  );
}
