// The order in which auto battle tries the slots of the hotbar, as ten cells that are swapped and switched off.
import { isTouchUi } from "../../../core/device";
import { Settings } from "../../../core/settings";
import { translate } from "../../../core/text";
import { autoSkillOrder } from "../../../game/rules/characters/commands";
import { makeElement, makeImage } from "../../kit/elements";
import { redraw } from "../shared/placing";
import type { PageHost } from "./context";
import { openPanel } from "./panel";
import { checkBox, control, group, row, store } from "./rows";

function press(host: PageHost, order: readonly number[], place: number): void {
  const picked = host.orderPick;
  const slot = order[place] ?? 0;
  const { autoOff } = Settings;
  host.orderPick = picked === null ? place : null;
  if (picked === place)
    store("autoOff", autoOff.includes(slot) ? autoOff.filter((other) => other !== slot) : [...autoOff, slot]);
  else if (picked !== null) store("autoOrder", order.with(place, order[picked] ?? 0).with(picked, slot));
}

function cells(host: PageHost, onPress: (order: readonly number[], place: number) => void): HTMLElement[] {
  const order = autoSkillOrder(Settings.autoOrder);
  return order.map((slot, place) => {
    const view = host.ctx.slotView(slot);
    const key = (slot + 1) % 10;
    const isOff = Settings.autoOff.includes(slot);
    const cell = control("smskill", "", `order ${place}`, () => onPress(order, place));
    cell.classList.toggle("off", isOff);
    cell.classList.toggle("pick", host.orderPick === place);
    cell.disabled = !Settings.autoSkills;
    cell.title = translate("ลำดับ {pos}: ช่อง {slot} {title}{off}", {
      pos: place + 1,
      slot: key,
      title: view?.title ?? translate("(ว่าง)"),
      off: isOff ? translate(" (ปิด)") : "",
    });
    cell.append(view?.icon ? makeImage(view.icon) : "", makeElement("i", null, key));
    return cell;
  });
}

/** The cells in the row are too small for a finger. */
function openOrderPanel(host: PageHost): void {
  const large = group("smorder");
  const draw = (): void =>
    redraw(
      large,
      cells(host, (order, place) => {
        press(host, order, place);
        draw();
      }),
    );
  draw();
  const help = translate("แตะช่องหนึ่งแล้วแตะอีกช่องเพื่อสลับ แตะช่องเดิมซ้ำเพื่อปิด/เปิด");
  openPanel(host, { className: "smskills", title: translate("ลำดับสกิลของออโต้"), help, body: [large] });
}

export function skillOrderRow(host: PageHost): HTMLElement {
  const small = cells(host, (order, place) => {
    if (isTouchUi()) openOrderPanel(host);
    else press(host, order, place);
    host.render();
  });
  const box = checkBox("Skills", Settings.autoSkills);
  box.title = translate("ใช้สกิลจากแถบคำสั่ง (ปิด = ตีธรรมดา)");
  box.addEventListener("click", () => {
    host.orderPick = null;
    store("autoSkills", !Settings.autoSkills);
  });
  return row("Skills", "", group("smorder", ...small), box);
}
