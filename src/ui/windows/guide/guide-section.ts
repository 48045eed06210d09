// Shows one section of the guide as page elements.
import { makeElement } from "../../kit/elements";
import { inlineParts } from "./guide-text";

/**
 * Catches the heading without an anchor at its end: "### Pets {#pets}" gives "Pets".
 */
const smallHeading = /^###\s+(.*?)\s*(?:\{#[\w-]+\})?$/;
/**
 * The first group is filled for a bullet and missing for a number, which decides between the two
 * kinds of list. The number itself is not kept.
 */
const listItem = /^\s*(?:([-*])|\d+\.)\s+(.*)$/;
const dashes = /^-+$/;
const inlineTags = { bold: "b", key: "kbd" } as const;

/**
 * Text is appended as strings, which become text nodes, so tags written in the guide appear as
 * characters and are not built as elements.
 */
function write<T extends HTMLElement>(element: T, line: string): T {
  for (const [kind, text] of inlineParts(line))
    element.append(kind === "text" ? text : makeElement(inlineTags[kind], null, text));
  return element;
}

function makeRow(cells: readonly string[], tag: "th" | "td"): HTMLTableRowElement {
  const row = makeElement("tr");
  row.append(...cells.map((cell) => write(makeElement(tag), cell)));
  return row;
}

/**
 * Goes through the lines once. At most one of list and table is open at a time, and a line of
 * another kind, even an empty one, closes it. A numbered list after an empty line therefore starts
 * again at 1.
 */
export function renderGuideSection(lines: readonly string[]): HTMLElement {
  const body = makeElement("div", "gdbody");
  let list: HTMLUListElement | HTMLOListElement | null = null;
  let table: HTMLTableElement | null = null;

  /** Goes on with the last list or table, or starts a new one. */
  const addItem = (tag: "ul" | "ol", text: string): void => {
    table = null;
    if (list?.localName !== tag) {
      list = makeElement(tag);
      body.append(list);
    }
    list.append(write(makeElement("li"), text));
  };
  const addRow = (line: string): void => {
    // Cuts off the outer bars before splitting, so "| Key | Use |" gives "Key" and "Use" without
    // empty cells at the ends.
    const cells = line
      .slice(1, -1)
      .split("|")
      .map((cell) => cell.trim());
    // The line of dashes under a table's head is not shown.
    if (cells.every((cell) => dashes.test(cell))) return;
    list = null;
    // Noted before the table is made: the row that opens a table becomes its head.
    const head = table === null;
    if (table === null) {
      table = makeElement("table");
      body.append(table);
    }
    table.append(makeRow(cells, head ? "th" : "td"));
  };

  for (const raw of lines) {
    const line = raw.trimEnd();
    const item = listItem.exec(line);
    if (item) addItem(item[1] ? "ul" : "ol", item[2] ?? "");
    else if (line.startsWith("|")) addRow(line);
    else {
      list = null;
      table = null;
      const heading = smallHeading.exec(line)?.[1];
      if (heading !== undefined) body.append(write(makeElement("h4"), heading));
      else if (line.startsWith(">")) body.append(write(makeElement("blockquote"), line.replace(/^> ?/, "")));
      else if (line !== "") body.append(write(makeElement("p"), line));
    }
  }
  return body;
}
