// What makes one race of heroes: its shape in clay, its coats, its face and its clothes.
import type { Mark } from "../kit/bake";
import type { Lump } from "../kit/clay";
import type { Colour } from "../kit/palette";
import type { Build } from "./body";
import type { FaceStyle } from "./face";
import type { Wear } from "./garments";
import type { Temper } from "./temper";

/** Colours of the paints that belong to the animal itself, such as "fur" and "light". */
type Coat = Record<string, Colour>;

export interface Race {
  code: string;
  /** Folder, avatar and rider word. */
  word: string;
  /** Metres from the soles to the highest point. */
  height: number;
  /** Scale of the rig; the files are larger by as much. */
  rigScale?: number;
  build: Build;
  /** Head, ears, tail and whatever else the common body lacks. */
  lumps: readonly Lump[];
  /** Where a hat rests on the body of height 1, when hair stands higher. */
  crown?: number;
  marks?: readonly Mark[];
  /** For the five skin tones. */
  coats: readonly [Coat, Coat, Coat, Coat, Coat];
  face: FaceStyle;
  temper: Temper;
  /** The default suit, the one of gear 1 to 5, the one above. */
  suits: readonly [readonly Wear[], readonly Wear[], readonly Wear[]];
}
