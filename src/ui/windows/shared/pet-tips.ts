// Shows how far a pet has come, wherever a pet that grows is shown as an item.
import { clamp } from "../../../core/numbers";
import { listOr, numberOr, ownValue, recordOr, textOr } from "../../../core/read";
import { translate } from "../../../core/text";
import { makeElement } from "../../kit/elements";
import { hideTooltip, showTooltip } from "./tooltip";
import "./item-card.css";

/** What the server tells about the character's pets. */
interface PetLevels {
  readonly max: number;
  /** By the code without its digits: level and experience. */
  readonly kinds: Readonly<Record<string, unknown>>;
  /** The pet that is out, with its level and experience. */
  readonly code: string;
  readonly lv: number;
  readonly exp: number;
  /** The experience that leads out of each level, from level 1. */
  readonly table: readonly unknown[];
  /** The same where the table ends. */
  readonly next: number;
  /** Bonus percent for each level above 1. */
  readonly per: number;
  readonly share: number;
}

export interface PetLevelInfo {
  readonly lv: number;
  readonly exp: number;
  /** 0 at the top level. */
  readonly next: number;
  readonly max: number;
  /** Percent. */
  readonly bonus: number;
  readonly share: number;
  /** This very pet is out. */
  readonly out: boolean;
}

const usualTop = 10;

let petLevels: PetLevels | null = null;

/** Takes the record as the server sends it, or null. */
export function setPetLevelInfo(record: unknown): void {
  if (typeof record !== "object" || record === null) {
    petLevels = null;
    return;
  }
  const { max, kinds, code, lv, exp, table, next, per, share } = recordOr(record);
  petLevels = {
    max: numberOr(max) || usualTop,
    kinds: recordOr(kinds),
    code: textOr(code),
    lv: numberOr(lv),
    exp: numberOr(exp),
    table: listOr(table),
    next: numberOr(next),
    per: numberOr(per),
    share: numberOr(share),
  };
}

const isLevelledPetCode = (code: string): boolean => /^p_[a-z]+\d+$/.test(code);
const petCodeStem = (code: string): string => code.replace(/\d+$/, "");

export function petLevelInfo(code: string): PetLevelInfo | null {
  if (!petLevels || !isLevelledPetCode(code)) return null;
  const { max, kinds, table, per, share } = petLevels;
  const stem = petCodeStem(code);
  const isOut = petCodeStem(petLevels.code) === stem;
  const [level, exp] = isOut ? [petLevels.lv, petLevels.exp] : listOr(ownValue(kinds, stem));
  const lv = clamp(numberOr(level) || 1, 1, max);
  const next = lv >= max ? 0 : numberOr(table[lv - 1]) || petLevels.next;
  return {
    lv,
    exp: next ? Math.max(0, numberOr(exp)) : 0,
    next,
    max,
    bonus: (lv - 1) * per,
    share,
    out: petLevels.code === code,
  };
}

export function petLevelBand(info: PetLevelInfo | null | undefined): HTMLElement | null {
  if (!info) return null;
  const { lv, max, exp, next, bonus, out } = info;
  const band = makeElement("div", "petband");
  const bar = makeElement("div", "petbar");
  const fill = makeElement("div", "petfill");
  fill.style.width = `${next ? Math.floor((100 * Math.min(exp, next)) / next) : 100}%`;
  bar.append(fill);
  band.append(
    makeElement("div", "petlvl", translate("สัตว์เลี้ยง Lv {lv}/{max}", { lv, max })),
    bar,
    makeElement("div", "petexp", next ? `EXP ${exp}/${next}` : translate("เลเวลสูงสุด")),
  );
  if (bonus > 0) {
    const text = translate("โบนัส EXP / Gil จากภารกิจ +{bonus}%", { bonus });
    band.append(makeElement("div", "petexp", out ? text : text + translate(" เมื่อนำออกมา")));
  }
  return band;
}

/** Gives a pet's element the tooltip in place of its title. Anything else stays as it is. */
export function attachPetTooltip<T extends HTMLElement>(
  element: T,
  code: string,
  title: string | null = null,
): T {
  if (!isLevelledPetCode(code)) return element;
  const lines = (element.title || title || "").split("\n").filter(Boolean);
  element.removeAttribute("title");
  element.addEventListener("pointerenter", () => {
    const band = petLevelBand(petLevelInfo(code));
    if (band) {
      element.removeAttribute("title");
      showTooltip(element, lines, band);
    } else element.title = lines.join("\n");
  });
  element.addEventListener("pointerleave", () => hideTooltip(element));
  return element;
}
