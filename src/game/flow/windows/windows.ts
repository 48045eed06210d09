// Opens the windows of the table by their names.

import { loadCode } from "../../../core/assets/code";
import type { Client } from "../client";
import { tellOfLostCode } from "../page/lost-code";
import { currentEntry } from "../place-entry";
import { windowTable } from "./table";
import { wishForWindow } from "./wishes";

export type WindowName = keyof typeof windowTable;
type OpenerOf<Name extends WindowName> = Awaited<ReturnType<(typeof windowTable)[Name]>>;
type ArgumentsOf<Name extends WindowName> =
  OpenerOf<Name> extends (client: Client, ...args: infer Args) => unknown ? Args : never;

export type OpenWindow = <Name extends WindowName>(
  name: Name,
  ...args: ArgumentsOf<Name>
) => Promise<Awaited<ReturnType<OpenerOf<Name>>> | null>;

/** They lie beside the open window, or over it, and leave it open. */
// biome-ignore format: a list
const closeNoOther: ReadonlySet<WindowName> = new Set([
  "guide", "hudLayout", "character", "settings", "padSettings", "worldMap", "areaMap", "passResult", "inspect", "report",
]);

export interface WindowFlow {
  /**
   * Gives what the window's opener gives. Null when its code didn't come, or when the player has left the place or opened
   * another window in the meantime: a shop must not open in the next town, nor close a letter.
   */
  readonly openWindow: OpenWindow;
  /** Takes the same, but only fetches the code, for a window that opens soon. */
  readonly fetchWindow: OpenWindow;
  /** One has been asked for and isn't there yet. Whatever opens by itself waits for it. */
  isWindowComing(): boolean;
}

export function makeWindowFlow(client: Client): WindowFlow {
  let coming = 0;
  async function openWindow(name: WindowName, ...args: unknown[]): Promise<unknown> {
    coming++;
    try {
      return await bring(name, args);
    } finally {
      coming--;
    }
  }
  async function bring(name: WindowName, args: readonly unknown[]): Promise<unknown> {
    const place = currentEntry();
    const isWanted = closeNoOther.has(name) ? () => true : wishForWindow();
    let open: (client: Client, ...args: never[]) => unknown;
    try {
      open = await loadCode<typeof open>(windowTable[name]);
    } catch (error) {
      console.error("[window]", name, error);
      if (place === currentEntry()) tellOfLostCode(client, error);
      return null;
    }
    return place === currentEntry() && isWanted() ? open(client, ...(args as never[])) : null;
  }
  async function fetchWindow(name: WindowName): Promise<null> {
    // If it doesn't come, the window asks again, and says so.
    await windowTable[name]().catch(() => null);
    return null;
  }
  return { openWindow, fetchWindow, isWindowComing: () => coming > 0 } as WindowFlow;
}
