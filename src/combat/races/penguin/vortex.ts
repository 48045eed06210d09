// The penguin's whirlwinds: a tornado that the player steers, and a typhoon that chases its target by itself.
import { Vector3 } from "three";
import type { CarryLink, CastContext, EffectCarrier, Foe, SkillFn } from "../../hero-api";
import { hitFxAt, idOf, isHostileTo, luckRoll, pointAhead, sameHeroHere, strike } from "../common";
import { focusMultiplier, isLive, memoryOf, turnDir } from "./casting";
import { tellEvery } from "./mana";
import { passives } from "./passives";

type At = Readonly<Vector3>;

/**
 * The square of 30 m, to be compared with a squared distance.
 */
const leashSq = 900;

/**
 * The body shared by both winds. Its owner calls `advance` once a frame and `end` when done;
 * reaching `life` stops the pulses but does not remove the look or the link.
 */
class Vortex {
  readonly pos: Vector3;
  age = 0;
  ended = false;
  private readonly life: number;
  private readonly dmg: number;
  private readonly wild: boolean;
  private readonly look: EffectCarrier;
  private readonly link: CarryLink;
  private readonly step = new Vector3();

  constructor(
    private readonly c: CastContext,
    private readonly kind: "tornado" | "typhoon",
    focus: (power: number) => number,
    private readonly velocity: Vector3,
    private pulseAt: number,
  ) {
    // Levels above 3 share the third look.
    const name = `${kind}${Math.min(3, c.sLv)}`;
    this.dmg = Math.floor(focus(c.tal(10 * c.sLv)));
    this.life = c.cha(6);
    this.wild = c.has(passives.wildWinds);
    this.look = c.carryFx("pgn", name, pointAhead(c, 1 + c.sLv));
    // The look's own vector, not a copy: moving it moves what is seen.
    this.pos = this.look.pos;
    this.link = c.told(name, this.pos, velocity, { force: 11 - c.sLv, held: kind === "tornado" });
  }

  get spent(): boolean {
    return this.ended || this.age >= this.life;
  }

  /** One frame; gives the damage that it has dealt. The larger it is, the slower it answers to the pull. */
  advance(dt: number, pull: At | null): number {
    const { c, pos, velocity, step, wild } = this;
    if (pull) velocity.addScaledVector(pull, (11 - c.sLv) * dt);
    // Beyond 30 m from the caster a wild wind is drawn back, more strongly the farther it is.
    if (wild && pos.distanceToSquared(c.pos()) > leashSq)
      velocity.addScaledVector(step.subVectors(pos, c.pos()).setY(0), -10 * dt);
    // The drag sets a top speed of half the pull: at level 1 a pull of length 1 adds 10 m/s each
    // second and settles at 5 m/s.
    velocity.divideScalar(1 + 2 * dt).clampLength(0, wild ? 40 : 30);
    c.slide(pos, step.copy(velocity).multiplyScalar(dt));
    this.age += dt;
    if (this.spent || this.age < this.pulseAt) return 0;
    // Added to the planned age, so the beat does not drift.
    this.pulseAt += tellEvery;
    this.link.tell(pos, velocity);
    return this.pulse();
  }

  end(): void {
    this.ended = true;
    this.look.end();
    this.link.end();
  }

  private pulse(): number {
    const { c, pos } = this;
    let total = 0;
    strike(c, c.area(c.sLv, 4, pos), {
      dmg: this.dmg,
      ko: this.kind === "typhoon" ? 1 : 0,
      code: 1,
      force: (foe) => c.away(foe, 0.5, 0, pos),
      sp: 1,
      landed: (foe, dealt) => {
        // `advance` returns this sum at once, so `landed` has to run before `strike` returns.
        total += dealt;
        hitFxAt(c, "tornado", c.center(foe));
        if (this.wild && luckRoll(c, 9)) c.status(foe, "frost", c.sLv, c.debuff(2, foe));
      },
    });
    return total;
  }
}

/** It dies down when it has dealt its share. */
function looseTyphoon(c: CastContext, target: Foe): void {
  const memory = memoryOf(c);
  const focus = focusMultiplier(c);
  const here = sameHeroHere(c);
  // Targets with successive ids send their winds off a third of a circle apart.
  const velocity = turnDir(c.fwd(), 120 * (idOf(target) - 1), 0).multiplyScalar(5);
  // Ends his earlier typhoon before the new one rises, so he has one at a time.
  memory.typhoon?.();
  const vortex = new Vortex(c, "typhoon", focus, velocity, 0.4);
  const pull = new Vector3();
  let budget = Math.floor(focus(c.tal(100 * c.sLv)));
  memory.typhoon = () => vortex.end();
  c.every((dt) => {
    // Stops below 0, not at 0: at level 1 a budget of 200 and blows of 20 allow eleven hits.
    if (vortex.spent || budget < 0 || c.hp <= 0 || !here() || !isLive(target) || !c.there(target)) {
      vortex.end();
      return false;
    }
    pull.subVectors(target.pos, vortex.pos).setY(0).normalize();
    // For its first 0.4 s it drifts freely, then it is pulled to the target.
    budget -= vortex.advance(dt, vortex.age >= 0.4 ? pull : null);
    return true;
  });
}

function steerTornado(c: CastContext): void {
  const vortex = new Vortex(c, "tornado", focusMultiplier(c), new Vector3(), 0);
  void c.fxAt("tornado_ring", vortex.pos);
  c.camLock(() => vortex.pos);
  c.onEnd(() => {
    vortex.end();
    c.camLock(null);
  });
  c.tick((dt) => {
    // Without a key there is no pull, and the drag slows the wind down.
    vortex.advance(dt, c.keyDir());
    c.face(vortex);
    if (vortex.spent) c.endMove();
  });
}

export const tornado: SkillFn = (c) => {
  const { target } = c;
  // The motion of the data ends just as the wind rises.
  c.hold();
  if (c.has(passives.typhoon) && isLive(target) && isHostileTo(c, target)) {
    c.say(`typhoon${c.sLv}`);
    c.at(0.4, () => looseTyphoon(c, target));
    // Frees him while the typhoon goes on by itself; a tornado ends with the move.
    c.at(0.8, () => c.endMove());
  } else {
    c.steady();
    c.at(0.4, () => steerTornado(c));
  }
};
