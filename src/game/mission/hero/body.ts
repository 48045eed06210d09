// Puts the player into another body for a while, and takes him out again.

import { actionText } from "../../../combat/relay/action-text";
import { transformEvent } from "../../../combat/relay/bodies";
import { yawTurn } from "../../../combat/space/directions";
import { startTransformBody, type TransformBodyHandle } from "../../../combat/transform/controller";
import { transformBodyKey } from "../../../combat/transform/table";
import type { TransformBodyHost } from "../../../combat/transform/types";
import { pageSeconds } from "../../../core/clock";
import type { Lifetime } from "../../../world/engine/lifetime";
import type { HeroModel } from "../../../world/heroes/heroes";
import { disposeObjectTree } from "../../../world/scene/scene";
import { soundDirector } from "../../../world/sound/sound-director";
import { eachStat, type Stats } from "../../rules/characters/characters";
import { loadBodyFor } from "../party/mate-bodies";
import type { SavedBody } from "../types";
import { hearBodyInput } from "./body-input";
import type { Needs } from "./parts";
import type { Pools, WornBody } from "./types";

type Parts = Needs<
  | "options"
  | "life"
  | "phase"
  | "line"
  | "objective"
  | "effects"
  | "player"
  | "ride"
  | "buffs"
  | "form"
  | "action"
  | "controls"
  | "vitals"
  | "fall"
  | "possession"
>;

export interface BodyOptions {
  readonly stats?: Partial<Stats>;
  /** Of a King Kaiser, who takes his time to leave. */
  readonly kaiserLv?: number;
  readonly hpMul?: number;
}

type OwnPools = Omit<Pools, "koGauge">;

/** The hero under a body. */
export interface Covered {
  readonly avatar: HeroModel;
  readonly pools: Readonly<OwnPools>;
}

interface Worn {
  readonly type: string;
  /** What comes back at its end. */
  readonly covers: Covered;
  /** Its end brings the hero back. */
  readonly life: Lifetime;
  readonly skills: TransformBodyHandle | null;
  readonly kaiser: boolean;
  leaving: boolean;
}

/** So many seconds and more mean for ever. */
const endless = 9999;
const usualRun = 6.5;
const usualMsp = 100;
const kaiserExit = 2;
/** Seconds in which a script that begins again gives a body back. */
const givenBackWithin = 30;

export class HeroBody {
  private worn: Worn | null = null;
  private asked = 0;
  /** A body of before a reload, with its share of health. */
  private before: SavedBody | null = null;

  constructor(
    private readonly parts: Parts,
    private readonly hostOf: (life: Lifetime, kaiserLv: number) => TransformBodyHost,
  ) {
    parts.action.onCancel((reason) => reason === "switch" && this.endBody());
  }

  /** The moves of the body that is worn. */
  get skills(): TransformBodyHandle | null {
    return this.worn?.skills ?? null;
  }

  get covered(): Covered | null {
    return this.worn?.covers ?? null;
  }

  /** For a saved run: scripts put their bodies on again, and not healed by that. */
  save(): SavedBody | null {
    const { hp, maxHp } = this.parts.vitals;
    // Nobody gives him his King Kaiser back, and the next one is a new one.
    if (!this.worn || this.worn.kaiser) return null;
    return { type: this.worn.type, share: hp / Math.max(1, maxHp) };
  }

  restore(before: SavedBody | null): void {
    this.before = before;
    this.parts.life.later(givenBackWithin, () => {
      this.before = null;
    });
  }

