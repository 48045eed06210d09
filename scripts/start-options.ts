// What `npm start` and `npm run dev` can be told, as in `npm start -- --tls --cap 1`.
import { parseArgs } from "node:util";
import type { ServerOptions } from "../stand-in/server/options";

export interface StartOptions {
  /** Where the page is served, and everything that it asks for. */
  readonly port: number;
  /** Serves the page encrypted, and then to the whole network: the log-in sends a password. */
  readonly tls: boolean;
  readonly game: ServerOptions & { readonly state: string };
}

const help = `Options, after "npm start --":
  --port N           the page's port; the next free one when it is taken (5173)
  --tls              encrypted and for the whole network: to play on a phone
  --state FILE       where accounts and characters are kept (out/server-state.json)
  --fresh            starts with new accounts
  --walkers off      an empty town
  --cap N            players that a town channel holds (120); with 1 every other one is full
  --seat SECONDS     how long a mission waits for a player whose line is lost (300)
  --festival         the festival's missions are always open
  --boss-min N       members that a guild's boss needs (2)
  --boss-hour        the hour of the guilds' bosses lasts all day
  --guild-hours N    until a new member gets his guild's buff and shop (24)
  --clock SECONDS    added to the server's time of day
  --guest off        closes guest play
  --name-free        display names may be changed at any time
  --per-address N    accounts and screens that one address may have
  --control          takes commands by POST /control, too`;

const flag = { type: "boolean" } as const;
const value = { type: "string" } as const;

/** Ends the program when it is asked for help or can't make sense of a word. */
export function readStartOptions(words: string[]): StartOptions {
  try {
    const { values } = parseArgs({
      args: words,
      options: {
        help: flag,
        port: value,
        tls: flag,
        state: value,
        fresh: flag,
        walkers: value,
        cap: value,
        seat: value,
        festival: flag,
        "boss-min": value,
        "boss-hour": flag,
        "guild-hours": value,
        clock: value,
        guest: value,
        "name-free": flag,
        "per-address": value,
        control: flag,
      },
    });
    if (values.help) {
      console.log(help);
      process.exit(0);
    }
    const number = (name: keyof typeof values): number | undefined => {
      const text = values[name]?.toString();
      if (text !== undefined && !/^\d+$/.test(text)) throw new Error(`--${name} needs a whole number`);
      return text === undefined ? undefined : Number(text);
    };
    return {
      port: number("port") ?? 5173,
      tls: values.tls ?? false,
      game: {
        state: values.state ?? "out/server-state.json",
        fresh: values.fresh,
        walkers: values.walkers !== "off",
        cap: number("cap"),
        seatTime: number("seat"),
        festival: values.festival,
        bossMin: number("boss-min"),
        bossHour: values["boss-hour"],
        guildHours: number("guild-hours"),
        timeShift: number("clock"),
        guest: values.guest !== "off",
        nameFree: values["name-free"],
        perAddress: number("per-address"),
        control: values.control,
      },
    };
  } catch (error) {
    console.error(`${error instanceof Error ? error.message : error}\n\n${help}`);
    process.exit(1);
  }
}
