// The player takes another player's look, stats and skills for a while, and keeps his own share of health.
import { type Shape, transformEvent } from "../../../combat/relay/bodies";
import type { PlayerLook } from "../../../combat/relay/hands";
import { makeStatus } from "../../../combat/rules/status-record";
import { buildHeroFromLook, type HeroModel } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import { shownFashion } from "../../rules/items/looks";
import type { Needs } from "./parts";
import type { Identity, Pools } from "./types";

// biome-ignore format: a list
type Parts = Needs<
  | "options" | "life" | "data" | "phase" | "line" | "objective" | "effects" | "player" | "ride" | "buffs" | "form" | "book"
  | "action" | "controls" | "vitals" | "fall"
>;

interface OwnSelf {
  readonly avatar: HeroModel;
  readonly identity: Identity;
  /** What the party sees in his place. */
  readonly disguise: Shape;
  readonly pools: Readonly<Omit<Pools, "hp">>;
}

/** The highest skills can't be copied. */
const firstHiddenSkill = 400;

export class HeroMimicry {
  private own: OwnSelf | null = null;

  constructor(private readonly parts: Parts) {
    parts.life.add(() => disposeObjectTree(this.own?.avatar.root));
  }

  private get isHimself(): boolean {
    const { fall, form } = this.parts;
    return !fall.dead && !form.body && !this.own;
  }

  /** What a mimic gets of him. */
  myLook(): PlayerLook | null {
    const { form, book, vitals } = this.parts;
    const { character } = form;
    if (!this.isHimself) return null;
    return {
      race: form.race,
      eq: character.equipment,
      skin: character.skin || 100,
      fa: shownFashion(character),
      st: { ...form.baseStats },
      sk: [...book.learned].filter((id) => id < firstHiddenSkill),
      mhp: vitals.maxHp,
      mp: Math.round(vitals.mp),
      mmp: vitals.maxMp,
      sp: Math.round(vitals.sp),
      ko: Math.round(vitals.koGauge),
    };
  }

  /** True when he has become the other. `wanted` is asked once the model has loaded. */
  async mimicHero(look: PlayerLook, seconds: number, wanted: () => boolean): Promise<boolean> {
    const { options, data, phase, effects, player, ride, form, book, vitals, buffs, action } = this.parts;
    const { race, eq: equipment, skin, fa: fashion, mhp, mmp } = look;
    const model = await buildHeroFromLook(options.assets, race, equipment, skin, fashion).catch(() => null);
    if (!model || phase.ended || !this.isHimself || !wanted()) {
      disposeObjectTree(model?.root);
      return false;
    }
    const { hp, maxHp, mp, maxMp, sp, koGauge } = vitals;
    const identity = { race: form.race, skills: form.skills, rows: form.rows, baseStats: form.baseStats };
    const disguise = { kind: "mimic", race, skin, equipment, fashion } as const;
    this.own = { avatar: player.avatar, identity, disguise, pools: { maxHp, mp, maxMp, sp, koGauge } };
    action.cancel("switch");
    if (ride.spec) options.dismount();
    const skills = options.altar.skillsOf(race);
    this.wear(model, {
      race,
      skills,
      rows: data.formulasOf(race),
      baseStats: { ...look.st },
      borrowed: true,
    });
    void effects.load(race);
    book.relearn(look.sk);
    vitals.put({
      hp: Math.max(1, Math.ceil((mhp * hp) / Math.max(1, maxHp))),
      maxHp: mhp,
      mp: Math.min(mmp, look.mp),
      maxMp: mmp,
      sp: look.sp,
      koGauge: look.ko,
    });
    buffs.buffSelf(makeStatus("mimic", 1, seconds));
    this.tell();
    this.showChange();
    return true;
  }

  /** What he would have as himself. */
  ownPools(): Pools | null {
    const { vitals } = this.parts;
    if (!this.own) return null;
    const { pools } = this.own;
    return { ...pools, hp: Math.floor((pools.maxHp * vitals.hp) / Math.max(1, vitals.maxHp)) };
  }

  /** Tells the party of a running mimicry. */
  tell(): void {
    if (this.own) this.parts.line.send(transformEvent, this.own.disguise);
  }

  /** With `fell` he comes back without hit points, and the caller lets him die. */
  mimicBack(fell = false): void {
    const { line, book, vitals, buffs, action, fall } = this.parts;
    const { own } = this;
    const pools = this.ownPools();
    if (!own || !pools) return;
    this.own = null;
    action.cancel("switch");
    this.wear(own.avatar, own.identity);
    book.relearn();
    vitals.put({ ...pools, hp: fell || fall.dead ? 0 : Math.max(1, pools.hp) });
    // He may have changed his gear meanwhile.
    vitals.restat();
    buffs.unbuff("mimic");
    line.send(transformEvent, { kind: "own" });
    this.showChange();
  }

  private wear(model: HeroModel, identity: Identity): void {
    const { player, form, fall, controls } = this.parts;
    const lies = fall.dead || fall.down;
    model.root.visible = player.avatar.root.visible;
    player.setAvatar(model);
    form.become(identity);
    if (!lies) controls.busyUntil(0);
    model.play(lies ? "ko" : "root", { loop: !lies, fade: 0 });
  }

  private showChange(): void {
    const { options, objective, controls } = this.parts;
    controls.weigh();
    objective.reportStatus();
    options.onSlots();
  }
}
