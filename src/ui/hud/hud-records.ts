// What callers tell the HUD, and what the HUD tells its owner.
import type { Vector3 } from "three";

export interface HudVitals {
  readonly hp: number;
  readonly maxHp: number;
  readonly mp?: number;
  readonly maxMp?: number;
  readonly sp?: number;
  readonly maxSp?: number;
  readonly ko?: number | null;
  readonly maxKo?: number;
}

export interface HudBuff {
  readonly name: string;
  readonly lv?: number;
  /** Seconds. */
  readonly left?: number;
  readonly shield?: number | null;
}

/** What a command slot shows; without a record the slot is empty. */
export interface CommandSlot {
  /** The picture's address. */
  readonly icon: string;
  readonly title?: string;
  /** The command can't be used now. */
  readonly dim?: boolean;
  /** Part of the cooldown that is still to run, 0 to 1. */
  readonly wait?: number;
  /** Seconds of the cooldown that are left. */
  readonly left?: number;
  readonly count?: number;
}

export interface DraggedCommand {
  readonly icon: string;
  readonly value?: number | null;
  /** The command slot that it comes from, 0 to 29. */
  readonly from?: number | null;
}

export interface QuickMenuEntry {
  readonly key: string;
  readonly title: string;
  readonly icon: string;
  /** The picture is a face. */
  readonly face?: boolean;
  /** The page's id of a button of its own, which stands below the menu's. */
  readonly button?: string;
}

export type MenuKind = "item" | "skill" | "quest" | "network";

export interface HudStatus {
  readonly name: string;
  readonly lv?: number;
  /** Seconds. */
  readonly left?: number | null;
}

/** [title, what it does, why it is off now]. */
export type TargetAction = readonly [title: string, run: () => void, off?: string | null];

export interface HudTarget {
  /** A race code for players, else the name that the portrait is listed under. */
  readonly icon: string;
  readonly name: string;
  readonly lv?: number;
  readonly player?: boolean;
  readonly self?: boolean;
  readonly npc?: boolean;
  readonly foe?: boolean;
  readonly ally?: boolean;
  readonly hp?: number;
  readonly maxHp?: number;
  readonly ko?: number;
  readonly maxKo?: number;
  /** A text is a name, a blank and a level. */
  readonly statuses?: readonly (string | HudStatus)[];
  readonly actions?: Readonly<Record<string, TargetAction>>;
  /** Where the ring is drawn. */
  readonly at?: () => Vector3 | null | undefined;
  /** Metres. */
  readonly dist?: number | null;
}

export interface MinimapDot {
  readonly x: number;
  readonly z: number;
  readonly kind: "ally" | "enemy" | "npc" | "treasure";
  readonly race?: string;
}

/** Everything in scene coordinates. */
export interface MinimapSource {
  readonly me: { readonly x: number; readonly z: number };
  readonly dots: readonly MinimapDot[];
  /** Faces in place of dots. */
  readonly heads?: boolean;
}

export type ChatKind = "area" | "party" | "guild" | "private" | "world" | "system";

/** Set by the owner; the HUD calls them. */
export abstract class HudHooks {
  onOption?: () => void;
  onMap?: () => void;
  onPortrait?: (() => void) | null;
  onAttack?: () => void;
  /** The visible slot, 0 to 9, and the command slot behind it, 0 to 29. */
  onSlot?: (index: number, slot: number) => void;
  onMenu?: (kind: MenuKind) => void;
  onAuto?: () => void;
  onAutoGear?: () => void;
  onPage?: (page: number) => void;
  onQuick?: (key: string) => void;
  onCommandDrop?: (value: number | null, from: number | null, to: number) => void;
  onCommandOff?: (from: number) => void;
  onChatName?: (name: string) => void;
  mapSource?: (() => MinimapSource | null | undefined) | null;
}
