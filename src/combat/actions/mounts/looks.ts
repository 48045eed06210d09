// The effects of one kind of mount, under the names and with the measures that the index of effects gives for it.
import type { Quaternion, Vector3 } from "three";
import { keepLoading } from "../../../core/assets/load-retry";
import { listOr, numberOr, numbersOr, ownValue, recordOr, textOr } from "../../../core/read";
import { loadEffectIndex } from "../../../world/fx/files";
import type { EffectNodeSpec, EffectOwner, LiveEffect } from "../../../world/fx/types";
import type { MountContext } from "./types";

export interface TouchBox {
  readonly size: readonly number[];
  readonly offset: readonly number[];
}

const usualBox: TouchBox = { size: [0.6, 1, 0.6], offset: [0, 0.5, 0] };
const usuallyFalling = ["nAttack_fire"];

function potionTypeIn(node: EffectNodeSpec | undefined): number | null {
  const component = node?.c?.["CaravanMupo_potion"];
  if (component) return numberOr(recordOr(component)["potionType"]);
  return node?.k?.map(potionTypeIn).find((type) => type !== null) ?? null;
}

export class MountLooks {
  private entry: Readonly<Record<string, unknown>> = {};

  constructor(
    private readonly effects: MountContext["effects"],
    readonly key: string,
  ) {
    keepLoading(
      () => loadEffectIndex(effects.assets),
      () => effects.disposed,
    ).then(
      ({ index }) => {
        this.entry = recordOr(ownValue(index, key));
      },
      () => {},
    );
  }

  /** The effect that a field stands for. */
  name(field: string, usual = field): string {
    return textOr(ownValue(recordOr(this.entry["fields"]), field), usual);
  }

  spawn(
    field: string,
    at: Readonly<Vector3>,
    rotation: Quaternion | null = null,
    owner: EffectOwner | null = null,
  ): Promise<LiveEffect | null> {
    return this.effects.spawn(this.key, this.name(field), at, rotation, owner);
  }

  falls(field: string): boolean {
    const { gravity } = this.entry;
    return gravity ? listOr(gravity).includes(this.name(field)) : usuallyFalling.includes(field);
  }

  box(name: string): TouchBox {
    const [size, offset] = listOr(ownValue(recordOr(this.entry["boxes"]), name)).map(numbersOr);
    return size?.length === 3 && offset?.length === 3 ? { size, offset } : usualBox;
  }

  async potionType(name: string): Promise<number> {
    const found = await this.effects.resolve(this.key, name);
    return (found && potionTypeIn(found[0].fx[found[1]]?.tree)) ?? 0;
  }
}
