// One person in the list of friends or of the guild's members.
import { networkLayout } from "../geometry";
import type { Panel } from "../panel";
import { bareButton, fittedLabel, label, picture } from "../widgets";
import "./network.css";

export interface Person {
  /** What the window's selection calls him. */
  readonly id: number;
  readonly name: string;
  readonly online: boolean;
  /** Seconds since he was last seen. */
  readonly seen: number;
}

const hour = 3600;
const day = 24 * hour;

function timeAgo(seconds: number): string {
  if (!(seconds > 0)) return "";
  if (seconds < hour) return `${Math.max(1, Math.floor(seconds / 60))} min ago`;
  return seconds < day ? `${Math.floor(seconds / hour)} h ago` : `${Math.floor(seconds / day)} d ago`;
}

/** A click selects him, or takes the selection back. */
export function listRow(
  panel: Panel,
  body: HTMLElement,
  i: number,
  person: Person,
  sub: string,
  subClass: string,
): HTMLButtonElement {
  const { id, name, online, seen } = person;
  const at = networkLayout.row(i);
  const row = bareButton(body, at, online ? "frow online" : "frow");
  row.ariaPressed = String(panel.sel === id);
  if (panel.sel === id) picture(row, [0, 0, at[2], at[3]], "gamewindow/networkmenu/button_list_h");
  picture(row, [24, 6, 31, 31], `gamewindow/networkmenu/button_${online ? "online" : "offline"}icon`);
  fittedLabel(row, [68, 4, 185], name, 18).removeAttribute("title");
  const ago = online ? "" : timeAgo(seen);
  label(row, [68, 25, ago ? 160 : 300], sub, `sub ${subClass}`);
  label(row, [170, 4, 150], online ? "online" : "offline", "right presence");
  if (ago) label(row, [170, 26, 150], ago, "right sub");
  row.addEventListener("click", () => {
    panel.sel = panel.sel === id ? null : id;
    panel.render();
  });
  return row;
}
