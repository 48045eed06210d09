// Shows the seals and fields of the other players, as each of them lists his.
import { Vector3 } from "three";
import type { SealState } from "../../../combat/buffs/payloads";
import { type Ground, sealEffectName, showField, showSeal } from "../../../combat/view/ground-effects";
import type { Undo } from "../../../core/scope";

interface Placed {
  /** Tells what stays from what has moved. */
  readonly key: string;
  readonly name: string;
  readonly pos: Vector3;
  show(): Undo;
}

export class MateGround {
  private readonly byActor = new Map<number, Map<string, Placed & { readonly hide: Undo }>>();

  constructor(private readonly ground: Ground) {}

  /** Without a state, all of that player's go. */
  sync(actor: number, state: SealState | null): void {
    const listed = state ? this.read(state) : [];
    const shown = this.byActor.get(actor) ?? new Map<string, Placed & { readonly hide: Undo }>();
    for (const [key, { hide }] of shown) {
      if (listed.some((placed) => placed.key === key)) continue;
      hide();
      shown.delete(key);
    }
    for (const placed of listed)
      if (!shown.has(placed.key)) shown.set(placed.key, { ...placed, hide: placed.show() });
    if (shown.size > 0) this.byActor.set(actor, shown);
    else this.byActor.delete(actor);
  }

  /** Where the others have an effect, named as "group:effect". */
  placesOf(name: string): Vector3[] {
    return [...this.byActor.values()].flatMap((shown) =>
      [...shown.values()].filter((placed) => placed.name === name).map(({ pos }) => pos),
    );
  }

  keepOnly(present: Pick<ReadonlySet<number>, "has">): void {
    if (this.byActor.size > 0)
      for (const actor of this.byActor.keys()) if (!present.has(actor)) this.sync(actor, null);
  }

  clear(): void {
    this.keepOnly(new Set());
  }

  private read({ s, c, f }: SealState): Placed[] {
    const placed = (name: string, [x, y, z]: readonly number[], show: (pos: Vector3) => Undo): Placed => {
      const pos = new Vector3(x, y, z);
      return { key: `${name}:${x.toFixed(1)}:${z.toFixed(1)}`, name, pos, show: () => show(pos) };
    };
    const seals = [
      ...s.map(([colour, ...at]) => [sealEffectName(colour), ...at] as const),
      ...(c ? [c] : []),
    ];
    return [
      ...seals.map(([name, ...at]) => placed(name, at, (pos) => showSeal(this.ground, name, pos))),
      ...f.map(([rc, name, x, y, z, scale, rot]) =>
        placed(`${rc}:${name}`, [x, y, z], (pos) => showField(this.ground, { rc, name, scale, rot }, pos)),
      ),
    ];
  }
}
