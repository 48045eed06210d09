// What the touch controls are given by the page. Types only.
import type { ScriptHost } from "../../script/host/host";
import type { RenderEngine } from "../../world/engine/engine";
import type { PlayerController } from "../../world/player/controller";
import type { Hud } from "../hud/hud";

interface TouchMission {
  readonly script: Pick<ScriptHost, "cls" | "keys" | "tap"> | null;
  readonly cutSkip: { readonly running: boolean };
  selectAt(x: number, y: number, reach: { near: number }): boolean;
}

export interface TouchOptions {
  readonly engine: RenderEngine;
  readonly hud: Hud;
  /** The game's screen: while it is shown, a town or a mission is played. */
  readonly screen: HTMLElement;
  mission(): TouchMission | null;
  player(): PlayerController | undefined;
  hudLayout(): void;
  closeChat(): void;
}

export interface EmoteEntry {
  /** Its number on the wire. */
  readonly slot: number;
  readonly name: string;
  readonly des: string;
  readonly icon: string;
}

export interface QuickItem {
  /** The bag slot. */
  readonly key: number;
  readonly name: string;
  readonly icon: string;
  readonly count: number;
  /** Seconds until it can be used again. */
  readonly left: number;
}

/** What comes with the code of towns and missions. */
export interface PlayOptions extends TouchOptions {
  emotes(): readonly EmoteEntry[];
  /** False when it can't be shown now. */
  playEmote(slot: number): boolean;
  quickItems(): readonly QuickItem[];
  useQuick(slot: number): void;
  money(): { readonly gil: number; readonly jil: number };
  gmMenu(): void;
  /** Hides the character window's tooltip, unless something is pinned in it. */
  hideTip(): void;
  sheet(): void;
}
