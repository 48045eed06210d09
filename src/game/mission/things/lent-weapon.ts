// A weapon that leaves its owner's body for a while, and hangs on an effect somewhere else.
import type { Object3D } from "three";
import type { Mate } from "../../../combat/bodies";
import type { Angles, EffectApi, LentWeapon, RemoteCaster } from "../../../combat/hero-api";
import { actionText } from "../../../combat/relay/action-text";
import type { Lifetime } from "../../../world/engine/lifetime";
import { type ComingEffect, turnEffect, withEffect } from "../../../world/fx/end-effect";
import { isBone } from "../../../world/scene/node-kinds";
import type { ApiNeeds } from "../api/parts";
import { type At, type Command, isPresent, keyFor, tell, thingLife } from "./common";

type Parts = ApiNeeds<"stages" | "phase" | "effects" | "player" | "form" | "action" | "marks" | "mates">;

const mountName = "mount_Summon";

function hang(pieces: readonly Object3D[], holder: Object3D): void {
  for (const piece of pieces) {
    holder.add(piece);
    piece.position.set(0, 0, 0);
    piece.quaternion.identity();
  }
}

export class LentWeapons {
  private readonly remote = new Map<number, { readonly life: Lifetime }>();

  constructor(private readonly parts: Parts) {}

  lend: EffectApi["weaponTo"] = (name, pos, euler) => {
    const { parts } = this;
    const { mem } = parts.marks;
    mem.lent?.back();
    const effect = parts.effects.spawn(parts.form.race, name, pos, null, parts.action.caster);
    const life = this.lendWeapon(parts.player.avatar.root, effect, euler);
    const lent: LentWeapon = {
      back() {
        if (life.disposed) return;
        life.dispose();
        tell(parts, actionText.weapon());
      },
    };
    mem.lent = lent;
    life.add(() => {
      mem.lent = null;
    });
    tell(parts, actionText.weapon(name, euler), [pos]);
    return lent;
  };

  replay(
    mate: Mate,
    race: string,
    { fx, rotation }: Command<"weapon">,
    at: At | undefined,
    who: RemoteCaster,
  ): void {
    this.remote.get(mate.actor)?.life.dispose();
    if (!fx || !at || !mate.avatar) return;
    const life = this.lendWeapon(
      mate.avatar.root,
      this.parts.effects.spawn(race, fx, at, null, who),
      rotation,
    );
    keyFor(this.remote, mate.actor, { life });
    life.every(() => isPresent(this.parts, mate) || life.dispose());
  }

  /** The weapon is back when the life ends, or the mission, in which a skill's own steps stop. */
  private lendWeapon(body: Object3D, effect: ComingEffect, angles: Angles): Lifetime {
    const life = thingLife(this.parts, effect);
    life.every(() => (this.parts.phase.ended ? life.dispose() : true));
    const mount = body.getObjectByName(mountName);
    const pieces = mount?.children.filter((child) => !isBone(child)) ?? [];
    turnEffect(effect, angles);
    withEffect(effect, ({ root }) => {
      const holders: Object3D[] = [];
      root.traverse((node) => {
        if (node.name.startsWith(mountName)) holders.push(node);
      });
      if (holders[0] && !life.disposed) hang(pieces, holders[0]);
    });
    life.add(() => {
      if (mount) hang(pieces, mount);
      for (const piece of pieces) piece.scale.setScalar(1);
    });
    return life;
  }
}
