// The base of the game's ordinary windows: a framed panel of which one is open at a time.
import { Scope, type Undo } from "../../../core/scope";
import type { BagEntry } from "../../../game/rules/items/items";
import { classNames } from "../../kit/class-names";
import { closeButton } from "../../kit/close-button";
import { makeElement } from "../../kit/elements";
import { type KeyHandler, keyRanks, onKeyDown } from "../../kit/key-stack";
import type { StackAction } from "./item-card";
import "./window.css";

/** What counts as the open window. A screen with a frame of its own may stand in for a GameWindow. */
export interface OpenWindow {
  /** The player stands still while it is open, and talks to nobody. */
  readonly holdsPlayer?: boolean;
  /** Others open over it, and nothing but its own way out or the end of its place closes it. */
  readonly staysOpen?: boolean;
  readonly closed: boolean;
  /** Set before a close that leads on to something else: the keeper says no farewell. */
  quiet?: boolean;
  onClose?: () => void;
  close(): void;
  /** Draws the window again from its data. */
  render?(): void;
  /** Auto-quest has begun to run, or goes on after a pause. */
  armAuto?(): void;
  /** The server has told of a change in the player's guild. */
  reloadGuildWindow?(): void;
  /** What the item menu offers first for a stack while this window is open. */
  stackAction?(entry: BagEntry): StackAction | null | undefined;
}

/** Windows that open another window from their close can't go on forever. */
const mostClosed = 4;

export class GameWindow implements OpenWindow {
  static current: OpenWindow | null = null;
  /** How many there have been. */
  static opened = 0;

  readonly root = makeElement("div", `${classNames.window} ${classNames.panel} ${classNames.frame}`);
  readonly titleEl: HTMLElement;
  readonly body = makeElement("div", classNames.windowBody);
  /** Listeners, timers and whatever else ends with the window. An answer that comes late asks `closed` first. */
  readonly scope = new Scope();
  readonly holdsPlayer: boolean = false;
  readonly staysOpen: boolean = false;
  quiet = false;
  /** Runs at the end of every close. */
  onClose?: () => void;
  /** Gets the window's keys; a subclass may put its own in place. */
  onKey: KeyHandler = (event) => {
    if (event.key !== "Escape") return false;
    this.close();
    return true;
  };
  private keys: Undo | null = null;
  /** Stays open under this one, and is the current one again when this has closed. */
  private readonly over: OpenWindow | null;

  constructor(title: string, over: GameWindow | null = null) {
    if (!over) GameWindow.closeCurrent();
    this.over = over ?? GameWindow.current;
    if (this.over instanceof GameWindow) this.over.leaveKeys();
    GameWindow.current = this;
    GameWindow.opened++;
    this.titleEl = makeElement("b", null, title);
    const head = makeElement("div", classNames.windowHead);
    head.append(
      this.titleEl,
      closeButton(() => this.close()),
    );
    this.root.append(head, this.body);
    document.body.append(this.root);
    this.takeKeys();
  }

  render?(): void;
  stackAction?(entry: BagEntry): StackAction | null | undefined;

  get closed(): boolean {
    return this.scope.disposed;
  }

  close(): void {
    this.scope.dispose();
    this.root.remove();
    this.leaveKeys();
    if (GameWindow.current === this) GameWindow.current = null;
    this.onClose?.();
    const { over } = this;
    if (!over || over.closed) return;
    GameWindow.current ??= over;
    if (over instanceof GameWindow) over.takeKeys();
  }

  private takeKeys(): void {
    this.keys ??= onKeyDown(keyRanks.window, (event) => this.onKey(event));
  }

  private leaveKeys(): void {
    this.keys?.();
    this.keys = null;
  }

  static closeCurrent(): void {
    for (let closed = 0; closed < mostClosed; closed++) {
      const open = GameWindow.current;
      if (!open || open.staysOpen) return;
      open.close();
      if (GameWindow.current === open) GameWindow.current = null;
    }
  }
}
