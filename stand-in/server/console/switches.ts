// Test switches: what a command can make go wrong, so that a page can be watched while it does.

/** What happens to the next answer of an operation. */
export interface Prank {
  readonly op: number;
  /** Only requests with this sub-code; null for any. */
  readonly sub: number | null;
  readonly kind: "drop" | "delay" | "repeat" | "refuse";
  /** Milliseconds of a delay, the code of a refusal. */
  readonly value: number;
}

export const newSwitches = () => ({
  /** Milliseconds added to the server's time of day. */
  timeShift: 0,
  /** Milliseconds by which answers, relays and heartbeats are late. */
  lag: 0,
  relayLag: 0,
  beatLag: 0,
  /** So many log-ins find the server full. */
  queue: 0,
  /** No new sockets before this moment of the clock. */
  closedUntil: 0,
  /** Writes every relay to the log. */
  logRelays: false,
  /** Why the next starts of rooms are refused, after their count. */
  startRefusals: [] as string[],
  /** When a trade with a monster is answered. */
  truce: "now" as "now" | "late" | "never",
  /** Fish bite after a second. */
  shortBite: false,
  /** The tier of the next fish that is hooked. */
  nextFish: null as number | null,
  guestPlay: true,
  mallOpen: true,
  marketOpen: true,
  pranks: [] as Prank[],
});

export type Switches = ReturnType<typeof newSwitches>;

/** Takes the prank that waits for this request, if any. */
export function takePrank({ pranks }: Switches, op: number, sub: unknown): Prank | undefined {
  const index = pranks.findIndex((prank) => prank.op === op && (prank.sub === null || prank.sub === sub));
  return index < 0 ? undefined : pranks.splice(index, 1)[0];
}
