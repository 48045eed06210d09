// What a local game server can be started with, and what the one who started it may do with it.

import type { Clock } from "../../src/core/clock";
import type { Random } from "../../src/core/random";

export interface ServerOptions {
  /** 0 takes a free one. */
  readonly port?: number;
  /** Loopback unless told otherwise. */
  readonly host?: string;
  /** A key and its certificate in one PEM text: everything is served encrypted. */
  readonly certificate?: string;
  /** The file that keeps accounts and characters; null keeps them in memory only. */
  readonly state?: string | null;
  /** Forgets what the state file holds and starts anew. */
  readonly fresh?: boolean;
  /** The sample content, served under /assets/. */
  readonly assets?: string;
  /** Settles when all its maps are there: until then, whoever asks for a missing one waits. */
  readonly maps?: Promise<unknown>;
  /** Missions, prizes and goods of the sample content; may be missing or empty. */
  readonly seed?: string;
  /** A built page to serve on "/"; without one, the page is served by somebody else. */
  readonly page?: string | null;
  /** Players run by the server, who keep a single visitor company. */
  readonly walkers?: boolean;
  /** Players a town channel holds. */
  readonly cap?: number;
  /** Seconds for which a mission keeps the place of a player whose line is lost. */
  readonly seatTime?: number;
  /** The festival's missions are open at any time. */
  readonly festival?: boolean;
  /** Members that a guild's boss needs, and hours until a new member gets the guild's buff and shop. */
  readonly bossMin?: number;
  readonly guildHours?: number;
  /** Guild bosses pay double GP. */
  readonly bossHour?: boolean;
  /** Seconds added to the server's time of day. */
  readonly timeShift?: number;
  /** Guest play, open unless told otherwise. */
  readonly guest?: boolean;
  /** Display names may be changed as often as one likes. */
  readonly nameFree?: boolean;
  /** Accounts and screens that one address may have; 0 for any number. */
  readonly perAddress?: number;
  /** Takes test commands by POST /control, from this machine only. */
  readonly control?: boolean;
  /** Takes the place of the console. */
  readonly log?: (line: string) => void;
  /** Takes the place of the machine's clock, for tests that can't wait. */
  readonly clock?: Clock;
  /** The same for the time of day, in Unix milliseconds. */
  readonly wallTime?: () => number;
  /** Dice that a test can repeat. */
  readonly random?: Random;
}

export interface LocalServer {
  readonly port: number;
  /** Where everything is served, such as "http://127.0.0.1:7780". */
  readonly url: string;
  /** The address that a page connects to, such as "ws://127.0.0.1:7780/socket". */
  readonly socketUrl: string;
  /** True while a request waits for work of another thread, which no scripted clock hurries. */
  readonly working: boolean;
  /** One line for each ready-made account that may be entered by a click; `page` is the page's address. */
  links(page: string): string[];
  /** A test command such as "link main", "drop mate" or "lag 500"; gives what it has to say. */
  command(line: string): string;
  /** Writes what must last and ends everything; resolves when the port is free again. */
  close(): Promise<void>;
  /** Ends at once, as a power cut would: nothing more is written. */
  kill(): Promise<void>;
}
