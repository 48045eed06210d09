// What the pages of a mission must show alike: how each monster stands, and each player as his own page has him.
import assert from "node:assert/strict";
import type { Party, RigPage } from "./kit";

/** Seconds by which two pages may differ on when something ends. What ends so soon may be over on one of them. */
const leeway = 1.5;
const isTime = (key: string): boolean => /^(left|until|down|shield)$|Until$/.test(key);

/** Numbers of the same seconds become equal, and what is about to end is left out. */
function settled(value: unknown, key = ""): unknown {
  if (Array.isArray(value))
    return value.map((entry) => settled(entry)).filter((entry) => entry !== undefined);
  if (typeof value !== "object" || value === null) return isTime(key) ? "time" : value;
  const entries = Object.entries(value);
  if (entries.some(([name, time]) => /^(left|until)$/.test(name) && time <= leeway)) return undefined;
  const kept = entries.filter(
    ([name, entry]) => !(isTime(name) && Number(entry) <= leeway) && name !== "counts",
  );
  return Object.fromEntries(
    kept.map(([name, entry]) => [name, settled(entry, name)]).filter(([, entry]) => entry !== undefined),
  );
}

function monstersOf({ run }: RigPage): Record<string, unknown> {
  const { monsters } = run;
  const rows = (monsters?.state() ?? []).map(([nr, hp, , , , , gauge, more]) => {
    const name = monsters?.byActor.get(nr)?.name ?? "gone";
    return [`${nr} ${name}`, { hp, gauge, ...(settled(more ?? {}) as object) }] as const;
  });
  return Object.fromEntries(rows.sort(([a], [b]) => a.localeCompare(b)));
}

const lookOf = (look: string): string => look.split(",").filter(Boolean).sort().join();

function asHeIs({ run }: RigPage) {
  const { form, fall, me, ride, player } = run;
  return {
    name: form.character.name,
    race: form.race,
    body: form.body?.type ?? null,
    mount: ride.code,
    gear: lookOf(form.character.equipment),
    hp: Math.round(me.hp),
    maxHp: me.maxHp,
    dead: fall.dead,
    statuses: run.buffs
      .list()
      .filter(({ left }) => left > leeway)
      .map(({ name, lv }) => `${name} ${lv}`)
      .sort(),
    place: player.pos,
  };
}

type Shown = ReturnType<typeof asHeIs>;

function asSeenBy({ run, inside }: RigPage, { run: { line } }: RigPage): Shown | null {
  const mate = run.mates.byActor.get(line.myActor);
  if (!mate) return null;
  const now = inside.pageClock.now() / 1000;
  const body = mate.avatar && "body" in mate.avatar ? String(mate.avatar.body) : null;
  return {
    name: mate.name,
    race: mate.race.slice(0, 3).toLowerCase(),
    body,
    mount: mate.ride?.code ?? "",
    gear: lookOf(mate.look),
    hp: mate.vitals?.hp ?? -1,
    maxHp: mate.vitals?.maxHp ?? -1,
    dead: typeof mate.deadAt === "number",
    statuses: (mate.statuses ?? [])
      .filter(({ until }) => until - now > leeway)
      .map(({ name, lv }) => `${name} ${lv}`)
      .sort(),
    place: mate.pos,
  };
}

function compare(pages: readonly RigPage[]): void {
  const [first, ...others] = pages;
  const monsters = monstersOf(first);
  for (const page of others) assert.deepEqual(monstersOf(page), monsters, `${page.id} and ${first.id}`);
  for (const page of pages)
    for (const other of pages) {
      if (other === page) continue;
      const { place, race, ...own } = asHeIs(page);
      const seen = asSeenBy(other, page);
      const who = `${page.id} as ${other.id} sees him`;
      assert.ok(seen, who);
      const { place: seenPlace, race: seenRace, ...rest } = seen;
      assert.deepEqual(rest, own, who);
      if (!own.body) assert.equal(seenRace, race, who);
      assert.ok(seenPlace.distanceTo(place) < 1, `${who}: ${seenPlace.distanceTo(place).toFixed(1)} m off`);
    }
}

/** Fails when they differ for long. While a fight goes on, a number may still be on its way. */
export async function expectSameView(party: Party, pages: readonly RigPage[] = party.pages): Promise<void> {
  for (let tries = 10; tries > 0; tries--) {
    try {
      compare(pages);
      return;
    } catch {
      await party.pass(0.7);
    }
  }
  compare(pages);
}
