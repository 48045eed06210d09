// The window in which the player's guide is read, page by page.
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import { classNames } from "../../kit/class-names";
import { closeButton } from "../../kit/close-button";
import { type ModalDialog, openDialog } from "../../kit/dialog";
import { makeButton, makeElement } from "../../kit/elements";
import { renderGuideSection } from "./guide-section";
import { type GuideSection, loadGuide } from "./guide-text";
import "./guide.css";

/** The table of contents. */
const contents = -1;

/**
 * Every change of page goes through page(), which keeps the index within its range and sets the
 * title, the buttons and the content together. The index is -1 for the table of contents and
 * counts the sections from 0.
 */
export class GuideWindow {
  /**
   * The elements are built once and shown again at each opening, so their listeners are added only
   * in the constructor.
   */
  private readonly box = makeElement("div", "gdwin panel frame");
  private readonly title = makeElement("b");
  private readonly previous = makeButton("gdbtn", translate("◀ ก่อนหน้า"));
  private readonly next = makeButton("gdbtn", translate("ถัดไป ▶"));
  private readonly main = makeElement("div", "gdmain");
  private sections: readonly GuideSection[] = [];
  private index = contents;
  private dialog: ModalDialog | null = null;

  constructor() {
    const all = makeButton("gdbtn", translate("☰ สารบัญ"));
    all.addEventListener("click", () => this.page(contents));
    this.previous.addEventListener("click", () => this.page(this.index - 1));
    this.next.addEventListener("click", () => this.page(this.index + 1));
    const close = closeButton(() => this.close(), "gdx");
    const head = makeElement("div", "gdhead");
    head.append(this.title, all, this.previous, this.next, close);
    // The arrow keys scroll it.
    this.main.tabIndex = -1;
    this.box.append(head, this.main);
  }

  get open(): boolean {
    return this.dialog !== null;
  }

  async show(index = contents): Promise<void> {
    // Asked for at each opening, because a load that failed gives an empty list and may succeed
    // the next time.
    this.sections = await loadGuide();
    // Comes after the wait and opens a dialog only if there is none, so two calls that overlap
    // share one. If the window is open already, only the page changes.
    this.dialog ??= openDialog({
      className: classNames.guide,
      box: this.box,
      heading: this.title,
      onLeave: () => this.close(),
    });
    this.page(index);
  }

  page(index: number): void {
    const { sections, main } = this;
    // With 8 sections the index runs from -1 to 7. With none, both ends are -1, so the contents
    // are shown and both buttons are disabled.
    this.index = clamp(index, contents, sections.length - 1);
    this.previous.disabled = this.index === contents;
    this.next.disabled = this.index === sections.length - 1;
    // Index -1 finds nothing in the array, and this is what selects the title and the table of
    // contents below.
    const section = sections[this.index];
    this.title.textContent = section ? section.title : translate("คู่มือการเล่น");
    main.replaceChildren(section ? renderGuideSection(section.lines) : this.contentsTable());
    // The same element holds every page, so a new one would otherwise begin where the last was
    // scrolled to.
    main.scrollTop = 0;
    // What had the focus may have gone with the last page.
    if (!this.box.querySelector("button:focus:enabled")) main.focus({ preventScroll: true });
  }

  private contentsTable(): HTMLElement {
    // No sections means that the guide could not be read or held none.
    if (this.sections.length === 0) return makeElement("p", null, translate("โหลดคู่มือไม่สำเร็จ"));
    const table = makeElement("div", "gdtoc");
    this.sections.forEach(({ title }, i) => {
      const row = makeButton("gdtocrow", `${i + 1}. ${title}`);
      row.addEventListener("click", () => this.page(i));
      table.append(row);
    });
    return table;
  }

  /**
   * Does nothing when no dialog is open. The sections and the index stay, but show() without an
   * index begins at the contents again.
   */
  close(): void {
    this.dialog?.scope.dispose();
    this.dialog = null;
  }
}
