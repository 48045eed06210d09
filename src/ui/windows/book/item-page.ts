// One item's page of the encyclopedia: what it is, where it comes from, and what is made of it.

import { groupDigits } from "../../../core/numbers";
import { ownValue } from "../../../core/read";
import { englishOn, type TextKey, translate } from "../../../core/text";
import { StatKeys } from "../../../game/rules/characters/characters";
import { StatMarks } from "../../../game/rules/characters/stat-help";
import { craftMaterials, tradeMaterials } from "../../../game/rules/economy/materials";
import { boxItemPattern } from "../../../game/rules/items/item-catalog";
import {
  GradeLabels,
  isQuestItem,
  itemGrade,
  itemName,
  itemRarity,
  questItemNote,
  RarityLabels,
} from "../../../game/rules/items/item-traits";
import { type MissionTable, missionName } from "../../../game/rules/mission-table";
import type { ItemRecord } from "../../../game/rules/static-data";
import { actionButton, makeElement } from "../../kit/elements";
import { chanceText } from "../shared/item-lines";
import { type BookOptions, itemIconWithTip, requirementLabel } from "./book-parts";

/** The chance is in hundredths of a percent. */
export type MissionDrop = readonly [mission: number, chance: number, least: number, most: number];

/** Undefined while they aren't known, null when asking for them has failed. */
export type KnownDrops = readonly MissionDrop[] | null | undefined;

type Line = string | readonly (string | HTMLElement)[];

/** The services whose products are listed by lab. Their recipes all stand under "compound". */
const labs = ["compound", "cooking", "alchemist", "gadget"] as const;

const labNames: Readonly<Record<string, TextKey>> = {
  compound: "ช่างตีเหล็ก",
  cooking: "ร้านอาหาร",
  alchemist: "ห้องแล็บนักเล่นแร่",
  gadget: "ห้องแล็บวิศวกร",
  collector: "การสะสมไอเทม",
  petTrade: "ร้านสัตว์เลี้ยง",
};

const shopNpcNames: Readonly<Record<string, TextKey>> = {
  Owl1: "ซินฟู",
  Owl2: "หลินหลิน",
  Koala: "โคอาล่า",
  Reindeer: "เรนเดียร์ (ร้าน Rank)",
  Panther1: "แพนเธอร์ (ร้าน Rank)",
  Turtle1: "เต่า",
  Hippo1: "ฮิปโป",
  Bank: "ธนาคาร",
};

const mostDrops = 12;
const mostUses = 16;
const loading = translate("กำลังโหลด...");

function labelOf(table: Readonly<Record<string, TextKey>>, key: string): string {
  const label = ownValue(table, key);
  return label ? translate(label) : key;
}

function dropLine(missions: MissionTable, [code, chance, least, most]: MissionDrop): string {
  const mission = missions.get(code);
  const chapter = code > 100 && code < 900 ? `${Math.floor(code / 100)}/${code % 100} ` : "";
  const name = mission
    ? chapter + (missionName(mission) || mission.name_en || `#${code}`)
    : translate("ภารกิจ {code}", { code });
  return `${name} · ${(chance / 100).toFixed(chance < 100 ? 2 : 1)}% · x${least === most ? least : `${least}-${most}`}`;
}

function section(heading: string, lines: readonly Line[]): HTMLElement[] {
  const rows = lines.map((line) => {
    const row = makeElement("div", "ec-line");
    row.append(...(typeof line === "string" ? [line] : line));
    return row;
  });
  return rows.length > 0 ? [makeElement("h4", null, heading), ...rows] : [];
}

function head(code: string, item: ItemRecord): HTMLElement {
  const { name = "", lv, price = 0 } = item;
  const grade = itemGrade(name);
  const rarity = itemRarity(code, item);
  const cost = price === 0 ? "" : `${groupDigits(Math.abs(price))} ${price > 0 ? "Gil" : "Jil"}`;
  const graded = grade ? translate(" · ระดับชื่อ {grade}", { grade: GradeLabels[grade] }) : "";
  const box = makeElement("div", "ec-head");
  box.append(
    itemIconWithTip(code),
    makeElement("h3", null, name || code),
    makeElement("small", null, [code, requirementLabel(lv), cost].filter(Boolean).join(" · ")),
    makeElement("small", `rarity${rarity}`, RarityLabels[rarity] + graded),
  );
  return box;
}

