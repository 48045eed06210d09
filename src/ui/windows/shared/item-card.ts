// The card that a right click on an item pins beside the pointer: what the item is, and what can be done with it.
import { closeTitle } from "../../kit/close-button";
import { makeButton, makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { keyRanks, onKeyDown } from "../../kit/key-stack";
import "./item-card.css";

export interface StackAction {
  readonly label: string;
  readonly fn: () => void;
  readonly off?: boolean;
  readonly gold?: boolean;
  readonly title?: string;
}

export interface ItemCardOptions {
  /** The first text is the title. Empty texts are left out. */
  readonly lines: readonly (string | HTMLElement | null | undefined)[];
  readonly actions?: readonly StackAction[];
  /** Where the pointer is; without it the card stands in the middle. */
  readonly at?: { readonly clientX: number; readonly clientY: number } | null;
}

const edge = 8;
const besidePointer = 16;
const abovePointer = 20;

/** The open card. */
let itemCardOpen: HTMLElement | null = null;
let listening = false;

function closeItemCard(): void {
  itemCardOpen?.remove();
  itemCardOpen = null;
}

function listen(): void {
  if (listening) return;
  listening = true;
  const pressedElsewhere = ({ target }: PointerEvent): void => {
    if (itemCardOpen && !(target instanceof Node && itemCardOpen.contains(target))) closeItemCard();
  };
  addEventListener("pointerdown", pressedElsewhere, true);
  onKeyDown(keyRanks.card, (event) => {
    if (event.key !== "Escape" || !itemCardOpen) return false;
    closeItemCard();
    return true;
  });
}

function makeAction({ label, fn, off = false, gold, title }: StackAction): HTMLButtonElement {
  const button = makeButton(gold ? "ptbtn gold" : "ptbtn", label);
  button.disabled = off;
  if (title) button.title = title;
  button.addEventListener("click", (event) => {
    event.stopPropagation();
    closeItemCard();
    fn();
  });
  return button;
}

export function showItemCard({ lines, actions = [], at = null }: ItemCardOptions): HTMLElement {
  closeItemCard();
  const card = makeElement("div", "ptip pinned itemcard");
  lines.forEach((line, i) => {
    if (line) card.append(typeof line === "string" ? makeElement("div", i === 0 ? "tt" : "td", line) : line);
  });
  const close = makeButton("ptclose", "×");
  close.title = closeTitle();
  close.addEventListener("click", closeItemCard);
  card.append(close);
  if (actions.length > 0) {
    const row = makeElement("div", "ptacts");
    row.append(...actions.map(makeAction));
    card.append(row);
  }
  document.body.append(card);
  itemCardOpen = card;
  guiSound("tick", 0.5);
  placeCard(card, at?.clientX ?? innerWidth / 2, at?.clientY ?? innerHeight / 2);
  listen();
  return card;
}

/** Beside the pointer, on the side where there is room. */
function placeCard(card: HTMLElement, x: number, y: number): void {
  const width = card.offsetWidth;
  const height = Math.min(card.offsetHeight, innerHeight - 2 * edge);
  const onTheRight = x + besidePointer + width <= innerWidth - edge;
  const left = onTheRight ? x + besidePointer : x - besidePointer - width;
  card.style.left = `${Math.max(edge, Math.min(left, innerWidth - width - edge))}px`;
  card.style.top = `${Math.max(edge, Math.min(y - abovePointer, innerHeight - height - edge))}px`;
}
