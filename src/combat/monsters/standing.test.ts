import "./test-mocks";
import { expect, test } from "vitest";
import { Marks } from "../buffs/marks";
import type { MonsterStatusPayload } from "../buffs/payloads";
import { monsterStateEvent } from "../relay/monsters";
import type { MonsterRecord } from "./record";
import { testField } from "./test-kit";

const part = (bone: string) => ({ bone, r: 0.5, st: { hp: 200, mhp: 200, ko: 5, mko: 5, def: 3 } });

function mark(
  field: ReturnType<typeof testField>,
  { nr }: MonsterRecord,
  payload: MonsterStatusPayload,
): void {
  const { master } = field;
  const { line, nav } = master;
  const marks = new Marks({
    line,
    getMonsters: () => master,
    getNav: () => nav,
    dispelled() {},
    random: () => 0.5,
  });
  marks.apply({ to: nr, from: 1, payload: { time: 20, ...payload } });
}

/** What each of them changes on a monster, by the name of its cell. */
const changes: Readonly<
  Record<string, (field: ReturnType<typeof testField>, monster: MonsterRecord) => void>
> = {
  fx: (field, monster) => {
    mark(field, monster, { amp: 10, weak: 0.3, sanctuary: true });
    mark(field, monster, { shell: 60, shellKind: "snowBall", shellLv: 2 });
    mark(field, monster, { root: true, of: "lock", lv: 3 });
    mark(field, monster, { defDown: 2 });
    mark(field, monster, { pillage: 1 });
  },
  own: ({ master }, monster) => {
    master.brains.addSelf(monster, "bubbleShield", 2, 20, 50);
    master.brains.addSelf(monster, "invisible", 1, 20);
  },
  charm: (field, monster) => mark(field, monster, { charm: { team: 1, lv: 2 } }),
  mind: (field, monster) => mark(field, monster, { mind: { by: 1, team: 1, lv: 2 } }),
  swallow: (field, monster) => mark(field, monster, { swallow: true }),
  burrowed: (_, monster) => Object.assign(monster, { burrowed: true, hidden: true }),
  down: ({ master }, monster) => master.knockDown(monster),
  shield: ({ master }, monster) => Object.assign(monster, { shieldUntil: master.now + 5 }),
  parts: ({ hit }, monster) => hit(monster, 250, { part: 0 }),
  counts: ({ master }, monster) => Object.assign(monster, { fuseAt: master.now + 7 }),
};

test.each(Object.entries(changes))("another page takes over a monster's %s", async (cell, change) => {
  const prefabs = { SkyBug: { cls: "SkyBug", cc: { mhp: 500 }, parts: ["near", "far"].map(part) } };
  const moves = { prefabs, moves: { SkyBug: { skyHigh: { dur: 1 } } } };
  // The second page has missed what the first one did.
  const field = testField({ moves, pages: [{}, { hooks: {} }] });
  const { master, worlds } = field;
  const name = cell === "counts" ? "ZapperPipe" : "SkyBug";
  const [monster, copy] = await field.spawn(name, { stats: { def: 20, lck: 1 }, nodes: ["near", "far"] });
  const plain = master.state();
  change(field, monster);
  const told = master.state();
  expect(Object.keys(told[0][7] ?? {})).toContain(cell);

  // By way of the relay, so that what can't be read there is missing.
  const { line } = master;
  line.send(monsterStateEvent, { asker: 2, hello: 1, rows: told });
  const [{ rows, whole }] = field.heard(monsterStateEvent);
  worlds[1].restoreNow(rows, whole);
  expect(worlds[1].state()).toEqual(told);
  expect([copy.stats.def, copy.hidden, copy.untargetable, copy.ally]).toEqual([
    monster.stats.def,
    monster.hidden,
    monster.untargetable,
    monster.ally,
  ]);
  // And what is over there is over here.
  if (cell !== "parts" && cell !== "counts") {
    worlds[1].restoreNow(plain, true);
    expect(worlds[1].state()).toEqual(plain);
  }
});
