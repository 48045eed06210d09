// Nests, which answer blows with a brood, and the seed that bursts when its time is up.
import { MathUtils } from "three";
import { random, randomInt } from "../../../../core/random";
import { hitKinds } from "../../../bodies";
import type { StructureAction } from "../../../relay/monsters";
import { forward } from "../../../space/directions";
import type { MonsterRecord } from "../../record";
import { ruin, Structure } from "../structure";

const broodTeam = 6;

/** What it had lost before the present blow. */
const lostBefore = ({ hp, maxHp, lastDamage }: MonsterRecord): number => Math.max(0, maxHp - hp - lastDamage);

export class StingNest extends Structure {
  /** Null on a page that hasn't counted the blows so far. */
  private brood: boolean | null = null;

  override tick(): void {
    if (!this.world.master) this.brood = null;
  }

  override hurt(): void {
    this.brood ??= lostBefore(this.m) > 0;
    if (!this.ready("nAttack")) return;
    this.begin("gotHit");
    this.to("nAttack", 0.6);
    if (!this.brood) {
      this.brood = true;
      this.create("StingBug_g", broodTeam, this.local(0, 0, 5), forward(0));
      this.create("StingBug_g", broodTeam, this.local(2, 0, -3.5), forward(0));
      this.create("StingBug_r", broodTeam, this.local(-2, 0, -3.5), forward(0));
    }
    this.clip("hit", true);
  }

  override dead(): number {
    this.clip("dead", true);
    return 10;
  }
}

const hitPointsPerWave = 200;

export class StingDune extends Structure {
  /** Null on a page that hasn't counted the blows so far. */
  private waves: number | null = null;

  override tick(): void {
    if (!this.world.master) this.waves = null;
  }

  override hurt(): void {
    // Waves go by the model's own hit points, however these have been scaled.
    const { hp, maxHp, baseHp, pos } = this.m;
    const scale = baseHp > 0 && maxHp > 0 ? baseHp / maxHp : 1;
    this.waves ??= Math.ceil((lostBefore(this.m) * scale) / hitPointsPerWave);
    if (!this.ready("nAttack")) return;
    this.begin("gotHit");
    this.to("nAttack", 3);
    this.clip("getHit", true);
    if (hitPointsPerWave * this.waves >= (maxHp - hp) * scale) return;
    this.waves += 1;
    if (Math.floor(random() * 100) < 20 + 0.03 * hp * scale) {
      for (const spot of [this.local(0, 0, 7.5), this.local(2.5, 0, -5), this.local(-2.5, 0, -5)])
        this.create("StingBug2_y", broodTeam, spot, this.fwd);
    } else {
      const facing = forward(MathUtils.degToRad(randomInt(0, 359)));
      this.create("StingQueen", broodTeam, pos.clone().addScaledVector(facing, -5), facing);
    }
  }

  override dead() {
    this.clip("destroy", true);
    this.fx("@deadEffect", this.m.pos, this.rotation);
    return ruin;
  }
}

export class GenesisSeed extends Structure {
  /** Seconds until it bursts. */
  timer = 30 + randomInt(0, 6);
  private exploding = false;

  override awake(): void {
    this.begin("create");
    this.to("nAttack", 6);
    this.clip("create", true);
    this.fx("@create_ring", this.m.pos, this.rotation);
    this.shake(0.3);
    this.standByAfter(0.5, () => this.clip("root"));
    this.host.label(this);
  }

  override tick(dt: number): void {
    if (this.state === "standby") this.timer = Math.max(0, this.timer - dt);
    if (this.timer > 0 || this.exploding || !this.world.master) return;
    this.explode(true);
    this.send(1);
  }

  override counts() {
    return { timer: Math.round(this.timer) };
  }

  override recount({ timer = this.timer }: Readonly<Record<string, number>>): void {
    this.timer = timer;
  }

  override act({ code }: StructureAction): void {
    if (code === 1 && !this.exploding) this.explode(false);
  }

  private explode(damage: boolean): void {
    const { m, world } = this;
    this.exploding = true;
    this.begin("explode");
    this.after(0.5, () => {
      this.fx("@explode_ring", m.pos, this.rotation);
      const strength = m.maxHp > 0 ? m.hp / m.maxHp : 1;
      for (const victim of damage ? this.host.characters.area(m, m.pos, 60, 12) : []) {
        const amount = 999 * (1 - 0.01 * m.pos.distanceTo(victim.pos)) * strength;
        this.blow(victim, Math.floor(amount), 1, { kind: hitKinds.effect, move: "explode" });
      }
      this.shake(0.3);
      world.structures.drop(m);
      world.brains.vanish(m);
    });
  }

  override dead(): number {
    this.clip("destroy", true);
    this.after(2, () => this.fx("@destroy_ring", this.m.pos), true);
    return 2;
  }
}
