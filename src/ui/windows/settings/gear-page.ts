// The page of the settings on which the character's four sets of gear are kept.
import { keyLabel } from "../../../core/bindings";
import { wallTime } from "../../../core/clock";
import { isTouchUi } from "../../../core/device";
import { ownValue } from "../../../core/read";
import { type GearSet, Settings, saveSettings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { gearSetSlots, gearSetsOf, isFilled, wornSet } from "../../../game/rules/items/gear-sets";
import { itemIconUrl } from "../../../game/rules/items/items";
import { makeElement, makeImage } from "../../kit/elements";
import { skinImage } from "../../kit/skin";
import type { Page, PageHost } from "./context";
import { pressHelp } from "./key-capture";
import { control, group, woodButton } from "./rows";

export function gearPage(host: PageHost): Page {
  const { ctx, keys } = host;
  const sets = gearSetsOf(ctx.game.ch);
  const next = woodButton(translate("สลับเซ็ตบนแถบ"), "next set", () => ctx.pickSet(sets.length));
  next.title = translate("วางปุ่มสลับไปเซ็ตถัดไปบนแถบคำสั่ง (แตะช่องบนแถบหลังจากนี้)");
  const key = (Settings.keys["gearSwap"] ?? []).filter(Boolean).map(keyLabel).join(" / ");
  const swapKey = translate("ปุ่มสลับเซ็ต: {key} (ตั้งได้ที่ Controls)", { key: key || translate("ยังไม่ได้ตั้ง") });
  // A phone has no keys.
  const help = isTouchUi() ? [] : [pressHelp("Hotkey: click a box, then press a key or ")];
  const foot = [
    ...(keys.status ? [keys.status] : help),
    [
      translate(
        "Gear must be in your bag. Empty slots take off what you wear. เซ็ตเก็บไว้ที่เซิร์ฟเวอร์ ใช้ได้ทุกเครื่อง",
      ),
    ],
  ];
  keys.status = null;
  const blocks = sets.map((set, index) =>
    group("smset", headOf(host, set, index), piecesOf(host, set, index)),
  );
  return {
    rows: [...blocks, group("smrow", next, makeElement("small", "smhint", isTouchUi() ? "" : swapKey))],
    pitch: 42,
    foot,
  };
}

function keep({ ctx }: PageHost, set: GearSet, index: number, items: string[]): void {
  set.items = items;
  saveSettings();
  ctx.saveSet(index, items);
}

function headOf(host: PageHost, set: GearSet, index: number): HTMLElement {
  const { ctx, keys } = host;
  const name = `Set ${index + 1}`;
  const count = set.items.filter(Boolean).length;
  const isWorn = count > 0 && ctx.gearActive() === index;
  const state = isWorn ? translate("ใช้อยู่") : count > 0 ? `${count} items` : "Empty";

  const equip = control("smwood gold", "Equip", `${name} equip`, async () => {
    keys.status = [await ctx.equipSet(set)];
    host.render();
  });
  const save = woodButton("Save", `${name} save`, () => {
    if (!ctx.game.ch) return;
    set.at = wallTime();
    keys.status = [`${name} saved`];
    keep(host, set, index, wornSet(ctx.game.ch));
  });
  const onBar = woodButton(translate("บนแถบ"), `${name} bar`, () => ctx.pickSet(index));
  onBar.title = translate("วางปุ่มสลับเซ็ตนี้บนแถบคำสั่ง (แตะช่องบนแถบหลังจากนี้)");
  equip.disabled = onBar.disabled = !isFilled(set);
  const label = makeElement("span", "smlabel", name);
  return group(
    "smrow",
    label,
    makeElement("small", isWorn ? "smhint on" : "smhint", state),
    equip,
    save,
    onBar,
  );
}

function piecesOf(host: PageHost, set: GearSet, index: number): HTMLElement {
  const cells = gearSetSlots.map(([, slot], place) => {
    const code = set.items[place];
    const takeOut = (): void => keep(host, set, index, set.items.with(place, ""));
    const cell = control("smslot", "", `${index} ${slot}`, takeOut);
    cell.append(makeImage(code ? itemIconUrl(code) : skinImage(`gamewindow/itemmenu/slot_${slot}`)));
    cell.disabled = !code;
    cell.title = code
      ? translate("{name}\n(คลิก = เอาออกจากชุด)", { name: ownValue(host.ctx.items(), code)?.name ?? code })
      : translate("{name}: ว่าง (ถอดออกเมื่อใช้ชุดนี้)", { name: slot });
    return cell;
  });
  if (isTouchUi()) return group("smpieces", ...cells);
  const key = host.keys.box(["gear", index], "Hotkey", set.key, "Set key");
  return group("smpieces", ...cells, group("smhotkey", makeElement("small", null, "Hotkey"), key));
}
