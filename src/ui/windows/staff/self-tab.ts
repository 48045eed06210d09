// What a member of the staff or a tester does to his own character.
import { realClock } from "../../../core/clock";
import { config } from "../../../core/config";
import { ownValue } from "../../../core/read";
import type { Scope } from "../../../core/scope";
import { type TextKey, translate } from "../../../core/text";
import { subs } from "../../../net/codes";
import { jsonOf } from "../../../net/replies";
import { windowRefusals } from "../../../net/window-refusals";
import { makeElement } from "../../kit/elements";
import { showText } from "../../kit/show";
import { makeGroup, onEnter, takeTyping } from "../shared/form-window";
import { type GmMenu, gmButton, gmInput } from "./menu";
import { gmRankNames } from "./staff-records";

/**
 * Draws the tools a player uses on his own character and runs them. Restore, warp and warp to
 * coordinates act through the menu's options, the mode switches ask the server through menu.op,
 * and the listed commands go out as lines through say. The typed map is handed in from outside:
 * kept fills the fields from it and writes changes back, so a redraw with the same map loses no
 * text. The town list serves both the warp button and the coordinates row.
 */
type Field = readonly [placeholder: string, usual: string];
/**
 * The command is sent with the values of its fields joined by spaces, so the order of the fields
 * is the order of the arguments. Without fields it goes out alone.
 */
type Command = readonly [label: string, command: string, fields?: readonly Field[], tooltip?: string];
/** What has been typed, by the key of its field. */
type Typed = Map<string, string>;

const positionBeat = 500;
const quantity = translate("จำนวน");

// biome-ignore format: a command a line
const commands: readonly Command[] = [
  [translate("อมตะ + สเตตัส"), "/je86", [], translate("ค่าสเตตัสทุกตัว +9999 และไม่ตาย")],
  [translate("ปิดอมตะ"), "/je69"],
  [translate("เลเวล"), "/lv", [[translate("เลเวล 1-99"), "50"]]],
  ["Gil", "/gil", [[quantity, "100000"]]],
  ["Jil", "/jil", [[quantity, "10000"]]],
  ["RP", "/rp", [[quantity, "1000"]]],
  [translate("ไอเทม"), "/item", [[translate("รหัสไอเทม เช่น f_hpp1"), ""], [quantity, "1"]]],
  [translate("สกิลทั้งหมด"), "/skill"],
  [translate("เรียกมอนสเตอร์ (ในภารกิจ)"), "/spawn", [[`${translate("ชื่อ เช่น")} Pebblit`, ""], [quantity, "1"]]],
  [translate("ชนะภารกิจ"), "/win"],
  [translate("เควส"), "/quest", [["id", "0"]]],
  [translate("เลเวลสัตว์เลี้ยง"), "/pet lv", [["1-10", "5"]]],
  [translate("รีเซ็ตกิจกรรมวันนี้"), "/event reset", [], translate("เช็คอิน ออนไลน์ วงล้อ และมินิเกมของวันนี้")],
];
// biome-ignore format: a command a line
const staffCommands: readonly Command[] = [
  [translate("บัฟทั้งเซิร์ฟ"), "/buff", [["exp|gil|drop|gp|all", "all"], ["%", "200"], [translate("นาที"), "30"]]],
  [translate("ปิดบัฟ"), "/buff off"],
];

/**
 * The keys are the words sent to the server as well as the index of the texts, so renaming a key
 * changes the request.
 */
const switchedTexts = {
  hide: "หายตัวแล้ว",
  show: "เลิกหายตัวแล้ว",
  badge: "แสดงป้ายแล้ว",
  nobadge: "ซ่อนป้ายแล้ว",
  god: "อมตะแล้ว",
  mortal: "เลิกอมตะแล้ว",
} as const satisfies Record<string, TextKey>;
type SwitchWord = keyof typeof switchedTexts;

const toolRow = (label: string, ...controls: (HTMLElement | false)[]): HTMLElement =>
  makeGroup("gmrow tool", makeElement("b", null, label), makeGroup("gmacts", ...controls));

/** Fills the field with what was typed into it before, or else with its usual value. */
function kept<Control extends HTMLInputElement | HTMLSelectElement>(
  field: Control,
  usual: string,
  typed: Typed,
): Control {
  // Fields without a data key would share one entry in the map, so a field given here needs a key
  // of its own. A field that was emptied stays empty, because ?? puts in the usual value only
  // where nothing was typed.
  const key = field.dataset["key"] ?? "";
  field.value = typed.get(key) ?? usual;
  field.addEventListener("input", () => typed.set(key, field.value));
  return field;
}

