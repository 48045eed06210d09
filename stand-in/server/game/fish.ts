// The five kinds of fish, how hard each fights, and the cast that a player has out.
import { config } from "../../../src/core/config";
import type { Random } from "../../../src/core/random";
import type { FishFightParams } from "../../../src/game/rules/games/fish-fight";

interface FishTier {
  readonly code: string;
  /** Of a hundred bites. */
  readonly share: number;
  /** Pieces in one catch. */
  readonly most: number;
  readonly params: FishFightParams;
}

// biome-ignore format: a kind of fish a line
export const fishTiers: readonly FishTier[] = [
  { code: "d_fsh1", share: 55, most: 3, params: [30, 140, 10, 350, 750,  900, 300, 16, -14, 4, 12,  60, 60, 3000] },
  { code: "d_fsh2", share: 25, most: 1, params: [28, 120, 14, 380, 740,  900, 300, 17, -15, 4, 10,  70, 50, 3600] },
  { code: "d_fsh3", share: 13, most: 1, params: [26, 100, 18, 420, 730, 1000, 300, 18, -16, 4,  9,  80, 45, 4200] },
  { code: "d_fsh4", share:  5, most: 1, params: [24,  90, 22, 450, 720, 1200, 300, 19, -17, 4,  8,  90, 40, 5000] },
  { code: "d_fsh5", share:  2, most: 1, params: [22,  80, 26, 480, 710, 1400, 300, 20, -18, 4,  7, 100, 36, 6000] },
];

export function drawTier(random: Random): number {
  let rest = random() * 100;
  return fishTiers.findIndex(({ share }) => {
    rest -= share;
    return rest < 0;
  });
}

/** On the ground, in wire numbers. */
interface Spot {
  readonly x: number;
  readonly z: number;
}

/** Times are those of the server's clock. */
export interface Cast {
  readonly id: number;
  readonly from: Spot;
  readonly biteAt: number;
  /** From the pull on. */
  hooked: { readonly tier: number; readonly seed: number; readonly at: number } | null;
}

/** Who walks more than a metre has given his cast up. */
export const hasWalkedOff = ({ from }: Cast, { x, z }: Spot): boolean =>
  Math.hypot(x - from.x, z - from.z) > config.positionScale;
