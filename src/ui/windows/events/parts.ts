// The pieces that the pages of the events window are made of.
import { refusalTexts, type TextKey, translate } from "../../../core/text";
import type { RewardRecord } from "../../../game/rules/economy/rewards";
import { itemIconUrl } from "../../../game/rules/items/items";
import { windowRefusals } from "../../../net/window-refusals";
import { actionButton, makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import type { ClaimResult } from "./controller";

type Child = Node | string | false | null | undefined;

/** An element with what it holds; what is false or missing is left out. */
export function holder<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className: string,
  ...children: Child[]
): HTMLElementTagNameMap[Tag] {
  const element = makeElement(tag, className);
  for (const child of children) if (child) element.append(child);
  return element;
}

/** The class names whose condition holds. */
export const classes = (base: string, more: Readonly<Record<string, boolean>>): string =>
  [base, ...Object.keys(more).filter((name) => more[name])].join(" ");

export const helpLine = (text: string, className = "evhelp"): HTMLElement =>
  makeElement("p", className, text);

export const pageHead = (title: string, beside: HTMLElement | string): HTMLElement =>
  holder("div", "evhead", makeElement("h3", null, title), holder("span", "", beside));

/** By its key a button gets the focus back when its page is drawn again. */
export function keyedButton(
  key: string,
  className: string,
  onClick: () => void,
  ...children: Child[]
): HTMLButtonElement {
  const button = actionButton("", onClick, className);
  button.dataset["key"] = key;
  for (const child of children) if (child) button.append(child);
  return button;
}

export const readyDot = (): HTMLElement => makeElement("i", "evdot");

export function rewardIcon({ k, c = "" }: RewardRecord, extraClass = ""): HTMLImageElement {
  const isWord = k !== "item" && k !== "jil";
  const skin = k === "jil" ? "mailbox/mailbox_cashicon" : `complete/${k === "exp" || k === "rp" ? k : "gil"}`;
  return makeImage(
    k === "item" ? itemIconUrl(c) : skinImage(skin),
    `evicon ${isWord ? "word " : ""}${extraClass}`.trim(),
  );
}

const errorText = refusalTexts(windowRefusals.eventClaim, {
  taken: "รับรางวัลนี้ไปแล้ว",
  tooEarly: "เวลาออนไลน์ยังไม่ครบ",
  noSpins: "สิทธิ์หมุนวันนี้หมดแล้ว",
  noJil: "Jil ไม่พอ",
  noTicket: "ไม่มีตั๋วในกระเป๋า",
  closed: "กิจกรรมนี้ปิดอยู่",
  unknown: "ทำรายการนี้ไม่ได้",
  noHero: "ต้องอยู่ในเกมกับตัวละครก่อน",
});

export const claimErrorText = ({ ret }: ClaimResult, late: TextKey, otherwise: TextKey): string =>
  ret === "late" ? translate(late) : errorText(ret, otherwise);

/**
 * Makes what is shown read like the new nodes, and keeps every element that is of the same kind as before. So a page
 * that counts down keeps its scrolling, its focus and the button under a finger. Old listeners stay with it.
 */
export function updateInPlace(shown: Element, fresh: readonly Node[]): void {
  const old = [...shown.childNodes];
  for (const node of old.splice(fresh.length)) node.remove();
  fresh.forEach((node, i) => {
    const kept = old[i];
    if (!kept) shown.append(node);
    else if (
      kept instanceof Element &&
      node instanceof Element &&
      kept.tagName === node.tagName &&
      kept.className === node.className
    ) {
      kept.toggleAttribute("disabled", node.hasAttribute("disabled"));
      updateInPlace(kept, [...node.childNodes]);
    } else if (kept.nodeType !== node.TEXT_NODE || node.nodeType !== node.TEXT_NODE) kept.replaceWith(node);
    else if (kept.nodeValue !== node.nodeValue) kept.nodeValue = node.nodeValue;
  });
}
