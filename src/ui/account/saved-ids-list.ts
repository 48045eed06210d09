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
const edge = 4;

/** The ids that go on from what is typed; all of them when it is empty or one of them. */
export function offeredIds(ids: readonly string[], typed: string): readonly string[] {
  const start = typed.trim().toLowerCase();
  if (start === "" || ids.some((id) => sameId(id, start))) return ids;
  return ids.filter((id) => id.toLowerCase().startsWith(start));
}

export function offerSavedIds({ user, pass, remember, mark, box }: SavedIdsOptions): void {
  const list = makeElement("div", "idlist");
  list.id = "idlist";
  list.setAttribute("role", "listbox");
  list.setAttribute("aria-label", translate("ไอดีที่จำไว้"));
  list.hidden = true;
  box.append(list);
  user.setAttribute("role", "combobox");
  user.setAttribute("aria-autocomplete", "list");
  user.setAttribute("aria-controls", list.id);
  user.setAttribute("aria-expanded", "false");

  let rows: { id: string; row: HTMLElement }[] = [];
  let lit = -1;

  function close(): void {
    list.hidden = true;
    rows = [];
    lit = -1;
    user.setAttribute("aria-expanded", "false");
  }

  function light(index: number): void {
    rows[lit]?.row.classList.remove("on");
    lit = (index + rows.length) % rows.length;
    const row = rows[lit]?.row;
    row?.classList.add("on");
    row?.scrollIntoView({ block: "nearest" });
  }

  function pick(id: string): void {
    user.value = id;
    close();
    pass.focus();
  }

  function remove(id: string): void {
    writeSavedLoginIds(savedLoginIds().filter((other) => other !== id));
    if (user.value === id) user.value = "";
    refresh();
    user.focus();
  }

  function makeRow(id: string): HTMLElement {
    const row = makeElement("div", "idrow");
    const take = makeButton("idpick", id);
    take.setAttribute("role", "option");
    const drop = makeButton("idx", "×");
    drop.title = translate("ลบ {name}", { name: id });
    drop.setAttribute("aria-label", drop.title);
    take.addEventListener("click", () => pick(id));
    drop.addEventListener("click", () => remove(id));
    for (const button of [take, drop]) {
      button.tabIndex = -1;
      button.addEventListener("mousedown", (event) => event.preventDefault());
    }
    row.append(take, drop);
    return row;
  }

  function refresh(): void {
    const offered = remember.checked ? offeredIds(savedLoginIds(), user.value) : [];
    close();
    if (offered.length === 0) return;
    rows = offered.map((id) => ({ id, row: makeRow(id) }));
    list.replaceChildren(makeElement("div", "idhead", translate("ไอดีที่จำไว้")), ...rows.map(({ row }) => row));
    list.classList.remove("up");
    list.hidden = false;
    list.classList.toggle("up", list.getBoundingClientRect().bottom > innerHeight - edge);
    user.setAttribute("aria-expanded", "true");
  }

  function press(event: KeyboardEvent): void {
    const { key } = event;
    if (list.hidden) {
      if (key === "ArrowDown") refresh();
      return;
    }
    const on = rows[lit];
    if (key === "ArrowDown") light(lit + 1);
    else if (key === "ArrowUp") light(lit < 0 ? -1 : lit - 1);
    else if (key === "Enter" && on) pick(on.id);
    else if (key === "Delete" && on) remove(on.id);
    else if (key === "Escape") close();
    else return;
    event.preventDefault();
    event.stopPropagation();
  }

  const showMark = (): void => {
    mark.style.visibility = remember.checked ? "" : "hidden";
  };

  const ids = savedLoginIds();
  remember.checked = ids.length > 0 && wantsIdsRemembered();
  if (remember.checked && user.value === "") user.value = ids[0] ?? "";
  showMark();
  remember.addEventListener("change", () => {
    showMark();
    if (!remember.checked) close();
  });

  for (const type of ["focus", "click", "input"]) user.addEventListener(type, refresh);
  user.addEventListener("keydown", press);
  user.addEventListener("blur", () => {
    realClock.setTimeout(() => {
      if (document.activeElement !== user && !list.contains(document.activeElement)) close();
    }, blurPatience);
  });
  document.addEventListener("pointerdown", (event) => {
    const at = event.target;
    if (at instanceof Node && !list.contains(at) && at !== user) close();
  });
}
