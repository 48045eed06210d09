// Every text that the player sees: Thai in the code, English through the tables of lang/en.
import { loadCode } from "./assets/code";
import { deviceInUse, padButtonName } from "./device";
import type { englishTexts as englishTable } from "./english-texts";
import { safeLocalStorage } from "./storage";

/** A Thai source text that has an English one. A missing entry doesn't compile. */
export type TextKey = keyof typeof englishTable;
export type TextValues = Readonly<Record<string, string | number>>;

const languageKey = "brm.lang";

const inAddress = (): string | null => new URLSearchParams(globalThis.location?.search).get("lang");

export const language: "en" | "th" =
  (inAddress() ?? safeLocalStorage.get(languageKey)) === "en" ? "en" : "th";
export const englishOn = language === "en";

let englishTexts: ReadonlyMap<string, string> = new Map();

/**
 * Must have ended before a module is loaded that looks a text up. A top-level await would see to that by itself, but
 * with one below them Safari hands out modules that haven't run yet.
 */
export async function loadTexts(): Promise<void> {
  if (!englishOn) return;
  const { englishTexts: texts } = await loadCode(() => import("./english-texts"));
  englishTexts = new Map(Object.entries(texts));
}

/** Fills {name} placeholders; one without a value stays visible. */
export function fillPlaceholders(template: string, values?: TextValues): string {
  if (!values) return template;
  return template.replace(/\{([A-Za-z0-9_]+)\}/g, (whole, name: string) =>
    Object.hasOwn(values, name) ? String(values[name]) : whole,
  );
}

/** For the gamepad a click is a choice, and it has a button that stands in for the right one. */
function ofPad(text: string): string {
  const menuButton = padButtonName("menu");
  return text
    .replaceAll("คลิกขวา", menuButton)
    .replace(/คลิก(?!เดียว)/g, "เลือก")
    .replace(/(right-|one-)?click/gi, (word, before) =>
      before ? (/^r/i.test(before) ? menuButton : word) : word.startsWith("C") ? "Select" : "select",
    );
}

/** Whoever plays by finger reads "tap" where the texts say "click". A right click is no tap. */
const ofTaps = (text: string): string =>
  text
    .replace(/คลิก(?!ขวา)/g, "แตะ")
    .replace(/(right-)?click/gi, (word, right) => (right ? word : word.startsWith("C") ? "Tap" : "tap"));

/** The text to show for a Thai source text. */
export const translate = (text: TextKey, values?: TextValues): string => translateAny(text, values);

/** The same for a text that only turns up at run time, such as a server's line or a name of the town table. */
export function translateAny(text: string, values?: TextValues): string {
  const own = englishTexts.get(text) ?? text;
  // A text that names the button for it means the gamepad's own pointer, which does click.
  if (!text.includes("คลิก") || text.includes("{click}")) return fillPlaceholders(own, values);
  const device = deviceInUse();
  const spoken = device === "pad" ? ofPad(own) : device === "fingers" ? ofTaps(own) : own;
  return fillPlaceholders(spoken, values);
}

/** Joins numbered refusals with their texts, which have the same names. What nobody has named gets the text `otherwise`. */
export function refusalTexts<Name extends string>(
  codes: Readonly<Record<Name, number>>,
  texts: Readonly<Record<NoInfer<Name>, TextKey>>,
): (code: number | null | undefined, otherwise: TextKey, values?: TextValues) => string {
  const known = new Map<number | null | undefined, TextKey>();
  for (const name in codes) known.set(codes[name], texts[name]);
  return (code, otherwise, values) => translate(known.get(code) ?? otherwise, values);
}

/** Whether a text is one of the game's own, and no word of a browser or a library. */
export const isShownText = (text: string): boolean =>
  /[\u0e00-\u0e7f]/.test(text) || [...englishTexts.values()].includes(text);

/** A data record's text field in the player's language. */
export function languageField(
  record: Readonly<Record<string, unknown>> | null | undefined,
  field: string,
): string {
  if (!record) return "";
  const read = (name: string): string | undefined => {
    const value = record[name];
    return value === undefined || value === null ? undefined : String(value);
  };
  if (englishOn) {
    const english = read(`${field}_en`) ?? read(`${field}_eng`);
    if (english) return english;
  }
  return (
    read(`${field}_th`) ??
    read(`${field}_thai`) ??
    read(field) ??
    read(`${field}_en`) ??
    read(`${field}_eng`) ??
    ""
  );
}

/** Stores the choice and loads the page again: the language never changes while a page lives. */
export function setLanguage(wanted: string): void {
  const lang = wanted === "en" ? "en" : "th";
  const isKept = safeLocalStorage.set(languageKey, lang);
  if (isKept && inAddress() === null) {
    location.reload();
    return;
  }
  // Where the browser keeps nothing, the address tells the next page.
  const address = new URL(location.href);
  if (isKept) address.searchParams.delete("lang");
  else address.searchParams.set("lang", lang);
  location.replace(address);
}

const translatedAttributes = ["placeholder", "title", "aria-label", "alt"] as const;

/** Swaps the static texts that the page document came with. */
export function translatePage(root: Element | null = document.body): void {
  if (!englishOn || !root) return;
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const text = node.nodeValue ?? "";
    const key = text.trim();
    const english = key && englishTexts.get(key);
    if (english) node.nodeValue = text.replace(key, () => english);
  }
  for (const element of root.querySelectorAll(translatedAttributes.map((name) => `[${name}]`).join())) {
    for (const name of translatedAttributes) {
      const english = englishTexts.get((element.getAttribute(name) ?? "").trim());
      if (english) element.setAttribute(name, english);
    }
  }
  document.documentElement.lang = "en";
}
