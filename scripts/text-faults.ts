// What can be wrong with the English tables: found here, printed by check-texts.

const stringToken = /"(?:[^"\\]|\\.)*"/g;

/** The entries of a table as they stand in the file: parsing it would hide a key that stands there twice. */
const entriesOf = (raw: string): [key: string, value: string][] => {
  const texts = (raw.match(stringToken) ?? []).map((token) => JSON.parse(token) as string);
  return texts.flatMap((text, i) => (i % 2 === 0 ? [[text, texts[i + 1] ?? ""]] : []));
};

const placeholders = (text: string): string => [...new Set(text.match(/\{\w+\}/g) ?? [])].sort().join(" ");

// English sets a blank between these and the text that follows; Thai joins them.
const joinedByBlank = new Set(["ยอมรับ"]);

function outerBlanksDiffer(key: string, value: string): boolean {
  // A fragment that goes on with a sentence may begin with a comma instead of its blank.
  const frontDiffers = /^\s/.test(key) !== /^\s/.test(value) && !(/^\s/.test(key) && value.startsWith(","));
  const endDiffers = /\s$/.test(key) !== /\s$/.test(value) && !joinedByBlank.has(key);
  return frontDiffers || endDiffers;
}

/** The faults of the tables (raw JSON by file name), given what tells whether the client may look a text up. */
export function textFaults(
  tables: Readonly<Record<string, string>>,
  isUsed: (text: string) => boolean,
): string[] {
  const faults: string[] = [];
  const everywhere = new Map<string, string>();
  for (const [file, raw] of Object.entries(tables)) {
    const here = new Set<string>();
    for (const [key, value] of entriesOf(raw)) {
      const fault = (what: string) => faults.push(`${file}: ${what}: ${JSON.stringify(key)}`);
      if (here.has(key)) fault("stands twice");
      here.add(key);
      if ((everywhere.get(key) ?? value) !== value) fault("has another English text in another table");
      everywhere.set(key, value);
      if (value.trim() === "") fault("has no English text");
      else if (value === key) fault("isn't translated");
      else if (placeholders(key) !== placeholders(value)) fault("has other placeholders in English");
      else if (outerBlanksDiffer(key, value)) fault("has other outer blanks in English");
      if (!isUsed(key)) fault("isn't used any more");
    }
  }
  return faults;
}

const quoted = /"((?:[^"\\\n]|\\.)*)"|'((?:[^'\\\n]|\\.)*)'|`((?:[^`\\\n]|\\.)*)`/g;
const escapes: Readonly<Record<string, string>> = { n: "\n", t: "\t", r: "\r" };

const readable = (literal: string): string =>
  literal.replace(
    /\\(?:u\{([0-9a-f]+)\}|u([0-9a-f]{4})|(.))/gi,
    (_, long?: string, short?: string, letter = "") => {
      const hex = long ?? short;
      return hex ? String.fromCodePoint(Number.parseInt(hex, 16)) : (escapes[letter] ?? letter);
    },
  );

/** Every text written out in a source file, also those inside of a template's expressions. */
export const literalsOf = (source: string): string[] =>
  Array.from(source.matchAll(quoted)).flatMap(([, double, single, template]) =>
    template === undefined
      ? [readable(double ?? single ?? "")]
      : [readable(template), ...(template.includes("${") ? literalsOf(template) : [])],
  );

const entities: Readonly<Record<string, string>> = {
  "&amp;": "&",
  "&lt;": "<",
  "&gt;": ">",
  "&quot;": '"',
  "&#39;": "'",
  "&nbsp;": "\u00a0",
};

/** The texts of a page document that are swapped when it opens: text nodes and four attributes, trimmed. */
export function pageTexts(html: string): string[] {
  const page = html
    .replace(/<!--[\s\S]*?-->/g, "")
    .replace(/<(script|style|noscript)\b[\s\S]*?<\/\1>/gi, "")
    .replace(/<title>[\s\S]*?<\/title>/i, "")
    .replace(/<(\w+)[^>]* translate="no"[\s\S]*?<\/\1>/gi, "");
  const nodes = page.replace(/<(?:"[^"]*"|[^">])*>/g, "\0").split("\0");
  const attributes = Array.from(
    page.matchAll(/\s(?:placeholder|title|aria-label|alt)="([^"]*)"/g),
    (m) => m[1] ?? "",
  );
  return [...nodes, ...attributes]
    .map((text) =>
      text.replace(/&(?:amp|lt|gt|quot|#39|nbsp);/g, (entity) => entities[entity] ?? entity).trim(),
    )
    .filter(Boolean);
}
