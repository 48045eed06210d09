// The cells of a mission's loot as this player sees them: which are open, whose they are at first, when he may pick.
import type { Clock } from "../../../core/clock";
import { dealSeconds, type MissionSuccess, mostLoot, mostPicks } from "../../../game/rules/mission-result";

/** The last two are also the server's answers to a pick. */
export const CellState = { open: 1, mine: 2, gone: 3 } as const;

export interface LootCell {
  readonly index: number;
  readonly code: string;
  readonly qty: number;
  state: number;
}

/** The pause after a pick, for each member of the party: the quickest hand mustn't get everything. */
export const pauseMs = 500;

const readCells = (items: string): LootCell[] =>
  items
    .split(",")
    .flatMap((entry) => {
      const [, code, qty] = /^([^%]+)%n(\d+)/.exec(entry) ?? [];
      return code ? { code, qty: Number(qty) } : [];
    })
    .slice(0, mostLoot)
    .map((cell, index) => ({ ...cell, index, state: CellState.open }));

export class Loot {
  readonly cells: readonly LootCell[];
  /** In the order in which the player took them. */
  readonly mine: LootCell[] = [];
  private readonly openedAt: number;
  private lockedUntil = 0;

  constructor(
    private readonly result: Pick<MissionSuccess, "items" | "deal" | "slot" | "players">,
    takenBefore: readonly number[],
    private readonly clock: Pick<Clock, "now">,
  ) {
    this.openedAt = clock.now();
    this.cells = readCells(result.items);
    for (const index of takenBefore) this.settle(index, CellState.mine);
  }

  get open(): LootCell[] {
    return this.cells.filter(({ state }) => state === CellState.open);
  }

  get isFull(): boolean {
    return this.mine.length >= mostPicks;
  }

  get canPick(): boolean {
    return !this.isFull && this.clock.now() >= this.lockedUntil;
  }

  /** It is dealt to another member for now. */
  isReserved({ index }: LootCell): boolean {
    const { deal, slot } = this.result;
    const isDealt = deal > 0 && this.clock.now() - this.openedAt < dealSeconds * 1000;
    return isDealt && index % deal !== ((slot || 1) - 1) % deal;
  }

  /** Begins the pause after a pick, and gives its seconds. */
  lock(): number {
    const ms = pauseMs * Math.max(1, this.result.players);
    this.lockedUntil = this.clock.now() + ms;
    return ms / 1000;
  }

  /** Whoever was too late may reach for something else at once. */
  unlock(): void {
    this.lockedUntil = 0;
  }

  /** Takes an answer about a cell that is still open; true when it has become the player's. */
  settle(index: number, answer: number | null): boolean {
    const cell = this.cells[index];
    if (cell?.state !== CellState.open || (answer !== CellState.mine && answer !== CellState.gone))
      return false;
    cell.state = answer;
    if (answer === CellState.mine) this.mine.push(cell);
    return answer === CellState.mine;
  }
}
