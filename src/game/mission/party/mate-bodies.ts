// Shows other players in the bodies that they have turned into, and as themselves again.

import type { Mate } from "../../../combat/bodies";
import { loadMonsterCopy, type MonsterCopy } from "../../../combat/monsters/models";
import { type Shape, transformEvent } from "../../../combat/relay/bodies";
import type { PartyLine } from "../../../combat/relay/types";
import type { Scope } from "../../../core/scope";
import { buildHeroFromLook, type HeroModel } from "../../../world/heroes/heroes";
import type { RemotePlayers } from "../../../world/remotes/remotes";
import { disposeObjectTree } from "../../../world/scene/scene";

export interface MateBodiesOptions {
  readonly line: PartyLine;
  readonly life: Scope;
  readonly assets: string;
  readonly remotes: Pick<RemotePlayers, "byActor" | "swapAvatar" | "putOnOwed" | "onChange">;
}

/** A monster's model in the place of a hero's. It wears nothing; his race and skin stay for his portrait. */
export async function loadBodyFor(
  assets: string,
  name: string,
  hero: HeroModel,
): Promise<(HeroModel & MonsterCopy) | null> {
  const copy = await loadMonsterCopy(assets, name);
  const { race, armor, skin } = hero;
  const bare = {
    weapon: null,
    accessory: null,
    trinket: null,
    trinketRoot: null,
    accRoot: null,
    accDefault: null,
  };
  return copy && Object.assign(copy, { race, armor, skin }, bare);
}

const bodyOf = ({ avatar }: Mate): string | null => (avatar && "body" in avatar ? String(avatar.body) : null);

/** Acts with the code of the body that a player wears, once that has loaded; not at all when he wears none. */
export function withBodyOf(mate: Mate, act: (code: string) => void): void {
  const run = (): void => {
    const code = bodyOf(mate);
    if (code) act(code);
  };
  if (mate.changing) void mate.changing.then(run);
  else run();
}

export function hearMateBodies({ line, life, assets, remotes }: MateBodiesOptions): void {
  /** What each asked for last: a model that comes after a newer word is not shown. */
  const wanted = new WeakMap<Mate, Shape>();
  /** By actor: what was told before his own model had loaded. */
  const early = new Map<number, Shape>();

  function load(shape: Exclude<Shape, { kind: "own" }>, hero: HeroModel): Promise<HeroModel | null> {
    if (shape.kind === "body") return loadBodyFor(assets, shape.name, hero);
    return buildHeroFromLook(assets, shape.race, shape.equipment, shape.skin, shape.fashion);
  }

  function show(mate: Mate, model: HeroModel): void {
    mate.motion?.stop();
    mate.motion = null;
    mate.race = model.race;
    remotes.swapAvatar(mate, model);
  }

  async function change(mate: Mate, hero: HeroModel, shape: Shape): Promise<void> {
    wanted.set(mate, shape);
    if (shape.kind === "own") {
      if (mate.hero) show(mate, hero);
      mate.hero = null;
      await remotes.putOnOwed(mate);
      return;
    }
    const model = await load(shape, hero).catch(() => null);
    if (!model) return;
    if (remotes.byActor.get(mate.actor) !== mate || wanted.get(mate) !== shape) {
      disposeObjectTree(model.root);
      return;
    }
    mate.hero ??= mate.avatar;
    show(mate, model);
  }

  function hear(actor: number, shape: Shape): void {
    const mate: Mate | undefined = remotes.byActor.get(actor);
    if (!mate?.avatar) {
      early.set(actor, shape);
      return;
    }
    early.delete(actor);
    // A shape is told again for newcomers.
    if (shape.kind === "body" && shape.name === bodyOf(mate) && !mate.changing) return;
    if (shape.kind === "mimic" && mate.hero && wanted.get(mate)?.kind === "mimic") return;
    const changing = change(mate, mate.hero ?? mate.avatar, shape).then(() => {
      if (mate.changing === changing) mate.changing = null;
    });
    mate.changing = changing;
  }

  line.on(transformEvent, ({ actor, shape }) => actor !== line.myActor && hear(actor, shape), life);
  life.add(
    remotes.onChange(() => {
      for (const [actor, shape] of [...early]) hear(actor, shape);
    }),
  );
}
