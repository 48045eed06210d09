// What the gamepad knows of the page. It reads elements, boxes and classes, so no window needs code for it.
import { openWindowSelectors } from "../input/open-windows";

/** While one of these is shown, the pad belongs to the interface. Tabs and scrolling stay within one. */
// biome-ignore format: a list
export const padDialogSelectors = [
  openWindowSelectors, ".dialogdim", ".amroot:not([hidden])", "#sidepanel:not([hidden])", ".temo", ".deadmenu",
  ".respawnmenu:not(.leaving)", ".storybox:not([hidden])", ".cutskip:not([hidden])", ".hledit:not([hidden])", ".tguide",
  ".tlight", "#chatform:not([hidden])", ".padosk", ".itemcard", "#down:not([hidden])",
].join(", ");

/** The label stands in for a check box that is drawn as a picture. */
// biome-ignore format: a list
export const padFocusTargets = [
  "button", "a[href]", "input:not([type=hidden])", "select", "textarea", "[role=button]",
  '[tabindex]:not([tabindex="-1"])', ".bcell", ".eq", ".sbox", ".smslot", ".temo-i", "label:has(> [type=checkbox])",
].join(", ");

export const padNeverFocused = "#view, .padring, .padhint, .padcursor, [data-nopad]";

/** These take the focus although they hold other controls. */
export const padCellSelectors = ".sbox, .bcell, .eq";

/** What lies on the view takes the focus only when nothing else can. */
export const padHudAreas = "#gui, .tpad, .tzone, .tacc, #prompt, .fishprompt, .herbicon, .stallmark";

/** Where the focus starts, the first that is there. A question knows itself which of its answers is the safe one. */
// biome-ignore format: a list
export const padFirstFocus = [
  ".askdim button:focus", ".askbar button", ".rsm-btns button", ".deadmenu button", ".respawnmenu button",
  ".pdrow .pdbtn", ".storybox .sbox", ".cutskip", "#play", "#newchar", "#loginbtn", "#cr-pick", "#cname",
  ".smnav .smwood.on", ".gold", ".ok",
];

/** These take the focus when they appear, the first that is shown. */
// biome-ignore format: a list
export const padModalDialogs = [
  ".askdim", ".ecconfirm", ".pvl-dim", ".askbar", ".rsm", ".storybox:not([hidden])", ".cutskip:not([hidden])",
  ".deadmenu", ".respawnmenu:not(.leaving)", ".rwin", "#lobbyacct .chpop:not([hidden]):has(button)",
];

/** Each is one kind of tab. */
// biome-ignore format: a list
export const padTabSelectors = [
  '.smnav .smwood:not(.quit, [data-key="map"])', ".ptabs > *", ".ng-tab", ".mw-chtab", ".mw-toptab", ".ectab",
  ".ecsubtab", ".gmtab", ".evtab", ".smtab", "button.tr-tab",
];

export const padSelectedPattern =
  '.on, .sel, .selected, .active, .cur, .open, [aria-selected="true"], [aria-pressed="true"]';

const padStateWords: ReadonlySet<string> = new Set(
  "on sel selected active cur open wait dot at off".split(" "),
);
const textTypes: ReadonlySet<string> = new Set("text password search number email tel url".split(" "));

export type TextField = HTMLInputElement | HTMLTextAreaElement;

export const isTextField = (element: unknown): element is TextField =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement && textTypes.has(element.type));

/** By this a control is known again after its window has been drawn anew. */
export function padElementKey(element: Element): string {
  const words = [...element.classList].filter((word) => !padStateWords.has(word)).slice(0, 2);
  const name = element.getAttribute("data-key") ?? element.textContent.trim().slice(0, 40);
  return `${element.tagName}.${words.join(".")}|${name}`;
}
