// The remembered ids under the id field of the log-in screen, to pick from and to throw away.
import { realClock } from "../../core/clock";
import { translate } from "../../core/text";
import { makeButton, makeElement } from "../kit/elements";
import { sameId, savedLoginIds, wantsIdsRemembered, writeSavedLoginIds } from "./saved-ids";

export interface SavedIdsOptions {
  readonly user: HTMLInputElement;
  readonly pass: HTMLInputElement;
  readonly remember: HTMLInputElement;
  /** The tick of the remember box. */
  readonly mark: HTMLElement;
  readonly box: HTMLElement;
}

/** A press on the list reaches it before the field has lost the focus for good. */
const blurPatience = 120;
/**
 * Pixels to keep free between the list and the lower end of the viewport.
 */
const edge = 4;

/** The ids that go on from what is typed; all of them when it is empty or one of them. */
export function offeredIds(ids: readonly string[], typed: string): readonly string[] {
  // With the ids "anna" and "bob", typing "AN" leaves "anna", but the full "anna" offers both
  // again. Otherwise a field that is already filled in would hide the other ids.
  const start = typed.trim().toLowerCase();
  if (start === "" || ids.some((id) => sameId(id, start))) return ids;
  return ids.filter((id) => id.toLowerCase().startsWith(start));
}

/**
 * The list is open exactly when root is not hidden. Each refresh closes it and builds the rows
 * anew, so rows and lit never describe an older set of ids.
 */
class SavedIdsList {
  private readonly root = makeElement("div", "idlist");
  private rows: { id: string; row: HTMLElement }[] = [];
  /**
   * Index into rows of the highlighted one, or -1 for none.
   */
  private lit = -1;

  constructor(private readonly form: SavedIdsOptions) {
    const { root } = this;
    const { user, box } = form;
    root.id = "idlist";
    root.setAttribute("role", "listbox");
    root.setAttribute("aria-label", translate("ไอดีที่จำไว้"));
    root.hidden = true;
    box.append(root);
    user.setAttribute("role", "combobox");
    user.setAttribute("aria-autocomplete", "list");
    user.setAttribute("aria-controls", root.id);
    user.setAttribute("aria-expanded", "false");

    // Clicking a field that already has the focus fires no focus event, so click is needed to
    // reopen the list after Escape.
    for (const type of ["focus", "click", "input"]) user.addEventListener(type, () => this.refresh());
    user.addEventListener("keydown", (event) => this.press(event));
    user.addEventListener("blur", () => {
      realClock.setTimeout(() => {
        // Looks at where the focus has settled after the wait: back in the field or inside the
        // list, the list stays open.
        if (document.activeElement !== user && !root.contains(document.activeElement)) this.close();
      }, blurPatience);
    });
    document.addEventListener("pointerdown", ({ target }) => {
      if (target instanceof Node && !root.contains(target) && target !== user) this.close();
    });
  }

  close(): void {
    this.root.hidden = true;
    this.rows = [];
    this.lit = -1;
    this.form.user.setAttribute("aria-expanded", "false");
  }

  /** Opens the list with the ids that fit now. */
  private refresh(): void {
    const { root } = this;
    const { user, remember } = this.form;
    const offered = remember.checked ? offeredIds(savedLoginIds(), user.value) : [];
    // Comes before the early return, so a list that no longer fits the typed text disappears.
    this.close();
    if (offered.length === 0) return;
    this.rows = offered.map((id) => ({ id, row: this.makeRow(id) }));
    const head = makeElement("div", "idhead", translate("ไอดีที่จำไว้"));
    root.replaceChildren(head, ...this.rows.map(({ row }) => row));
    // The list is measured only once it is visible and in its normal place, since a hidden element
    // has no size and a flipped one would give the wrong edge. In a viewport 700 high, a bottom at
    // 697 flips it up and one at 696 does not.
    root.classList.remove("up");
    root.hidden = false;
    root.classList.toggle("up", root.getBoundingClientRect().bottom > innerHeight - edge);
    user.setAttribute("aria-expanded", "true");
  }

  private makeRow(id: string): HTMLElement {
    const row = makeElement("div", "idrow");
    const take = makeButton("idpick", id);
    take.setAttribute("role", "option");
    const drop = makeButton("idx", "×");
    drop.title = translate("ลบ {name}", { name: id });
    drop.setAttribute("aria-label", drop.title);
    take.addEventListener("click", () => this.pick(id));
    drop.addEventListener("click", () => this.remove(id));
    for (const button of [take, drop]) {
      // Tab skips these buttons, and the cancelled mousedown leaves the focus in the id field, so
      // the arrow keys go on working after a press on a row.
      button.tabIndex = -1;
      button.addEventListener("mousedown", (event) => event.preventDefault());
    }
    row.append(take, drop);
    return row;
  }

  private pick(id: string): void {
    const { user, pass } = this.form;
    // Setting the value from code fires no input event, so this does not open the list again.
    user.value = id;
    this.close();
    pass.focus();
  }

  private remove(id: string): void {
    const { user } = this.form;
    // Filters the stored ids rather than the rows, which may hold only those that fit the typed
    // text; the others would be lost.
    writeSavedLoginIds(savedLoginIds().filter((other) => other !== id));
    // Must precede refresh, which chooses the rows by the field's value.
    if (user.value === id) user.value = "";
    this.refresh();
    user.focus();
  }

  private light(index: number): void {
    const { rows } = this;
    rows[this.lit]?.row.classList.remove("on");
    // Wraps at both ends: with three rows, 3 becomes 0 and -1 becomes 2. It needs at least one
    // row, which holds because refresh leaves the list closed when nothing is offered.
    this.lit = (index + rows.length) % rows.length;
    const row = rows[this.lit]?.row;
    row?.classList.add("on");
    row?.scrollIntoView({ block: "nearest" });
  }

  private press(event: KeyboardEvent): void {
    const { key } = event;
    // While the list is closed only ArrowDown does something here; Enter and the rest keep their
    // usual effect in the field.
    if (this.root.hidden) {
      if (key === "ArrowDown") this.refresh();
      return;
    }
    const on = this.rows[this.lit];
    // With nothing lit, ArrowDown goes from -1 to the first row. ArrowUp passes -1 itself to reach
    // the last row, as -2 would land on the one before it. Enter and Delete need a lit row, or
    // else they are left to the field.
    if (key === "ArrowDown") this.light(this.lit + 1);
    else if (key === "ArrowUp") this.light(this.lit < 0 ? -1 : this.lit - 1);
    else if (key === "Enter" && on) this.pick(on.id);
    else if (key === "Delete" && on) this.remove(on.id);
    else if (key === "Escape") this.close();
    else return;
    // Reached only by keys the list has used, so they neither move the caret nor get to handlers
    // further out.
    event.preventDefault();
    event.stopPropagation();
  }
}

/** Fills in the id that came last, and offers the others under the field while the player wants ids remembered. */
export function offerSavedIds(form: SavedIdsOptions): void {
  const { user, remember, mark } = form;
  const list = new SavedIdsList(form);
  const showMark = (): void => {
    // Changing visibility, unlike display, keeps the mark's space, so the form does not shift.
    mark.style.visibility = remember.checked ? "" : "hidden";
  };
  const ids = savedLoginIds();
  remember.checked = ids.length > 0 && wantsIdsRemembered();
  // Text that is already in the field is left alone.
  if (remember.checked && user.value === "") user.value = ids[0] ?? "";
  showMark();
  remember.addEventListener("change", () => {
    showMark();
    // Unticking only closes the list here; the stored ids are not touched.
    if (!remember.checked) list.close();
  });
}
