// How an account has fared in each mission.
import type { Account, MissionWins } from "../accounts/records";

/** Grades go from 0, the best, to 4. */
const noGrade = 5;

export function recordOf({ records }: Account, code: number): MissionWins {
  records[code] ??= { wins: 0, losses: 0, withdraws: 0, best: noGrade };
  return records[code];
}

export const printRecords = ({ records }: Account): string =>
  Object.entries(records)
    .map(([code, { wins, losses, withdraws, best }]) => [code, wins, losses, withdraws, best].join("%"))
    .join() || "0";
