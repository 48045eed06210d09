// A look at another player: his gear, fashion and stats as far as he lets them be seen, and his hero turning.

import { config } from "../../../core/config";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import { StatKeys } from "../../../game/rules/characters/characters";
import { StatMarks, statAdditions } from "../../../game/rules/characters/stat-help";
import { FashionSlots, itemIconUrl, splitCodes } from "../../../game/rules/items/items";
import type { ItemTable } from "../../../game/rules/static-data";
import type { InspectRecord } from "../../../net/session/session-social";
import { buildHeroFromLook } from "../../../world/heroes/heroes";
import { makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import { tellWhenTapped } from "../shared/tooltip";
import { showHeroPreview } from "./hero-preview";
import { inspectSheet } from "./inspect-sheet";
import { PlayerDialog } from "./player-dialog";

/**
 * The keys are the letters that item codes start with, and their order is that of the cells. The
 * labels also go into the names of the slot pictures, so a new wording needs a new picture.
 */
const slotLabels = { w: "Weapon", a: "Armor", c: "Accessory", b: "Boots", t: "Trinket", p: "Pet" } as const;
type SlotLetter = keyof typeof slotLabels;

/**
 * Bits of the record's shows field: 5 opens gear and fashion but keeps the stats back.
 */
const Shows = { gear: 1, stats: 2, fashion: 4 } as const;

const hiddenText = translate("ไม่เปิดให้ดู");
/**
 * Lower case lets callers pass labels as they are written: slot_Weapon asks for slot_weapon.
 */
const menuPicture = (name: string): string => skinImage(`gamewindow/itemmenu/${name.toLowerCase()}`);

/**
 * Without a code only the empty slot's picture is shown, and an empty tip leaves the cell without
 * a tooltip.
 */
function slotCell(letter: SlotLetter, code: string | undefined, tip: string): HTMLElement {
  const cell = makeElement("figure", "in-slot");
  const label = slotLabels[letter];
  cell.append(makeImage(menuPicture(`slot_${label}`)), code ? makeImage(itemIconUrl(code), "in-icon") : "");
  cell.append(makeElement("figcaption", null, label));
  if (tip) tellWhenTapped(cell).title = tip;
  return cell;
}

function section(heading: string, cells: readonly HTMLElement[]): HTMLElement {
  const box = makeElement("section", "in-slots");
  box.append(makeElement("h3", null, heading), ...cells);
  return box;
}

/**
 * When several codes start with the letter the last one wins, and none gives undefined.
 */
const codeIn = (codes: string, letter: string): string | undefined =>
  splitCodes(codes).findLast((code) => code.startsWith(letter));

export class InspectWindow extends PlayerDialog {
  constructor(
    private readonly record: InspectRecord,
    private readonly items: ItemTable,
  ) {
    super("inwin", record.name);
    const { race, equipment, skin, fashion } = record;
    const canvas = makeElement("canvas");
    const gear = makeElement("div", "in-gear");
    gear.append(
      section(
        "Equipment",
        (Object.keys(slotLabels) as SlotLetter[]).map((letter) => this.gearSlot(letter)),
      ),
      section(
        "Fashion",
        FashionSlots.map((letter) => this.fashionSlot(letter)),
      ),
    );
    this.body.append(canvas, gear, this.figures());
    // The hero loads while the rest of the window can already be read. The preview gets the
    // window's scope, so closing the window also ends the turning. A model that doesn't load is
    // dealt with inside the preview; the catch here is for other failures, such as a renderer that
    // can't be made.
    const hero = buildHeroFromLook(config.assetBase, race, equipment, skin, fashion);
    showHeroPreview(canvas, hero, this.scope).catch((error) => console.warn("[inspect]", error));
  }

  private shows(bit: number): boolean {
    return (this.record.shows & bit) !== 0;
  }

  /**
   * An item's own name comes first. A code starting with a_ that the table lacks is called the
   * plain dress of the race; anything else without a name shows its code.
   */
  private nameOf(code: string): string {
    const item = ownValue(this.items, code);
    return item?.name || (!item && code.startsWith("a_") ? translate("ชุดธรรมดาของเผ่า") : code);
  }

  private gearSlot(letter: SlotLetter): HTMLElement {
    // A hidden trinket slot looks like an empty one, while the other letters say that they are
    // hidden.
    if (!this.shows(Shows.gear)) return slotCell(letter, undefined, letter === "t" ? "" : hiddenText);
    // The pet has a field of its own in the record and isn't looked up among the equipment codes.
    const code = letter === "p" ? this.record.pet : codeIn(this.record.equipment, letter);
    if (!code) return slotCell(letter, undefined, "");
    const { lv, stats } = ownValue(this.items, code) ?? {};
    // False when the stats are hidden; the filter below then drops it, and the tip is the name
    // line alone.
    const additions = this.shows(Shows.stats) && statAdditions(stats);
    const tip = [this.nameOf(code) + (lv ? `  Lv.${lv}` : ""), additions];
    return slotCell(letter, code, tip.filter(Boolean).join("\n"));
  }

  private fashionSlot(letter: SlotLetter): HTMLElement {
    if (!this.shows(Shows.fashion)) return slotCell(letter, undefined, hiddenText);
    const code = codeIn(this.record.fashion, letter);
    return slotCell(letter, code, code ? `${this.nameOf(code)}\n${translate("แฟชั่น (รูปลักษณ์เท่านั้น)")}` : "");
  }

  private figures(): HTMLElement {
    const { gear, weight, speed } = inspectSheet(this.record, this.items);
    // Both figures depend on what is worn, so they turn into a question mark when the gear is
    // hidden.
    const known = (text: string): string => (this.shows(Shows.gear) ? text : "?");
    const box = makeElement("div", "in-figures");
    const stats = makeElement("div", "in-stats");
    for (const key of StatKeys) {
      const row = makeElement("div");
      // A negative addition brings its own minus sign, so only the others get a plus: 3 reads +3,
      // 0 reads +0 and -2 stays -2.
      row.append(
        makeImage(menuPicture(`stat_${StatMarks[key]}`)),
        makeElement("span", null, StatMarks[key]),
        makeElement("b", null, this.record.stats[key]),
        makeElement("i", null, `${gear[key] < 0 ? "" : "+"}${gear[key]}`),
      );
      stats.append(row);
    }
    box.append(
      stats,
      makeElement("p", null, `Speed ${known(speed.toFixed(1))} t/s`),
      makeElement("p", null, `Weight ${known(String(weight))} tg`),
    );
    return box;
  }
}