  /** True when the body is on. */
  async transformBody(type: string, seconds: number, how: BodyOptions = {}): Promise<boolean> {
    const { options, phase, fall, player, vitals, buffs, form, objective, ride, controls } = this.parts;
    const turn = ++this.asked;
    const model = await loadBodyFor(options.assets, type, player.avatar);
    const isWanted = model && turn === this.asked && !phase.ended && !this.parts.life.disposed;
    // Else the end of the mimicry would take the body off, and the end of the body would show the wrong hero.
    if (isWanted) this.parts.possession.endMimicry();
    if (!isWanted || fall.dead) {
      disposeObjectTree(model?.root);
      return false;
    }
    this.endBody();
    if (ride.spec) options.dismount();
    const hero = player.avatar;
    const { hp, maxHp, sp, mp, maxMp } = vitals;
    const covers = { avatar: hero, pools: { hp, maxHp, sp, mp, maxMp } };
    const life = this.parts.life.child();
    life.add(() => {
      this.worn = null;
      // When the run ends nobody is left to come back.
      if (this.parts.life.disposed) return disposeObjectTree(hero.root);
      hero.root.visible = model.root.visible;
      player.stopSkill();
      player.setAvatar(hero);
      player.setDrive(null);
      form.wear(null);
      controls.hold("body", false);
      vitals.put({ ...covers.pools, koGauge: vitals.maxKo });
      hero.play(fall.down ? "ko" : "root", { loop: !fall.down, fade: 0 });
      this.tell();
      objective.reportStatus();
    });

    const before = buffs.stats();
    const stats = eachStat((key) => how.stats?.[key] ?? model.stats?.[key] ?? before[key]);
    player.stopSkill();
    model.root.visible = hero.root.visible;
    player.setAvatar(model);
    const skills = startTransformBody(type, this.hostOf(life, how.kaiserLv ?? 0));
    const worn: Worn = { type, covers, life, skills, kaiser: how.kaiserLv !== undefined, leaving: false };
    this.worn = worn;
    const mko = skills?.own.ko ?? model.stats?.mko ?? vitals.maxKo;
    form.wear({
      type,
      soundKey: transformBodyKey(type),
      stats,
      mko,
      msp: skills?.own.msp ?? usualMsp,
      attack: () => skills?.attack(),
      spent: () => this.spent(worn),
    });
    if (skills) {
      const { own } = skills;
      vitals.put({ sp: own.sp, mp: own.mp, maxMp: own.mp });
      options.chat.system(skills.help());
      hearBodyInput(skills, options);
    }
    player.setDrive(null, skills?.swimmer ? 0 : (model.stats?.runSpeed ?? usualRun));
    const bodyHp = Math.ceil((model.stats?.mhp ?? maxHp) * (how.hpMul ?? 1));
    const share = this.before?.type === type ? this.before.share : 1;
    this.before = null;
    vitals.put({ hp: Math.max(1, Math.round(bodyHp * share)), maxHp: bodyHp, koGauge: mko });
    if (seconds > 0 && seconds < endless) this.endAt(worn, pageSeconds() + seconds);
    this.tell();
    objective.reportStatus();
    return true;
  }

  /** By the run's clock, which stands still while the line is lost. */
  private endAt(worn: Worn, time: number): void {
    worn.life.every(() => {
      if (pageSeconds() < time) return true;
      if (worn.kaiser) this.leaveKaiser(worn, false);
      else this.endBody();
      return false;
    });
  }

  endBody(): void {
    this.worn?.life.dispose();
  }

  /** Somebody has come who has not heard of it. */
  tellAgain(): void {
    if (this.worn) this.tell();
  }

  private tell(): void {
    this.parts.line.send(
      transformEvent,
      this.worn ? { kind: "body", name: this.worn.type } : { kind: "own" },
    );
  }

  private spent(worn: Worn): ReturnType<WornBody["spent"]> {
    if (worn.skills?.dies()) return "holds";
    if (worn.kaiser) this.leaveKaiser(worn, true);
    else this.endBody();
    return worn.kaiser ? "left" : "ended";
  }

  private leaveKaiser(worn: Worn, dead: boolean): void {
    if (worn.leaving) return;
    const { player, action, effects } = this.parts;
    const [move, clip] = dead ? ["dead", "ko"] : ["unsummon", "root"];
    worn.leaving = true;
    worn.skills?.dispose();
    player.stopSkill();
    player.playSkill({ dur: kaiserExit, clips: [[0, clip, 0.2, 1, 1]] });
    soundDirector.hero("body:KingKaiser", move, { obj: player.avatar.root, local: true });
    action.send(actionText.body(move), clip, 0);
    void effects.spawn("mon:KingKaiser", "kaiser_box", player.pos, yawTurn(player.yaw));
    action.send(actionText.body("kaiser_box"), null, 1, [player.pos]);
    worn.life.later(kaiserExit, () => this.endBody());
  }
}
