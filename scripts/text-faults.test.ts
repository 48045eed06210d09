/*
 * Feeds small tables and snippets to the functions that check translations and collect texts.
 * Tables go in as raw JSON strings, so a key that stands twice still reaches `textFaults`. The
 * expected fault lists are exact: an extra fault fails a case just as a missing one does.
 */
import { describe, expect, it } from "vitest";
import { literalsOf, pageTexts, textFaults } from "./text-faults";

describe("textFaults", () => {
  // A fault reads "file: what: key"; only the middle part is kept, so the cases needn't repeat the
  // other two.
  const faultsOf = (table: string, used: string[]) =>
    textFaults({ "a.json": table }, (text) => used.includes(text)).map((fault) => fault.split(": ")[1]);

  it.each([
    ["a good entry", '{"ก {n}": "A {n}"}', []],
    ["placeholders in another order", '{"{a} ก {b}": "{b} A {a}"}', []],
    ["a comma in place of the leading blank", '{" ก": ", a"}', []],
    ["a key that stands twice", '{"ก": "A", "ข": "B", "ก": "A"}', ["stands twice"]],
    ["an empty text", '{"ก": " "}', ["has no English text"]],
    ["a missing placeholder", '{"ก {n}": "A"}', ["has other placeholders in English"]],
    ["a lost trailing blank", '{"ก ": "A"}', ["has other outer blanks in English"]],
    ["a blank too many", '{"ก": " A"}', ["has other outer blanks in English"]],
    ["a quotation mark in a text", '{"ก \\"ข\\"": "A \\"B\\""}', []],
  ])("finds what is wrong with %s", (_, table, faults) => {
    // Every key of the cases above must be in this list, or "isn't used any more" would join the
    // expected faults.
    expect(faultsOf(table, ["ก", "ข", "ก ", " ก", "ก {n}", "{a} ก {b}", 'ก "ข"'])).toEqual(faults);
  });

  it("finds entries that nobody uses, and two tables that disagree", () => {
    expect(faultsOf('{"ก": "A"}', [])).toEqual(["isn't used any more"]);
    expect(textFaults({ a: '{"ก": "A"}', b: '{"ก": "B"}' }, () => true)).toEqual([
      'b: has another English text in another table: "ก"',
    ]);
  });
});

it("reads the texts of sources and of the page as the client looks them up", () => {
  // The lone apostrophe in the comment must not open a literal: quotes are matched within one line
  // only.
  expect(literalsOf('x("ก\\n\\u2060ข"); // it\'s\ny(\'"ก"\')')).toEqual(["ก\n\u2060ข", '"ก"']);
  expect(literalsOf(`\`\${translate("ค\\u2060ง")} จ\``)).toContain("ค\u2060ง");
  // Attributes follow all text nodes, so "ค" comes last although it stands before "ง". The ">"
  // inside the quoted class doesn't end its tag.
  expect(
    pageTexts(
      '<title>no</title><p class="a>b"> ก &amp; ข <b title=" ค ">ง</b></p><!-- จ --><b translate="no">ช</b><script>"ฉ"</script>',
    ),
  ).toEqual(["ก & ข", "ง", "ค"]);
});