/** No server sees a restore or a warp, so the menu itself holds them to those whom the server has accepted. */
function ownTool(menu: GmMenu, key: string, label: string, run: () => void): HTMLButtonElement {
  // accepted is read at the click and not at the drawing, so a later answer from the server counts
  // without a redraw.
  return gmButton(key, label, () =>
    menu.accepted ? run() : menu.refuse({ ret: windowRefusals.gmTool.noRights }),
  );
}

function townList(menu: GmMenu, typed: Typed): HTMLSelectElement {
  const list = takeTyping(makeElement("select", "gmin"), translate("วาร์ป"));
  list.dataset["key"] = "town";
  for (const id of Object.keys(config.townTable))
    list.append(Object.assign(makeElement("option", null, menu.townName(Number(id))), { value: id }));
  // In a mission where() is null and here becomes -1. When the table has no such town, the usual
  // value is the option that the browser has selected by itself, the first one. A town chosen
  // earlier and kept in typed wins over both.
  const here = menu.options.where()?.town ?? -1;
  return kept(list, ownValue(config.townTable, here) ? String(here) : list.value, typed);
}

function selfRow(menu: GmMenu, towns: HTMLSelectElement): HTMLElement {
  const { options } = menu;
  const restore = ownTool(menu, "restore", translate("ฟื้นพลังเต็ม"), () => {
    // The button was disabled by the state at drawing time, so pvp is asked again at the click, as
    // a match may have begun since.
    if (options.pvp()) menu.note(translate("ใช้ในการแข่ง PvP ไม่ได้"), true);
    else menu.note(translate(options.restore() ? "ฟื้นพลังเต็มแล้ว" : "ฟื้นพลังได้ในภารกิจ (ในเมืองพลังเต็มอยู่แล้ว)"));
  });
  restore.disabled = options.pvp();
  const warp = ownTool(menu, "warp", translate("วาร์ป"), () => {
    if (options.warp(Number(towns.value))) menu.close();
    else menu.note(translate("ออกจากภารกิจก่อน"), true);
  });
  return toolRow(translate("ตัวเรา"), restore, towns, warp);
}

function coordsRow(menu: GmMenu, towns: HTMLSelectElement, shown: Scope, typed: Typed): HTMLElement {
  const { options } = menu;
  const now = makeElement("span", "gmsub gmnow");
  function tick(): void {
    const at = options.where();
    showText(
      now,
      at
        ? translate("ตอนนี้: x {x} · z {z}", { x: at.x.toFixed(1), z: at.z.toFixed(1) })
        : translate("ตอนนี้: อยู่ในภารกิจ (วาร์ปได้เฉพาะในเมือง)"),
    );
  }
  tick();
  const nowTimer = realClock.setInterval(tick, positionBeat);
  // A drawing starts its own timer, so without this the timers of earlier drawings would go on
  // writing to elements that are no longer shown.
  shown.add(() => realClock.clearInterval(nowTimer));

  const fields = (["x", "z"] as const).map((axis) => {
    const field = gmInput(axis, axis, 8, "gmin short");
    field.inputMode = "decimal";
    onEnter(field, () => go.click());
    return kept(field, options.where()?.[axis].toFixed(1) ?? "", typed);
  });
  const go = ownTool(menu, "coords", translate("วาร์ปไปพิกัด"), () => {
    // A blank field has to become NaN here, because Number gives 0 for an empty string and the
    // warp would go to 0 on that axis. "12.5" and "-3" pass as numbers, while "12,5" gives NaN and
    // fails the check below.
    const [x, z] = fields.map(({ value }) => (value.trim() === "" ? Number.NaN : Number(value)));
    if (!Number.isFinite(x) || !Number.isFinite(z)) menu.note(translate("ใส่พิกัด x และ z เป็นตัวเลข"), true);
    else if (options.coords(Number(towns.value), x, z)) menu.close();
    else menu.note(translate("วาร์ปไปพิกัดได้เฉพาะในเมือง: ออกจากภารกิจก่อน"), true);
  });
  return toolRow(translate("วาร์ปไปพิกัด"), now, ...fields, go);
}

