/*
 * Checks which looks are read as another body: a monster's plain name or a mimic of a known race,
 * but nothing with a path in it.
 */
import { expect, test } from "vitest";
import { keys } from "../../net/codes";
import { transformEvent } from "./bodies";

test.each([
  ["Mr. Crab", { kind: "body", name: "Mr. Crab" }],
  ["mimic:pnd:100", { kind: "mimic", race: "pnd", skin: 100, equipment: "", fashion: "" }],
  ["../Crab", undefined],
  ["mimic:../x:100", undefined],
])("a player who turns into %j", (look, shape) => {
  expect(transformEvent.read(new Map([[keys.body.look, look]]), new Map())?.shape).toEqual(shape);
});
