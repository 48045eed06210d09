// What the page itself knows about single classes and moves, beside the asset server's move data.
import type { Point } from "../../../world/space";

/** As the file would have them; its own moves of the same names win. */
// biome-ignore format: one list a line
export const builtInMoves = {
  Phoenix: {
    skyCrimson: {
      dur: 6,
      clips: [[0, "skyCrimson1", 0.2, 1, 1], [5, "skyCrimson2", 0.2, 1, 1]],
      fx: [[0, "@skyCrimson_dust", "self"], [5.5, "@skyCrimson_dust", "self"]],
      heal: [[5.5, "self", 300]],
      self: [[0, "noDamage", 1, 5, 0], [0, "noForce", 1, 5, 0]],
      unseen: [2, 5],
    },
  },
  Gadina: {
    planetBreaker: {
      dur: 2.3,
      clips: [[0, "planetBreak", 0.2, 1, 1]],
      fx: [[0, "@planetBreaker1", "self"], [0.8, "@planetBreaker2", "self"]],
    },
  },
} as const;

export const extraMoveCalls = [
  { cls: "GoldenKingBug", move: "multiStrike", calls: [{ t: 0.6, name: "co:multiStrike" }] },
] as const;

/** Whom a strike without damage gives its statuses. */
export interface MoveFlags {
  /** Only those who look its way. */
  readonly facing?: boolean;
  /** One of those who stand. */
  readonly one?: boolean;
  /** Its own side within so many metres is dispelled too. */
  readonly ownSide?: number;
}

// These tables go by class, a full stop and the move or message.

export const moveFlags: Readonly<Record<string, MoveFlags>> = {
  "Menalisa.gorgonEye": { facing: true },
  "NemesisBug.nemesisLarva": { one: true },
  "Fay.dispell": { ownSide: 60 },
};

/** The second at which the mission's scan hook is told. */
export const timedMoveHooks: Readonly<Record<string, number>> = { "Kangaroo.scan": 0.6 };

export interface Pull {
  readonly rows: readonly { readonly t: number }[];
  readonly strength: number;
  /** Toward the point so far ahead of the monster, until the target is that near to it. */
  readonly ahead: number;
  readonly min: number;
}

export const pullMoves: Readonly<Record<string, Pull>> = {
  "MadCocon.cAttack": {
    rows: [0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9].map((t) => ({ t })),
    strength: 2,
    ahead: 1,
    min: 1,
  },
};

/** Messages that carry a spot for a seed, and the middle of those spots in script axes: the monster, or a fixed point. */
export const scriptMessageHooks: Readonly<Record<string, Readonly<Point> | "self">> = {
  "NemesisBug.onGenesisSeed": "self",
  "NemesisBug2.onGenesisSeed": { x: 2, y: 50, z: 9 },
};

export interface PartRule {
  /** Parts have hit points beside the body's, the body has their sum, or there is one pool and no parts. */
  readonly rule: "own" | "sum" | "shared";
  /** The bones whose empty gauge knocks the monster down. */
  readonly knock: readonly string[] | "any";
  /** A move during which it neither falls nor dies. */
  readonly hold?: string;
  /** Its speed with all feet and tails whole. */
  readonly runSpeed?: number;
}

// biome-ignore format: one class a line
export const monsterPartRules: Readonly<Record<string, PartRule>> = {
  AncientBug:  { rule: "own",    knock: [] },
  ReefBug:     { rule: "own",    knock: ["Head"] },
  SkyBug:      { rule: "sum",    knock: "any", hold: "skyHigh" },
  NemesisBug:  { rule: "sum",    knock: "any" },
  EarthAvatar: { rule: "sum",    knock: [] },
  MokBug:      { rule: "sum",    knock: ["head"], runSpeed: 2.5 },
  Ewiniar:     { rule: "shared", knock: [] },
};

/** What surfacing heals while the head is whole; the second amount is for the monster whose name ends in 2. */
export const partHeadHeal: Readonly<Record<string, readonly [number, number]>> = {
  AncientBug: [19999, 29999],
};

// biome-ignore format: twelve short pairs
export const heroEffectRaces: Readonly<Record<string, string>> = {
  wolf: "wlf", bison: "bsn", panda: "pnd", whale: "whl", cat: "cat", chameleon: "chm",
  rabbit: "rab", mole: "mol", monkey: "mnk", penguin: "pgn", sheep: "shp", bat: "bat",
};

/** Monsters whose names begin so never get a script. */
export const brainlessNames = ["Mupo", "Lavu", "ZapperPipe", "Snowman", "ShadowCopy"] as const;
