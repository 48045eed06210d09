// What a tab of the character window knows of the window around it. Types only.
import type { Scope } from "../../../core/scope";
import type { CharacterSlot } from "../../../game/rules/characters/characters";
import type { StaticData } from "../../../game/rules/static-data";
import type { CharacterContext } from "./context";
import type { Tab } from "./geometry";
import type { TipPanel } from "./tip-panel";

export interface Panel {
  readonly ctx: CharacterContext;
  readonly tips: TipPanel;
  /** What is selected in the open list: a skill's id, a friend's character or a member's account. */
  sel: number | null;
  /** Draws the open tab anew, now. */
  render(): void;
  /** The same for news from outside, which can wait for the end of a click. */
  refresh(): void;
  askName(placeholder: string, onName: (name: string) => void): void;
}

/** One drawing of a tab. */
export interface View {
  readonly body: HTMLElement;
  readonly tab: Tab;
  readonly ch: CharacterSlot;
  readonly data: StaticData;
  /** Ends with the next drawing, or when the window closes. */
  readonly scope: Scope;
}
