// The encyclopedia's search field, its pickers, and the sheet of further filters.
import { clamp } from "../../../core/numbers";
import { translate } from "../../../core/text";
import {
  type CatalogFilter,
  catalogClassChoices,
  catalogKinds,
  catalogSortChoices,
  catalogSourceChoices,
  countActiveFilters,
  defaultCatalogFilter,
} from "../../../game/rules/items/item-catalog";
import { GradeLabels, RarityLabels } from "../../../game/rules/items/item-traits";
import { actionButton, checkRow, makeElement } from "../../kit/elements";
import { redraw } from "../shared/placing";

type Choices = readonly (readonly [key: string, label: string, ...more: unknown[]])[];

const tierChoices: Choices = [["0", translate("ความหายากทั้งหมด")], ...Object.entries(RarityLabels)];
const gradeChoices: Choices = [["", translate("ระดับชื่อทั้งหมด")], ...Object.entries(GradeLabels)];
const tradeChoices: Choices = [
  ["any", translate("ทุกแบบ")],
  ["trade", translate("ขาย / เทรดได้")],
  ["quest", translate("ของเควส")],
];

const highestLevel = 99;

export class BookTools {
  readonly root = makeElement("div", "ec-tools");
  f = defaultCatalogFilter();
  private sheet = false;
  private readonly sheetButton = actionButton("", () => {
    this.sheet = !this.sheet;
    this.draw();
  });

  /** `onChange` hears which field has changed; null when all were cleared. */
  constructor(private readonly onChange: (field: keyof CatalogFilter | null) => void) {
    this.sheetButton.dataset["key"] = "sheet";
    this.draw();
  }

  private draw(): void {
    const search = makeElement("input", "ec-search");
    const placeholder = translate("ค้นหา: ชื่อ รหัส คำอธิบาย (หลายคำได้)");
    Object.assign(search, { placeholder, ariaLabel: placeholder, value: this.f.q });
    search.addEventListener("input", () => this.set("q", search.value));
    this.showCount();
    redraw(this.root, [
      search,
      this.picker("kind", catalogKinds),
      this.picker("cls", catalogClassChoices),
      this.picker("sort", catalogSortChoices),
      this.sheetButton,
      ...(this.sheet ? [this.drawSheet()] : []),
    ]);
  }

  private showCount(): void {
    const n = countActiveFilters(this.f);
    this.sheetButton.textContent = n > 0 ? translate("ตัวกรอง ({n})", { n }) : translate("ตัวกรอง");
    this.sheetButton.className = this.sheet ? "on" : "ghost";
    this.sheetButton.ariaExpanded = String(this.sheet);
  }

  private set(field: keyof CatalogFilter, value: string | number | boolean): void {
    this.f = { ...this.f, [field]: value };
    this.showCount();
    this.onChange(field);
  }

  private picker(
    field: "kind" | "cls" | "sort" | "tier" | "grade" | "trade" | "src",
    choices: Choices,
  ): HTMLElement {
    const select = makeElement("select");
    for (const [value, label] of choices)
      select.append(Object.assign(makeElement("option", null, label), { value }));
    select.value = String(this.f[field]);
    select.name = field;
    select.ariaLabel = choices[0][1];
    select.addEventListener("change", () =>
      this.set(field, field === "tier" ? Number(select.value) : select.value),
    );
    return select;
  }

  private levelField(field: "lvMin" | "lvMax", placeholder: string): HTMLElement {
    const input = makeElement("input");
    Object.assign(input, {
      type: "number",
      min: 0,
      max: highestLevel,
      placeholder,
      ariaLabel: placeholder,
      value: this.f[field],
    });
    input.addEventListener("input", () => {
      const level = input.value && String(clamp(Math.floor(Number(input.value)), 0, highestLevel));
      if (level !== input.value) input.value = level;
      this.set(field, level);
    });
    return input;
  }

  private drawSheet(): HTMLElement {
    const sheet = makeElement("div", "ec-sheet");
    const clear = actionButton(translate("ล้างตัวกรอง"), () => this.clear(), "ghost");
    clear.dataset["key"] = "clear";
    sheet.append(
      translate("เลเวล"),
      this.levelField("lvMin", translate("ต่ำสุด")),
      this.levelField("lvMax", translate("สูงสุด")),
      this.picker("tier", tierChoices),
      this.picker("grade", gradeChoices),
      this.picker("trade", tradeChoices),
      this.picker("src", catalogSourceChoices),
      checkRow(translate(" ขายใน Item Mall ตอนนี้"), this.f.mall, (on) => this.set("mall", on)),
      checkRow(translate(" มีอยู่ (กระเป๋า / คลัง)"), this.f.owned, (on) => this.set("owned", on)),
      clear,
    );
    return sheet;
  }

  private clear(): void {
    const { q, sort } = this.f;
    this.f = { ...defaultCatalogFilter(), q, sort };
    this.draw();
    this.onChange(null);
  }
}
