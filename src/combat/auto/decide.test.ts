import { expect, test } from "vitest";
import { type Deed, decide, type Seen } from "./decide";

const inReach: Seen = {
  foe: "Pebblit",
  gap: 8,
  isLevel: true,
  isCovered: false,
  isUnhurt: false,
  isTooClose: false,
  busy: null,
  backsOff: false,
  places: null,
  isLost: false,
  isThirsty: false,
  skill: null,
  reach: 10,
  owesBlow: false,
  chargeIn: Number.POSITIVE_INFINITY,
  hasRested: null,
};
const far = { gap: 20 };
const due = { chargeIn: 0 };
const soon = { chargeIn: 1 };

// biome-ignore format: a case a line
test.for<[what: string, seen: Partial<Seen>, deed: Deed, why: string]>([
  ["in reach",                               {},                                       "strike",         "ต่อสู้"],
  ["in the middle of a blow",                { busy: "striking" },                     "strike",         "ต่อสู้"],
  ["out of reach",                           far,                                      "close in",       "ไล่ตาม"],
  ["on another floor",                       { isLevel: false },                       "close in",       "ไล่ตาม"],
  ["out of reach, looking for a way",        { ...far, isLost: true },                 "close in",       "หาทาง"],
  ["his shots miss from afar",               { ...far, isUnhurt: true },               "close in",       "ยิงจากไกลไม่โดน"],
  ["a wall between them",                    { isCovered: true },                      "go round",       "อ้อม"],
  ["a wall between them, and close",         { gap: 1, isUnhurt: true, isCovered: true }, "go round",    "อ้อม"],
  ["too close",                              { isTooClose: true },                     "back off",       "ถอย"],
  ["on his way back, out of reach",          { backsOff: true, ...far },               "back off",       "ถอย"],
  ["on his way to a spot",                   { places: "Turret", ...far },             "go to the spot", "Turret"],
  ["a skill ready",                          { skill: "Meteor" },                      "use the skill",  "ต่อสู้"],
  ["a skill ready, the last blow not over",  { skill: "Meteor", busy: "striking" },    "wait",           "ต่อสู้"],
  ["casting, the foe gone off",              { busy: "casting", ...far },              "wait",           "ร่าย"],
  ["charging, the foe at his throat",        { busy: "charging", isTooClose: true },   "wait",           "ชาร์จ"],
  ["weak, with a potion, his hands full",    { isThirsty: true, busy: "striking" },    "wait",           "ดื่ม"],
  ["weak, and something else bars drinking", { isThirsty: true },                      "strike",         "ต่อสู้"],
  ["a charge due",                           due,                                      "charge",         "ต่อสู้"],
  ["a charge due, the last blow not over",   { ...due, busy: "striking" },             "strike",         "ต่อสู้"],
  ["a charge due that he has rested for",    { ...due, hasRested: true },              "charge",         "ต่อสู้"],
  ["a charge due that he hasn't rested for", { ...due, hasRested: false },             "wait",           "พัก"],
  ["a charge soon that wants rest",          { ...soon, hasRested: false },            "wait",           "พัก"],
  ["a charge soon that wants none",          soon,                                     "strike",         "ต่อสู้"],
  ["a charge due, just after a retreat",     { ...due, owesBlow: true },               "strike",         "ต่อสู้"],
  ["a charge due, and a skill",              { ...due, skill: "Meteor" },              "use the skill",  "ต่อสู้"],
])("%s", ([, seen, deed, why]) => {
  expect(decide({ ...inReach, ...seen })).toEqual({ do: deed, why: expect.stringContaining(why) });
});
