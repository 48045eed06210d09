// Whether the player can cast where he stands, and if not, why not.
import type { Vector3 } from "three";
import { keyHint } from "../../../core/input-names";
import { type TextKey, translate } from "../../../core/text";
import type { CollisionWorld } from "../../../world/collision/collision";
import { FishingWater } from "../../../world/fishing/water";
import type { PlayerController } from "../../../world/player/controller";
import type { LoadedScene } from "../../../world/scene/scene";
import {
  areaHolds,
  defaultRod,
  type FishingArea,
  type FishingCatalog,
  FishingRefusal,
} from "../../rules/games/fishing";
import type { BagEntry } from "../../rules/items/items";
import { fishingErrors } from "./refusal-texts";

export interface SpotOptions {
  readonly player: PlayerController;
  readonly nav: CollisionWorld;
  readonly map: Pick<LoadedScene, "root">;
  readonly townId: number;
  readonly game: { readonly bag: readonly BagEntry[] };
  /** Somebody of the town keeps the player busy. */
  holds(): boolean;
  mounted(): boolean;
}

export class FishingSpot {
  readonly rod: string;
  /** Why the last check failed; null when it needs no words. */
  why: TextKey | null = null;
  private readonly areas: readonly FishingArea[];
  private readonly water: FishingWater;

  constructor(
    private readonly options: SpotOptions,
    private readonly cat: FishingCatalog | null,
  ) {
    this.rod = cat?.rod ?? defaultRod;
    this.areas = cat?.areas.filter(({ town }) => town === options.townId) ?? [];
    this.water = new FishingWater(options.nav, options.map.root);
  }

  /** How to fish, for somebody who comes to a town with water and has a rod. */
  hint(left: number | null): string | null {
    if (this.areas.length === 0 || !this.hasRod) return null;
    return translate("ยืนริมน้ำ หันหน้าไปทางน้ำ แล้วกด {key}เพื่อตกปลา{left}", {
      key: keyHint("talk") || translate("ปุ่มคุย "),
      left: left === null ? "" : translate(" (วันนี้ตกได้อีก {n} ตัว)", { n: left }),
    });
  }

  /** Where the bobber would land. */
  castable(): Vector3 | null {
    const { cat, options } = this;
    const { player } = options;
    if (!cat?.on || this.areas.length === 0) return this.refuse("ที่นี่ไม่มีที่ให้ตกปลา (ไปที่คริสตัลบีช หรือสวนแสง)");
    const area = this.areaHere();
    if (!area) return this.refuse(fishingErrors[FishingRefusal.notHere]);
    if (!this.hasRod) return this.refuse(fishingErrors[FishingRefusal.noRod]);
    if (options.mounted()) return this.refuse(fishingErrors[FishingRefusal.mounted]);
    const isActing = player.motion.active && !player.motion.run?.tl.emotion;
    if (options.holds() || player.moving || player.air || player.jumping || isActing)
      return this.refuse(null);
    this.why = null;
    return (
      this.water.waterAhead(area, player.pos, player.yaw, cat.cast) ??
      this.refuse("หันหน้าไปทางน้ำที่ลึกพอ แล้วลองอีกครั้ง")
    );
  }

  private get hasRod(): boolean {
    return this.options.game.bag.some(({ code, qty }) => code === this.rod && qty > 0);
  }

  private areaHere(): FishingArea | null {
    const { x, z } = this.options.player.pos;
    for (const area of this.areas) if (areaHolds(area, x, -z)) return area;
    return null;
  }

  private refuse(why: TextKey | null): null {
    this.why = why;
    return null;
  }
}