function about(code: string, { des_en, des_th, stats = {} }: ItemRecord): HTMLElement[] {
  const additions = StatKeys.flatMap((key) => {
    const value = stats[key];
    return value ? `${StatMarks[key]} ${value > 0 ? "+" : ""}${value}` : [];
  });
  const texts = [
    ["ec-about", englishOn ? des_en || des_th : des_th || des_en],
    ["ec-warning", isQuestItem(code) ? questItemNote : ""],
    ["ec-stats", additions.join("   ")],
  ];
  return texts.flatMap(([className, text]) => (text ? makeElement("p", className, text) : []));
}

export class ItemPages {
  constructor(
    private readonly options: BookOptions,
    private readonly pick: (code: string) => void,
  ) {}

  page(code: string, drops: KnownDrops): HTMLElement[] {
    const { data, missions } = this.options;
    const item = ownValue(data.items, code) ?? {};
    const dropLines = drops?.slice(0, mostDrops).map((drop) => dropLine(missions, drop));
    const shops = this.shopLines(code);
    const recipes = this.recipeLines(code);
    const uses = this.uses(code);
    const hasNoSource = drops?.length === 0 && shops.length + recipes.length === 0;
    const noSource = translate("ยังไม่พบแหล่งที่มาในข้อมูลของเกม (อาจได้จากกิจกรรม Item Mall หรือเควส)");
    return [
      head(code, item),
      ...about(code, item),
      ...section(translate("ดรอปจากภารกิจ"), dropLines ?? [drops === null ? translate("โหลดไม่ได้") : loading]),
      ...section(translate("ซื้อได้ที่ร้าน"), shops),
      ...(boxItemPattern.test(code) ? this.prizes(code) : []),
      ...section(translate("สร้างได้จาก"), recipes),
      ...section(translate("ใช้เป็นวัตถุดิบของ"), uses.length > 0 ? [uses] : []),
      ...(hasNoSource ? [makeElement("p", "muted", noSource)] : []),
    ];
  }

  private link(code: string, count = 1): HTMLElement {
    const name = itemName(this.options.data.items, code);
    const link = actionButton(count > 1 ? `${name} x${count}` : name, () => this.pick(code), "ec-link");
    link.prepend(itemIconWithTip(code));
    return link;
  }

  private shopLines(code: string): Line[] {
    const { itemSources, shopPrices } = this.options.data;
    return (itemSources.get(code)?.s ?? []).map((shop) => {
      const asked = shopPrices.get(shop)?.get(code);
      const currency = asked?.cur === "jil" ? "Jil" : asked?.cur === "rp" ? "RP" : "Gil";
      return labelOf(shopNpcNames, shop) + (asked ? ` · ${groupDigits(asked.price)} ${currency}` : "");
    });
  }

  private prizes(code: string): HTMLElement[] {
    const odds = ownValue(this.options.prizeOdds() ?? {}, code);
    const heading = odds?.lv
      ? translate("โอกาสที่จะได้รับ (สุ่ม 1 อย่างจาก {n} อย่าง Lv {lo}-{hi} ที่ตัวละครนี้ใช้ได้)", {
          n: odds.n,
          lo: odds.lv[0],
          hi: odds.lv[1],
        })
      : translate("โอกาสที่จะได้รับ (สุ่ม 1 อย่าง)");
    const lines = odds?.rows.map(([prize, count, chance]) =>
      prize === "gil"
        ? `${groupDigits(count)} Gil · ${chanceText(chance)}`
        : [this.link(prize, count), chanceText(chance)],
    );
    return section(heading, lines ?? [loading]);
  }

  private recipeLines(code: string): Line[] {
    return Object.entries(this.options.data.recipes).flatMap(([service, book]) => {
      const materials = (service === "compound" ? craftMaterials : tradeMaterials)(book, code);
      if (materials.length === 0) return [];
      const makers = service === "compound" ? this.labsFor(code) : [service];
      const names = makers.map((maker) => labelOf(labNames, maker)).join(" / ");
      return [[names, ...materials.map((material) => this.link(...material))]];
    });
  }

  /** What no list has is learnt from a scroll, for the blacksmith. */
  private labsFor(code: string): string[] {
    const { npcLists } = this.options.data;
    const listing = labs.filter((lab) => Object.values(npcLists[lab]).some((codes) => codes.includes(code)));
    return listing.length > 0 ? listing : ["compound"];
  }

  private uses(code: string): HTMLElement[] {
    const { items, recipes } = this.options.data;
    const products = Object.values(recipes)
      .flatMap((book) => Object.entries(book))
      // A pet's training stands under its family, which is no item.
      .filter(
        ([product, materials]) =>
          ownValue(items, product) && materials.some(([material]) => material === code),
      )
      .map(([product]) => product);
    return [...new Set(products)].slice(0, mostUses).map((product) => this.link(product));
  }
}
