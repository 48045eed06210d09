// The card on which the player tells auto battle which rewards to take first, and which never.
import { withOwnKey } from "../../../core/input-names";
import { ownValue } from "../../../core/read";
import { translate } from "../../../core/text";
import type { ItemTable } from "../../../game/rules/static-data";
import {
  clearLootFilterList,
  currentLootFilter,
  type LootList,
  lootFilterResultText,
  setLootFilterEntry,
} from "../../../net/lists/loot-filter";
import { menuPressHint } from "../../input/menu-press";
import { makeElement } from "../../kit/elements";
import { redraw } from "../shared/placing";
import type { PageHost } from "./context";
import { openPanel } from "./panel";
import { control, group, woodButton } from "./rows";

const lists = ["keep", "skip"] as const;
const shortestSearch = 2;
const mostHits = 8;

const listName = (list: LootList): string => translate(list === "keep" ? "บอทเก็บ" : "ไม่เก็บ");

function findItems(items: ItemTable, typed: string): string[] {
  const text = typed.trim().toLowerCase();
  if (text.length < shortestSearch) return [];
  const fits = (code: string): boolean =>
    code === text || Boolean(items[code]?.name?.toLowerCase().includes(text));
  return Object.keys(items).filter(fits).slice(0, mostHits);
}

export function openRewardLists(host: PageHost): void {
  const items = host.ctx.items();
  const nameOf = (code: string): string => ownValue(items, code)?.name || code;
  const search = makeElement("input");
  const hits = group("smhits");
  const message = makeElement("p", "smsaid");
  const shown = group("smlists");
  /** The list whose button has been pressed once. */
  let clearing: LootList | null = null;

  async function change(request: Promise<number>): Promise<void> {
    clearing = null;
    message.textContent = await request.then(lootFilterResultText, () => null);
    drawLists();
  }

  function hit(code: string): HTMLElement {
    const add = (list: LootList): HTMLElement =>
      woodButton(listName(list), `${list} ${code}`, () => change(setLootFilterEntry(code, list)));
    return group("smhit", makeElement("span", null, nameOf(code)), ...lists.map(add));
  }

  function chip(list: LootList, code: string): HTMLElement {
    const button = control("smchip", `${nameOf(code)} ×`, code, () =>
      change(setLootFilterEntry(code, list, false)),
    );
    button.title = translate("เอาออกจากรายการ");
    return button;
  }

  function listOf(list: LootList): HTMLElement[] {
    const { [list]: codes, max } = currentLootFilter;
    const isAsked = clearing === list;
    const clear = woodButton(translate(isAsked ? "ยืนยันล้าง" : "ล้างทั้งหมด"), list, () => {
      clearing = list;
      if (isAsked) void change(clearLootFilterList(list));
      else drawLists();
    });
    clear.classList.toggle("gold", isAsked);
    clear.disabled = codes.length === 0;
    const empty = withOwnKey(
      menuPressHint(
        "ว่าง: เพิ่มจากช่องค้นหา หรือคลิกขวา / แตะไอเทมในกระเป๋า (F1)",
        "ว่าง: เพิ่มจากช่องค้นหา หรือกดค้างที่ไอเทมในกระเป๋า",
      ),
      "item",
    );
    return [
      group("smhit", makeElement("b", null, `${listName(list)} (${codes.length}/${max})`), clear),
      group("smchips", ...(codes.length > 0 ? codes.map((code) => chip(list, code)) : [empty])),
    ];
  }

  const drawLists = (): void => redraw(shown, lists.flatMap(listOf));
  drawLists();
  search.placeholder = translate("พิมพ์ชื่อไอเทม (2 ตัวอักษรขึ้นไป)");
  search.setAttribute("aria-label", search.placeholder);
  search.addEventListener("input", () => redraw(hits, findItems(items, search.value).map(hit)));
  message.setAttribute("role", "status");
  openPanel(host, {
    className: "smloot",
    title: translate("รายการของรางวัลของออโต้ (ของตัวละครนี้)"),
    help: translate(
      '"บอทเก็บ" ถูกเลือกก่อน (ต่อจากของเควส) และเมื่อตั้ง Rewards picked เป็น chosen only ออโต้เก็บแค่ของในรายการนี้ · "ไม่เก็บ" ออโต้ข้ามที่หน้าสรุปภารกิจ (เก็บเองได้) และรางวัลดวลหรือกล่องสมบัติส่งไปที่กล่องจดหมายแทนกระเป๋า',
    ),
    body: [search, hits, message, shown],
    // A phone's keyboard would cover the lists.
    ...(!matchMedia("(pointer: coarse)").matches && { focus: search }),
  });
}
