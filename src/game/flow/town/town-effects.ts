// The visual effects of a town, and the town as special items see it while they play in it.

import { DoubleSide, Object3D, Quaternion, Vector3 } from "three";
import { readItemAction } from "../../../combat/items/item-action";
import type { ItemContext, ItemUser } from "../../../combat/items/item-world";
import { playSpecialItem } from "../../../combat/items/play-special";
import { UseEffectBroadcaster } from "../../../combat/items/use-effects";
import { pageClock, realClock } from "../../../core/clock";
import { config } from "../../../core/config";
import { EffectsManager } from "../../../world/fx/manager";
import { mountFxHooks } from "../../../world/mounts/mounts";
import { PlayerController } from "../../../world/player/controller";
import type { Payload } from "../../../world/remotes/remote-events";
import type { Client, TownRecord } from "../client";
import type { Entry } from "../place-entry";

/** Gives the effects of the town that is being built. Most visits need none, so they are made on first use. */
export function townEffects({ engine }: Client, { scope }: Entry): () => EffectsManager {
  let effects: EffectsManager | null = null;
  return () => {
    if (effects) return effects;
    const made = new EffectsManager(engine, config.assetBase);
    scope.add(() => made.dispose());
    effects = made;
    return made;
  };
}

/** Lets mounts show their effects in whatever place is shown, and shake the player's camera. */
export function hookMountEffects({ state }: Client): void {
  mountFxHooks.get = () => state.mission?.effects ?? state.town?.effects() ?? null;
  mountFxHooks.shake = (amount, point) => PlayerController.current?.camera.shake(amount, point);
}

const nobody = (): readonly never[] => [];
const nothing = (): void => {};

export function townSkillContext({ engine, state }: Client, town: TownRecord, user: ItemUser): ItemContext {
  const gone = (): boolean => state.town !== town;
  return {
    fx(key, name, position, yaw = null) {
      const turned = yaw === null ? null : new Quaternion().setFromAxisAngle(Object3D.DEFAULT_UP, yaw);
      void town.effects().spawn(key, name, position, turned);
    },
    body: (key, name, holder) => town.effects().attach(key, name, holder, { still: true }),
    scene: engine.scene,
    onFrame: (fn) => engine.onUpdate(fn),
    gone,
    later(seconds, fn) {
      realClock.setTimeout(() => {
        if (!gone()) fn();
      }, seconds * 1000);
    },
    now: () => pageClock.now() / 1000,
    mission: false,
    alive: () => true,
    foes: nobody,
    ours: nobody,
    players: nobody,
    hit: nothing,
    status: nothing,
    give: nothing,
    message: nothing,
    ray(origin, direction, far) {
      const from = new Vector3().copy(origin);
      const to = new Vector3().copy(direction).setLength(far).add(from);
      return town.nav.surfaceBetween(from, to, DoubleSide)?.point.clone() ?? null;
    },
    touch: () => null,
    rangeMod: 1,
    stats: {},
    user,
    code: town.id,
  };
}

/** Plays the special item of another player of the town. */
export function hearTownItem(client: Client, actor: number, action: Payload): void {
  const { town } = client.state;
  if (!town || actor === town.remotes.myActor) return;
  const { id, pos, dir, extra } = readItemAction(action);
  playSpecialItem(
    townSkillContext(client, town, { me: false, actor, ally: true }),
    id,
    pos,
    dir,
    false,
    extra,
  );
}

/** Shows the use of items on the players of the town that is being built. */
export function townItemEffects(client: Client, { scope }: Entry): UseEffectBroadcaster {
  const { session, state, game } = client;
  const broadcaster = new UseEffectBroadcaster({
    session,
    effects: () => state.town?.effects() ?? null,
    myActor: () => session.actor,
    onLine: (text) => client.chat?.system(text),
    bodyOf(actor) {
      const { town } = state;
      if (!town || !game.ch || actor !== session.actor) return town?.remotes.byActor.get(actor);
      return { pos: town.player.pos, yaw: town.player.yaw, race: game.ch.race, name: game.ch.name };
    },
  });
  scope.add(broadcaster.dispose);
  return broadcaster;
}
