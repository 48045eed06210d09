// What the market says about an item: in a tip beside the mouse, and in a panel under its row.

import { languageField, translate } from "../../../core/text";
import { statAdditions } from "../../../game/rules/characters/stat-help";
import { isQuestItem, questItemNote } from "../../../game/rules/items/item-traits";
import type { ItemMeta } from "../../../game/rules/items/items";
import { touchFirst } from "../../account/fields";
import { makeButton } from "../../kit/elements";
import { itemNoteLines } from "../shared/item-lines";
import type { ShopFrame } from "./context";
import { bold, button, group, keyed, type Part, present } from "./parts";

/**
 * Gap in pixels between the tip and its host. A host whose right side is at 900 puts the tip's
 * left side at 910, if that fits.
 */
const besideHost = 10;
const edge = 4;

/** The first is the title. */
function itemLines(frame: ShopFrame, code: string, meta?: ItemMeta | null): HTMLElement[] {
  // The title's tail depends on the sign of `lv`: 12 gives "Lv.12", -3 gives "Rank 3", and 0 or
  // none gives nothing.
  const item = frame.item(code);
  const { name, lv = 0, stats } = item;
  const needed = lv > 0 ? `  Lv.${lv}` : lv < 0 ? `  Rank ${-lv}` : "";
  const lines = [
    `${name}${meta?.mlv ? ` ${meta.lv}/${meta.mlv}` : ""}${needed}`,
    statAdditions(stats),
    ...itemNoteLines(code, meta, frame.ctx.game.ch?.cid ?? 0, item),
    languageField(item, "des") || item.des_en,
    isQuestItem(code) && questItemNote,
  ];
  // The index is taken after `present` has dropped the empty entries. The title is the first
  // entry, so it keeps index 0 and the "tt" class whatever else is missing.
  return present(lines).map((line, i) => group(i === 0 ? "tt" : "td", line));
}

interface BlockOptions {
  /** Tells the row from the others of its page. */
  readonly key: number;
  readonly code: string;
  /** Absent where any piece of its code will do. */
  readonly meta?: ItemMeta | null;
  readonly title: string;
  /** Stands behind the title. */
  readonly tag?: Part;
  /** The panel's last line. */
  readonly extra?: string;
  readonly className?: string;
}

export class ItemDetails {
  /**
   * A single element serves all rows, so showing it for one host takes it away from the last.
   */
  private readonly tip = group("ectip");

  constructor(private readonly frame: ShopFrame) {
    // The tip hangs on the body, outside the page, so it would outlive the page or stay behind on
    // a scroll if these two hooks didn't remove it.
    frame.scope.add(() => this.hide());
    frame.scope.listen(frame.page, "scroll", () => this.hide(), { passive: true });
  }

  hide(): void {
    this.tip.remove();
  }

  private show(host: HTMLElement, lines: readonly HTMLElement[]): void {
    const { tip } = this;
    tip.replaceChildren(...lines);
    // This must come before the measuring: an element outside the document has an offset width and
    // height of 0.
    document.body.append(tip);
    const { left, right, top } = host.getBoundingClientRect();
    const { offsetWidth: width, offsetHeight: height } = tip;
    // With `right` 900, a tip 240 wide and a window of 1100, 900 + 10 + 240 is too much. The tip
    // then goes to the left, at `left` - 250, but no nearer to the window's side than `edge`.
    const fitsRight = right + besideHost + width <= innerWidth;
    tip.style.left = `${fitsRight ? right + besideHost : Math.max(edge, left - width - besideHost)}px`;
    // The inner minimum lifts a tip that would run out at the bottom: top 700, height 200 and
    // window 768 give 564. The outer maximum wins for a tip taller than the window, so that its
    // title stays in view.
    tip.style.top = `${Math.max(edge, Math.min(top, innerHeight - height - edge))}px`;
  }

  /** A row that begins with the item's icon and name, either of which unfolds the panel. */
  block(
    { key, code, meta, title, tag, extra, className = "" }: BlockOptions,
    ...parts: readonly Part[]
  ): HTMLElement {
    const { frame } = this;
    const panel = group("ecdetail");
    panel.hidden = true;
    const name = keyed(makeButton("ecname"), `about ${key}`);
    const words = bold(title);
    name.append(...present([words, tag]));
    const icon = frame.icon(code);
    const unfold = (): void => {
      this.hide();
      // The panel is filled at a click and not with the row, so a long list of rows builds no
      // details that nobody opens.
      panel.replaceChildren(
        ...itemLines(frame, code, meta),
        ...(extra ? [group("td muted", extra)] : []),
        button("ecbtn ghost eclinkbtn", translate("ดูในสารานุกรม"), "book", () =>
          frame.ctx.openBook(code, "market"),
        ),
      );
      panel.hidden = !panel.hidden;
    };
    for (const host of [icon, name]) {
      host.classList.add("ectiphost");
      host.addEventListener("click", unfold);
      // This skips just the two mouse listeners. The click that unfolds the panel is already set
      // by then.
      if (touchFirst()) continue;
      // For the name, the tip is placed beside the title's words and not beside the button, which
      // may be wider and also holds the tag.
      host.addEventListener("mouseenter", () =>
        this.show(host === name ? words : host, itemLines(frame, code, meta)),
      );
      host.addEventListener("mouseleave", () => this.hide());
    }
    return group("ecitem", group(`ecrow ${className}`, icon, name, ...parts), panel);
  }
}
