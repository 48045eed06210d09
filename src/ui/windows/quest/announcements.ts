// What tells of a quest's beginning and end: a banner across the screen, and a card that says what to do now.

import { realClock } from "../../../core/clock";
import { deviceInUse } from "../../../core/device";
import { withInputNames } from "../../../core/input-names";
import { groupDigits } from "../../../core/numbers";
import { translate } from "../../../core/text";
import { itemIconUrl } from "../../../game/rules/items/items";
import { bodyClasses } from "../../kit/class-names";
import { makeElement, makeImage } from "../../kit/elements";
import { markWhileShown } from "../../kit/shown-marks";
import { skinImage } from "../../kit/skin";
import { designHeight } from "../npc/kit/placement";
import { questBanners } from "./geometry";
import { bannerNames } from "./signs";
import "./announcements.css";

/** Milliseconds. */
const bannerTime = 2000;
const cardTime = { auto: 4000, byHand: 8000, fading: 250 };

export function questBanner(kind: keyof typeof questBanners): void {
  document.querySelector(".qg-banner")?.remove();
  const [width, height] = questBanners[kind];
  const banner = makeImage(skinImage(`questwindow/quest${kind}`), "qg-banner");
  banner.alt = translate(bannerNames[kind]);
  for (const [name, value] of Object.entries({
    bw: `${width}px`,
    bh: `${height}px`,
    qs: innerHeight / designHeight,
  }))
    banner.style.setProperty(`--${name}`, String(value));
  document.body.append(banner);
  const unmark = markWhileShown(banner, bodyClasses.withTitle);
  realClock.setTimeout(() => {
    banner.remove();
    unmark();
  }, bannerTime);
}

export interface AcceptedQuest {
  readonly name: string;
  readonly giver: string;
  readonly todo: string;
  readonly where: string;
  readonly exp: number;
  readonly gil: number;
  readonly items: readonly { readonly code: string; readonly name: string; readonly qty: number }[];
  readonly auto: boolean;
}

/** Gives what closes it. */
export function questAcceptedCard({
  name,
  giver,
  todo,
  where,
  exp,
  gil,
  items,
  auto,
}: AcceptedQuest): () => void {
  document.querySelector(".qcard")?.remove();
  const card = makeElement("div", "qcard panel");
  card.role = "status";
  const rows = makeElement("dl");
  const addRow = (title: string, ...parts: (string | HTMLElement)[]): void => {
    if (!parts.some(Boolean)) return;
    const value = makeElement("dd");
    value.append(...parts);
    rows.append(makeElement("dt", null, title), value);
  };
  const chips = items.map((item) => {
    const chip = makeElement("span", "qchip");
    chip.append(makeImage(itemIconUrl(item.code)), `${item.name} ×${item.qty}`);
    return chip;
  });
  const amounts = [exp && `${groupDigits(exp)} EXP`, gil && `${groupDigits(gil)} Gil`]
    .filter(Boolean)
    .join(" · ");
  addRow(translate("ผู้ให้เควส"), giver);
  addRow(translate("ต้องทำ"), todo);
  addRow(translate("ที่ไหน"), where);
  addRow(translate("รางวัล"), amounts, ...chips);
  const hint = auto
    ? translate("ออโต้เควสจะพาไปเอง")
    : deviceInUse() === "pad"
      ? // The quest box takes a pointer.
        withInputNames(translate("เปิดแผนที่ด้วย {map} เพื่อเดินไปเอง"))
      : translate("กด ▶ ที่ขั้นในกล่องเควสเพื่อเดินไปเอง หรือเปิด ออโต้เควส");
  card.append(
    makeElement("b", null, translate("รับเควสแล้ว: {name}", { name })),
    rows,
    makeElement("p", null, hint),
  );

  const close = (): void => {
    realClock.clearTimeout(timer);
    card.classList.add("gone");
    realClock.setTimeout(() => card.remove(), cardTime.fading);
  };
  const timer = realClock.setTimeout(close, auto ? cardTime.auto : cardTime.byHand);
  card.addEventListener("pointerdown", (event) => {
    event.stopPropagation();
    close();
  });
  document.body.append(card);
  return close;
}
