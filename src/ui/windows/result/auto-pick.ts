// Picks the loot for a player whose battle runs by itself, and tells him what was left lying and why.
import { translate } from "../../../core/text";
import type { Loot, LootCell } from "./loot";
import type { AutoPickRules } from "./types";

export class AutoPicker {
  private readonly tried = new Set<LootCell>();

  constructor(
    private readonly loot: Loot,
    private readonly rules: AutoPickRules,
  ) {}

  /** The cell to pick now, "wait" for the end of a pause or a deal, or "done". No cell is tried twice. */
  next(isBagFull: boolean): LootCell | "wait" | "done" {
    const { loot, rules } = this;
    const wanted = loot.open.filter((cell) => !this.tried.has(cell) && rules.rank(cell.code) !== null);
    if (loot.isFull || isBagFull || wanted.length === 0) return "done";
    const rankOf = ({ code }: LootCell): number => rules.rank(code) ?? 0;
    const [best] = wanted.filter((cell) => !loot.isReserved(cell)).sort((a, b) => rankOf(b) - rankOf(a));
    if (!best || !loot.canPick) return "wait";
    this.tried.add(best);
    return best;
  }

  report(isBagFull: boolean, nameOf: (code: string) => string): string[] {
    const { loot, rules } = this;
    const codes = loot.open.map(({ code }) => code);
    const left = codes.filter((code) => rules.rank(code) !== null).length;
    const skipped = (why: string): string[] => codes.filter((code) => rules.why(code) === why);
    const [ordinary, unchosen, never] = [skipped("valuable"), skipped("only"), skipped("never")];
    const lines: string[] = [];
    if (left > 0 && isBagFull) lines.push(translate("กระเป๋าเต็ม: ไม่ได้เก็บของ {n} ชิ้นจากหน้าสรุปผล", { n: left }));
    else if (left > 0 && loot.isFull)
      lines.push(translate("เก็บครบ 7 ชิ้นแล้ว: เหลือของ {n} ชิ้นที่หน้าสรุปผล", { n: left }));
    if (ordinary.length > 0)
      lines.push(translate("เก็บเฉพาะของมีค่า: ข้ามของธรรมดา {n} ชิ้น", { n: ordinary.length }));
    if (unchosen.length > 0) lines.push(translate("เก็บเฉพาะที่เลือก: ข้าม {n} ชิ้น", { n: unchosen.length }));
    if (never.length > 0) {
      const names = [...new Set(never.map(nameOf))].join(", ");
      lines.push(translate("ไม่เก็บ {names} (อยู่ในรายการไม่เก็บ)", { names }));
    }
    return lines;
  }
}
