// Checks the English tables against each other, the sources and the page document.
import { readFileSync } from "node:fs";
import { globSync } from "tinyglobby";
import { literalsOf, pageTexts, textFaults } from "./text-faults";

const read = (file: string): string => readFileSync(file, "utf8");

const page = pageTexts(read("index.html"));
const sources = globSync(["src/**/*.{ts,json}"], { ignore: "**/*.test.ts" }).map(read);
const used = new Set([...page, ...sources.flatMap(literalsOf)]);
/** The second look is for texts that stand behind a lone quotation mark, as in a regular expression. */
const isUsed = (text: string): boolean =>
  used.has(text) || sources.some((source) => source.includes(JSON.stringify(text)));
const tables = Object.fromEntries(
  globSync("lang/en/*.json")
    .sort()
    .map((file) => [file, read(file)]),
);

const faults = textFaults(tables, isUsed);

// The compiler sees to the texts in the code; nobody else looks at those of the page.
const known = new Set(Object.values(tables).flatMap((raw) => Object.keys(JSON.parse(raw))));
for (const text of new Set(page)) {
  if (/[\u0e00-\u0e7f]/.test(text) && !known.has(text))
    faults.push(`index.html: has no English text: "${text}"`);
}

for (const fault of faults) console.error(fault);
if (faults.length > 0) process.exit(1);
console.log(`${known.size} English texts are in order.`);
