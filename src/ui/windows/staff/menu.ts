// What the staff menu gets from the client, and what its tabs get from the menu.
import type { Scope } from "../../../core/scope";
import type { TextKey } from "../../../core/text";
import type { GameSession, GmReply } from "../../../net/session/session";
import { actionButton } from "../../kit/elements";
import { formInput } from "../shared/form-window";
import type { GmPlayerRow, GmSelfState, WarpSpot } from "./staff-records";

export interface GmMenuOptions {
  readonly session: Pick<GameSession, "gmTool">;
  readonly self: GmSelfState | undefined;
  onSelf(state: GmSelfState): void;
  /** Sends a line that the chat doesn't show. */
  say(text: string): void;
  goto(spot: WarpSpot): void;
  /** Of the static data: names for towns that the configuration lacks. */
  readonly towns: Readonly<Record<string, unknown>>;
  /** False outside a mission. */
  restore(): boolean;
  /** Both are false in a mission. */
  warp(town: number): boolean;
  coords(town: number, x: number, z: number): boolean;
  /** In content space; null in a mission. */
  where(): Omit<WarpSpot, "ch"> | null;
  pvp(): boolean;
}

/** With the reason when no answer came. */
export type GmAnswer = GmReply & { readonly err?: string };

export interface GmMenu {
  readonly options: GmMenuOptions;
  readonly scope: Scope;
  /** The last answer said that the account belongs to the staff. */
  readonly admin: boolean;
  /** The last answer let the account use the menu at all; testers may. */
  readonly accepted: boolean;
  readonly own: GmSelfState;
  readonly list: readonly GmPlayerRow[];
  /** Empty when the server has given it. */
  readonly whyNoList: string;
  query: string;
  op(sub: number, name?: string, arg?: string, reason?: string): Promise<GmAnswer>;
  /** Tells why the answer is no success. */
  refuse(reply: Pick<GmAnswer, "ret" | "err">, fallback?: TextKey): void;
  note(text: string, bad?: boolean): void;
  takeSelf(state: unknown): void;
  townName(id: number): string;
  load(): Promise<void>;
  draw(): void;
  close(): void;
}

/** The key lets the field keep its text and its focus when the tab is drawn again. */
export function gmInput(
  key: string,
  placeholder: string,
  longest?: number,
  className = "gmin",
): HTMLInputElement {
  const field = formInput(placeholder, longest, className);
  field.dataset["key"] = key;
  return field;
}

export function gmButton(
  key: string,
  text: string,
  onClick: () => void,
  className = "ghost",
): HTMLButtonElement {
  const button = actionButton(text, onClick, className);
  button.dataset["key"] = key;
  return button;
}
