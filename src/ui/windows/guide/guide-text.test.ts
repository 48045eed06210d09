/*
 * Checks the parsing of the guide on short texts: how it falls into sections, how a line comes
 * apart at its marks, and which bullets are left as tips on a device without keys and mouse.
 */
import { expect, test } from "vitest";
import { inlineParts, parseGuide, tipsOf } from "./guide-text";

test("sections begin at level-two headings, whatever stands before or is a mark is dropped", () => {
  const text = "Lost\r\n## First steps {#start}\r\nHello\n### Not a section\n{{end}}\n##  Second  \n- One";
  expect(parseGuide(text)).toEqual([
    { title: "First steps", lines: ["Hello", "### Not a section"] },
    { title: "Second", lines: ["- One"] },
  ]);
});

test("marks become bold words and keys, and a link is its label", () => {
  // A link's address ends at the first closing bracket, so the second one stays behind as text.
  // Single asterisks are no mark.
  expect(inlineParts("Press `F` or **run** to [the guild](https://x.test/a_(b)) *now*")).toEqual([
    ["text", "Press "],
    ["key", "F"],
    ["text", " or "],
    ["bold", "run"],
    ["text", " to "],
    ["text", "the guild"],
    ["text", ") *now*"],
  ]);
  // Within bold words a key remains a key, and a label may hold marks of its own.
  expect(inlineParts("**hit `F`** [**here**](x)").flat().join()).toBe("bold,hit ,key,F,text, ,bold,here");
});

test("on another device there are no tips about keys and the mouse, and some of its own", () => {
  const guide = parseGuide("## A\n- Press `F` to talk\n- Click a step\n- คลิกผู้เล่น\n- Pies heal\nNo tip");
  expect(tipsOf(guide, null)).toEqual(["Press F to talk", "Click a step", "คลิกผู้เล่น", "Pies heal"]);
  expect(tipsOf(guide, ["Drag the stick"])).toEqual(["Pies heal", "Drag the stick"]);
});