async function switchOwn(menu: GmMenu, word: SwitchWord): Promise<void> {
  const reply = await menu.op(subs.gmTool.ownState, "", word);
  if (reply.ret !== 1) return menu.refuse(reply);
  // The new state comes from the answer and must be taken before draw, as modeRow reads menu.own
  // for its labels and colours.
  menu.takeSelf(jsonOf(reply.json));
  menu.note(translate(switchedTexts[word]));
  menu.draw();
}

function modeRow(menu: GmMenu): HTMLElement {
  const { god, hidden, badge, rank } = menu.own;
  const label = gmRankNames[rank] ?? "GM";
  // The pair holds the word that switches the mode on and the word that switches it off. With god
  // on, the click sends "mortal", while the button's key stays "god" in both states and so names
  // the same button after a redraw.
  function toggle(
    on: boolean,
    [start, end]: [SwitchWord, SwitchWord],
    text: string,
    title: string,
  ): HTMLElement {
    const button = gmButton(start, text, () => void switchOwn(menu, on ? end : start), on ? "gold" : "ghost");
    // A match bars switching on god mode or invisibility, yet a mode that is already on can still
    // be switched off. The badge isn't held back by a match.
    return Object.assign(button, { title, disabled: !on && start !== "badge" && menu.options.pvp() });
  }
  return toolRow(
    translate("โหมด GM"),
    toggle(
      god,
      ["god", "mortal"],
      translate(god ? "เลิกอมตะ" : "อมตะ"),
      translate("ไม่โดนดาเมจและไม่ตาย (สเตตัสไม่เปลี่ยน)"),
    ),
    menu.admin &&
      toggle(
        hidden,
        ["hide", "show"],
        translate(hidden ? "เลิกหายตัว" : "หายตัว"),
        translate("ผู้เล่นอื่นไม่เห็นตัวและชื่อของเรา มอนสเตอร์ไม่สนใจเรา ทีมงานเห็นเราแบบโปร่งใส"),
      ),
    menu.admin &&
      toggle(
        badge,
        ["badge", "nobadge"],
        translate(badge ? "ซ่อนป้าย {label}" : "แสดงป้าย {label}", { label }),
        translate("ป้าย {label} และสีชื่อเหนือหัว (จำไว้ต่อตัวละคร)", { label }),
      ),
  );
}

function cmdRow(
  menu: GmMenu,
  [label, command, fields = [], tooltip = ""]: Command,
  typed: Typed,
): HTMLElement {
  // Keys join the command and the field's position, such as "/item 0" and "/item 1", which keeps
  // the typed values of different commands apart.
  const inputs = fields.map(([placeholder, usual], i) => {
    const field = gmInput(`${command} ${i}`, placeholder, undefined, usual ? "gmin short" : "gmin");
    onEnter(field, () => use.click());
    return kept(field, usual, typed);
  });
  const use = gmButton(command, translate("ใช้"), () => {
    const values = inputs.map(({ value }) => value.trim());
    // A command without fields has no values and passes. For /item with f_hpp1 and 3 the line
    // becomes "/item f_hpp1 3".
    if (values.includes("")) return menu.note(translate("ใส่ค่าให้ครบก่อน"), true);
    const cmd = [command, ...values].join(" ");
    menu.options.say(cmd);
    menu.note(translate("ส่งคำสั่ง {cmd}", { cmd }));
  });
  use.setAttribute("aria-label", `${use.textContent} ${label}`);
  return Object.assign(toolRow(label, ...inputs, use), { title: tooltip });
}

/** `shown` ends when the tab is drawn again or left. */
export function drawSelf(menu: GmMenu, shown: Scope, typed: Typed): HTMLElement[] {
  const towns = townList(menu, typed);
  const rule = translate(
    menu.options.pvp()
      ? "อยู่ในการแข่ง PvP: ใช้หายตัว / อมตะ ไม่ได้"
      : "ใช้หายตัว / อมตะ (หรือ /je86) ในภารกิจ = ไม่ได้รับรางวัลภารกิจนั้น · ใช้ในการแข่ง PvP ไม่ได้",
  );
  return [
    makeElement("p", "gmsub", translate("คำสั่งกับตัวเราเอง (เหมือนพิมพ์ในแชท)")),
    makeGroup(
      "gmlist",
      selfRow(menu, towns),
      coordsRow(menu, towns, shown, typed),
      modeRow(menu),
      makeElement("p", "gmsub gmrule", rule),
      ...[...commands, ...(menu.admin ? staffCommands : [])].map((command) => cmdRow(menu, command, typed)),
    ),
  ];
}
