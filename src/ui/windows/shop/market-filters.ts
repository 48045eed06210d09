// The search field, the filters and the page bar of the listings and of the buy orders.
import { translate } from "../../../core/text";
import { RaceList } from "../../../game/rules/characters/races";
import type { MarketState } from "../../../game/rules/economy/market";
import { formatAmount } from "../../../game/rules/economy/rewards";
import { makeElement } from "../../kit/elements";
import { guiSound } from "../../kit/gui-sound";
import { drafted, type MarketDesk } from "./market-desk";
import { marketView } from "./market-memory";
import { button, type Choice, choiceButtons, disabledIf, dropDown, group, keyed, muted, span } from "./parts";

/**
 * Each control writes the player's choice into the shared marketView and has the desk browse
 * again, so the lists are narrowed by the server and not on the page. Filters go through
 * setFilter, which also puts the page number of the same list back to 1; the pager writes the page
 * number itself and leaves the filters alone. The controls take their current values from
 * marketView when they are built, so a redrawn page shows what was chosen before. The same
 * builders serve both lists, told apart by the key they are given.
 */
const marketKindChips: readonly Choice[] = [
  ["", translate("ทั้งหมด")],
  ["w", translate("อาวุธ")],
  ["a", translate("ชุด")],
  ["c", translate("หมวก")],
  ["b", translate("รองเท้า")],
  ["t", translate("เครื่องประดับ")],
  ["p", translate("สัตว์เลี้ยง")],
  ["o", translate("พาหนะ")],
  ["r", translate("สูตร")],
  ["m", translate("วัตถุดิบ")],
  ["u", translate("ของใช้")],
];

const cheapFirst: Choice = ["cheap", translate("ราคาต่ำ → สูง")];
const byTime: readonly Choice[] = [
  ["new", translate("ใหม่ล่าสุด")],
  ["ending", translate("ใกล้หมดเวลา")],
];

const marketSorts: Readonly<Record<"sort" | "osort", readonly Choice[]>> = {
  sort: [cheapFirst, ["dear", translate("ราคาสูง → ต่ำ")], ...byTime],
  osort: [["best", translate("ราคารับซื้อสูงสุด")], cheapFirst, ...byTime],
};

/**
 * Which page number goes with which filter. The two lists turn their pages apart: a search in oq
 * puts opage back to 1 and leaves page where it was. setFilter takes its permitted keys from this
 * table, so a new filter must be entered here first.
 */
const pageKeyOf = {
  q: "page",
  cat: "page",
  cls: "page",
  sort: "page",
  oq: "opage",
  ocat: "opage",
  osort: "opage",
  have: "opage",
} as const;

/** A new filter begins on the first page. */
export function setFilter<Key extends keyof typeof pageKeyOf>(
  desk: MarketDesk,
  key: Key,
  value: (typeof marketView)[Key],
): void {
  // An unchanged value keeps the page and sends no request.
  if (marketView[key] === value) return;
  marketView[key] = value;
  const pageKey: "page" | "opage" = pageKeyOf[key];
  // Must come before browse, which sends marketView along. A narrower filter may leave fewer pages
  // than the number that was open.
  marketView[pageKey] = 1;
  void desk.browse();
}

export function searchField(key: string, placeholder: string, value = ""): HTMLInputElement {
  const field = keyed(makeElement("input", "ecsearch"), key);
  return Object.assign(field, { type: "text", placeholder, value, maxLength: 100, autocomplete: "off" });
}

export function searchBox(desk: MarketDesk, key: "q" | "oq"): HTMLElement {
  // Reads the field when it runs, so a delayed search takes the text as it stands then.
  const apply = (): void => setFilter(desk, key, field.value);
  const field = drafted(desk, searchField(key, translate("ค้นหาชื่อไอเทม"), marketView[key]), () =>
    desk.searchSoon(apply),
  );
  field.dataset["mk"] = key;
  // Enter searches at once. If a delayed search is still waiting, it later finds its text already
  // stored and does nothing.
  field.addEventListener("keydown", (event) => event.key === "Enter" && apply());
  return field;
}

export const sortSelect = (desk: MarketDesk, key: "sort" | "osort"): HTMLElement =>
  dropDown(key, translate("เรียงตาม"), marketSorts[key], marketView[key], (value) =>
    setFilter(desk, key, value),
  );

export function raceSelect(desk: MarketDesk): HTMLElement {
  const ownRace = desk.frame.ctx.game.ch?.race;
  // The character's own race is left out because "me" stands for it. sentView turns "me" into the
  // race's code on sending, so the choice follows whichever character is played.
  const others = RaceList.filter(([code]) => code !== ownRace);
  const choices: Choice[] = [
    ["", translate("ทุกเผ่า")],
    ["me", translate("ใช้ได้กับตัวละครนี้")],
    ...others.map(([code, race]): Choice => [code, translate("ของเผ่า{race}", { race })]),
  ];
  // Another character may have chosen this one's race.
  const chosen = marketView.cls === ownRace ? "me" : marketView.cls;
  return dropDown("cls", translate("ใช้ได้กับเผ่าไหน"), choices, chosen, (value) =>
    setFilter(desk, "cls", value),
  );
}

/** A row of chips; a low screen gets a drop-down in the tool row instead. */
export function kindChips(desk: MarketDesk, key: "cat" | "ocat", tools: HTMLElement): HTMLElement | null {
  const choose = (kind: string): void => {
    // The comparison has to come before setFilter, which overwrites the old kind.
    if (kind !== marketView[key]) guiSound("toggle");
    setFilter(desk, key, kind);
  };
  // Measured when the row is built, so a resized window changes its form at the next draw.
  if (!matchMedia("(max-height: 560px)").matches)
    return group("eckinds", ...choiceButtons("eckind", marketKindChips, marketView[key], choose));
  tools.append(dropDown(key, translate("ประเภทไอเทม"), marketKindChips, marketView[key], choose));
  return null;
}

export function pager(
  desk: MarketDesk,
  key: "page" | "opage",
  { page, pages, total }: Pick<MarketState, "page" | "pages" | "total">,
): HTMLElement {
  const turn = (label: string, step: number): HTMLElement =>
    disabledIf(
      step < 0 ? page <= 1 : page >= pages,
      button("ecbtn ghost", label, label, async () => {
        // setFilter would go back to page 1, so the number is written directly. It counts from the
        // page that was drawn: on page 3, pressing the right button twice before the answer asks
        // for page 4 both times.
        marketView[key] = page + step;
        await desk.browse();
        // The player may have left the market during the wait, and another page's scroll position
        // must stay.
        if (desk.frame.shows("market")) desk.frame.page.scrollTop = 0;
      }),
    );
  const steps = [
    turn(translate("‹ ก่อนหน้า"), -1),
    span("", translate("หน้า {page} / {pages}", { page, pages })),
    turn(translate("ถัดไป ›"), 1),
  ];
  return group(
    "ecpager",
    ...(pages > 1 ? steps : []),
    muted(translate("{total} รายการ", { total: formatAmount(total) })),
  );
}
