import { Vector3 } from "three";
import { expect, test } from "vitest";
import {
  notEnoughMoneyText,
  type SkillCheckContext,
  skillRefusal,
  type TargetCheckContext,
} from "./skill-checks";

type Given = Partial<Omit<SkillCheckContext, "t">> & {
  t?: Partial<TargetCheckContext>;
  skills?: number[];
  statuses?: Record<string, number>;
};

const monster: TargetCheckContext = {
  self: false,
  player: false,
  hero: false,
  ally: false,
  dead: false,
  ko: false,
  deadFor: 0,
  race: 3,
  flying: false,
  dist: 0,
  status: () => false,
};

function world({ t, skills = [], statuses = {}, ...rest }: Given): SkillCheckContext {
  return {
    hp: 100,
    maxHp: 100,
    mp: 0,
    sp: 0,
    lv: 1,
    pos: new Vector3(),
    now: 100,
    gil: 0,
    t: t ? { ...monster, ...t } : null,
    summons: [],
    seals: [],
    combo: null,
    fields: [],
    marks: { grand: null, nuke: null, cage: null, swallowUntil: 0 },
    allies: 0,
    bag: () => 0,
    has: (id) => skills.includes(id),
    status: (name) => statuses[name] ?? 0,
    passive: () => 1,
    ...rest,
  };
}

const at = (x: number, y = 0) => ({ pos: new Vector3(x, y, 0) });
const hired = (...models: string[]) =>
  models.map((model) => ({ name: "contract", model, owned: false, hp: 1, ...at(0) }));
const discount = [413, 311, 312, 313, 314];
const fallen = { player: true, dead: true, ally: true };
const paid = (text: string | null) => ({ text, pay: true });

// biome-ignore format: a case a line
test.each<[string, Given, unknown]>([
  ["wlf_crusader1",    {},                                                         null],
  ["rab_gilShot3",     { t: {}, lv: 3, gil: 2, skills: [413, 311, 312] },          notEnoughMoneyText],
  ["rab_gilShot3",     { lv: 3 },                                                  null],
  ["rab_diamondShot5", { t: {}, gil: 600, skills: discount },                      null],
  ["rab_diamondShot5", { t: {}, gil: 599, skills: discount },                      notEnoughMoneyText],
  ["rab_diamondShot5", {},                                                         paid(null)],
  ["rab_contract1",    { gil: 720, sp: 64, skills: [413] },                        null],
  ["rab_contract1",    { gil: 720, sp: 65, skills: [413] },                        notEnoughMoneyText],
  ["rab_contract1",    { summons: hired("LightGolem", "LightGolem", "a", "b", "c") }, paid("ทำสัญญามากเกินไป")],
  ["rab_lifeShot4",    { t: { race: 4 } },                                         paid("ใช้ Life Shot กับเครื่องจักรไม่ได้")],
  ["mnk_fireAvatar5",  { statuses: { fireAvatar: 1 } },                            "Cannot use skill with Phoenix Armor"],
  ["bsn_instantRush1", { t: at(12, 9) },                                           paid("เป้าหมายอยู่ใกล้เกินไป")],
  ["bsn_instantRush1", { t: at(12.01) },                                           null],
  ["chm_quickFire2",   { t: at(21.9) },                                            null],
  ["chm_leftStride1",  { t: at(22) },                                              paid("Target too far")],
  ["chm_fatalStrike2", { lv: 2, statuses: { immunity: 2 } },                       "ใส่ Fatal Strike ระหว่างอมตะไม่ได้"],
  ["chm_fatalStrike2", { lv: 2, statuses: { immunity: 2 }, skills: [403] },        null],
  ["shp_revive1",      { t: { ...fallen, deadFor: 4.9 } },                         "ต้องรอ 5 วินาทีก่อนชุบชีวิต"],
  ["shp_revive1",      { t: { ...fallen, deadFor: 5 } },                           null],
  ["shp_revive1",      { t: { ...fallen, deadFor: 5, ally: false } },              "ชุบชีวิตศัตรูไม่ได้"],
  ["shp_revive1",      { t: { dead: true } },                                      "ชุบชีวิตได้เฉพาะผู้เล่น"],
  ["shp_sealOfAttack1", { seals: [1, 20, 30, 40].map((x) => at(x).pos) },          null],
  ["cat_heartRipper1", { t: { self: true } },                                      null],
  ["cat_heartRipper1", { t: { ko: true, flying: true } },                          "ใช้กับเป้าหมายนี้ไม่ได้"],
  ["bat_mirageOrb1",   { t: at(20), fields: [{ name: "mirageOrb", ...at(18) }] },  null],
  ["bat_mirageOrb1",   { t: at(20), fields: [{ name: "mirageOrb", ...at(18) }], skills: [403] }, "สร้างใกล้ Mirage Orb อื่นเกินไป"],
])("%s in %j", (code, given, refusal) => {
  expect(skillRefusal(code, world(given))).toEqual(refusal);
});
