// Shows what another player has done, as he saw it himself. Nothing is decided here: his hits come by themselves.

import { Quaternion, Vector3 } from "three";
import type { Mate } from "../../../combat/bodies";
import type { PeerAction } from "../../../combat/charge/types";
import type { RemoteCaster, RemoteServices } from "../../../combat/hero-api";
import { RemoteSkillHandlers } from "../../../combat/races/registry";
import { type ActionCommand, readActionText } from "../../../combat/relay/action-text";
import { type ActionHeard, actionEvent } from "../../../combat/relay/party";
import { upAxis } from "../../../combat/space/directions";
import type { Lifetime } from "../../../world/engine/lifetime";
import { setEffectLife, withEffect } from "../../../world/fx/end-effect";
import type { HeroModel } from "../../../world/heroes/heroes";
import { contentAnglesToQuat } from "../../../world/space";
import { raceCode } from "../../rules/characters/races";
import type { Needs } from "../hero/parts";
import { grandMarkLife } from "../skills/marks";
import { keyFor, mateThingLife } from "../things/common";
import { CastReplay, type CastReplayParts } from "./replay-cast";

type Parts = CastReplayParts &
  Needs<
    | "replayBody"
    | "line"
    | "mates"
    | "stages"
    | "form"
    | "player"
    | "target"
    | "monsters"
    | "buffs"
    | "things"
    | "charge"
    | "mountActions"
  >;

/** One action with all that is known of its sender. */
export interface Replayed extends ActionHeard, Pick<PeerAction, "perform"> {
  readonly mate: Mate;
  readonly avatar: HeroModel;
  readonly race: string;
  readonly who: RemoteCaster;
}

const ahead: Readonly<Vector3> = new Vector3(0, 0, 1);

export class ActionReplay {
  private readonly casts: CastReplay;
  /** By actor: ends the mark that a wolf has left. */
  private readonly grandMarks = new Map<number, { readonly life: Lifetime }>();

  constructor(private readonly parts: Parts) {
    this.casts = new CastReplay(parts);
    parts.line.on(actionEvent, (told) => this.onRemoteAction(told), parts.life);
  }

  private onRemoteAction(told: ActionHeard): void {
    const { line, mates, charge, mountActions, effects } = this.parts;
    const mate = told.actor === line.myActor ? undefined : mates.byActor.get(told.actor);
    const avatar = mate?.avatar;
    if (!mate || !avatar) return;
    if (told.yaw !== null) mate.yaw = avatar.root.rotation.y = told.yaw;
    const race = raceCode(mate.race);
    const who = this.casts.casterOf(mate, told);
    const replayed: Replayed = {
      ...told,
      mate,
      avatar,
      race,
      who,
      perform: (timeline) => this.casts.perform(replayed, timeline),
    };
    const { action, points } = told;

    if (action.startsWith("ride:")) {
      mountActions.onAction(replayed);
      return;
    }
    if (RemoteSkillHandlers.get(race)?.(mate, told, points, this.services(replayed))) return;
    const command = readActionText(action);
    if (command) {
      this.obey(command, replayed);
      return;
    }
    if (charge.remote(replayed) || this.byName(replayed)) return;
    if (told.phase === 1) void effects.hit(race, action, who, points, { lv: told.level });
    else this.casts.play(replayed);
  }

  private services({ actor, who }: Replayed): RemoteServices {
    const { effects, stages, monsters, line, player, mates, buffs } = this.parts;
    const { life, nav } = stages.current;
    return {
      who,
      effects,
      life,
      nav,
      bodyOf: (id) =>
        monsters?.byActor.get(id) ??
        (id === line.myActor ? player.avatar : (mates.byActor.get(id)?.avatar ?? null)),
      ghost: (id) => buffs.summons.ghostOf(actor, id),
      noteSkinShift: (mate) => mates.noteSkinShift(mate),
    };
  }

  private obey(command: ActionCommand, replayed: Replayed): void {
    const { effects, things } = this.parts;
    const { mate, avatar, race, points, who } = replayed;
    switch (command.kind) {
      case "body":
        this.parts.replayBody(replayed, command.type);
        return;
      case "support":
        for (const point of points) void effects.spawn(command.race, command.fx, point, null, who);
        return;
      case "fx":
        this.showFx(command, replayed);
        return;
      case "fxTurned":
        for (const point of points) void effects.spawn(race, command.fx, point, avatar.root.quaternion, who);
        return;
      case "fxDirected":
        for (const [i, from] of points.entries()) {
          const direction = i % 2 === 0 && points[i + 1]?.clone().sub(from).normalize();
          if (direction)
            void effects.spawn(
              race,
              command.fx,
              from,
              new Quaternion().setFromUnitVectors(ahead, direction),
              who,
            );
        }
        return;
      case "pose":
        if (command.loop) mate.motion?.stop();
        // A fallen player stays down, though his last skill tells that it has ended.
        if (!mate.ko) avatar.play(command.clip, { loop: command.loop, fade: 0.05 });
        return;
      default:
        things.replay(mate, race, command, points, who);
    }
  }

  private showFx({ fx, rotation, life }: Extract<ActionCommand, { kind: "fx" }>, replayed: Replayed): void {
    const { race, avatar, points, who } = replayed;
    let facing = rotation === "f" ? avatar.root.quaternion : null;
    if (typeof rotation === "number")
      facing = new Quaternion().setFromAxisAngle(upAxis, (rotation * Math.PI) / 180);
    for (const point of points) {
      const effect = this.parts.effects.spawn(race, fx, point, facing, who);
      if (rotation && typeof rotation === "object")
        withEffect(effect, ({ root }) => contentAnglesToQuat(...rotation, root.quaternion));
      if (life !== null) setEffectLife(effect, life);
    }
  }

  /** The names that mean more than their effects. True when nothing more is to be shown. */
  private byName({ action, race, phase, points, mate, actor }: Replayed): boolean {
    const { things, target } = this.parts;
    if (action === "nukeGone") {
      for (const point of points) things.nukes.removeRemoteNear(point);
      return true;
    }
    const name = `${race} ${action}`;
    if (name === "rab mall_close") this.parts.longRuns.closeRemoteStall(actor);
    else if (name === "wlf grandMark") this.markGrand(mate, points[0]);
    else {
      if (name === "wlf grandCross" && phase === 0) this.markGrand(mate);
      if (name === "bat switch" && phase === 0 && target.current === mate) target.setTarget(null);
      return false;
    }
    return true;
  }

  /** Without a point the old mark only ends. */
  private markGrand(mate: Mate, point?: Vector3): void {
    this.grandMarks.get(mate.actor)?.life.dispose();
    if (!point) return;
    // Its owner loses it with time and with the stage, and tells nobody.
    const life = mateThingLife(this.parts, mate, this.parts.effects.spawn("wlf", "grandCross_mark", point));
    life.later(grandMarkLife, () => life.dispose());
    keyFor(this.grandMarks, mate.actor, { life });
  }
}
