// What shows where the gamepad is and what its buttons do: a ring, a cursor and a line of hints.
import { translate } from "../../core/text";
import { makeElement } from "../kit/elements";
import { setVariable, showIf, showText } from "../kit/show";
import { overlaps } from "./boxes";
import { type PadFamily, padButtonGlyph, padButtons } from "./tables";
import "./marks.css";

export type HintKind = "pointer" | "guide" | "field" | "control";

const ringMargin = 4;

function hintText(kind: HintKind, family: PadFamily): string {
  const glyph = (button: keyof typeof padButtons): string => padButtonGlyph(padButtons[button], family);
  const [ok, back] = [glyph("south"), glyph("east")];
  switch (kind) {
    case "pointer":
      return translate(
        "สติ๊กซ้าย เลื่อนตัวชี้ · {click} คลิก (ค้าง = ลาก) · {right} คลิกขวา · สติ๊กขวา เลื่อน / ซูม · {exit} ออก",
        { click: ok, right: glyph("west"), exit: back },
      );
    case "guide":
      return translate("{a} / {b} ปิด", { a: ok, b: back });
    case "field":
      return translate("{type} พิมพ์ด้วยจอย · {back} กลับ · ✥ เลื่อน", { type: ok, back });
    case "control":
      return translate("{ok} เลือก · {back} กลับ · ✥ เลื่อน · {prev}/{next} แท็บ · {pointer} ตัวชี้", {
        ok,
        back,
        prev: glyph("leftBumper"),
        next: glyph("rightBumper"),
        pointer: glyph("view"),
      });
  }
}

export class PadMarks {
  private readonly ring = makeElement("div", "padring");
  private readonly hint = makeElement("div", "padhint");
  private readonly cursor = makeElement("div", "padcursor");

  constructor(private readonly family: () => PadFamily) {
    showIf(false, this.ring, this.hint, this.cursor);
    document.body.append(this.ring, this.hint, this.cursor);
  }

  show(focus: Element | null, cursor: { x: number; y: number } | null, hint: HintKind | null): void {
    const box = focus?.getBoundingClientRect();
    showIf(box !== undefined, this.ring);
    showIf(cursor !== null, this.cursor);
    showIf(hint !== null, this.hint);
    if (box) {
      place(this.ring, box.left - ringMargin, box.top - ringMargin);
      setVariable(this.ring, "--w", `${box.width + 2 * ringMargin}px`);
      setVariable(this.ring, "--h", `${box.height + 2 * ringMargin}px`);
    }
    if (cursor) place(this.cursor, cursor.x, cursor.y);
    if (hint) showText(this.hint, hintText(hint, this.family()));
    const spot = box ?? (cursor && new DOMRect(cursor.x, cursor.y, 1, 1));
    if (spot) this.hint.classList.toggle("faint", overlaps(spot, this.hint.getBoundingClientRect()));
  }
}

function place(mark: HTMLElement, x: number, y: number): void {
  setVariable(mark, "--x", `${x}px`);
  setVariable(mark, "--y", `${y}px`);
}
